/*
 * Reads the bodies of chests, bag changes, item moves, crafts, shops and storages. In many of them
 * the first byte decides which fields follow, and some layouts can be told apart only by their
 * length or by what the bag holds. Bodies that end early show what is kept: complete entries stay,
 * a broken one is dropped, and a field that never came has its default.
 */
#include "net/records/item_change_records.h"
#include "net/records/item_upgrade_packet.h"
#include "net/records/loot_records.h"
#include "net/records/npc_trade_records.h"
#include "net/records/vip_warehouse_packet.h"
#include "net/records/warehouse_packet.h"
#include "support/record_bytes.h"

namespace {

// An item record with nothing but its id set; zeros fill it to the fixed size.
std::string Item(std::string_view idHex) { return std::string(idHex) + Zeros(QelItemData::FixedSize - 4); }

}  // namespace

TEST_CASE("what lies in a chest, in each of the three layouts") {
  const std::string sword = "a1000000 01000000 02000000 0300 04000000 05000000";
  // Result, chest 9, type 7 and two entries, each a slot number followed by the item. Slot 8 lies
  // outside the chest, so one item is visible.
  const auto now = Body("01 09000000 07 02 03" + sword + "08" + sword);  // the second has no slot
  const auto chest = QelBundleOpenPacket::Read(now);
  // Read leaves the position of the body where it was.
  CHECK(now.ReadPos() == 0);
  CHECK(chest.BundleType == 7);
  CHECK(chest.VisibleCount() == 1);
  CHECK(chest.Items[3].Price == 5);
  CHECK(ThereAndBack<QelBundleOpenPacket>("01 09000000 07 01 03" + sword).Items[3].CountInt == 2);

  // With one item this form has 29 bytes and the form with the type byte 30; nothing else sets
  // them apart.
  const auto withoutType = QelBundleOpenPacket::Read(Body("01 09000000 01 03" + sword));
  CHECK(withoutType.Items[3].ItemId == 0xA1);
  // The oldest form has no slots, prices or item count: id and 16-bit count alternate to the end,
  // and an item's place is its position in that row.
  const auto older = QelBundleOpenPacket::Read(Body("01000000 01 a1000000 0200 a2000000 0300"));
  CHECK(older.Ok == 1);
  CHECK(older.Items[1].CountInt == 3);

  // The 40 characters are 18 of the item's 22 bytes; the price is missing, so the second item is
  // dropped and the first stays.
  CHECK(QelBundleOpenPacket::Read(Body("01 09000000 07 02 03" + sword + "04" + sword.substr(0, 40))).VisibleCount() ==
        1);
  CHECK(QelBundleOpenPacket::Read(Body("02")).Ok == 2);
  CHECK(QelBundleOpenPacket::Read(Body("")).VisibleCount() == 0);

  CHECK(ThereAndBack<QelItemDropPacket>("0500 09000000 01 0000003f").Scale == 0.5f);
  // Without the last four bytes the scale is 1, not 0, which would make the drop vanish.
  CHECK(Body("0500 09000000").Get<QelItemDropPacket>().Scale == 1);
}

TEST_CASE("what came of taking something from a chest") {
  // The first byte picks the form: 1 carries the whole item, 2 gold, 3 the name of a party member,
  // 8 the chest alone and 4 nothing.
  const auto taken = ThereAndBack<QelItemGetPacket>(
      "01 09000000 03 a1000000 01000000 a0860100 0200 03000000 04 0500000000000000 06000000 0700");
  // The body says 100000; Count() limits it to the largest signed 16-bit number.
  CHECK(taken.Count() == 32767);
  CHECK(taken.SlotId() == 7);
  CHECK(ThereAndBack<QelItemGetPacket>("02 09000000 03 a1000000 06000000 0700").Gold() == 6);
  CHECK(ThereAndBack<QelItemGetPacket>("03 09000000 a1000000 0200 426f 0700").PartyName == "Bo");
  CHECK(Body("03 09000000 a1000000 0200 426f").Get<QelItemGetPacket>().SlotId() == 0);
  CHECK(ThereAndBack<QelItemGetPacket>("04").BundleId == 0);
  CHECK(ThereAndBack<QelItemGetPacket>("08 09000000").BundleId == 9);
}

TEST_CASE("changed slots, moves and a bag in order") {
  // Stands for a bag in which just the slots with index 1 hold something.
  const auto occupied = [](uint8_t, uint8_t index) { return index == 1; };
  const std::string entry =
      "01 02 a1000000 03000000 01 04000000 0500 00000000 06000000 0100 0200 0300 0400 0500 07 0800000000000000";
  const auto changed = ThereAndBack<QelItemCountChangeEntry>(entry);
  CHECK(changed.NewItem);
  CHECK(changed.Item.Count == 3);
  CHECK(changed.Item.Durability == 4);

  // Item 0 for an occupied slot takes 6 bytes and empties it. For a free slot 15 more follow and
  // there is nothing to report. A wrong answer from occupied would therefore put the next entry 15
  // bytes off.
  QelByteBuffer several = Body("01 01 00000000 01 02 00000000" + Zeros(15) + entry);
  const auto emptied = QelItemCountChangeEntry::Read(several, occupied);
  REQUIRE(emptied);
  CHECK(emptied->Item.IsEmpty());
  CHECK_FALSE(QelItemCountChangeEntry::Read(several, occupied));
  CHECK(QelItemCountChangeEntry::Read(several, occupied)->ItemId == 0xA1);

  const std::string stats =
      "01000000 02000000 409c0000 04000000 0000003f 0000003f" + Zeros(28 + 32 + 20 + 24) + "05000000 01";
  const auto moved = ThereAndBack<QelItemMoveResult>("01 01" + stats);
  CHECK(moved.HasStats);
  // Hex 9c40 is 40000, which Attack() limits to 32767.
  CHECK(moved.Attack() == 32767);
  CHECK(moved.WeightMax() == 5);
  // One byte is missing at the very end, and the stats are given up as a whole.
  CHECK_FALSE(Body("01 01" + stats.substr(0, stats.size() - 2)).Get<QelItemMoveResult>().HasStats);

  // The 40 zeros are one byte short of a second record of 41. The bag still gets its 28 places,
  // the rest of them empty.
  const auto arranged = Body("02 01" + Item("a1000000") + Zeros(40)).Get<QelItemMoveResult>();
  REQUIRE(arranged.Arranged.size() == 28);
  CHECK(arranged.Arranged[0].ItemId == 0xA1);
  CHECK(ThereAndBack<QelItemMoveResult>("02 00").Arranged.empty());
}

TEST_CASE("the answers of the crafts") {
  const auto upgraded = ThereAndBack<QelItemUpgradePacket>("02 01 01 a1000000 03 a2000000 ff");
  REQUIRE(upgraded.Items.size() == 2);
  // The position is a signed byte, so ff reads as -1.
  CHECK(upgraded.Items[1].BagPos == -1);
  CHECK(ThereAndBack<QelItemUpgradePacket>("03 03 01 0500 06000000").ReqCoins == 6);
  CHECK(ThereAndBack<QelItemUpgradePacket>("01 0500").NpcSid == 5);
  CHECK(ThereAndBack<QelItemUpgradePacket>("04 01").Result == 1);
  CHECK(ThereAndBack<QelItemUpgradePacket>("05 06 07000000").ReqCoins == 7);
  // The second piece breaks off after one byte and is left out.
  CHECK(Body("08 01 ffff a1000000 0100 0200 03000000 a2").Get<QelItemUpgradePacket>().PieceList.size() == 1);
  CHECK(ThereAndBack<QelItemUpgradePacket>("0b 01 a1000000").MixItemId == 0xA1);
  const auto crashed = ThereAndBack<QelItemUpgradePacket>("0d 0100 a1000000 02 0100 a2000000 03 04000000");
  CHECK(crashed.CrashItems.at(0).Count == 4);
  // Hex 012c is 300. It is limited to 255; cutting it to its low byte would give 44, a different
  // result.
  CHECK(Body("0d 2c01").Get<QelItemUpgradePacket>().Result == 255);
  CHECK(Body("").Get<QelItemUpgradePacket>().Items.empty());
}

TEST_CASE("a shop and its answers") {
  const auto shop =
      Body("0100 01 02 a1000000 03000000 0400 05 0600000000000000 07000000 08000000 00").Get<QelTradeNpcPacket>();
  CHECK(shop.Items.at(0).BuyPrice == 3);
  CHECK(shop.Inventory[0].RepairPrice == 8);
  // The single byte left over is no complete price, so the second place of the bag has none.
  CHECK(shop.Inventory[1].SellPrice == 0);

  const auto sold = Body("01 02 0a000000 05000000" + Zeros(11) + "07000000").Get<QelItemTradeResultPacket>();
  CHECK(sold.InventoryGold() == 10);
  CHECK(sold.BagPrices[0] == 7);
  // A success may come without amounts, and HasInventoryGold tells that apart from a gold of 0.
  CHECK_FALSE(Body("01").Get<QelItemTradeResultPacket>().HasInventoryGold);
  // After a 0 the next byte is the code, or 1 if it is missing. A first byte that is neither 0 nor
  // 1 is the code itself: 09 gives 9.
  for (const auto& [hex, code] : {std::pair{"00", 1}, {"00 07", 7}, {"09", 9}, {"", 0}}) {
    const auto refused = Body(hex).Get<QelItemTradeResultPacket>();
    CHECK_FALSE(refused.Success);
    CHECK(refused.ErrorCode == code);
  }
}

TEST_CASE("storages give each item its cell") {
  const std::string items = "0200 02" + Item("a1000000") + "c0" + Item("a2000000");  // cell 192 is none
  const auto warehouse = Body("01 01 05000000" + items).Get<QelWarehousePacket>();
  // The list has all its cells whatever was sent, so an item's index is its cell. That also holds
  // for the body without items below, but not for the answer to opcode 3.
  REQUIRE(warehouse.Items.size() == QelWarehousePacket::MaxSlots);
  CHECK(warehouse.InnCoins == 5);
  CHECK(warehouse.Items[2].Data.ItemId == 0xA1);
  CHECK(ThereAndBack<QelWarehousePacket>("01 01 05000000 0100 02" + Item("a1000000")).Items[2].ItemId == 0xA1);
  CHECK(Body("01 01").Get<QelWarehousePacket>().Items.size() == QelWarehousePacket::MaxSlots);
  CHECK(ThereAndBack<QelWarehousePacket>("03 02").Items.empty());
  CHECK(ThereAndBack<QelWarehousePacket>("10").Result == 0);

  const auto vip = ThereAndBack<QelVipWarehousePacket>("01 01 01 00000000 0100 2f" + Item("a1000000"));
  CHECK_FALSE(vip.HasKey);
  // Hex 2f is cell 47.
  CHECK(vip.Items.at(47).ItemId == 0xA1);
  CHECK(ThereAndBack<QelVipWarehousePacket>("06 01 00 05000000").HasKey);
  CHECK(ThereAndBack<QelVipWarehousePacket>("0b 02 03").PasswordFailCount == 3);
  CHECK(QelVipKeys::DaysFor(998019000) == 7);
  CHECK_FALSE(QelVipKeys::IsVipKey(1));
}
