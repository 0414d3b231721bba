/*
 * Checks the messages by which other players, units of the server and zone changes reach the
 * client, and the description of a warp. Player builds the long body of another player from the
 * parts that differ between cases. How a part goes on depends on values before it, such as the
 * suit or the clan's id, so one wrong length shifts whatever follows. The zone test replaces a
 * global function and puts it back; the warp test starts from a table row instead of bytes.
 */
#include "data/rows/zone_rows.h"
#include "net/records/npc_info_packet.h"
#include "net/records/user_info_packet.h"
#include "net/records/zone_records.h"
#include "support/record_bytes.h"

namespace {

// Another player in parts: what a clan, a war suit and a stall put in between.
std::string Player(std::string suitAndRace, std::string clan, std::string looks, std::string stall) {
  // The two values lie apart in the message: of 020e the suit 02 is the very first byte, while the
  // race 0e comes behind the level.
  const std::string suit = suitAndRace.substr(0, 2), race = suitAndRace.substr(2);
  return suit + "0600 01 01000000 0200 426f 01 02" + clan +              // "Bo"
         "01 02 0300 332211ff 04 0500" +                                 // cape, own symbol
         "3c" + race + "cf00 0000803f 00000040 00004040 01 020304 05" +  // level, race, class 207, place, face, hair
         "01 06000000 02 01 01 01 03 00 0000003f 01 07" +  // stands, seeks a party, leads one, invisible, faces 0.5
         "0100 54 11121314 2c01 d4fe" +                    // tag "T", rank symbols 300 and -300
         looks + stall + "ffff 01 00 01 0f 1000 01";
}

// With a clan id of 0 a single byte follows instead of name and ranks. An ff where the stall's
// state belongs means that nothing more of the stall comes.
constexpr auto kNoClan = "0000 00";
constexpr auto kNoStall = "ff";

}  // namespace

TEST_CASE("another player comes into view") {
  // Sixteen slots. A filled one takes eight bytes, an empty one just the four of its id, so these
  // are 1 + 7 + 1 + 6 + 1, and Zeros(4 * 16) is a player who wears nothing.
  const std::string looks =
      "01000000 0a000000" + Zeros(4 * 7) + "02000000 0b000000" + Zeros(4 * 6) + "03000000 0c000000";
  const auto bo = ThereAndBack<QelUserInfoPacket>(Player("0002", "0900 03 0800 0200 4b4c 03 04 0600 05", looks,
                                                         "00 01 01 02 a1000000 03 0a000000 0100 0200 0300 0400 0500"));
  CHECK(bo.Name == "Bo");
  CHECK(bo.TovriksName == "KL");
  CHECK(bo.CapeR() == 0x33);
  CHECK(bo.Y == 2);
  CHECK(bo.Yaw == 0.5f);
  // Sent as 300 and -300, both are clamped to the range of a signed byte.
  CHECK(bo.TovriksRankNational() == 127);
  CHECK(bo.PersonalRank() == -128);
  CHECK(bo.MerchantPremium);
  REQUIRE(bo.MerchantItems.size() == 1);
  CHECK(bo.MerchantItems[0].Price == 10);
  CHECK(bo.RebirthLevel == 15);

  const auto worn = bo.ToEquippedSlots();
  CHECK(worn[QelInventoryLayout::Upper].Durability == 10);
  // The callback sends each costume to slot 4, so items 2 and 3 clash there.
  const auto costumes = bo.ToCospreSlots([](uint32_t, int, const auto&) { return 4; });
  CHECK(costumes[4].ItemId == 2);  // the first that goes there

  const auto alone = ThereAndBack<QelUserInfoPacket>(Player("0002", kNoClan, Zeros(4 * 16), "01 00"));
  CHECK(alone.TovriksName == "");
  CHECK(alone.MerchantState == 1);
}

TEST_CASE("a war suit covers what is worn") {
  // With a suit on, the first six slots aren't sent: ten come, and the first of them lands in slot
  // 6. Slots 0 to 4 are filled from the suit in steps of 1000, from 246001001 to 246005001, and
  // slot 5 stays empty.
  const std::string looks = "07000000 01000000" + Zeros(4 * 9);
  const auto suited = ThereAndBack<QelUserInfoPacket>(Player("0202", kNoClan, looks, kNoStall));
  CHECK(suited.VisualEquips[0].ItemId == 246001001);
  CHECK(suited.VisualEquips[4].ItemId == 246005001);
  CHECK(suited.VisualEquips[5].Count == 0);
  CHECK(suited.VisualEquips[6].ItemId == 7);
  // For race 0e the fifth piece has no item, but its Count remains 1.
  const auto tooSmall = ThereAndBack<QelUserInfoPacket>(Player("020e", kNoClan, looks, kNoStall));
  CHECK(tooSmall.VisualEquips[4].ItemId == 0);
  CHECK(tooSmall.VisualEquips[4].Count == 1);

  // Class and suit together give the item. Classes 213 and 200 and suit 6 have none, which is 0
  // and not another class's piece.
  for (const auto& [classId, suit, item] : {std::tuple{101, 1, 205001001u},
                                            {206, 3, 507001001u},
                                            {212, 5, 213001001u},
                                            {110, 4, 268001001u},
                                            {213, 1, 0u},
                                            {200, 1, 0u},
                                            {101, 6, 0u}})
    CHECK(QelUserInfoPacket::WarSuitItemId(classId, suit) == item);
}

TEST_CASE("units of the server come into view and move") {
  // The byte between start and the scale decides about extra parts: with 40 two names follow the
  // scale, with 9b two 16-bit numbers come before the direction. The direction is sent halved, 2d
  // being 45 for 90 degrees, which lets a full turn fit in a byte.
  const std::string start = "2a00 01 e803 d007 01", middle = "01 3c 0000803f 00000040 00004040 01 02";
  const auto wolf = ThereAndBack<QelNpcInfoPacket>(start + "00 6400" + middle + "2d 01 02");
  CHECK(wolf.ProtoId == 1000);
  CHECK(wolf.ScaleId == 100);
  CHECK(wolf.Direction == 90);
  CHECK(wolf.ActionType == 2);
  CHECK(ThereAndBack<QelNpcInfoPacket>(start + "40 6400 0100 41 0100 42" + middle + "2d 01 02").SpecialName == "B");
  CHECK(ThereAndBack<QelNpcInfoPacket>(start + "9b 6400" + middle + "0300 0900 2d 01 02").ClanId == 9);

  // The last float is a speed of 3.5. If the message ends there, the unit counts as stopping:
  // Speed is 0 and IsTarget true by default, while HasTargetFlag says that no flag came.
  const std::string step = "2a00 0000803f 00000040 00004040 00006040";
  const auto stops = Body(step).Get<QelNpcMovePacket>();
  CHECK(stops.Speed == 0);
  CHECK(stops.IsTarget);
  CHECK_FALSE(stops.HasTargetFlag);
  const auto runs = ThereAndBack<QelNpcMovePacket>(step + "02 00");
  CHECK(runs.Speed == 3.5f);
  CHECK_FALSE(runs.IsTarget);
}

TEST_CASE("a change of zone, with or without a look") {
  // For this test look 7 alone has a map. CHECK goes on after a failure, so the end is reached,
  // where the old function is put back.
  const auto before = std::exchange(ZoneLookHasMap, [](int32_t look) { return look == 7; });
  const std::string place = "15 02000000 0000803f 00000040 00004040";
  const auto looks = [&](const std::string& rest) {
    return Body(place + rest).Get<QelZoneChangeTeleportPacket>().ZoneLookId;
  };
  CHECK(looks("") == 0);
  // One byte is too few for a look and is ignored; two or four bytes are read.
  CHECK(looks("01 07") == 0);
  CHECK(looks("01 0700") == 7);
  CHECK(looks("01 0800") == 0);  // no such map
  const auto change = ThereAndBack<QelZoneChangeTeleportPacket>(place + "01 07000000");
  CHECK(change.ZoneId == 21);
  CHECK(change.Channel == 2);
  CHECK(change.Z == 3);
  CHECK(change.OldVictory == 1);
  CHECK(change.ZoneLookId == 7);
  ZoneLookHasMap = before;
}

TEST_CASE("a warp's destination is described by the table") {
  const TABLE_WARP_LIST row{.sWarpID = 21203, .bMinLevel = 10, .iReqCoins = 5, .strWarpDescription = "By the sea"};
  const auto known = QelWarpInfo::From(21203, &row);
  CHECK(known.Found);
  CHECK(known.Name == "Warp #21203");  // the table leaves it empty
  CHECK(known.Agreement == "By the sea");
  // The row gives no zone. It is the warp's number without the last three digits: 21203 / 1000 =
  // 21.
  CHECK(known.Zone == 21);
  CHECK(known.NeedLevel == 10);
  CHECK_FALSE(QelWarpInfo::From(77, nullptr).Found);
}
