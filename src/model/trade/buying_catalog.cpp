/*
 * Groups the buying merchant's rows by base item, finds these groups by name and gives the item
 * ids for a level and grade. One shared catalogue is rebuilt when the database or the server id
 * changes. Search hands out copies, which outlast a rebuild, but the plain upgrade is read from
 * the database at the time of the call, so that database must still be loaded.
 */
#include "model/trade/buying_catalog.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "model/items/item_database.h"

namespace {

using Grade = BuyingCatalog::Grade;

// Indexed by the row's property type: 0 and 1 are basic, 2 is property and 3 is reverse.
// AddVariant drops rows of other types, so a new type needs an entry here.
constexpr Grade kGradeOfType[] = {Grade::Basic, Grade::Basic, Grade::Property, Grade::Reverse};

void AddVariant(BuyingCatalog::OrgEntry& entry, const TABLE_ITEM_BUY_MERCHANT& row) {
  if (size_t(row.iSourcePropertyType) >= std::size(kGradeOfType)) return;
  // The grade isn't compared: of two rows with the same item and level, the first decides it.
  const auto same = [&](auto& known) {
    return known.ItemId == row.iSourceID && known.Level == row.iSourceUpgradeGrade;
  };
  if (std::ranges::none_of(entry.Items, same))
    entry.Items.push_back({row.iSourceID, row.iSourceUpgradeGrade, kGradeOfType[row.iSourcePropertyType]});
}

bool HasElement(const TABLE_ITEM_EXTENSION& row) {
  return row.byDamageFire || row.byDamageIce || row.byDamageThuner || row.byDamagePoison || row.byStillHP ||
         row.byDamageMP;
}

uint32_t ComposeId(uint32_t baseId, uint32_t key) {
  // Base 120010000 with key 2005 gives 120010005 plus 2000000000, so 2120010005: the key's last
  // three digits replace those of the base, and its thousands count billions.
  return baseId / 1000 * 1000 + key % 1000 + key / 1000 * 1'000'000'000;
}

}  // namespace

const BuyingCatalog& BuyingCatalog::Current() {
  static BuyingCatalog catalog(nullptr);
  static int folder = -1;
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  const int folderNow = QelGameDatabaseLoader::ServerId();
  // The server id is compared too, since the pointer alone wouldn't show a reload at the same
  // address. The exchange stands first so that the new id is stored whatever the pointer says.
  if (std::exchange(folder, folderNow) != folderNow || db != catalog._db) catalog = BuyingCatalog(db);
  return catalog;
}

BuyingCatalog::BuyingCatalog(const CGameDatabase* db) : _db(db) {
  if (!db) return;
  std::map<uint32_t, OrgEntry> byBase;
  for (const TABLE_ITEM_BUY_MERCHANT& row : db->m_ItemBuyMerchantItemArray) {
    const TABLE_ITEM_ORG* base = db->m_ItemOrgArray.Find(row.iItemBaseID);
    // An id such as 120010005 that has no row of its own falls back to 120010000.
    if (!base) base = db->m_ItemOrgArray.Find(row.iItemBaseID / 1000 * 1000);
    // Has to come before the map is indexed, which would otherwise create an entry without a name.
    if (row.iSourceID == 0 || !base || Blank(base->szName)) continue;
    OrgEntry& entry = byBase[base->dwID];
    if (entry.Name.empty()) entry = {.BaseId = base->dwID, .Name = Trim(base->szName)};
    AddVariant(entry, row);
  }
  for (auto& [id, entry] : byBase) _entries.push_back(std::move(entry));
  // The map delivers ascending ids, and the stable sort keeps that order among equal names.
  std::ranges::stable_sort(_entries, [](auto& a, auto& b) { return CompareFold(a.Name, b.Name) < 0; });
}

std::vector<BuyingCatalog::OrgEntry> BuyingCatalog::Search(std::string_view query) const {
  std::vector<OrgEntry> hits;
  // For "sword" the first pass finds "Sword of Fire" and the second "Long Sword". No entry fits
  // both passes, and they share the limit of 40.
  for (const bool atStart : {true, false})
    for (const OrgEntry& entry : _entries) {
      if (hits.size() == kMostHits) return hits;
      const size_t at = FindFold(entry.Name, query);
      if (at != std::string::npos && (at == 0) == atStart) hits.push_back(entry);
    }
  return hits;
}

std::vector<int32_t> BuyingCatalog::OrgEntry::Levels() const {
  // Empty for an entry without variants, which arises when its rows all had types outside the
  // grade list.
  const bool hasBasic = std::ranges::count(Items, Grade::Basic, &Variant::Type) > 0;
  std::set<int32_t> levels;
  for (const Variant& variant : Items)
    if (!hasBasic || variant.Type == Grade::Basic) levels.insert(variant.Level);
  return {levels.begin(), levels.end()};
}

std::vector<uint32_t> BuyingCatalog::ItemsAt(const OrgEntry& entry, int32_t level, Grade grade) const {
  std::vector<uint32_t> ids;
  for (const Variant& variant : entry.Items)
    if (variant.Level == level && variant.Type == grade && ids.size() < kMostItems) ids.push_back(variant.ItemId);
  // Listed ids win; the upgrade is worked out only for the basic grade and only when nothing is
  // listed.
  if (!ids.empty() || grade != Grade::Basic) return ids;
  if (const auto plain = PlainUpgrade(entry.BaseId, level)) ids.push_back(*plain);
  return ids;
}

std::optional<uint32_t> BuyingCatalog::PlainUpgrade(uint32_t baseId, int32_t level) const {
  const TABLE_ITEM_ORG* base = _db ? _db->m_ItemOrgArray.Find(baseId) : nullptr;
  const TABLE_ITEM_EXTENSION* row = base ? _db->GetItemExtensionPtr(base->byExtIndex, uint32_t(level)) : nullptr;
  // Extension rows are found by group and level, so the row may belong to another item; one with
  // an element isn't plain either.
  if (!row || row->ItemOrgID != baseId || HasElement(*row)) return std::nullopt;
  if (row->bItemType != QelItemAttrib::General && row->bItemType != QelItemAttrib::Upgrade) return std::nullopt;
  return ComposeId(baseId, row->dwID);
}
