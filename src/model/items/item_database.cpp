/*
 * Puts an item together from its base row, its variant, its option and its set, and works out
 * prices. Resolve does the joining; ClassOf and the checks on it go through Resolve, while
 * FindBasic and FindExt fetch one part alone. The parts are returned by value, but their Table
 * fields point at the rows, so these are good only as long as the tables. Prices don't come from
 * the item rows but from what the shop catalog has from the server.
 */
#include "model/items/item_database.h"

#include "data/game_database.h"
#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"
#include "data/table_cache.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "model/texts/zarn_tables.h"
#include "model/trade/shop_catalog.h"
#include "net/records/special_block.h"

namespace {

// Nothing is kept: an item is put together from its rows each time it is asked for.
TableCache cache([](const CGameDatabase& db) {
  // An empty base table is logged as an error and the variants are not counted.
  if (!db.m_ItemOrgArray.size()) return LogError("[ItemDB] CGameDatabase ITEM_ORG boş");
  size_t variants = 0;
  for (const auto& table : db.m_ItemExtensionArray) variants += table.size();
  LogInfo("[ItemDB] Loaded org={} ext={} (CGameDatabase)", db.m_ItemOrgArray.size(), variants);
});

// Multiplied as a float, as the numbers were made for it: 2.35 becomes 24.
int16_t Scaled(float value, float by) { return static_cast<int16_t>(ToInt(RoundEven(value * by))); }

// Caps instead of cutting: 300 becomes 255, where a bare cast would give 44.
uint8_t Clamp255(uint16_t value) { return static_cast<uint8_t>(std::min<uint16_t>(value, 255)); }

// Attack interval is kept in hundredths, range and weight in tenths, all as whole numbers. C++
// wants these initialisers in the order in which the fields are declared, so a new field must go
// in at its own place.
QelItemBasic BasicFrom(const TABLE_ITEM_ORG& row) {
  return {
      .DwID = row.dwID,
      .ByExtIndex = row.byExtIndex,
      .SzName = row.szName,
      .SzRemark = row.szRemark,
      .DwIDResrc = row.dwIDResrc,
      .DwIDIcon = row.dwIDIcon,
      .DwSoundID0 = row.dwSoundID0,
      .DwSoundID1 = row.dwSoundID1,
      .ByClass = row.byClass,
      .ByIsRobeType = row.byIsRobeType,
      .ByAttachPoint = row.bSlotType,
      .ByNeedRace = row.byNeedRace,
      .ByNeedClass = row.byNeedClass,
      .SiDamage = static_cast<int16_t>(row.siDamage),
      .SiAttackInterval = Scaled(row.fAttackInterval, 100),
      .SiAttackRange = Scaled(row.fAttackRange, 10),
      .SiWeight = Scaled(row.fWeight, 10),
      .SiMaxDurability = static_cast<int16_t>(row.siMaxDurability),
      .ISaleType = row.iPriceType,
      .SiDefense = row.siDefense,
      .ByContable = row.byContable,
      .DwEffectID1 = row.dwEffectID1,
      .DwEffectID2 = row.dwEffectID2,
      .CNeedLevel = row.cNeedLevel,
      .ByNeedRank = row.byNeedRank,
      .ByNeedTitle = row.byNeedTitle,
      .ByNeedStrength = row.byNeedStats[0],
      .ByNeedStamina = row.byNeedStats[1],
      .ByNeedDexterity = row.byNeedStats[2],
      .ByNeedInteli = row.byNeedStats[3],
      .ByNeedMagicAttack = row.byNeedStats[4],
      .ByGrade = row.byItemGrade,
      .ByBuyingMerchant = !row.m_arBuyMerchant.empty(),
      .BySoulStone = row.bSoulCount,
      .Table = &row,
  };
}

QelItemExt ExtFrom(const CGameDatabase& db, const TABLE_ITEM_EXTENSION& row) {
  QelItemExt ext{
      .DwID = row.dwID,
      .SzHeader = row.szHeader,
      .DwBaseID = row.ItemOrgID,
      .DwIDResrc = row.nItemResource,
      .DwIDIcon = row.nItemIcon,
      .ByMagicOrRare = row.bItemType,
      .SiDamage = static_cast<int16_t>(row.siDamage),
      .SiHitRate = static_cast<int16_t>(row.siHitRate),
      .SiEvationRate = static_cast<int16_t>(row.siEvationRate),
      .SiMaxDurability = static_cast<int16_t>(row.siMaxDurability),
      .SiDefense = row.siDefense,
      .ByDamageFire = Clamp255(row.byDamageFire),
      .ByDamageIce = Clamp255(row.byDamageIce),
      .ByDamageThuner = Clamp255(row.byDamageThuner),
      .ByDamagePoison = Clamp255(row.byDamagePoison),
      .ByStillHP = Clamp255(row.byStillHP),
      .ByDamageMP = Clamp255(row.byDamageMP),
      .ByStillMP = Clamp255(row.byStillMP),
      .ByReturnPhysicalDamage = Clamp255(row.byReturnPhysicalDamage),
      .BySoulBind = row.byItemGrade,
      .SiBonusHP = row.siBonusHP,
      .SiBonusMSP = row.siBonusMSP,
      .DwEffectID1 = row.dwEffectID1,
      .NEffectID = static_cast<int32_t>(row.nEffectID),
      .SiNeedLevel = row.siNeedLevel,
      .SiNeedRank = row.siNeedRank,
      .SiNeedTitle = row.siNeedTitle,
      .Table = &row,
  };
  // These ties spread the columns' arrays over single fields by position, and their lengths must
  // match for it to compile. Swapping two names would still compile and silently swap the values;
  // note that poison comes last among the resistances.
  std::tie(ext.SiDefenseRateDagger, ext.SiDefenseRateJamadar, ext.SiDefenseRateSword, ext.SiDefenseRateBlow,
           ext.SiDefenseRateAxe, ext.SiDefenseRateSpear, ext.SiDefenseRateArrow) = std::tuple_cat(row.sDefenseRate);
  std::tie(ext.SiBonusStr, ext.SiBonusSta, ext.SiBonusDex, ext.SiBonusInt, ext.SiBonusMagicAttak) =
      std::tuple_cat(row.sBonusStats);
  std::tie(ext.SiRegistFire, ext.SiRegistIce, ext.SiRegistElec, ext.SiRegistMagic, ext.SiRegistCurse,
           ext.SiRegistPoison) = std::tuple_cat(row.sBonusResistance);
  std::tie(ext.SiNeedStrength, ext.SiNeedStamina, ext.SiNeedDexterity, ext.SiNeedInteli, ext.SiNeedMagicAttack) =
      std::tuple_cat(row.byNeedStats);
  // A zero in the row leaves the field at its default instead of overwriting it.
  if (row.siAttackIntervalPercentage)
    ext.SiAttackIntervalPercentage = static_cast<int16_t>(row.siAttackIntervalPercentage);
  // The base row is looked up only when the variant lacks a model or an icon, and each is filled
  // in on its own. Without a base row the zero stays.
  if (const TABLE_ITEM_ORG* org = ext.DwIDResrc && ext.DwIDIcon ? nullptr : db.m_ItemOrgArray.Find(row.ItemOrgID)) {
    if (!ext.DwIDResrc) ext.DwIDResrc = org->dwIDResrc;
    if (!ext.DwIDIcon) ext.DwIDIcon = org->dwIDIcon;
  }
  return ext;
}

}  // namespace

QelItemResolved QelItemDatabase::Resolve(uint32_t itemId) {
  QelItemResolved item{.ItemId = itemId};
  const CGameDatabase* db = itemId ? cache.Tables() : nullptr;
  // For id 0, or without tables, the result carries the id and nothing else, so callers must check
  // Basic before they use it.
  if (!db) return item;
  const auto [org, ext] = db->GetItemData(itemId);
  // The last three digits plus a thousand for each billion: 110010007 gives 7, and 1234567890
  // gives 890 + 1000 = 1890.
  item.ExtKey = itemId % 1000 + itemId / 1'000'000'000 * 1000;
  if (org) {
    item.Basic = BasicFrom(*org);
  } else if (item.Basic = FindBasic(itemId); item.Basic) {  // a few are listed under their full id
    // The whole id named the base row, so its last digits don't stand for a variant.
    item.ExtKey = 0;
  }
  if (ext) item.Ext = ExtFrom(*db, *ext);
  // The option is found by the full id. Its skill is the one that QelConsumables tries first.
  if (const TABLE_ITEM_ADD_OPTION* option = QelZarnTables::TryGetItemOp(itemId)) {
    item.OpSkillId = option->iSkillID;
    item.OpTriggerType = static_cast<int32_t>(option->iSkillType);
    item.OpTriggerRate = static_cast<int32_t>(option->iSkillPercent);
  }
  // The item's own id goes before that of its base, so 110010007 is tried before 110010000. The
  // second is skipped once a name is set.
  for (uint32_t id : {itemId, itemId / 1000 * 1000})
    if (const SET_ITEM* set = item.SetName.empty() ? db->m_SetItemArray.Find(id) : nullptr) item.SetName = set->SetName;
  return item;
}

std::optional<QelItemBasic> QelItemDatabase::FindBasic(uint32_t baseId) {
  const CGameDatabase* db = cache.Tables();
  const TABLE_ITEM_ORG* row = db ? db->m_ItemOrgArray.Find(baseId) : nullptr;
  return row ? std::optional(BasicFrom(*row)) : std::nullopt;
}

std::optional<QelItemExt> QelItemDatabase::FindExt(uint8_t extIndex, uint32_t extKey) {
  const CGameDatabase* db = cache.Tables();
  const TABLE_ITEM_EXTENSION* row = db ? db->GetItemExtensionPtr(extIndex, extKey) : nullptr;
  return row ? std::optional(ExtFrom(*db, *row)) : std::nullopt;
}

// Gives 0 for an item that can't be resolved, so callers need no check of their own.
uint8_t QelItemDatabase::ClassOf(uint32_t itemId) {
  const QelItemResolved item = Resolve(itemId);
  return item.Ok() ? item.Basic->ByClass : 0;
}

bool QelItemDatabase::IsFamiliar(uint32_t itemId) { return ClassOf(itemId) == kFamiliarClass; }
bool QelItemDatabase::IsCypherRing(uint32_t itemId) { return ClassOf(itemId) == kCypherRingClass; }

int32_t QelItemDatabase::GetBuyPrice(uint32_t itemId) {
  // An unknown price counts as 0, and one too large for the signed result is capped instead of
  // turning negative.
  return static_cast<int32_t>(std::min<uint32_t>(QelShopCatalog::TryGetServerBuyPrice(itemId).value_or(0), INT32_MAX));
}

int32_t QelItemDatabase::GetSellPrice(uint32_t itemId, int16_t count) {
  const int32_t price = GetBuyPrice(itemId);
  // A sixth of the price, rounded down but at least 1: 100 sells for 16 and 5 for 1. What has no
  // price sells for 0.
  const int64_t each = price < 1 ? 0 : std::max(price / 6, 1);
  // A count below 1 is taken as one piece. The product is made in 64 bits, so a large stack
  // reaches the cap and doesn't overflow.
  return static_cast<int32_t>(std::min<int64_t>(each * std::max<int16_t>(count, 1), INT32_MAX));
}

void QelItemDatabase::EnsureLoaded() { cache.Ready(); }
void QelItemDatabase::Invalidate() { cache.Invalidate(); }
