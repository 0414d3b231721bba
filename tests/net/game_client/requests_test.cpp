/*
 * Checks, byte for byte, what the game client puts on the wire for its requests, from login to the
 * clan, shops and events. The tests hand CheckAll a table of calls, each paired with the hex it
 * should send; CheckAll runs them one by one through Sent and compares. The rows of a table share
 * one client, so what a row leaves behind can decide what a later one sends. Player state, store
 * lists and genie flags are reached through static access, and a test that changes them mostly
 * puts them back itself. Two tests work partly or wholly outside the tables: one switches the
 * wrapping of hunt messages on and off, the other searches the packet trace for secrets.
 */
#include "engine/base/text.h"
#include "engine/scene/node.h"
#include "model/autohunt/genie_options.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "net/records/character_records.h"
#include "net/records/genie_wire.h"
#include "net/records/ingress_state.h"
#include "net/records/merchant_records.h"
#include "net/records/nation_transfer_packet.h"
#include "net/records/zur_store.h"
#include "support/game_fixture.h"

namespace {

using Game = QelGameClient;

// One row of a table. Blanks in the expected hex are there for the reader and are dropped before
// the comparison. Numbers stand in little-endian order, so 210 in two bytes is d200, and a string
// has its length in two bytes before it: "me" is 0200 6d65.
struct Request {
  // May do more than one call, or prepare state first; whatever is sent during it counts for this
  // row.
  std::function<void(Game&)> call;
  std::string sent;  // opcode and body in hex; several messages with "+" between, "" for none
};

struct Connected : Online {
  // Goes through the rows in the order given, on the fixture's one client. Moving a row can
  // therefore change the result of those after it.
  void CheckAll(std::initializer_list<Request> requests) {
    std::string before;
    for (const Request& request : requests) {
      // The rows have no names, so a failure shows the row's expected text and that of the row
      // before it. Two rows that both expect "" can be told apart by that neighbour.
      INFO("\"", request.sent, "\", behind \"", before, "\"");  // as the table writes them
      // CHECK notes a failure and goes on, so one wrong row doesn't hide the results of the rest.
      CHECK(Sent(request.call) == Replace(request.sent, " ", ""));
      // Must come after the check, or the message would show the row itself as its own
      // predecessor.
      before = request.sent;
    }
  }
};

// Stands in for the callbacks some requests demand. It takes any number and type of arguments, so
// one object fits them all, and the tests here look at what is sent, not at answers.
const auto kNothing = [](auto&&...) {};

}  // namespace

TEST_CASE_FIXTURE(Connected, "requests on the way into the game") {
  // Six equal records, two more than the confirm message takes: its expected body has the count 04
  // and four lines.
  const std::vector<QelNationCharInfo> all(6, {1, "A", 12, 2, 210, 5, 0x103, 10, 11, 12});
  // One record as sent: 1 in two bytes, "A" with its length, then 12, 5, 3 and the three bytes 10,
  // 11, 12. The 2 and the 210 of the record don't go out, and of 0x103 just the low byte 03 does.
  const std::string line = "0100 0100 41 0c 05 03 0a0b0c";
  // Nearly all values differ, so two swapped fields would show in the hex. 210 needs two bytes
  // (d200), the numbers around it one; 65 to 69 end the message as 41 to 45.
  const QelNewCharRequest ada{1, "Ada", 12, 210, 1, 10, 11, 12, 3, 65, 66, 67, 68, 69};
  // Order matters around SendTagChange: the first ContinueAfterSecondPassword repeats that
  // message, and the second sends nothing because the pending request is used up. Keep these three
  // rows together. SendGameStart adds the number 5 in its first step and leaves it out in step 2.
  CheckAll({
      {[](Game& g) { g.SendVersionCheck(3001, 1); }, "2b 00 b90b 01"},
      {[](Game& g) { g.SendComputerInfo(); }, "fa 01 000000000000000000000000000000000000000000000000"},
      {[](Game& g) { g.Login("me", "1A", 0x0102030405060708, 0x0A0B0C0D, kNothing, true); },
       "01 0200 6d65 0200 3141 01 0807060504030201 0d0c0b0a"},
      {[](Game& g) { g.SelectNation(2, kNothing); }, "05 02"},
      {[](Game& g) { g.RequestAllCharInfo(kNothing, true); }, "0c 01 01"},
      {[](Game& g) { g.SendClientDataLoad(2); }, "a1 01 02"},
      {[&](Game& g) { g.CreateCharacter(ada, kNothing); }, "02 01 0300 416461 0c d200 01 0a0b0c 03 4142434445"},
      {[](Game& g) { g.SelectCharacter("me", "Ada", kNothing, true, false); }, "04 01 0200 6d65 0300 416461 00"},
      {[](Game& g) { g.SendRequestServerIndex(); }, "6b"},
      {[](Game& g) { g.SendGameStart(1, "Ada", 5); }, "0d 01 0300 416461 05000000"},
      {[](Game& g) { g.SendGameStart(2, "Ada", 5); }, "0d 02 0300 416461"},
      {[](Game& g) { g.SendSecondPassword("pw"); }, "5c 05 00 0200 7077"},
      {[](Game& g) { g.SendChangeHair("Ada", 1, 10, 11, 12, 3); }, "89 00 0300 416461 01 0a0b0c 03"},
      {[](Game& g) { g.SendClanNameChange("KL"); }, "6e 10 0200 4b4c"},
      {[](Game& g) { g.SendTagChange("T", 1, 2, 3, 4); }, "6e 1e 0100 54 01020304"},
      {[](Game& g) { g.ContinueAfterSecondPassword(); }, "6e 1e 0100 54 01020304"},
      {[](Game& g) { g.ContinueAfterSecondPassword(); }, ""},  // once
      {[](Game& g) { g.SendArrangeDialog(); }, "0c 03"},
      {[](Game& g) {
         // One signed byte for each entry, with no count in front; -1 becomes ff.
         g.SendArrangeChange(std::array<int8_t, 4>{2, 0, 1, -1});
       },
       "0c 04 020001ff"},
      {[](Game& g) { g.SendNameChangeRequest(); }, ""},
      {[](Game& g) { g.SendNameChange("Bo"); }, "6e 00 0200 426f"},
      {[](Game& g) { g.SendSelectNameChange("Ada", "Bo"); }, "6e 02 0300 416461 0200 426f"},
      {[](Game& g) { g.SendNationTransferDialog(); }, "82 01"},
      {[&](Game& g) { g.SendNationTransferConfirm(all); }, "82 02 01 04" + line + line + line + line},
      {[](Game& g) { g.SendNationTransferCancel(); }, "82 02 00"},
      {[](Game& g) { g.SendJobChangeConfirm({}); }, "8c 02 01 00"},
      {[](Game& g) { g.SendJobChangeCancel(); }, "8c 02 00"},
      {[](Game& g) { g.SendGenderChange(12, 1, 10, 11, 12, 3); }, "8d 01 0c 01 0a0b0c 03"},
  });
}

// Rows here cover numbers turned into floats, and calls that must stay silent: an empty id list, a
// blank name, or a bulk change in which all points are 0.
TEST_CASE_FIXTURE(Connected, "requests in the world and in fights") {
  // A reference to the shared player state, not a copy, so a row that writes to it affects the
  // rows after it.
  auto& player = QelPlayerState::Current();
  // Six floats as they lie in memory, lowest byte first: 1, 2, 3 for the position and 0, 0, 1 for
  // the direction. 1.0 is 0x3f800000 and so reads 0000803f.
  const std::string place = "0000803f 00000040 00004040 00000000 00000000 0000803f";
  // Builds a row's call from two flags. The inner lambda copies them, since it runs long after
  // this one has returned.
  const auto move = [](bool moving, bool on) {
    // Same arguments for the three rows, so just the flags make the difference. While moving, 4
    // goes out as 00008040 and 2 as 02; when not moving both become zero. The 2.5 is sent as 1.0
    // (0000803f), but -3 keeps its value (000040c0).
    return [=](Game& g) { g.SendMove(moving, on, {1, 2, 3}, {0, 0, 1}, 4, 0.5f, 2, 2.5f, -3); };
  };
  // The byte after 06 is 01 when moving, 03 when the second flag is set too, and 00 when standing,
  // whatever the second flag says. SendRotate takes degrees and sends radians: 180 becomes
  // db0f4940, which is pi.
  CheckAll({
      {move(true, false), "06 01" + place + "00008040 0000003f 02 0000803f 000040c0"},
      {move(true, true), "06 03" + place + "00008040 0000003f 02 0000803f 000040c0"},
      {move(false, true), "06 00" + place + "00000000 0000003f 00 0000803f 000040c0"},
      {[](Game& g) { g.SendRotate(180); }, "09 db0f4940"},
      {[](Game& g) { g.SendStateChange(4, 7); }, "29 04 07000000"},
      {[](Game& g) {
         // The ids take two bytes each behind a count of four bytes.
         g.SendReqUserIn(std::array<int16_t, 2>{5, 6});
       },
       "16 02000000 0500 0600"},
      {[](Game& g) { g.SendReqUserIn({}); }, ""},
      {[](Game& g) { g.SendReqNpcIn(std::array<int16_t, 1>{5}); }, "1d 01000000 0500"},
      {[](Game& g) { g.SendObjectEvent(5, 6); }, "33 0500 0600"},
      {[](Game& g) { g.SendWarpListSelect(5, 21203); }, "4b 0500 d3520000"},
      {[](Game& g) { g.SendZoneChange(1); }, "27 01"},
      {[](Game& g) { g.SendChannelChange(3); }, "27 04 03000000"},
      {[](Game& g) { g.SendHelmet(true, false); }, ""},  // who is it?
      {[&](Game& g) {
         // The message ends with the player's own id, so without one nothing is sent, as the row
         // before shows. The id is set for this row alone.
         player.SocketId = 5;
         g.SendHelmet(true, false);
         // Put back at once, as the state is shared with the remaining rows.
         player.SocketId = QelSocketId::None;
       },
       "87 01 00 0500"},
      {[](Game& g) { g.SendHome(); }, "48"},
      {[](Game& g) { g.SendPetAutoLoot(); }, "76 01 05 08"},
      {[](Game& g) {
         // Nine numbers of four bytes each follow the two ids; the -1 at the end shows that the
         // sign survives, as ffffffff.
         g.SendMagicProcess(QelMagicOpcode::Cancel, 101, 5, 6, {1, 2, 3, 4, 5, 6, 7, 8, -1});
       },
       "31 06 65000000 0500 0600 01000000 02000000 03000000 04000000 05000000 06000000 07000000 08000000 ffffffff"},
      {[](Game& g) { g.SendRegene(QelRegeneType::Town); }, "12 01"},
      {[](Game& g) { g.SendTargetHp(5, true); }, "22 0500 01"},
      {[](Game& g) { g.SendChallengePvp(" Bo "); }, "75 01 0200 426f"},
      {[](Game& g) { g.SendChallengePvp("  "); }, ""},
      {[](Game& g) { g.SendChallengeReply(QelChallengeOpcode::PvpAccept); }, "75 03"},
      {[](Game& g) { g.SendClassChangeReq(); }, "34 01"},
      {[](Game& g) { g.SendAllPointChange(); }, "34 03"},
      {[](Game& g) { g.SendAllSkillPtChange(); }, "34 04"},
      {[](Game& g) { g.SendAllRebirthPointChange(); }, "34 08"},
      {[](Game& g) { g.SendPointChange(1, 2); }, "34 0b 01 00 0200"},
      {[](Game& g) { g.SendPointChange(6, 2); }, "34 0b 01 06 0200"},
      {[](Game& g) { g.SendPointChangeBulk(1, 2, 3, 4, 5); }, "34 0b 02 0100 0200 0300 0400 0500"},
      {[](Game& g) { g.SendPointChangeBulk(0, 0, 0, 0, 0); }, ""},
      {[](Game& g) { g.SendSkillPtChange(5); }, "34 0c 01 05"},
      {[](Game& g) { g.SendDataSave(); }, ""},
  });
  // Kept out of the table because a row has one exact text, and this message has two valid
  // endings.
  const std::string attack = Sent([](Game& g) { g.SendAttack(5); });
  CHECK((attack == "08050000" || attack == "08050001"));  // ends with a flag by chance
}

// Two flags together decide on the wrapping: the server's hunt is active and the options say it is
// running. Wrapped messages start with 97 02 and a kind byte that takes the place of the usual
// opcode: 02 for turning, 03 for an attack, 04 for magic.
TEST_CASE_FIXTURE(Connected, "while the server hunts, steps and strokes travel wrapped") {
  const auto rotate = [](Game& g) { g.SendRotate(0); };
  // The plain form first, to compare with: opcode 09 and an angle of 0 in four bytes.
  CHECK(Sent(rotate) == "0900000000");
  Game::ServerGenieActive = true;
  CHECK(Sent(rotate) == "0900000000");  // the hunt itself doesn't run
  QelGenieOptions::Running = true;
  // With both flags set, 09 gives way to 97 02 02, while the four bytes of the angle stay as they
  // were.
  CHECK(Sent(rotate) == "97020200000000");
  // Just the start is compared, since an attack ends with a byte that varies.
  CHECK(Sent([](Game& g) { g.SendAttack(5); }).starts_with("9702030500"));
  // Behind kind 04 comes the first argument, 1; the plain opcode 31 isn't in it.
  CHECK(Sent([](Game& g) { g.SendMagicProcess(1, 2, 3, 4); }).starts_with("97020401"));
  // Both are static and outlive the fixture. Left on, they would wrap messages in tests that run
  // later.
  Game::ServerGenieActive = QelGenieOptions::Running = false;
  // The two save rows belong together. The first sends 01 and 02 and 177 zero bytes; the second
  // passes empty options and still expects 01 02, which come from the save before it.
  CheckAll({
      {[](Game& g) { g.SendGenieUseSpirit(7); }, "97 01 01"},
      {[](Game& g) { g.SendGenieUseSpirit(0); }, ""},
      {[](Game& g) { g.SendGenieLoadOptions(); }, "97 01 02"},
      {[](Game& g) { g.SendGenieSave(QelGenieWire{.AttackMode = true, .AttackType = 2}); },
       "97 01 03 01 02" + std::string(177 * 2, '0')},
      {[](Game& g) { g.SendGenieSaveOptions({}); },
       "97 01 03 01 02" + Zeros(177)},  // what the window doesn't say stays
      {[](Game& g) { g.SendGenieStart(); }, "97 01 04"},
      {[](Game& g) { g.SendGenieStop(); }, "97 01 05"},
  });
}

TEST_CASE_FIXTURE(Connected, "requests about items") {
  // The pick in the middle is a gap, with id 0 and position -1. The third number, 2, shows up in
  // SendItemMix alone, as the count 02000000.
  const std::array<QelItemPick, 3> picks{{{5, 3}, {0, -1}, {9, 4, 2}}};
  // An unused place in an upgrade message: id 0 and position -1, five bytes in all.
  const std::string empty = "00000000 ff";
  // The bag of the shared player state; two rows below change slot 3 to steer the count that is
  // sent.
  auto& bag = QelPlayerState::Current().Inventory;
  // Amounts too large for a signed four-byte number are capped: 4000000000 goes out as ffffff7f,
  // or 2147483647. SendItemUpgrade(2, ...) closes the gap in the picks and fills up to ten places,
  // whereas SendItemUpgrade(3, ...) keeps the gap where it is and has five. SendVipOpen adds a
  // second message when there is a password.
  CheckAll({
      {[](Game& g) { g.SendItemMove(3, 161, 1, 2); }, "1f 01 03 a1000000 01 02"},
      {[](Game& g) { g.SendItemArrange(); }, "1f 02"},
      {[](Game& g) { g.SendItemRemove(2, 3, 161); }, "3f 02 03 a1000000"},
      {[](Game& g) { g.SendBundleOpen(9); }, "23 02 09000000"},
      {[](Game& g) { g.SendItemGet(9, 161, 3); }, "23 03 09000000 a1000000 0300"},
      {[](Game& g) { g.SendItemTradeBuy(5, 161, 3, 10); }, "21 01 0500 01 a1000000 03 0a000000"},
      {[](Game& g) { g.SendItemTradeSell(5, 161, 3, 10); }, "21 02 0500 01 a1000000 03 0a000000"},
      {[](Game& g) { g.SendItemTradeSellMany(5, {}); }, "21 02 0500 00"},
      {[](Game& g) { g.SendItemRepair(1, 6, 5, 161); }, "3b 01 06 0500 a1000000"},
      {[](Game& g) { g.SendWarehouseOpen(5); }, "45 01 0500"},
      {[](Game& g) { g.SendWarehouseOpen(0); }, "45 01 0000"},
      {[](Game& g) {
         // Opening with id 0 falls back on the current target, provided that it isn't an enemy.
         // The row calls twice, hence the two messages joined by "+".
         Ref<QelTargetable> keeper = Node::Create("keeper").Add<QelTargetable>();
         keeper->ServerId = 7;
         QelTargetable::Current = keeper;
         g.SendWarehouseOpen(0);  // of an enemy there is none
         // From here on the target no longer counts as an enemy, so the same call sends its id 7
         // instead of 0.
         keeper->SetServerIsTarget(false);
         g.SendWarehouseOpen(0);
         // After the last call, which still needs the id of this target.
         Destroy(keeper->node());
       },
       "45 01 0000 + 45 01 0700"},
      {[](Game& g) { g.SendWarehouseInput(5, 161, 1, 2, 3, 4000000000); }, "45 02 0500 a1000000 01 02 03 ffffff7f"},
      {[](Game& g) { g.SendWarehouseOutput(5, 161, 1, 2, 3, 4); }, "45 03 0500 a1000000 01 02 03 04000000"},
      {[](Game& g) { g.SendWarehouseMove(4, 5, 161, 1, 2, 3); }, "45 04 0500 a1000000 01 02 03"},
      {[](Game& g) { g.SendVipOpen(5, ""); }, "8b 01 0500"},
      {[](Game& g) { g.SendVipOpen(5, "pw"); }, "8b 01 0500 + 8b 0b 0200 7077"},
      {[](Game& g) { g.SendVipPassword(8, "pw"); }, "8b 08 0200 7077"},
      {[](Game& g) { g.SendVipUseVault(5, 161, 3); }, "8b 06 0500 a1000000 00 03 00"},
      {[](Game& g) { g.SendVipMove(2, 5, 161, 0, 2, 3, 40000); }, "8b 02 0500 a1000000 00 02 03 409c0000"},
      {[](Game& g) { g.SendVipMove(4, 5, 161, 0, 2, 3, 1); }, "8b 04 0500 a1000000 00 02 03"},
      {[](Game& g) { g.SendVipCancelPassword(); }, "8b 09"},
      {[&](Game& g) { g.SendItemUpgrade(2, 1, 5, picks); },
       "5b 02 01 0500 05000000 03 09000000 04" + empty + empty + empty + empty + empty + empty + empty + empty},
      {[&](Game& g) { g.SendItemUpgrade(3, 2, 5, picks); },
       "5b 03 02 0500 05000000 03" + empty + "09000000 04" + empty + empty},
      {[](Game& g) {
         // Behind the position 03 and the byte 01 come the count 2 and the number of entries, also
         // 2, in two bytes each, then the entries in four.
         g.SendPieceChange(5, 161, 3, 1, 2, std::array{7u, 8u});
       },
       "5b 05 0500 a1000000 03 01 0200 0200 07000000 08000000"},
      {[&](Game& g) {
         // The count is read from the bag and has two bytes on the wire, so 70000 is capped at
         // 65535 (ffff). Plain truncation would give 4464.
         bag[3].Count = 70000;
         g.SendRadozozExchange(5, 161, 3);
       },
       "5b 05 0500 a1000000 03 00 ffff 0000"},
      {[&](Game& g) {
         // Takes back the 70000 as well. Without a position (-1) the message names slot 0 and a
         // count of 1; the 0000 at the end says that no entries follow.
         bag[3].Count = 0;
         g.SendRadozozExchange(5, 161, -1);
       },
       "5b 05 0500 a1000000 00 00 0100 0000"},
      {[](Game& g) { g.SendPieceChangeItemList(161); }, "5b 08 a1000000"},
      {[&](Game& g) { g.SendItemMix(5, 161, 3, std::span(picks).last(1)); },
       "5b 0b 0500 a1000000 03 01 04 09000000 02000000"},
      {[](Game& g) { g.SendItemCrash(161, 3, 5); }, "5b 0d a1000000 03 0500"},
  });
}

TEST_CASE_FIXTURE(Connected, "requests to other players") {
  // The longest chat text: kind 128 (80), length 128 (8000), then 128 times "a". The call passes
  // 130 letters, so two are cut off.
  const std::string most = "1080 8000" + Replace(std::string(128, 'x'), "x", "61");
  // Chat ends at the first line break, and if nothing is left, nothing is sent. Text goes out in a
  // one-byte Turkish encoding: ş is the single byte fe, which makes "Selam ş" 7 bytes long. Names
  // are trimmed, so " Bo" and "Bo " both give 0200 426f.
  CheckAll({
      {[](Game& g) { g.SendChat(1, "Selam ş\r\nmore"); }, "10 01 0700 53656c616d20fe"},
      {[](Game& g) { g.SendChat(1, "\nmore"); }, ""},
      {[](Game& g) { g.SendChat(128, std::string(130, 'a')); }, most},
      {[](Game& g) { g.SendChatTarget(" Bo"); }, "35 01 0200 426f"},
      {[](Game& g) { g.SendRecommendUser("Bo"); }, ""},
      {[](Game& g) { g.SendFriendRequest(); }, "49 01"},
      {[](Game& g) {
         // The count comes first in two bytes, then each name with a length of its own.
         g.SendFriendReport(std::array<std::string, 2>{"A", "B"});
       },
       "49 02 0200 0100 41 0100 42"},
      {[](Game& g) { g.SendFriendRemove("Bo "); }, "49 04 0200 426f"},
      {[](Game& g) { g.SendFriendAdd("Bo"); }, "49 06 0200 426f"},
      {[](Game& g) { g.SendFriendAddAnswer(true); }, "49 07 01"},
      {[](Game& g) { g.SendLetterNotification(); }, "6a 01"},
      {[](Game& g) { g.SendLetterList(true); }, "6a 02 01"},
      {[](Game& g) { g.SendLetterHistory(false); }, "6a 03 00"},
      {[](Game& g) { g.SendLetterGetItem(9); }, "6a 04 09000000"},
      {[](Game& g) { g.SendLetterRead(9); }, "6a 05 09000000"},
      {[](Game& g) { g.SendLetterSend("Bo", "S", "M"); }, "6a 06 0200 426f 0100 53 01 0100 4d"},
      {[](Game& g) { g.SendLetterDelete(std::array{9u}); }, "6a 07 01 09000000"},
      {[](Game& g) { g.SendExchangeReq(5); }, "30 01 0500"},
      {[](Game& g) { g.SendExchangeAgree(true); }, "30 02 01"},
      {[](Game& g) { g.SendExchangeAdd(3, 161, 4000000000); }, "30 03 03 a1000000 ffffff7f"},
      {[](Game& g) { g.SendExchangeDecide(); }, "30 05"},
      {[](Game& g) { g.SendExchangeCancel(); }, "30 08"},
      {[](Game& g) { g.SendPartyInvite("Bo", true); }, "2f 01 0200 426f"},
      {[](Game& g) { g.SendPartyInvite("Bo", false); }, "2f 03 0200 426f"},
      {[](Game& g) { g.SendPartyPermit(true); }, "2f 02 01"},
      {[](Game& g) { g.SendPartyRemove(5); }, "2f 04 0500"},
      {[](Game& g) { g.SendPartyDelete(); }, "2f 05"},
      {[](Game& g) { g.SendPartyPromote(5); }, "2f 1c 0500"},
      {[](Game& g) { g.SendPartyBbsRegister("N"); }, "4f 00 01 0100 4e"},
      {[](Game& g) { g.SendPartyBbsDelete(); }, "4f 00 02"},
      {[](Game& g) { g.SendPartyBbsList(1, 2, 3, 4); }, "4f 00 0b 0100 02 03 04"},
  });
}

TEST_CASE_FIXTURE(Connected, "requests about the clan") {
  // The two mark requests share 3c 23 but differ in the next byte and in the size of the id: 00
  // with two bytes, 01 with four. An empty memo is still sent, with length 0, so that it isn't
  // mistaken for a call that does nothing.
  CheckAll({
      {[](Game& g) { g.SendTovriksCreate("KL"); }, "3c 01 0200 4b4c"},
      {[](Game& g) { g.SendTovriksJoin(5); }, "3c 02 0500"},
      {[](Game& g) { g.SendTovriksWithdraw(); }, "3c 03"},
      {[](Game& g) { g.SendTovriksRemove("Bo"); }, "3c 04 0200 426f"},
      {[](Game& g) { g.SendTovriksAppointViceChief("Bo"); }, "3c 0a 0200 426f"},
      {[](Game& g) { g.SendTovriksMemberReq(); }, "3c 0d"},
      {[](Game& g) { g.SendTovriksJoinResponse(1, 5, 6); }, "3c 11 01 0500 0600"},
      {[](Game& g) { g.SendTovriksMarkVersion(1); }, "3c 19 01"},
      {[](Game& g) { g.SendTovriksAllianceAnswer(1); }, "3c 1d 01"},
      {[](Game& g) { g.SendTovriksAllianceInsert(5); }, "3c 1e 0500"},
      {[](Game& g) { g.SendTovriksAllianceLeave(); }, "3c 1f"},
      {[](Game& g) { g.SendTovriksAlliancePunish(5); }, "3c 20 0500"},
      {[](Game& g) { g.SendTovriksAllianceList(); }, "3c 22"},
      {[](Game& g) { g.SendTovriksMarkReq(5); }, "3c 23 00 0500"},
      {[](Game& g) { g.SendTovriksPersonalMarkReq(5); }, "3c 23 01 05000000"},
      {[](Game& g) { g.SendTovriksPointsReq(); }, "3c 3b"},
      {[](Game& g) { g.SendTovriksPointMethod(2); }, "3c 3c 02"},
      {[](Game& g) { g.SendTovriksDonate(5); }, "3c 3d 05000000"},
      {[](Game& g) { g.SendTovriksHandoverList(); }, "3c 3e"},
      {[](Game& g) { g.SendTovriksHandover("Bo"); }, "3c 3f 0200 426f"},
      {[](Game& g) { g.SendTovriksPointsList(); }, "3c 40"},
      {[](Game& g) { g.SendTovriksTop10(); }, "3c 41"},
      {[](Game& g) { g.SendTovriksNotice("N"); }, "3c 50 0100 4e"},
      {[](Game& g) { g.SendTovriksMemo(true, "N"); }, "3c 58 02 0100 4e"},
      {[](Game& g) { g.SendTovriksMemo(false, ""); }, "3c 58 03 0000"},
      {[](Game& g) { g.SendTovriksWarBoard(); }, "3c 60"},
      {[](Game& g) { g.SendTovriksBankOpen(); }, "3c 61"},
  });
}

TEST_CASE_FIXTURE(Connected, "requests of stalls, shops, quests and events") {
  // Two messages: first the flag 00, then the text. Of the 50 letters passed, 40 go out, hence the
  // length 2800.
  const std::string advert = "68 31 05 00 + 68 07 2800" + Replace(std::string(40, 'x'), "x", "61");
  // Too large for the one byte it gets in the temple messages. They carry ff, so it is capped at
  // 255; truncation would give 2c.
  client.LastTempleEventId = 300;
  // SendSkillHotkeySave writes ten pairs of index and count, from 00 00 to 09 00. This entry is in
  // the second profile, so the pair 01 01 is followed by 07000000.
  client.HotkeyProfiles.ReplaceProfile(QelHotkeyDataType::Profile2, {7});
  // Purchases look up the item by its catalog id: 7 sends 161 along, while the gift for the
  // unknown id 8 sends item 0.
  QelZurStore::SetCatalog({{.Id = 7, .ItemId = 161}});
  // A refund is looked up by serial. For 10, which isn't in the list, both serial and item go out
  // as 0.
  QelZurStore::SetRefundList({{.Serial = 9, .ItemId = 161}});
  // The store lists, the hotkeys and the event id above must be set before these rows run. A
  // purchase with a count of 0 is sent as 1, and SendPpCard joins its two parts, 12 and "34", into
  // one string, "1234".
  CheckAll({
      {[](Game& g) { g.SendMerchantOpen(); }, "68 01"},
      {[](Game& g) { g.SendMerchantClose(); }, "68 02"},
      {[](Game& g) { g.SendMerchantItemAdd(161, 2, 500, 3, 4); }, "68 03 a1000000 02000000 f4010000 03 04 03"},
      {[](Game& g) { g.SendMerchantItemAdd(161, 2, 500, 3, 4, 1, true); }, "68 03 a1000000 02000000 f4010000 03 04 01"},
      {[](Game& g) { g.SendMerchantItemAdd(161, 2, 500, 3, 4, 0, true); }, "68 03 a1000000 02000000 f4010000 03 04 02"},
      {[](Game& g) { g.SendMerchantItemCancel(4); }, "68 04 04"},
      {[](Game& g) { g.SendMerchantItemList(5); }, "68 05 0500"},
      {[](Game& g) { g.SendMerchantItemBuy(161, 0, 4, 3); }, "68 06 a1000000 00000000 04 03"},
      {[](Game& g) { g.SendMerchantInsert(std::string(50, 'a'), false); }, advert},
      {[](Game& g) { g.SendMerchantTradeCancel(); }, "68 08"},
      {[](Game& g) { g.SendBuyingMerchantOpen(); }, "68 21"},
      {[](Game& g) {
         // The flag goes out in a message of its own before the list. In the entry, 3 has one byte
         // and the other numbers have four.
         g.SendBuyingMerchantInsert(std::array{QelBuyingMerchantEntry{161, 2, 3, 4}}, true);
       },
       "68 31 05 01 + 68 22 01 a1000000 02000000 03 04000000"},
      {[](Game& g) { g.SendBuyingMerchantItemList(5); }, "68 23 0500"},
      {[](Game& g) { g.SendBuyingMerchantSell(3, 4, 5); }, "68 24 03 04 05000000"},
      {[](Game& g) { g.SendBuyingMerchantClose(); }, "68 27"},
      {[](Game& g) { g.SendMerchantSearchOpen(7, false); }, "68 30 01 07000000"},
      {[](Game& g) { g.SendMerchantSearchOpen(7, true); }, "68 30 04 07000000"},
      {[](Game& g) { g.SendMerchantSearchMove(5); }, "68 30 05 0500"},
      {[](Game& g) { g.SendSlaveFlag(true); }, "68 31 05 01"},
      {[](Game& g) { g.SendSlaveClose(); }, "68 31 04"},

      {[](Game& g) { g.SendZurCatalogRequest(); }, "a2 01 + a2 02"},
      {[](Game& g) {
         // Three bytes 01 in a row: the first argument, the number of entries and the first field
         // of the entry.
         g.SendMerchantRestore(1, std::array{QelMerchantRestoreEntry{1, 161, 2, 3, 4, 5}});
       },
       "68 33 01 01 01 a1000000 02000000 03000000 04 05000000"},
      {[](Game& g) { g.SendZurPurchase(7, 0); }, "a2 03 00 07000000 a1000000 01000000"},
      {[](Game& g) { g.SendZurGift(8, "Bo", 2); }, "a2 03 01 08000000 00000000 02000000 0200 426f"},
      {[](Game& g) {
         // A count of 0 in a basket line becomes 1, as it does in a single purchase.
         g.SendZurBasket("K", std::array{QelZurBasketLine{7, 161, 0}});
       },
       "a2 0b 0100 4b 01 07000000 a1000000 01000000"},
      {[](Game& g) { g.SendZurRefundReturn(9); }, "a2 05 09000000 a1000000"},
      {[](Game& g) { g.SendZurRefundReturn(10); }, "a2 05 00000000 00000000"},
      {[](Game& g) { g.SendZurRefundList(); }, "a2 04"},
      {[](Game& g) { g.SendStoreBalanceRequest(); }, "a2 06"},
      {[](Game& g) { g.SendBalanceExchange(1, 2, 3); }, "a2 07 01000000 02000000 03000000"},
      {[](Game& g) { g.SendStoreWheel(1); }, "a2 09 01"},
      {[](Game& g) { g.SendPromotionCheck("AB"); }, "a2 0a 0200 4142"},
      {[](Game& g) { g.SendPpCard(12, "34"); }, "a2 0c 0400 31323334"},
      {[](Game& g) { g.SendStoreItemExchangeList(3, 161, false); }, "a2 0d 11 a1000000"},
      {[](Game& g) {
         // The two ids at the end come without a count in front of them.
         g.SendStoreItemExchange(3, 161, 1, std::array{7u, 8u}, true);
       },
       "a2 0e 03 a1000000 01 07000000 08000000"},
      {[](Game& g) { g.SendPersonalCape(0, 1); }, "70 01 01 0000 01000000"},
      {[](Game& g) { g.SendPersonalCape(0, 0); }, ""},
      {[](Game& g) { g.SendDailyRewardOpen(); }, "b8 01"},
      {[](Game& g) { g.SendDailyRewardClaim(7); }, "b8 02 07"},

      {[](Game& g) { g.SendNpcEvent(5, 9, 1); }, "20 01 0500 09000000"},
      {[](Game& g) { g.SendClientEvent(5); }, "20 00 0500 ffffffff"},
      {[](Game& g) { g.SendSelectMsg(2, "a.lua", -1); }, "55 02 ff"},
      {[](Game& g) { g.SendQuest(3, 9); }, "64 07 09000000"},
      {[](Game& g) { g.SendQuest(12, 9); }, ""},
      {[](Game& g) { g.SendQuestAutoDaily(); }, "64 0e 01"},
      {[](Game& g) { g.SendQuestAutoSelect(9); }, "64 0e 02 0900"},
      {[](Game& g) { g.SendAchieveLoad(); }, "99 04"},
      {[](Game& g) { g.SendMadClassSelect(9); }, "53 0f 02 09000000"},
      {[](Game& g) { g.SendSkillHotkeyLoad(); }, "79 02"},
      {[](Game& g) { g.SendSkillHotkeySoul(); }, "79 03"},
      {[](Game& g) { g.SendSkillHotkeySave(); }, "79 01 0000 0101 07000000 0200 0300 0400 0500 0600 0700 0800 0900"},

      {[](Game& g) { g.SendTempleJoin(); }, "5f 07 02 ff"},
      {[](Game& g) { g.SendTempleDisband(); }, "5f 07 04 ff"},
      {[](Game& g) { g.SendMonsterStone(161); }, "5f 06 a1000000 01"},
      {[](Game& g) { g.SendRank(-1); }, "80 ff"},
      {[](Game& g) { g.SendRankBulletin(1); }, "80 64 01"},
      {[](Game& g) { g.SendRankClan(1); }, "80 65 01 01"},
      {[](Game& g) { g.SendRankClanRace(1); }, "80 66 01"},
      {[](Game& g) { g.SendRankUser(1, 2, 0); }, "80 67 01 02 00"},
  });
  // SendMadClassSelect also notes its choice in the shared state, besides sending it.
  CHECK(QelIngressState::Current().MadClassPendingId == 9);
  // The lists are static, so they would otherwise still be filled in the next test.
  QelZurStore::Clear();
}

TEST_CASE_FIXTURE(Connected, "passwords and codes stay out of the packet trace") {
  // The same secret as text and as the hex a packet dump would show; "A" is 41.
  const std::string secret = "AAAA", inHex = "41414141";
  // Sends one request with the trace switched on and tells whether the secret can be found in the
  // log.
  const auto traced = [&](const std::function<void(Game&)>& call) {
    // Lines from an earlier call would otherwise count for this one.
    log.clear();
    QelSocket::TraceEnabled = true;
    // Proves that the secret was really sent. If it weren't, its absence from the log would mean
    // nothing.
    CHECK(Sent(call).find(inHex) != std::string::npos);
    // The switch is static, so it goes off again before the log is read and before other tests
    // run.
    QelSocket::TraceEnabled = false;
    const std::string all = fmt::format("{}", fmt::join(log.Lines(), "\n"));
    // Either form counts as a find, the hex dump or plain text.
    return all.find(inHex) != all.npos || all.find(secret) != all.npos;
  };
  // The counter-check: ordinary chat does appear in the trace, so the search below is able to find
  // something.
  CHECK(traced([&](Game& g) { g.SendChat(1, secret); }));
  CHECK_FALSE(traced([&](Game& g) { g.SendPpCard(1234, secret); }));
  CHECK_FALSE(traced([&](Game& g) { g.SendPromotionCheck(secret); }));
  CHECK_FALSE(traced([&](Game& g) { g.SendZurBasket(secret, {}); }));
  // With a password this sends two messages, and the secret is in the second.
  CHECK_FALSE(traced([&](Game& g) { g.SendVipOpen(5, secret); }));
  CHECK_FALSE(traced([&](Game& g) { g.SendSecondPassword(secret); }));
}
