// What the tables say about making, exchanging and crushing items, and about the looks and souls that items carry.
#pragma once
#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"
#include "net/records/store_package_rewards.h"

namespace QelItemCraftTables {

// ---- Looks.

/// What a costume puts on each part of the body.
struct CosplayParts {
  uint32_t ItemId = 0, Upper = 0, Lower = 0, Face = 0, Hands = 0, Feet = 0, Helmet = 0;
};
std::optional<CosplayParts> TryCosplay(uint32_t itemId);

/// The model that an item brings along.
struct ChrPart {
  uint32_t ItemId = 0;
  std::string_view Path;
  int32_t PartCount = 0, JointIndex = 0, ChrIndex = 0;

  std::string Stem() const;  // the file's name alone
};
std::optional<ChrPart> TryChrPart(uint32_t itemId);

// ---- Items for items.

struct CraftStack {
  uint32_t ItemId = 0;
  int32_t Count = 1;
  uint32_t DescId = 0;  // of QUEST_ITEM_DESC, or 0
};

struct ExchangeRecipe {
  uint32_t Index = 0;
  ITEM_EXCHANGE_FLAG RandomFlag{};
  std::vector<CraftStack> Origins, Results;
};
std::optional<ExchangeRecipe> TryExchange(uint32_t index);
std::vector<CraftStack> ExchangePossibilities(uint32_t index);  // what it gives besides, by chance

/// What a package of the cash shop holds, as far as the tables know.
std::vector<QelStorePackageReward> TryGetPackagePreviewByItem(uint32_t itemId);
std::optional<ExchangeRecipe> TryFindStorePackageExchange(uint32_t itemId);  // the first that takes the item
std::vector<CraftStack> GetPackagePreviewStacks(uint32_t exchangeIndex);     // its results, then its possibilities

struct MixRecipe {
  uint32_t Index = 0, Type = 0;
  std::string_view Name;
  std::vector<CraftStack> Origins;
  uint32_t SuccessEffect = 0, FailEffect = 0;
  uint32_t ExchangeGroupId = 0;  // the exchange that gives the results
  int32_t ResourceId = 0;
};
std::optional<MixRecipe> TryMix(uint32_t index);
std::vector<MixRecipe> AllRecipes();
std::vector<MixRecipe> Recipes(uint32_t type);                         // by their index
std::map<uint32_t, const TABLE_ITEM_COMBINATE_METHODS*> Categories();  // by their type
const TABLE_ITEM_COMBINATE_METHODS* TryMixCategory(uint32_t type);
std::string_view CategoryName(uint32_t type);
std::optional<uint32_t> TryMixEffect(uint32_t resultItemId);  // when all mixes that give the item agree on it

// ---- Crushing, by the grade of the item.

struct CrashPool {
  std::vector<uint32_t> ItemIds;
  uint32_t CrashItemCount = 0;  // so many of them come out
};
const TABLE_ITEM_CRASH* TryCrashMethod(uint8_t itemRate);
std::vector<uint32_t> CrashItems(uint32_t poolIndex);
bool AllowsCrash(uint8_t itemRate);
CrashPool CrashItemsForRate(uint8_t itemRate);

// ---- Merchants, souls.

bool CanOfferToBuyMerchant(uint32_t itemId);

struct SoulStone {
  uint32_t Index = 0;
  SOUL_STONE_TARGET_TYPE Type{};
  std::string_view Name;
  uint32_t Icon = 0;
  std::string Bonus;  // a line for each
  int32_t TriggerType = 0, TriggerRate = 0;
  uint32_t TriggerSkill = 0;
  const TABLE_ITEM_SOUL* Table = nullptr;
};
std::optional<SoulStone> TrySoul(uint32_t soulIndex);

void EnsureLoaded();  // waits for the tables, and tells the log once what they have
void Invalidate();

}  // namespace QelItemCraftTables
