/*
 * Checks where an item is worn, which costume kind it belongs to and whether a player may wear it.
 * Slot choice and hand clearing work as a pair: the first picks a slot from what is worn, the
 * second names the other hand's slot to empty. The wearing test uses its own player and listens to
 * the message bus for the reason of a refusal.
 */
#include <doctest/doctest.h>

#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "model/items/item_wear_check.h"
#include "model/units/player_state.h"
#include "support/game_tables.h"

using namespace QelItemSlotMap;

TEST_CASE("An item goes where its kind is worn, first where there is room") {
  // Slot 3 in the table takes both hands from the right, slot 4 both from the left. Slot numbers 6
  // and 8 below are the right and left hand.
  constexpr uint32_t kEither = 1000, kBothRight = 2000, kBothLeft = 3000;
  GameTables tables({{"ITEM_ORG", R"([{"ItemID":1000,"Slot":0},{"ItemID":2000,"Slot":3},{"ItemID":3000,"Slot":4}])"}},
                    {});
  // clears is the slot to empty, or -1 for none. A one-hand item goes to the free hand, but with a
  // two-handed item in 6 it replaces that one, since 8 is not really free. A left-hand item must
  // go to 8, so the two-handed item in 6 is cleared. When both earring places are taken, the first
  // is used again.
  struct {
    uint8_t attach;
    std::vector<std::pair<int, uint32_t>> worn;
    int slot, clears;
  } cases[] = {
      {ItemSlot1HEitherHand, {}, 6, -1},
      {ItemSlot1HEitherHand, {{6, kEither}}, 8, -1},
      {ItemSlot1HEitherHand, {{6, kBothRight}}, 6, -1},
      {ItemSlot1HEitherHand, {{6, kEither}, {8, kBothLeft}}, 6, 8},
      {ItemSlot1HLeftHand, {{6, kBothRight}}, 8, 6},
      {ItemSlot1HLeftHand, {{6, kEither}}, 8, -1},
      {ItemSlot2HRightHand, {{8, kEither}}, 6, 8},
      {ItemSlotEarring, {{0, kEither}}, 2, -1},
      {ItemSlotEarring, {{0, kEither}, {2, kEither}}, 0, -1},
      {ItemSlotRing, {{11, kEither}}, 9, -1},
      {ItemSlotPetScroll, {}, 5, -1},
      {ItemSlotInventory, {}, -1, -1},
  };
  for (const auto& each : cases) {
    CAPTURE(each.attach);
    std::array<QelItemData, 14> worn;
    // The id is enough: whether a worn item needs both hands is looked up in the table.
    for (auto [slot, id] : each.worn) worn[slot].ItemId = id;
    const int slot = ResolveEquipSlot(each.attach, worn);
    CHECK(slot == each.slot);
    // The worn items are passed as they were before the new item goes on.
    CHECK(OppositeHandToClear(each.attach, slot, worn) == each.clears);
    CHECK(CanPlaceInEquipSlot(each.attach, slot) == (slot >= 0));
  }
  CHECK(CanPlaceInEquipSlot(ItemSlotRing, 11));
  CHECK(!CanPlaceInEquipSlot(ItemSlotRing, 2));

  std::array<QelItemData, 11> costumes;
  CHECK(ResolveCospIndex(ItemSlotBag, costumes) == CospArrBag1);
  // With the first bag place taken, the next bag goes to the second.
  costumes[CospArrBag1].ItemId = 1;
  CHECK(ResolveCospIndex(ItemSlotBag, costumes) == CospArrBag2);
  CHECK(ResolveCospIndex(ItemSlotCosprePants, costumes) == -1);
  CHECK(OpcVisualSlot(5, 6, costumes) == CospArrTalisman);
  CHECK(OpcVisualSlot(5, 8, costumes) == -1);
}

TEST_CASE("Costumes without an attach point are known by their model or name") {
  // The guess applies to attach point 15; Fairy Wing keeps its 112 despite the name. A coupon for
  // wings is not taken for wings. Model numbers decide by range, with 90045999 inside and 90046000
  // outside, and the talisman is known by its Turkish name too.
  struct {
    std::string_view name;
    uint32_t resrc;
    uint8_t attach, told;
  } cases[] = {
      {"Angel Wings", 0, 15, ItemSlotCospreWings},
      {"Wings Coupon", 0, 15, 15},
      {"Thing", 90045999, 15, ItemSlotCospreWings},
      {"Thing", 90046000, 15, 15},
      {"Thing", 50860099, 15, ItemSlotCosprePathosGloves},
      {"Buz Tılsımı", 0, 15, ItemSlotCospreTalisman},
      {"Fairy Wing", 0, 112, 112},
  };
  for (const auto& each : cases) {
    CAPTURE(each.name);
    const QelItemBasic basic{.SzName = each.name, .DwIDResrc = each.resrc, .ByAttachPoint = each.attach};
    CHECK(InferVisualAttach({.Basic = basic}) == each.told);
  }
}

TEST_CASE("Who may wear an item, and what the others are told") {
  std::string told;
  auto token = QelMsgBus::OnMsgOutput.Listen([&](const QelMsgBus::Line& line) { told = line.Text; });
  QelPlayerState player;
  player.Race = 12;
  player.ClassId = 206;
  player.Level = 25;
  player.Str = 60;
  player.StrItem = 5;
  // The first row passes exactly at its limits: level 30 - 5 = 25, and strength 60 + 5 = 65 with
  // the item bonus. One more of either is refused. With class 150 and level 90 both wrong, the
  // specialty is the reason heard.
  struct {
    QelItemBasic basic;
    QelItemExt ext;
    std::string_view refusal;
  } cases[] = {
      {{.ByNeedRace = 5, .ByNeedClass = 1, .CNeedLevel = 30, .ByNeedStrength = 65}, {.SiNeedLevel = -5}, ""},
      {{.ByNeedRace = 11}, {}, "race."},
      {{.ByNeedClass = 2}, {}, "specialty."},
      {{.ByNeedClass = 5}, {}, "specialty."},
      {{.ByNeedClass = 150, .CNeedLevel = 90}, {}, "specialty."},
      {{.CNeedLevel = 25}, {.SiNeedLevel = 1}, "level is too low"},
      {{.ByNeedStrength = 66}, {}, "Strength stat points."},
  };
  for (const auto& each : cases) {
    CAPTURE(each.refusal);
    told.clear();
    const QelItemResolved item{.Basic = each.basic, .Ext = each.ext};
    CHECK(QelItemWearCheck::CanEquip(item, player, true) == each.refusal.empty());
    CHECK(told.ends_with(each.refusal));
    // Every text ends with an empty string, so this check is what proves that an allowed item
    // gives no message.
    CHECK(told.empty() == each.refusal.empty());
  }
  // An item without a base row is refused.
  CHECK(!QelItemWearCheck::CanEquip({}, player, true));
  CHECK(QelItemWearCheck::MeetsClass(105, 1));
  CHECK(QelItemWearCheck::MeetsClass(207, 7));
  CHECK(!QelItemWearCheck::MeetsClass(108, 7));
}
