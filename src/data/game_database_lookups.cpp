/*
 * Looks up items, premium percentages and tips in the filled tables, by key where there is one and
 * otherwise by a walk that takes the first match. What it hands out are pointers into the tables,
 * so they are valid only as long as the database. The CGameBase functions ask the loader for the
 * database first and give empty rows while there is none.
 */
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/achievement_rows.h"
#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"
#include "engine/base/random.h"

ItemRows CGameDatabase::GetItemData(uint32_t itemId) const {
  // The last three digits choose the variant and the billions add thousands to its key: 1379156007
  // is item 1379156000 with variant 7 + 1 * 1000 = 1007.
  const TABLE_ITEM_ORG* item = itemId ? m_ItemOrgArray.Find(itemId / 1000 * 1000) : nullptr;
  return {item, item ? GetItemExtensionPtr(item->byExtIndex, itemId % 1000 + itemId / 1000000000 * 1000) : nullptr};
}

const TABLE_ITEM_EXTENSION* CGameDatabase::GetItemExtensionPtr(uint8_t table, uint32_t key) const {
  return table < m_ItemExtensionArray.size() ? m_ItemExtensionArray[table].Find(key) : nullptr;
}

// The first item of this kind with a variant that carries the soul.
template <class Test>
static ItemRows SoulItem(const CGameDatabase& db, uint8_t kind, uint32_t soul, Test fits) {
  for (const TABLE_ITEM_ORG* item : db.m_arSoulItems) {
    // The index comes from the table's data, so it is checked before it chooses an extension
    // table.
    if (item->byClass != kind || item->byExtIndex >= db.m_ItemExtensionArray.size()) continue;
    for (const TABLE_ITEM_EXTENSION& variant : db.m_ItemExtensionArray[item->byExtIndex])
      if (variant.dwEffectID1 == soul && fits(variant)) return {item, &variant};
  }
  return {};
}

ItemRows CGameDatabase::GetItemDataWithItemSoulPtr(uint32_t soul) const {
  return SoulItem(*this, 199, soul, std::mem_fn(&TABLE_ITEM_EXTENSION::isAttributeItemSoul));
}

ItemRows CGameDatabase::GetItemDataWithSkillSoulPtr(uint32_t soul) const {
  return SoulItem(*this, 198, soul, std::mem_fn(&TABLE_ITEM_EXTENSION::isAttributeSkillSoul));
}

std::vector<const TABLE_ITEM_ORG*> CGameDatabase::GetSetItemsByNeedRace(uint8_t race) const {
  std::vector<const TABLE_ITEM_ORG*> items;
  for (const TABLE_ITEM_ORG& item : m_ItemOrgArray)
    if (item.byNeedRace == race) items.push_back(&item);
  return items;
}

uint16_t CGameDatabase::GetPremiumExp(uint32_t premium, uint8_t level) const {
  // Both ends of the level range count, and the first row that fits wins.
  for (const TABLE_PREMIUM_EXP& row : m_PremiumExpList)
    if (row.iID == premium && row.byMinLevel <= level && level <= row.byMaxLevel) return row.sPercent;
  return 0;
}

const TABLE_RANDOM_TIP* CGameDatabase::GetRandomTipPtr() const {
  thread_local engine::Random random;
  // The number drawn is a key, not a position: one that no row has gives none.
  return m_RandomTipArray.Find(static_cast<uint32_t>(random.Below(static_cast<int>(m_RandomTipArray.size()))));
}

ItemRows CGameBase::GetItemData(uint32_t itemId) {
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  return db ? db->GetItemData(itemId) : ItemRows();
}

ItemRows CGameBase::GetItemSoulData(uint32_t soul) {
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  // Takes any variant with this soul, without the isAttributeItemSoul test of
  // GetItemDataWithItemSoulPtr.
  return db ? SoulItem(*db, 199, soul, [](auto&) { return true; }) : ItemRows();
}
