/*
 * Works out which layout a package's reward list was written in by trying each on its own copy of
 * the body. The layout with a selection limit goes first and is taken if enough of its rows are
 * acceptable. Otherwise the eight count-and-rows layouts are scored and the highest score wins. A
 * trace collects the verdict of the tries made.
 */
#include "net/records/store_package_layouts.h"

#include "net/records/item_data.h"

namespace {

using QelStorePackageRewards::IsPackageCount;
using Rows = QelStorePackageRewards::List;

constexpr size_t kMostRows = 40;

// ---- The layout that says how many rewards may be chosen.

QelStorePackageReward ReadPackageReward18(QelByteBuffer& body) {
  const auto itemId = body.Get<uint32_t>();
  const auto [first, second] = body.Get<std::array<int32_t, 2>>();
  body.Skip(6);
  // The first number that can be a count wins; with neither, 0 makes the row fail acceptance.
  return {itemId, IsPackageCount(first) ? first : IsPackageCount(second) ? second : 0};
}

std::optional<QelStorePackageExchangeList> TryReadPackageReward18(QelByteBuffer body) {
  constexpr size_t kHeader = 14, kRow = 18;
  // The header is the leading 1, eleven skipped bytes, the limit and the count.
  if (!body.Has(kHeader + kRow) || body.Get<uint8_t>() != 1) return {};
  body.Skip(11);
  QelStorePackageExchangeList list{.MaxSelected = body.Get<uint8_t>()};
  const size_t count = body.Get<uint8_t>();
  // The rows must fill the rest exactly. A count of 0 fails here too, as room for one row was
  // already required.
  if (count > kMostRows || body.Remaining() != count * kRow) return {};
  body.Rows(count, kRow, [&] {
    const auto row = ReadPackageReward18(body);
    // Every id is listed, but only accepted rows become rewards; the caller compares the two
    // sizes.
    list.ItemIds.push_back(row.ItemId);
    if (QelStorePackageRewards::TryAcceptPackageRow(row.ItemId, row.Count)) list.Rewards.push_back(row);
  });
  return list;
}

// ---- The layouts that are a count and rows.

// One of two halves is the count, the other a durability.
int32_t PackageStackCount(int32_t low, int32_t high) {
  // The high half goes first: low 5000 with high 3 gives 3. Two zeros mean a single item, while
  // other unusable pairs give 0 and are refused later.
  if (IsPackageCount(high)) return high;
  if (IsPackageCount(low)) return low;
  return low == 0 && high == 0 ? 1 : 0;
}

QelStorePackageReward ReadPackageDurCount(QelByteBuffer& body) {
  const auto itemId = body.Get<uint32_t>();
  const auto [low, high] = body.Get<std::array<int16_t, 2>>();
  return {itemId, PackageStackCount(low, high)};
}

QelStorePackageReward ReadPackageCount16(QelByteBuffer& body) {
  const auto itemId = body.Get<uint32_t>();
  return {itemId, body.Get<uint16_t>()};
}

QelStorePackageReward ReadPackageItem16(QelByteBuffer& body) {
  const auto row = ReadPackageDurCount(body);
  // Makes the row 16 bytes: id, two halves and these eight.
  body.Skip(8);
  return row;
}

QelStorePackageReward ReadPackageInventoryItem(QelByteBuffer& body) {
  const auto item = body.Get<QelItemData>();
  // Caught in TryReadPackageRows, where it turns the whole try into a miss.
  if (item.IsEmpty()) throw std::runtime_error("an empty slot is no reward");
  // A count above the limit is split into halves: 196613 is 3 * 65536 + 5, which gives 3.
  return {item.ItemId, IsPackageCount(item.Count)
                           ? item.Count
                           : PackageStackCount(static_cast<int16_t>(item.Count), item.Count >> 16)};
}

struct Layout {
  std::string_view name;
  bool wideCount;
  QelStorePackageReward (*readRow)(QelByteBuffer&);
};

// Of two that fit equally well the earlier one wins.
constexpr Layout kLayouts[] = {
    {"dur16-u8", false, ReadPackageDurCount},      {"dur16-u16", true, ReadPackageDurCount},
    {"cnt16-u8", false, ReadPackageCount16},       {"cnt16-u16", true, ReadPackageCount16},
    {"item16-u8", false, ReadPackageItem16},       {"item16-u16", true, ReadPackageItem16},
    {"inv41-u8", false, ReadPackageInventoryItem}, {"inv41-u16", true, ReadPackageInventoryItem},
};

// No rows when the body isn't of that layout.
Rows TryReadPackageRows(QelByteBuffer& body, const Layout& layout) try {
  if (body.Get<uint8_t>() != 1) return {};
  const size_t count = layout.wideCount ? body.Get<uint16_t>() : body.Get<uint8_t>();
  // Checked before the rows are allocated, since a wrong layout can read a count of up to 65535
  // here.
  if (count > kMostRows) return {};
  Rows rows(count);
  for (auto& row : rows) row = layout.readRow(body);
  return rows;
} catch (const std::runtime_error&) {
  return {};
}

struct Attempt {
  std::string verdict;
  Rows rows;
  size_t score = 0;  // 0: not this layout
};

// Many rows speak for a layout, and so does ending with the message.
Attempt Try(const Layout& layout, QelByteBuffer body) {
  constexpr size_t kMostLeft = 4;
  const Rows rows = TryReadPackageRows(body, layout);
  const size_t left = body.Remaining();
  // Also the outcome for a count of 0.
  if (rows.empty()) return {"miss"};
  if (left > kMostLeft) return {fmt::format("{} left={} skip", rows.size(), left)};
  // One refused row rejects the layout.
  if (QelStorePackageRewards::NormalizePackageList(rows).empty()) return {fmt::format("{} reject", rows.size())};
  // A row outweighs an exact end: 3 rows with nothing left score 340, 4 rows with 4 bytes left
  // score 396. The lowest score is 96, so a fit never looks like a miss.
  return {fmt::format("{} left={}", rows.size(), left), rows, 100 * rows.size() - left + (left == 0 ? 40 : 0)};
}

QelStorePackageReading BestOfLayouts(const QelByteBuffer& body, std::string trace) {
  QelStorePackageReading reading{.Trace = std::move(trace)};
  size_t best = 0;
  for (const Layout& layout : kLayouts) {
    Attempt attempt = Try(layout, body.CloneForPeek());
    reading.Trace += fmt::format("{}={}; ", layout.name, attempt.verdict);
    // Skips failed tries, as their 0 can't beat the starting 0, and keeps the earlier layout on a
    // tie.
    if (attempt.score <= best) continue;
    best = attempt.score;
    reading.List.Rewards = std::move(attempt.rows);
    reading.Layout = layout.name;
  }
  return reading;
}

}  // namespace

QelStorePackageReading ReadStorePackageExchangeList(const QelByteBuffer& body) {
  if (!body.Has(2)) return {};
  const auto list = TryReadPackageReward18(body.CloneForPeek());
  if (!list) return BestOfLayouts(body, "rew18=miss; ");
  const size_t accepted = list->Rewards.size(), all = list->ItemIds.size();
  const std::string trace = fmt::format("rew18={}/{} max={} left=0; ", accepted, all, list->MaxSelected);
  // At least half must be accepted: 3 of 5 is enough, 2 of 5 goes on to the other layouts. Those
  // fill only Rewards, leaving MaxSelected and ItemIds empty.
  return accepted * 2 >= all ? QelStorePackageReading{*list, "rew18", trace} : BestOfLayouts(body, trace);
}
