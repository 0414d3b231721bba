#pragma once

struct QelStorePackageReward {
  uint32_t ItemId = 0;
  int32_t Count = 0;
};

struct QelStorePackageExchangeList {  // all empty: there is none
  std::vector<QelStorePackageReward> Rewards;
  uint8_t MaxSelected = 0;
  std::vector<uint32_t> ItemIds;
};

// The content of a package comes in layouts that only their content tells apart: these are the rules for what makes
// sense.
namespace QelStorePackageRewards {
using List = std::vector<QelStorePackageReward>;

constexpr int32_t PackageCountMax = 100'000;
constexpr bool IsPackageCount(int32_t count) { return count >= 1 && count <= PackageCountMax; }

bool IsPlausible(uint32_t itemId, int32_t count);
bool TryAcceptPackageRow(uint32_t itemId, int32_t count);
List NormalizeList(const List& raw);         // the plausible rows
List NormalizePackageList(const List& raw);  // empty when any row is refused

// What the shop showed before, brought up to date by what the server says.
List MergePreviewAndServer(const List& preview, const List& server);
List PatchPreviewCountsFromServer(const List& preview, const List& server);

std::string FormatCount(int32_t count);  // "" for one, then 9999, 15K, 1.5M
}  // namespace QelStorePackageRewards
