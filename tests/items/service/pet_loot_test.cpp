/*
 * Takes the automatic-loot switch through its conditions in one sequence: a familiar alone leaves
 * it off, the loot item turns it on, and so does an auto-loot id worn in the shoulder slot. The
 * steps share static state and the current player, so their order matters.
 */
#include "items/service/pet_loot.h"

#include <doctest/doctest.h>

#include "model/units/player_state.h"
#include "support/game_tables.h"

TEST_CASE("The server collects loot only while the familiar has the right item") {
  GameTables tables(
      {{"ITEM_ORG", R"([{"ItemID":5000,"Kind":170},{"ItemID":6000,"strName":"a week of automatic looting"},
                                      {"ItemID":7000,"Kind":151}])"}},
      {});
  // Ids match by their thousand: 5001 finds row 5000.
  CHECK(QelPetLoot::IsLootItem(5001));
  CHECK(!QelPetLoot::IsAutoLootId(5001));
  CHECK(QelPetLoot::IsAutoLootId(6001));
  CHECK(QelPetLoot::IsAutoLootId(700012999));
  CHECK(!QelPetLoot::IsLootItem(0));

  QelPlayerState& player = QelPlayerState::Current();
  QelItemData& familiar = player.Equipped[QelInventoryLayout::Shoulder];
  familiar.ItemId = 7000;
  CHECK(QelPetLoot::FamiliarInPetSlot(player));
  QelPetLoot::SetAutoLoot(true);
  CHECK(!QelPetLoot::AutoLoot);
  QelPetLoot::SetItem({.ItemId = QelPetLoot::AutoLootItemId});
  QelPetLoot::SetAutoLoot(true);
  CHECK(QelPetLoot::AutoLoot);
  // Swapping in plain loot item 5000 turns the running switch off.
  QelPetLoot::SetItem({.ItemId = 5000});
  CHECK(!QelPetLoot::AutoLoot);

  familiar.ItemId = 700012005;  // worn itself
  QelPetLoot::SetAutoLoot(true);
  CHECK(QelPetLoot::AutoLoot);
  QelPetLoot::Clear();
  CHECK(!QelPetLoot::AutoLoot);
  familiar = {};
}
