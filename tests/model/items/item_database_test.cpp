/*
 * Checks how an item id is split into a base row and a variant, and what is then read from the
 * joined rows. Resolve finds the base, variant, skill and set; the later tests build resolved
 * items by hand, so naming, upgrade level and repair can be tested without tables. Many cases sit
 * on a limit or leave a row out.
 */
#include "model/items/item_database.h"

#include <doctest/doctest.h>

#include "model/items/item_repair_cost.h"
#include "support/game_tables.h"

TEST_CASE("An id leads to the base item, its variant, the skill it triggers and its set") {
  GameTables tables({
      {"ITEM_ORG",
       R"([{"ItemID":120050000,"strName":"Sword","Ext":7,"ItemIcon":1,"Kind":21,"Delay":115,"Weight":235,"Duration":40},
                       {"ItemID":1120050000,"strName":"Blade","Ext":7,"ItemIcon":2,"Kind":151},
                       {"ItemID":130000000,"strName":"Coin","Ext":200,"Countable":1},
                       {"ItemID":900000123,"strName":"Odd","Ext":7}])"},
      {"ITEM_EXTENSION",
       R"([{"ItemIndex":7000007,"ItemOrg":120050000,"strName":"Old","ItemType":4,"Duration":2,"FireDamage":300,"PoisonR":5},
                             {"ItemIndex":7001007,"ItemOrg":120050000,"ItemIcon":9,"ItemType":5,"DelayPercent":90},
                             {"ItemIndex":7000123}])"},
      {"ITEM_OP", R"([{"ItemID":120050000,"SkillID":500001,"TriggerType":3,"TriggerRate":20}])"},
      {"SET_ITEM", R"([{"SetIndex":120050000,"SetName":"Set"},{"SetIndex":120050007}])"},
  });
  // The last three digits are the variant key, and the rest names the base: 120050007 is base
  // 120050000 with key 7. The variant row is the base's Ext times a million plus the key, here
  // 7000007. For 1120050007 the key becomes 1007 and the row 7001007. A missing variant still
  // resolves to its base, while a missing base makes the item not Ok.
  struct {
    uint32_t id;
    std::string name;
    uint32_t key, icon, skill;
    std::string set;
  } cases[] = {
      {120050007, "Old", 7, 1, 500001, "Set"},    // the icon is that of its base item
      {1120050007, "Blade(+7)", 1007, 9, 0, ""},  // a billion is a thousand keys
      {120050008, "Sword", 8, 1, 500001, "Set"},  // no such variant
      {130000123, "Coin", 123, 0, 0, ""},
      {900000123, "Odd", 0, 0, 0, ""},  // listed under its full id
      {140000001, "", 1, 0, 0, ""},
      {0, "", 0, 0, 0, ""},
  };
  for (const auto& each : cases) {
    CAPTURE(each.id);
    const QelItemResolved item = QelItemDatabase::Resolve(each.id);
    CHECK(item.Ok() == !each.name.empty());
    CHECK(item.DisplayName() == each.name);
    CHECK(item.ExtKey == each.key);
    CHECK(item.IconId() == each.icon);
    CHECK(item.OpSkillId == each.skill);
    // Row 120050007 in the set table has no name, so the name of the base item's set is used.
    CHECK(item.SetName == each.set);
  }
  const QelItemResolved sword = QelItemDatabase::Resolve(120050007);
  CHECK(sword.Basic->SiAttackInterval == 115);
  CHECK(sword.Basic->SiWeight == 235);
  // Base and variant durability add up: 40 + 2.
  CHECK(sword.MaxDurability() == 42);
  // The table says 300, but the value stops at 255.
  CHECK(sword.Ext->ByDamageFire == 255);
  CHECK(sword.Ext->SiRegistPoison == 5);
  // Without a DelayPercent the interval stays at 100 percent, not 0.
  CHECK(sword.Ext->SiAttackIntervalPercentage == 100);
  CHECK(QelItemDatabase::Resolve(1120050007).Ext->SiAttackIntervalPercentage == 90);
  CHECK(QelItemDatabase::IsFamiliar(1120050007));
  CHECK(QelItemDatabase::ClassOf(5) == 0);
  CHECK(QelItemDatabase::Resolve(130000000).IsStackable());
}

TEST_CASE("What an item is called, and how far it is upgraded") {
  // Names and headers are trimmed, and a unique item shows its header alone. A header that already
  // contains the name, whatever the case, is not joined to it again. A plus written in the text
  // wins over the id: Sword(+3) with id 7 stays at 3, and the unreadable (+x) is passed over for
  // (+12). An empty name stays empty even at plus 7.
  struct {
    std::string_view name, header;
    uint8_t type;
    uint32_t id;
    std::string shown;
    int32_t plus;
  } cases[] = {
      {" Sword ", " Fine ", QelItemAttrib::Unique, 7, "Fine", 0},
      {"Sword", "Dark", QelItemAttrib::Reverse, 31, "Dark Sword", 1},
      {"Sword", "dark SWORD", 12, 30, "dark SWORD", 0},
      {"Sword", "UPGRADE", QelItemAttrib::Upgrade, 1010, "Sword(+10)", 10},
      {"Sword", "(+x) (+12)", QelItemAttrib::Magic, 0, "Sword(+12)", 12},
      {"Sword(+3)", "(+)", QelItemAttrib::Upgrade, 7, "Sword(+3)", 3},
      {"Sword", "", QelItemAttrib::Upgrade, 2000, "Sword", 0},
      {"", "", QelItemAttrib::Upgrade, 7, "", 7},
  };
  for (const auto& each : cases) {
    CAPTURE(each.shown);
    QelItemResolved item{.Basic = QelItemBasic{.SzName = each.name},
                         .Ext = QelItemExt{.DwID = each.id, .SzHeader = each.header, .ByMagicOrRare = each.type}};
    CHECK(item.DisplayName() == each.shown);
    CHECK(item.ResolvePlus() == each.plus);
  }
}

TEST_CASE("Repairs cost by price and wear") {
  // Full wear costs a tenth of the price, 1000 of 10000, and half wear 500. Durability left is
  // held between 0 and the maximum, so -5 costs as much as 0 and 101 costs nothing. A maximum of 1
  // is free even when used up.
  struct {
    int32_t price, durability, left;
    uint32_t cost;
  } cases[] = {{10000, 100, 50, 500}, {10000, 100, -5, 1000}, {10000, 100, 100, 0},
               {10000, 100, 101, 0},  {10000, 1, 0, 0},       {0, 100, 0, 0}};
  for (const auto& each : cases)
    CHECK(QelItemRepairCost::Calculate(each.price, each.durability, each.left) == each.cost);

  // The two maxima count together: 1 + 1 passes, though a maximum of 1 costs nothing to repair
  // above.
  QelItemResolved item{.Basic = QelItemBasic{.SiMaxDurability = 1}, .Ext = QelItemExt{.SiMaxDurability = 1}};
  CHECK(QelItemRepairCost::CanRepair(item));
  // This sale type rules out repair whatever the durability.
  item.Basic->ISaleType = 2;
  CHECK(!QelItemRepairCost::CanRepair(item));
}
