/*
 * Answers questions about crafting from the game's tables, building each result from its rows.
 * Exchanges are the hub: a mix names the exchange that gives its results, and a package is
 * previewed from an exchange's results and the possibilities filed under the same index. Crushing
 * goes from an item's grade to a row, and from there to a range of the crash list. The pointers
 * and string views in the results don't own what they show, so they are good only as long as the
 * tables behind them.
 */
#include "model/items/item_craft_tables.h"

#include "data/game_database.h"
#include "data/table_cache.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace {

using namespace QelItemCraftTables;

// Nothing is kept: what is asked for is made from its rows each time.
TableCache cache([](const CGameDatabase& db) {
  LogInfo(
      "[ItemCraft] cosplay={} chr={} buy={} exchange={} exchangeExp={} mix={} mixCat={} crash={} crashRate={} soul={}",
      db.m_CosplayArray.size(), db.m_ItemChrPartsArray.size(), db.m_ItemBuyMerchantItemArray.size(),
      db.m_ItemExchangeArray.size(), db.m_ItemExchangeExpArray.size(), db.m_ItemCombinateArray.size(),
      db.m_ItemCombinateMethodsArray.size(), db.m_ItemCrashItemList.size(), db.m_ItemCrashArray.size(),
      db.m_ItemSoulArray.size());
});

// Ids and indices are counted from 1.
template <auto Table>
auto Row(uint32_t id) {
  // Zero ends here without asking for the tables, so callers may pass an unset id and get null.
  const CGameDatabase* db = id ? cache.Tables() : nullptr;
  return db ? (db->*Table).Find(id) : nullptr;
}

// Turns the parallel columns of a row into a list without its unused slots. Ids {5, 0, 7} with
// counts {0, 3, 2} give 5 x1 and 7 x2: a zero id is skipped, and a count below 1 becomes 1.
// Counts, and descIds unless empty, must be at least as long as ids, since they are read at the
// same place.
std::vector<CraftStack> Stacks(std::span<const uint32_t> ids, std::span<const int32_t> counts,
                               std::span<const uint32_t> descIds = {}) {
  std::vector<CraftStack> stacks;
  for (size_t i = 0; i < ids.size(); ++i)
    if (ids[i]) stacks.push_back({ids[i], std::max(counts[i], 1), descIds.empty() ? 0 : descIds[i]});
  return stacks;
}

MixRecipe RecipeFrom(const TABLE_ITEM_COMBINATE& row) {
  MixRecipe recipe;
  recipe.Index = row.iID;
  recipe.Type = row.bType;
  recipe.Name = row.strName;
  recipe.Origins = Stacks(row.iItemID, row.iItemCount);
  recipe.SuccessEffect = row.sSuccessFXID;
  recipe.FailEffect = row.sFailFXID;
  recipe.ExchangeGroupId = row.iExchangeItemID;
  recipe.ResourceId = row.iResourceID;
  return recipe;
}

// The first exchange that takes the item.
const TABLE_ITEM_EXCHANGE* ExchangeOf(uint32_t itemId) {
  if (const CGameDatabase* db = cache.Tables())
    for (const TABLE_ITEM_EXCHANGE& row : db->m_ItemExchangeArray)
      if (std::ranges::find(row.iOriginItemID, itemId) != row.iOriginItemID.end()) return &row;
  return nullptr;
}

std::vector<QelStorePackageReward> PreviewOf(uint32_t exchange) {
  std::vector<QelStorePackageReward> rewards;
  for (const CraftStack& stack : GetPackagePreviewStacks(exchange)) rewards.push_back({stack.ItemId, stack.Count});
  return rewards;
}

// Takes both ends of the range and leaves out entries without an item. The bounds have 64 bits
// because CrashItemsForRate multiplies by a million: an index of 5000 would start at
// 5,000,000,000, which is beyond 32 bits, and gives an empty list before the search.
std::vector<uint32_t> CrashRange(const CGameDatabase& db, uint64_t first, uint64_t last) {
  std::vector<uint32_t> items;
  const auto& list = db.m_ItemCrashItemList;
  for (auto at = first > UINT32_MAX ? list.end() : list.lower_bound(first); at != list.end() && at->first <= last; ++at)
    if (at->second) items.push_back(at->second);
  return items;
}

// One line for each bonus that isn't zero, always with its sign, such as "HP +50". The resistances
// are stored as flame, ice, lightning, magic, curse, poison, so the places 5, 3 and 4 below are no
// slip.
std::string BonusText(const TABLE_ITEM_SOUL& soul) {
  const std::pair<const char*, int32_t> bonuses[] = {
      {"AC", soul.ACBonus},
      {"HP", soul.HPBonus},
      {"MP", soul.MPBonus},
      {"Hit rate", soul.sHitrate},
      {"Evasion", soul.sEvarate},
      {"Strength", soul.sBonusStats[0]},
      {"Health", soul.sBonusStats[1]},
      {"Dexterity", soul.sBonusStats[2]},
      {"Intelligence", soul.sBonusStats[3]},
      {"Magic power", soul.sBonusStats[4]},
      {"Flame", soul.sFireDamage},
      {"Ice", soul.sIceDamage},
      {"Lightning", soul.sLightningDamage},
      {"Poison", soul.sPoisonDamage},
      {"Flame resist", soul.sBonusResistance[0]},
      {"Ice resist", soul.sBonusResistance[1]},
      {"Lightning resist", soul.sBonusResistance[2]},
      {"Poison resist", soul.sBonusResistance[5]},
      {"Magic resist", soul.sBonusResistance[3]},
      {"Curse resist", soul.sBonusResistance[4]},
  };
  std::string text;
  for (auto [label, value] : bonuses)
    if (value) text += fmt::format("{}{} {:+}", text.empty() ? "" : "\n", label, value);
  return text;
}

}  // namespace

namespace QelItemCraftTables {

std::optional<CosplayParts> TryCosplay(uint32_t itemId) {
  const auto* row = Row<&CGameDatabase::m_CosplayArray>(itemId);
  if (!row) return {};
  const auto& parts = row->iCosplayID;
  // Filled by position, so the order of the fields in CosplayParts has to match the order of the
  // columns.
  return CosplayParts{itemId, parts[0], parts[1], parts[2], parts[3], parts[4], parts[5]};
}

std::optional<ChrPart> TryChrPart(uint32_t itemId) {
  const auto* row = Row<&CGameDatabase::m_ItemChrPartsArray>(itemId);
  if (!row) return {};
  return ChrPart{itemId, row->strNewFileName, row->iPartCount, row->bJointIndex, row->bChrIndex};
}

std::string ChrPart::Stem() const {
  // "item\wing_01.r5chr" becomes "wing_01": first the folders go, then the ending.
  std::string_view name = Path.substr(Path.find_last_of("/\\") + 1);  // npos + 1 is 0
  for (std::string_view ending : {".r5chr", ".glb"})
    if (EndsFold(name, ending)) name.remove_suffix(ending.size());
  return std::string(name);
}

std::optional<ExchangeRecipe> TryExchange(uint32_t index) {
  const TABLE_ITEM_EXCHANGE* row = Row<&CGameDatabase::m_ItemExchangeArray>(index);
  if (!row) return {};
  return ExchangeRecipe{index, row->bFlag, Stacks(row->iOriginItemID, row->iOriginItemCount),
                        Stacks(row->iExchangeItemID, row->iExchangeItemCount, row->iItemDescID)};
}

std::vector<CraftStack> ExchangePossibilities(uint32_t index) {
  const TABLE_ITEM_EXCHANGE_EXP* row = Row<&CGameDatabase::m_ItemExchangeExpArray>(index);
  return row ? Stacks(row->iExchangeItemID, row->iExchangeItemCount) : std::vector<CraftStack>();
}

std::optional<ExchangeRecipe> TryFindStorePackageExchange(uint32_t itemId) {
  // An unused origin slot holds 0, so a search for item 0 would find the first exchange with a
  // free slot.
  const TABLE_ITEM_EXCHANGE* exchange = itemId ? ExchangeOf(itemId) : nullptr;
  return exchange ? TryExchange(exchange->iID) : std::nullopt;
}

std::vector<CraftStack> GetPackagePreviewStacks(uint32_t exchangeIndex) {
  // A missing exchange just starts the list empty; the possibilities under the same index are
  // still added.
  auto stacks = TryExchange(exchangeIndex).value_or(ExchangeRecipe()).Results;
  std::ranges::copy(ExchangePossibilities(exchangeIndex), std::back_inserter(stacks));
  return stacks;
}

// Packages that no exchange takes have their content filed under a part of their id.
std::vector<QelStorePackageReward> TryGetPackagePreviewByItem(uint32_t itemId) {
  std::vector<QelStorePackageReward> rewards;
  if (const auto exchange = TryFindStorePackageExchange(itemId)) {
    std::unordered_set<uint32_t> seen;
    // With an exchange all three previews are merged. An item met twice keeps the count of its
    // first place, so the exchange's own rows win over those filed under the id.
    for (uint32_t index : {exchange->Index, itemId / 1000, itemId / 10000})
      for (const QelStorePackageReward& reward : PreviewOf(index))
        if (seen.insert(reward.ItemId).second) rewards.push_back(reward);
    return rewards;
  }
  // Here the first index with any content wins and nothing is merged. Item 910123456 is looked for
  // under 910123, then 91012, then 23456.
  for (uint32_t index : {itemId / 1000, itemId / 10000, itemId % 100000})
    if (rewards.empty()) rewards = PreviewOf(index);
  return rewards;
}

std::optional<MixRecipe> TryMix(uint32_t index) {
  const TABLE_ITEM_COMBINATE* row = Row<&CGameDatabase::m_ItemCombinateArray>(index);
  return row ? std::optional(RecipeFrom(*row)) : std::nullopt;
}

std::vector<MixRecipe> AllRecipes() {
  std::vector<MixRecipe> recipes;
  if (const CGameDatabase* db = cache.Tables())
    for (const TABLE_ITEM_COMBINATE& row : db->m_ItemCombinateArray)
      if (row.iID) recipes.push_back(RecipeFrom(row));
  return recipes;
}

std::vector<MixRecipe> Recipes(uint32_t type) {
  std::vector<MixRecipe> recipes = AllRecipes();
  std::erase_if(recipes, [&](const MixRecipe& recipe) { return recipe.Type != type; });
  std::ranges::sort(recipes, {}, &MixRecipe::Index);
  return recipes;
}

// Rows of type 0 are left out, and when two rows share a type the later one replaces the earlier.
std::map<uint32_t, const TABLE_ITEM_COMBINATE_METHODS*> Categories() {
  std::map<uint32_t, const TABLE_ITEM_COMBINATE_METHODS*> categories;
  if (const CGameDatabase* db = cache.Tables())
    for (const TABLE_ITEM_COMBINATE_METHODS& row : db->m_ItemCombinateMethodsArray)
      if (row.bType) categories[row.bType] = &row;
  return categories;
}

const TABLE_ITEM_COMBINATE_METHODS* TryMixCategory(uint32_t type) {
  // The map is built anew for each call, so a loop over many types does better to call Categories
  // once.
  const auto categories = Categories();
  const auto found = categories.find(type);
  return found == categories.end() ? nullptr : found->second;
}

std::string_view CategoryName(uint32_t type) {
  const auto* category = TryMixCategory(type);
  return category ? std::string_view(category->strName) : "";
}

// Goes from each mix to its exchange and looks for the item among the results there. Mixes without
// a success effect have no say: effects 7, 0 and 7 give 7, while 7 and 9 give nothing.
std::optional<uint32_t> TryMixEffect(uint32_t resultItemId) {
  std::optional<uint32_t> effect;
  const CGameDatabase* db = resultItemId ? cache.Tables() : nullptr;
  if (!db) return {};
  for (const TABLE_ITEM_COMBINATE& mix : db->m_ItemCombinateArray) {
    const auto* exchange = mix.sSuccessFXID ? Row<&CGameDatabase::m_ItemExchangeArray>(mix.iExchangeItemID) : nullptr;
    if (!exchange || std::ranges::find(exchange->iExchangeItemID, resultItemId) == exchange->iExchangeItemID.end())
      continue;
    // Before the first match value_or yields the mix's own effect, so the comparison can fail only
    // from the second match on.
    if (effect.value_or(mix.sSuccessFXID) != mix.sSuccessFXID) return {};
    effect = mix.sSuccessFXID;
  }
  return effect;
}

const TABLE_ITEM_CRASH* TryCrashMethod(uint8_t itemRate) {
  const CGameDatabase* db = itemRate ? cache.Tables() : nullptr;
  return db ? db->m_ItemCrashArray.Find(itemRate) : nullptr;
}

std::vector<uint32_t> CrashItems(uint32_t poolIndex) {
  const CGameDatabase* db = poolIndex ? cache.Tables() : nullptr;
  return db ? CrashRange(*db, poolIndex, poolIndex) : std::vector<uint32_t>();
}

bool AllowsCrash(uint8_t itemRate) {
  const CGameDatabase* db = cache.Tables();
  // Without tables, or with an empty crash table, every grade is allowed; a grade is refused only
  // when there are rows and none is for it.
  return !db || !db->m_ItemCrashArray.size() || db->m_ItemCrashArray.Find(itemRate);
}

// The row names millions of the list's indices, or indices; some name neither, and the grade itself is the million.
CrashPool CrashItemsForRate(uint8_t itemRate) {
  constexpr uint64_t kMillion = 1'000'000;
  const CGameDatabase* db = cache.Tables();
  const TABLE_ITEM_CRASH* row = db ? db->m_ItemCrashArray.Find(itemRate) : nullptr;
  if (!row) return {};
  const uint64_t first = row->iIndex, count = row->iIndexCount;
  // An index of 3 with a count of 50 covers 3,000,000 to 3,000,050, the last included.
  CrashPool pool{CrashRange(*db, first * kMillion, first * kMillion + count), row->iCrashItemCount};
  // An index that is already 3,000,000 found nothing above, as its product is too large, and is
  // now used as it stands.
  if (pool.ItemIds.empty() && first >= kMillion) pool.ItemIds = CrashRange(*db, first, first + count);
  // The last resort takes the whole million of the grade: 5 covers 5,000,000 to 5,999,999. The
  // amount that comes out is still the row's.
  if (pool.ItemIds.empty() && itemRate)
    pool.ItemIds = CrashRange(*db, itemRate * kMillion, itemRate * kMillion + kMillion - 1);
  return pool;
}

bool CanOfferToBuyMerchant(uint32_t itemId) {
  const CGameDatabase* db = itemId ? cache.Tables() : nullptr;
  // The merchant list hangs on the base item, whose id ends in three zeros: 123456789 is looked up
  // as 123456000.
  const TABLE_ITEM_ORG* base = db ? db->m_ItemOrgArray.Find(itemId / 1000 * 1000) : nullptr;
  // With no base row or no merchant list there is no restriction, and any id but 0 passes.
  // Otherwise the full id, variant included, must be the source of some merchant row.
  if (!base || base->m_arBuyMerchant.empty()) return itemId != 0;
  for (const TABLE_ITEM_BUY_MERCHANT& row : db->m_ItemBuyMerchantItemArray)
    if (row.iSourceID == itemId) return true;
  return false;
}

std::optional<SoulStone> TrySoul(uint32_t soulIndex) {
  const TABLE_ITEM_SOUL* row = Row<&CGameDatabase::m_ItemSoulArray>(soulIndex);
  if (!row) return {};
  // The row was just read from these tables, so they are not checked for null again. The name
  // comes from the variant's header, else from the base item, else it is empty.
  const auto [item, variant] = cache.Tables()->GetItemDataWithItemSoulPtr(row->SoulIndex);
  return SoulStone{.Index = soulIndex,
                   .Type = row->bSoulType,
                   .Name = variant && !variant->szHeader.empty() ? variant->szHeader
                           : item                                ? std::string_view(item->szName)
                                                                 : "",
                   .Icon = row->iSoulIcon,
                   .Bonus = BonusText(*row),
                   .TriggerType = row->bTriggerType,
                   .TriggerRate = row->bTriggerRate,
                   .TriggerSkill = row->bTriggerSkillID,
                   .Table = row};
}

void EnsureLoaded() { cache.Ready(); }
void Invalidate() { cache.Invalidate(); }

}  // namespace QelItemCraftTables
