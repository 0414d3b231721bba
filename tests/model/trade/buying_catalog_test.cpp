/*
 * Checks the catalogue from which a buying stall picks its wishes. Tables builds a small database
 * by hand, and a BuyingCatalog made from it is searched by name. The hit then tells which levels
 * it offers, and ItemsAt gives the item ids for a level and grade.
 */
#include "model/trade/buying_catalog.h"

#include <doctest/doctest.h>

#include "data/game_database.h"
#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"

namespace {

using Grade = BuyingCatalog::Grade;
using Ids = std::vector<uint32_t>;

constexpr uint32_t kSword = 110010000;
constexpr uint8_t kSwordVariants = 3;

struct Tables {
  CGameDatabase db;

  void Item(uint32_t id, const std::string& name) {
    TABLE_ITEM_ORG row;
    row.dwID = id;
    row.szName = name;
    row.byExtIndex = kSwordVariants;
    db.m_ItemOrgArray.Put(id, std::move(row));
  }
  void Wanted(uint32_t itemId, int32_t level, int32_t type) {
    // The row count serves as the next free key, so equal wishes can be stored twice.
    const auto index = uint32_t(db.m_ItemBuyMerchantItemArray.size());
    db.m_ItemBuyMerchantItemArray.Put(
        index, {.iItemBaseID = itemId, .iSourceID = itemId, .iSourceUpgradeGrade = level, .iSourcePropertyType = type});
  }
  // The row goes into the extension table that the sword's byExtIndex names. Fire damage of 0
  // makes a plain upgrade.
  void SwordUpgrade(uint32_t key, uint16_t fire) {
    db.m_ItemExtensionArray[kSwordVariants].Put(
        key, {.dwID = key, .ItemOrgID = kSword, .bItemType = 5, .byDamageFire = fire});
  }
};

}  // namespace

TEST_CASE("A buying stall's search lists the names that begin with the text first, and at most forty") {
  Tables tables;
  // All 50 names contain "ring", but just the last begins with it once its blanks are trimmed. It
  // moves to the front, and 39 earrings fill up the forty.
  for (uint32_t i = 1; i <= 50; ++i) {
    tables.Item(i * 1000, i == 50 ? " ring of Ash " : fmt::format("Earring {}", i));
    tables.Wanted(i * 1000, 0, 0);
  }
  const auto hits = BuyingCatalog(&tables.db).Search("RING");
  REQUIRE(hits.size() == 40);
  CHECK(hits[0].Name == "ring of Ash");
  CHECK(hits[1].Name == "Earring 1");
  CHECK(BuyingCatalog(nullptr).Search("ring").empty());
}

TEST_CASE("An item without basic rows offers all its levels, and their plain upgrades") {
  Tables tables;
  tables.Item(kSword, "Sword");
  // The doubled row must yield a single id. The row with type -1 offers nothing, so level 9 is
  // missing below.
  tables.Wanted(kSword + 108, 8, 2);
  tables.Wanted(kSword + 108, 8, 2);
  tables.Wanted(kSword + 207, 7, 3);
  tables.Wanted(kSword + 309, 9, -1);
  tables.SwordUpgrade(7, 0);
  tables.SwordUpgrade(8, 30);
  const BuyingCatalog catalog(&tables.db);
  const auto sword = catalog.Search("sw").at(0);
  CHECK(sword.Levels() == std::vector<int32_t>{7, 8});
  CHECK(catalog.ItemsAt(sword, 8, Grade::Property) == Ids{kSword + 108});
  // The plain upgrade 7 gives kSword + 7. Upgrade 8 has fire damage, so level 8 has no basic item.
  CHECK(catalog.ItemsAt(sword, 7, Grade::Basic) == Ids{kSword + 7});
  CHECK(catalog.ItemsAt(sword, 7, Grade::Property).empty());
  CHECK(catalog.ItemsAt(sword, 8, Grade::Basic).empty());

  // One row of type 1 is enough to end the fallback: levels 7 and 8 disappear.
  tables.Wanted(kSword + 1, 1, 1);
  CHECK(BuyingCatalog(&tables.db).Search("sw").at(0).Levels() == std::vector<int32_t>{1});
}
