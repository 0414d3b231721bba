/*
 * Judges whether reward rows make sense, merges the shop's preview with the server's list, and
 * formats counts. Package rows face a stricter test than plain ones: a smaller count limit and an
 * id that the item tables resolve. Merging indexes the server's rows by id and walks the preview,
 * so the preview's order is kept.
 */
#include "net/records/store_package_rewards.h"

#include "engine/base/format.h"
#include "kit/amount_text.h"
#include "kit/engine.h"
#include "model/items/item_database.h"

namespace {

using Rows = std::unordered_map<uint32_t, QelStorePackageReward>;

// Drops id 0; of rows with the same id the last one stays.
Rows ById(const QelStorePackageRewards::List& list, auto accept) {
  Rows rows;
  for (const auto& row : list)
    if (row.ItemId != 0 && accept(row)) rows[row.ItemId] = row;
  return rows;
}

}  // namespace

namespace QelStorePackageRewards {

bool IsPlausible(uint32_t itemId, int32_t count) {
  constexpr uint32_t kHundredMillions = 100'000'000;
  if (count < 1 || count > 500'000'000 || itemId < 100'000) return false;
  // An id and a count that are both this large are refused together.
  if (itemId >= kHundredMillions && count >= int32_t{kHundredMillions}) return false;
  // Looks up the id with its last three digits zeroed, so 389123456 asks for 389123000. Ids from
  // 900,000,000 up pass without an entry.
  return QelItemDatabase::FindBasic(itemId / 1000 * 1000) || itemId > 899'999'999;
}

bool TryAcceptPackageRow(uint32_t itemId, int32_t count) {
  return IsPackageCount(count) && itemId >= 100'000 && QelItemDatabase::Resolve(itemId).Ok();
}

List NormalizeList(const List& raw) {
  List list;
  std::ranges::copy_if(raw, std::back_inserter(list),
                       [](const auto& row) { return IsPlausible(row.ItemId, row.Count); });
  return list;
}

List NormalizePackageList(const List& raw) {
  return std::ranges::all_of(raw, [](const auto& row) { return TryAcceptPackageRow(row.ItemId, row.Count); }) ? raw
                                                                                                              : List();
}

List MergePreviewAndServer(const List& preview, const List& server) {
  if (preview.empty()) return server;
  if (server.empty()) return preview;
  // A shorter server list only updates the preview: its missing rows stay, and rows new to the
  // preview are not added.
  if (server.size() < preview.size()) return PatchPreviewCountsFromServer(preview, server);
  const Rows told = ById(server, [](const auto&) { return true; });
  List merged;
  // Holding 0 from the start keeps out rows without an id. Preview A, B and server B, C give A,
  // the server's B, then C.
  std::unordered_set<uint32_t> taken = {0};
  for (const auto& row : preview)
    if (taken.insert(row.ItemId).second) merged.push_back(told.contains(row.ItemId) ? told.at(row.ItemId) : row);
  for (const auto& row : server)
    if (taken.insert(row.ItemId).second) merged.push_back(row);
  return merged;
}

List PatchPreviewCountsFromServer(const List& preview, const List& server) {
  // An implausible server row leaves the preview's row in place.
  const Rows told = ById(server, [](const auto& row) { return IsPlausible(row.ItemId, row.Count); });
  List patched;
  for (const auto& row : preview)
    if (row.ItemId != 0) patched.push_back(told.contains(row.ItemId) ? told.at(row.ItemId) : row);
  return patched;
}

std::string FormatCount(int32_t count) {
  // Zero and negative counts give no text either.
  if (count < 2) return "";
  if (count < 10'000) return Grouped(count);
  return count < 1'000'000 ? ToText(count / 1'000.0f, "0.#") + "K" : ToText(count / 1'000'000.0f, "0.#") + "M";
}

}  // namespace QelStorePackageRewards
