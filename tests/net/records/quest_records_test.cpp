/*
 * Reads and writes the records for hotkeys, NPC menus, quests, the class-pick event, the automatic
 * hunt, rankings and collection races. Many bodies have several forms, chosen by an opcode, by the
 * length or, for rank lists, by the zone in the shared QelPlayerState. Counts in a body are
 * promises: complete entries are kept, and what exceeds a table is read but dropped. Two cases set
 * shared state, the built-in pack and the player's zone, before they read.
 */
#include "kit/engine.h"
#include "model/units/player_state.h"
#include "net/records/cr_event_data.h"
#include "net/records/genie_wire.h"
#include "net/records/mad_class_tables.h"
#include "net/records/quest_packet.h"
#include "net/records/rank_records.h"
#include "net/records/select_msg_packet.h"
#include "net/records/skill_hotkey_message.h"
#include "support/pack_maker.h"
#include "support/record_bytes.h"

TEST_CASE("hotkey profiles come, change and go back") {
  // The first two blocks are both for profile 0, so their codes are joined to 1, 2, 3. Profile 11
  // isn't taken, which marks the message as truncated although no byte is missing.
  QelByteBuffer reply = Body("02 00 02 01000000 02000000 00 01 03000000 0b 01 04000000");
  const auto message = reply.Get<QelSkillHotkeyMessage>();
  CHECK(message.Truncated);
  QelHotkeyProfileStore store;
  store.ApplyLoad(message.Blocks);
  CHECK(store.HasLoaded());
  CHECK(store.GetProfile(0) == std::vector<uint32_t>{1, 2, 3});
  CHECK(store.TotalCodes() == 3);
  CHECK(Body("02 00 03 01000000 0200").Get<QelSkillHotkeyMessage>().Blocks[0].Codes.size() == 1);
  CHECK(ThereAndBack<QelSkillHotkeyMessage>("03 0100 0500 0100 0200 0300").Souls[0].Values[2] == 3);

  // The count is one byte when saved, so 255 of the 300 codes are written.
  store.ReplaceProfile(1, std::vector<uint32_t>(300, 7));
  store.ReplaceProfile(QelHotkeyDataType::MadClassEvent, {8});
  QelByteBuffer save;
  QelSkillHotkeyMessage::WriteSave(save, &store);
  // The opcode, a head of two bytes for each of ten profiles, then the codes of profiles 0 and 1.
  // The 8 of the event's profile isn't among them, as that profile isn't saved.
  CHECK(save.Size() == 1 + 10 * 2 + 3 * 4 + 255 * 4);
  CHECK(
      HexOf(save).starts_with("010003010000000200000003000000"
                              "01ff07000000"));

  // The page counts ten millions, the slot millions and the skill the rest: 7, 9 and 999999 are
  // the largest values that fit.
  CHECK(QelHotkeySlotCode::Encode(7, 9, 999'999) == 79'999'999);
  CHECK_THROWS_WITH_AS(QelHotkeySlotCode::Encode(8, 0, 1), "hotkey code out of range page=8 slot=0 skill=1",
                       std::out_of_range);
  store.ReplaceProfile(2, {12'345'678, 1'000'000, 80'000'001});
  std::vector<QelHotkeyEntry> entries;
  // Returns how many codes were refused: 1000000 has skill 0, and 80000001 lies on page 8. The
  // first code splits into page 1, slot 2 and skill 345678.
  CHECK(store.DecodeProfile(2, entries) == 2);
  REQUIRE(entries.size() == 1);
  CHECK(entries[0].Slot == 2);
  CHECK(entries[0].SkillId == 345'678);
}

TEST_CASE("an NPC's menu") {
  const auto menu = ThereAndBack<QelSelectMsgPacket>("04 0700 05000000 06000000 01000000 02000000");
  CHECK(menu.EventSid == 7);
  CHECK(menu.ButtonTextIds[1] == 2);
  std::string fourteen;
  for (int i = 0; i < 14; ++i) fourteen += "01000000";
  QelByteBuffer body = Body("02 0700 05000000 06000000 0e" + fourteen);
  CHECK(body.Get<QelSelectMsgPacket>().ButtonTextIds[11] == 1);
  // All fourteen ids have been consumed, so whatever reads on from here starts at the right byte.
  CHECK(body.Remaining() == 0);
  // Nine ids of eight hex digits remain. The count stays at 14 as sent, and a button whose id
  // didn't come has -1, so a loop over ButtonCount has to expect that.
  const auto cut = Body("02 0700 05000000 06000000 0e" + fourteen.substr(0, 9 * 8)).Get<QelSelectMsgPacket>();
  CHECK(cut.ButtonCount == 14);
  CHECK(cut.ButtonTextIds[9] == -1);
  CHECK(ThereAndBack<QelSelectMsgPacket>("15 0700 05000000 06000000 09000000").CategoryType == 9);
  CHECK(ThereAndBack<QelSelectMsgPacket>("1c 0700").CategoryType == -1);
}

TEST_CASE("quests") {
  CHECK(ThereAndBack<QelQuestPacket>("01 01 0100 0500 02").List[0].State == 2);
  // Five quests are promised; three are complete, and the last byte belongs to no complete entry.
  CHECK(Body("01 00 0500 0100 01 0200 01 0300 01 04").Get<QelQuestPacket>().List.size() == 3);
  CHECK(ThereAndBack<QelQuestPacket>("09 02 0500 01 0700").KillCount == 7);
  CHECK(Body("09 01 0500").Get<QelQuestPacket>().HasKillCounts);
  CHECK(Body("0a 02 00000000 01000000 a1000000 feffffff").Get<QelQuestPacket>().GiveItems.size() == 1);
  CHECK(ThereAndBack<QelQuestPacket>("0d 01 0200 6869 05000000 0100 0a00").AutoUnits[0].Max == 10);
  CHECK(Body("").Get<QelQuestPacket>().Opcode == 0);

  // One quest with id 9 and the name "hi". Four groups of eight bytes follow, then 26 bytes with
  // the rewards and, at the very end, the remaining time.
  const std::string head = "0e 01 0100 0900 0200 6869 15 01 0a 14 64000000 02";
  const std::string groups = "05000000 0a00 0100" + Zeros(24);  // the goal comes first here
  const auto daily =
      ThereAndBack<QelQuestPacket>(head + groups + "a1000000 00000000 03000000 0000 00000000 04000000 05000000");
  REQUIRE(daily.AutoQuestList.size() == 1);
  CHECK(daily.AutoQuestList[0].Groups[0].Max == 10);
  CHECK(daily.AutoQuestList[0].RemainingTime == 5);
  CHECK(Body(head + groups + Zeros(21)).Get<QelQuestPacket>().AutoQuestList.size() == 1);
  // The end of the quest takes 26 bytes. With 21 in their place the quest is still listed; with 22
  // the reader goes on and runs out of data.
  CHECK_THROWS_AS(Body(head + groups + Zeros(22)).Get<QelQuestPacket>(), QelBufferUnderrun);
  CHECK(Body("0e 01 0100 0900 0200 6869 15 01 0a 14 64").Get<QelQuestPacket>().AutoQuestList.empty());
  // Nothing but zeros follows the item's id, and still it counts as one piece.
  CHECK(Body("0e 02 0100 a1000000" + Zeros(14)).Get<QelQuestPacket>().GiveItems[0].Count == 1);
}

TEST_CASE("a character of the class-pick event wears what the tables say, and over it what the server sent") {
  SetBuiltIn(OpenPack({
      {"Data/Zarn/MAD_CLASS_CHAR_DATA.json",
       R"([{"ID":5,"CharItemGroupID":9,"Status":1},{"ID":6,"CharItemGroupID":9,"Status":0}])"},
      {"Data/Zarn/MAD_CLASS_CHAR_ITEM.json",
       R"([{"GroupID":9,"SlotID":0,"ItemID":50},{"GroupID":9,"SlotID":1,"ItemID":51},
                                                 {"GroupID":9,"SlotID":20,"ItemID":52},{"GroupID":9,"SlotID":52,"ItemID":53}])"},
  }));
  // The server's items lie over the ones from the tables: 1 hides item 51 in slot 1, while nothing
  // was sent for slot 0, which keeps 50.
  const uint32_t items[] = {1, 2, 3, 4, 5, 6, 7, 0, 9, 10, 11};
  const auto preview = QelMadClassTables::FillPreview(5, items);
  CHECK(preview.Equipped[0].ItemId == 50);
  CHECK(preview.Equipped[1].ItemId == 1);
  CHECK(preview.Equipped[12].Count == 1);
  CHECK(preview.Equipped[13].IsEmpty());
  CHECK(preview.Cospre[3].ItemId == 10);
  // Slots count through the 14 worn places and the 28 of the bag, so slot 52 is number 10 of those
  // behind them: 52 - 42.
  CHECK(preview.Cospre[10].ItemId == 53);
  // Character 6 shares the item group, but with Status 0 it wears nothing.
  CHECK(QelMadClassTables::FillPreview(6).Equipped[0].IsEmpty());
  SetBuiltIn(OpenPack({}));
}

TEST_CASE("the options of the automatic hunt in their three forms") {
  std::string hex = "01 03";
  for (int i = 1; i <= 12; ++i) hex += fmt::format("{:02x}000000", i);
  hex += "01" + Zeros(24) + "32 05 06 01 a1000000 0a 00 00000000 00 01 a2000000 14" + "01";
  for (int i = 1; i <= 12; ++i) hex += fmt::format("{:02x}000000 {:02x}", i, i % 2);
  hex += "00 00 00 00 01 00 00 00 00 00 00 01 2c01 0700 0900 0b000000";
  const auto options = ThereAndBack<QelGenieWire>(hex);
  CHECK(options.VitalSkill[2] == 0xA2);
  CHECK(options.Other[11]);
  // One missing byte makes the whole record fail; there are no half-read options.
  CHECK_THROWS_AS(Body(hex.substr(0, hex.size() - 2)).Get<QelGenieWire>(), QelBufferUnderrun);

  auto bytes = [](QelGenieWire wire) {
    QelByteBuffer body;
    body.Put(wire);
    return HexOf(body);
  };
  auto raw = options.ToRaw();
  CHECK(raw[5] == 1);  // the third vital comes second
  // Hex 14, the threshold sent with the third vital.
  CHECK(raw[24] == 20);
  // The record says 300, and the raw form has one byte for it, so 255 stands there.
  CHECK(raw[35] == 255);
  CHECK(raw[84] == 1);
  // FromRaw takes the options as a second source. The 255 comes from a limited number, so the 300
  // known there is kept and nothing is lost on the way back.
  CHECK(bytes(QelGenieWire::FromRaw(raw, options)) == bytes(options));
  raw[35] = 7;
  raw[40] = 99;
  // 7 fits into the byte, so it replaces the 300.
  CHECK(QelGenieWire::FromRaw(raw, options).HpItemCount == 7);
  // The raw data ends early, and what it lacks comes from the given options.
  CHECK(QelGenieWire::FromRaw(std::span(raw).first(60), options).AttackSkill[0] == 1);
  CHECK(QelGenieWire::FromRaw(raw, {}).AttackType == 1);

  std::map<int, uint32_t> slots = {{5, 1}, {6, 0xA1}};
  // The map's operator inserts a 0 for a slot that isn't there, which reads as an empty slot.
  const auto read = [&](int slot) { return slots[slot]; };
  options.PushVitals([&](int slot, uint32_t id) { slots[slot] = id; }, read);
  CHECK(slots[7] == 0xA2);  // the first potion is there already
  slots[7] = 0;
  auto pulled = options;
  // A1 is still in a slot and stays; A2 lost its place in slot 7 and is cleared from the options.
  pulled.PullSlotMap(read);
  CHECK(pulled.VitalSkill == std::array<uint32_t, 3>{0xA1, 0, 0});
}

TEST_CASE("rank lists: what travels depends on the type, and in one zone on its width") {
  const std::string row = "0200 426f 0000 0300 0500 0600 0100 4b 07000000";
  const std::string wide = "01 0100" + row + "08000000" + "0000" +
                           "0900 0a000000 0b000000 3c000000 01000000 a1000000 00000000 02000000" + Zeros(6);
  const std::string narrow = "01 0100" + row + "0800" + "0000" + "0900 0a000000 0b00 3c000000 00000000";
  const auto list = ThereAndBack<QelRankList>(wide);
  CHECK(list.Rizad[0].ClanName == "K");
  CHECK(list.Rizad[0].PremiumBonus == 8);
  CHECK(list.MyPremium == 11);
  CHECK(list.Rewards[0].Count == 2);
  // The bytes don't tell their width, so the zone must be right before reading: here two fields of
  // the list have 16 bits, and 32 in the wide form.
  QelPlayerState::Current().Zone = 30;
  CHECK(ThereAndBack<QelRankList>(narrow).MyPremium == 11);
  // The bodies below are wide again.
  QelPlayerState::Current().Zone = 61;

  // The second row breaks off after part of its fields, so one row is left.
  CHECK(Body("01 0200" + row + "08000000" + "0200 426f 0000 0300 0500").Get<QelRankList>().Rizad.size() == 1);
  CHECK(ThereAndBack<QelRankList>("02 0100" + row + "0000 05000000 06000000").PremiumExp == 6);
  // A list of type 3 may end after its rows; the form below adds the two premium numbers.
  CHECK(Body("03 01 0200 426f 0500 0600").Get<QelRankList>().Varevad[0].Score == 5);
  CHECK(ThereAndBack<QelRankList>("03 01 0200 426f 0500 0600 07000000 08000000").PremiumExp == 8);
  CHECK(ThereAndBack<QelRankList>("04 01 0500 0600 0100 4b 0700 0800 3c000000").Rizad[0].Name == "K");
  CHECK(ThereAndBack<QelRankList>("05 01 00000000 0200 426f 0700 0800 3c000000").RemainingSeconds == 60);
  CHECK(Body("03").Get<QelRankList>().Varevad.empty());
  // The type is stored even if no form belongs to it, so a caller has to ask Known().
  CHECK(!Body("06").Get<QelRankList>().Known());

  using namespace QelRankBoardPackets;
  CHECK(ThereAndBack<Bulletin>("01 0100 0200 426f 0500 0600 0100 4b 0700").Rows[0].Kills == 7);
  CHECK(ThereAndBack<ClanRanking>("01 01 0100 0500 0100 4b 0200 426f 01 02 03 0600 0700" + Zeros(8) + "09000000")
            .Rows[0]
            .Total == 9);
  CHECK(ThereAndBack<ClanRace>("01 01 3c000000 0100 0500 0600 0100 4b 0200 426f 07000000 01").Rows[0].Reward);
  // Result 2 brings no time and no rows.
  CHECK(ThereAndBack<ClanRace>("01 02").ResetTime == 0);
  CHECK(ThereAndBack<UserRanking>("01 01 0100 0200 426f cf00 0100 05000000 06000000 0000").Rows[0].ClanName == "");

  CHECK(QelRankZones::TypeFor(113) == 1);
  CHECK(QelRankZones::TypeFor(84) == 2);
  CHECK(!QelRankZones::ShowsShortcut(100));
}

TEST_CASE("a collection race keeps five of everything") {
  std::string hex = "0200 6869 15 01 0000 3c00 0100 0300 00 07";
  // The number needed is hex 11170, 70000, which is more than 16 bits hold.
  for (int i = 1; i <= 7; ++i) hex += fmt::format("{:02x}000000 70110100", i);
  hex += "01 a1000000 ffffffff 0000 05000000 2c01";
  QelByteBuffer body = Body(hex);
  const auto race = body.Get<QelCrEventData>();
  // All seven pairs were read, though five are kept; otherwise the reward behind them would start
  // in the middle of a pair.
  CHECK(body.Remaining() == 0);
  CHECK(race.RemainSeconds == 60);
  CHECK(race.Protos[4] == 5);
  CHECK(race.Needs[0] == 65535);
  // The count was sent as -1 and is raised to 0.
  CHECK(race.RewardCounts[0] == 0);
  // The rate is 300 in the body, limited to one byte.
  CHECK(race.RewardRates[0] == 255);
}
