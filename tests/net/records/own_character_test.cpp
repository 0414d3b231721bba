/*
 * Reads what the server tells about the own character: the large record at entry, then changes of
 * level, points, experience, loyalty and hit points, and the state of a target. MyInfo builds the
 * large record with marked items at chosen places, so that a field of the wrong width would shift
 * them. The level change compares its socket id with the shared QelPlayerState::Current(), which
 * the case sets and puts back. Optional tails are kept whole or not at all.
 */
#include "model/units/player_state.h"
#include "net/records/my_info_packet.h"
#include "net/records/own_character_records.h"
#include "net/records/target_hp_packet.h"
#include "support/record_bytes.h"

namespace {

std::string Item(std::string_view idHex) { return std::string(idHex) + Zeros(QelItemData::FixedSize - 4); }

// The clan part is a parameter because its length varies; all that follows can be read correctly
// only if the reader ends it at the right byte.
std::string MyInfo(const std::string& clan) {
  return "0500 04030201 0300 416461"                  // socket id 5, player, "Ada"
         "0000803f 00000040 00004040"                 // at 1, 2, 3
         "02 0c d200 01 0a0b0c 03 07"                 // nation, race, class 210, face, hair colour and style, rank
         "0100 54 11121314"                           // tag "T" and its colour
         "3c 0500 0000000001000000 0200000000000000"  // level 60, 5 points, next level at 2^32, experience 2
         "64000000 0a000000" +                        // loyalty
         clan +
         "01 02 0300 332211ff 04 0500"                            // cape, its colour, own symbol
         "e8030000 e7030000 f4010000 f3010000 10270000 0f270000"  // hp, mp, weight
         "3200 3300 3400 3500 3600 c0d40100 01 0700 feff"         // stats, 120000 gold, a user, symbols 7 and -2
         "0a 01 02 03 04 05 06 07 08" +
         Item("a1000000") + Zeros(13 * 41) + Zeros(27 * 41) + Item("a2000000") +  // worn, bag
         Zeros(5 * 41) + Item("a5000000") + Zeros(41) + Item("a7000000") + Zeros(3 * 41) + Zeros(23 * 41) +
         Item("a9000000") +  // magic bags
         "01 0b000000 0c00 0d 0100 0200 0300 0400 0500 0e00000000000000 0f00 1000 01 11000000 12000000 1300" +
         Zeros(39) + "28";
}

}  // namespace

TEST_CASE("the own character, in a clan and without one") {
  const auto member = ThereAndBack<QelMyInfoPacket>(MyInfo("0900 01 0800 0200 4b4c 03 04 0600 05 07000000"));
  CHECK(member.Name == "Ada");
  CHECK(member.Z == 3);
  CHECK(member.HairB == 12);
  CHECK(member.TagA == 0x14);
  // The value has its lowest set bit above 32 bits, so a narrower read would give 0.
  CHECK(member.ExpNext == int64_t{1} << 32);
  CHECK(member.TovriksName == "KL");
  CHECK(member.ClanLoyalty == 7);
  CHECK(member.CapeColor == 0xFF112233);
  CHECK(member.Weight == 9999);
  CHECK(member.Gold == 120000);
  // The two bytes fe ff are a signed number, -2.
  CHECK(member.PersonalSymbol == -2);
  CHECK(member.Equipped[0].ItemId == 0xA1);
  CHECK(member.Inventory[27].ItemId == 0xA2);
  CHECK(member.Cospre[7].ItemId == 0xA5);  // the sixth and the eighth change places
  CHECK(member.Cospre[5].ItemId == 0xA7);
  CHECK(member.MagicBags[23].ItemId == 0xA9);
  CHECK(member.GenieHours == 12);
  CHECK(member.GameCash == 18);
  // The 39 zeros and the 28 end the record, so this also proves that nothing before them was read
  // too long or too short.
  CHECK(member.SoulPoints[39] == 40);

  // Clan id 0 shortens the part to three bytes, and the cape starts right behind them.
  const auto alone = ThereAndBack<QelMyInfoPacket>(MyInfo("0000 00"));
  CHECK(alone.TovriksName == "");
  CHECK(alone.CapeType == 1);
}

TEST_CASE("a change of level tells the rest only to whom it belongs") {
  // Whether the rest of the record is read depends on this id, so it has to be set first.
  QelPlayerState::Current().SocketId = 5;
  const std::string own = "0200 03" + std::string("0a00000000000000 0900000000000000") +
                          "01000000 02000000 03000000 04000000 05000000 06000000";
  CHECK(ThereAndBack<QelLevelChangePacket>("01 0500 3d" + own).Weight == 6);
  // Another character's id, a first byte other than 1, and an own block without its last byte. The
  // cut works because the head before own has 10 characters and 8 are added, which drops one hex
  // pair.
  for (const std::string& body :
       {"01 0600 3d" + own, "02 0500 3d" + own, ("01 0500 3d" + own).substr(0, own.size() + 8)}) {
    const auto change = Body(body).Get<QelLevelChangePacket>();
    CHECK(change.Level == 61);
    CHECK_FALSE(change.HasSelfBlock);
    // Weight is the last number and the one that is cut, yet the maximum before it isn't kept
    // either: the block counts whole or not at all.
    CHECK(change.HpMax == 0);
  }
  QelPlayerState::Current().SocketId = QelSocketId::None;
}

TEST_CASE("points, experience and loyalty come in several forms") {
  // hex is a generic parameter, so the type of Body(hex) depends on it and Get needs the word
  // template.
  const auto points = [](auto hex) { return Body(hex).template Get<QelPointChangePacket>(); };
  CHECK(ThereAndBack<QelPointChangePacket>("01 01 00 4100").Type == 1);
  CHECK(points("01 01 04 4100").NewStat == 65);
  // Opcode 2 brings all five stats at once, where opcode 1 brings one with its type.
  CHECK(ThereAndBack<QelPointChangePacket>("02 01 0100 0200 0300 0400 0500").AllStats[4] == 5);
  CHECK(points("01 03").ResultText(3) == "No free stat points remaining!");

  // All three bodies have the same length. Result 1 gives no category, result 3 with type 8 does,
  // and type 9 is no category, though Type still tells the 9.
  CHECK_FALSE(Body("01 01 02 07").Get<QelSkillPtChangePacket>().HasCategory);
  const auto refused = ThereAndBack<QelSkillPtChangePacket>("01 03 08 07");
  CHECK(refused.HasCategory);
  CHECK(refused.Value == 7);
  const auto unknown = Body("01 02 09 07").Get<QelSkillPtChangePacket>();
  CHECK(unknown.Type == 9);
  CHECK_FALSE(unknown.HasCategory);

  // Experience is signed, so eight bytes of ff are -1.
  CHECK(ThereAndBack<QelExpChangePacket>("01 ffffffffffffffff").Exp == -1);
  CHECK(ThereAndBack<QelExpChangePacket>("02 0500 0a00").JackpotMultiplier == 10);
  CHECK(Body("").Get<QelExpChangePacket>().IsChange() == false);

  CHECK(Body("").Get<QelLoyaltyChangePacket>().Type == QelLoyaltyChangePacket::NationalPoints);
  // Read as signed, ffffffff is -1, and the loyalty is raised to 0.
  CHECK(Body("01 ffffffff 02000000 00000000 00000000").Get<QelLoyaltyChangePacket>().Loyalty == 0);
  CHECK(
      ThereAndBack<QelLoyaltyChangePacket>("03 01000000 02000000 03000000 04000000 0500 0600").PremiumLoyaltyMonthly ==
      6);
  // The body ends after the first number, which is kept.
  CHECK(Body("02 05000000").Get<QelLoyaltyChangePacket>().Loyalty == 5);
  CHECK(Body("05 05000000").Get<QelLoyaltyChangePacket>().Type == 5);

  CHECK(ThereAndBack<QelHpMpChangePacket>("0a000000 05000000 0100 58 03000000").Damage == 3);
  // The name and the damage may be missing; both hit point values stand without them.
  CHECK(Body("0a000000 05000000").Get<QelHpMpChangePacket>().Current == 5);
  CHECK(ThereAndBack<QelAllPointChangePacket>("01 05000000 0100 0200 0300 0400 0500 0600").Cha == 5);
  CHECK(ThereAndBack<QelAttackPacket>("01 02 0500 0600 01 00").Result == QelAttackResult::TargetDead);
}

TEST_CASE("a target's hit points") {
  // The loss is written as a negative number: ffff63c0 is -40000. Damage() turns it positive and
  // limits it to 32767.
  const std::string start = "0700 01 64000000 32000000 c063ffff 01 ff000000 01 00 ";  // 100, 50, lost 40000
  const auto full = ThereAndBack<QelTargetHpMessage>("01" + start + "02 01000000 02000000 0102030405").Damage;
  CHECK(full.Damage() == 32767);
  CHECK(full.Skills == std::vector<uint32_t>{1, 2});
  CHECK(full.Progress[4] == 5);
  // Three skills are promised. After the third id one byte remains for the five of the progress,
  // so the whole tail is dropped while the hit points before it stay.
  const auto cut = Body(start + "03 01000000 02000000 0102030405").Get<QelTargetHpPacket>();
  CHECK(cut.Hp == 50);
  CHECK_FALSE(cut.HasSkills);

  // The entries have three bytes each. The list ends with the data, not with the promised count,
  // and the single 07 is no entry.
  const auto flags = Body("03 a0860100 0500 01 0600 00 07").Get<QelTargetHpMessage>().Hostile;  // promises 100000
  REQUIRE(flags.size() == 2);
  CHECK(flags[0].Hostile);
  CHECK(flags[1].SocketId == 6);
}
