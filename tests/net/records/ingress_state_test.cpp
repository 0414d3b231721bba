/*
 * Feeds hand-written bodies to the Apply methods of QelIngressState and checks what it keeps,
 * which events it raises and what it hands on to the player. Fixture gives each case a new state,
 * but the player is QelPlayerState::Current(), shared by the cases, so what one sets there can
 * reach the next. The class-pick event needs its order: a list, then a pending id, then the
 * result, then the end. The stall listing also needs ItemClassOf, which tells how long a slot is.
 */
#include "net/records/ingress_state.h"

#include "model/units/player_state.h"
#include "net/records/special_block.h"
#include "support/record_bytes.h"

namespace {

// A state of its own, and how often its events and the player's came.
struct Fixture {
  QelIngressState state;
  QelPlayerState& player = QelPlayerState::Current();
  int flashes = 0, stalls = 0, changes = 0;
  std::string mad;
  // Declared last and so destroyed first, before the counters that the listeners write to through
  // this.
  std::vector<Token> tokens;

  Fixture() {
    tokens.push_back(state.FlashChanged.Listen([this] { ++flashes; }));
    tokens.push_back(state.SlaveChanged.Listen([this] { ++stalls; }));
    tokens.push_back(player.Changed.Listen([this] { ++changes; }));
    tokens.push_back(state.MadClassListArrived.Listen([this] { mad += "list "; }));
    tokens.push_back(
        state.MadClassSelectResult.Listen([this](uint8_t result) { mad += fmt::format("result{} ", result); }));
    tokens.push_back(state.MadClassCleared.Listen([this] { mad += "cleared "; }));
  }
  // The Apply methods take a non-const reference, so the body needs a name and can't be passed as
  // a temporary.
  void Apply(void (QelIngressState::*apply)(QelByteBuffer&), const std::string& hex) {
    QelByteBuffer body = Body(hex);
    (state.*apply)(body);
  }
};

// One entry of the class list: the id, the name "A" after its 16-bit length, then class and race,
// and zeros for the rest.
std::string Choice(std::string_view id, std::string_view classAndRace) {
  return std::string(id) + "0100 41" + std::string(classAndRace) + Zeros(40);
}

}  // namespace

TEST_CASE_FIXTURE(Fixture, "bonuses run until the server or the connection ends them") {
  // The body holds the kind 2, then the bonus as a little-endian 32-bit number: hex 32 is 50.
  Apply(&QelIngressState::ApplyFlash, "02 32000000 100e0000");
  CHECK(state.FlashActive(2));
  CHECK(state.Flashes[2].Bonus == 50);
  CHECK_FALSE(state.FlashActive(0));
  Apply(&QelIngressState::ApplyFlash, "07 32000000 100e0000");
  Apply(&QelIngressState::ApplyFlash, "00 00000000 0000");  // cut short
  CHECK(flashes == 2);
  state.ClearFlashes();
  // The second call finds nothing to clear and raises no event, so two calls add one to the count.
  state.ClearFlashes();
  CHECK(flashes == 3);
  CHECK_FALSE(state.FlashActive(2));
}

TEST_CASE_FIXTURE(Fixture, "the class-pick event lends a class and gives the own one back") {
  player.ClassId = 105;
  // The last entry lacks three bytes: after its id and empty name, class and race would use up
  // part of the 40 zeros. It is dropped and the two before it stay.
  Apply(&QelIngressState::ApplyMapEvent,
        "0f 01 01 01 03" + Choice("07000000", "d200 03") + Choice("08000000", "cd00 00") + "09000000 0000" + Zeros(40));
  CHECK(state.MadClassDead);
  REQUIRE(state.MadClass.size() == 2);  // the third is cut short
  CHECK(state.MadClass[0].ClassId == 210);
  // The own class is remembered when the pick succeeds, not when the list arrives: the end of the
  // event gives back 101, not 105.
  player.ClassId = 101;  // a change before the pick, which stays
  player.Race = 1;

  // The result from the server doesn't say which character was picked. The pending id links it to
  // the entry of the list, here to class 210 and race 3.
  state.MadClassPendingId = 7;
  // Result 2 is announced to the listeners but lends no class and locks no gear; result 1 does
  // both.
  Apply(&QelIngressState::ApplyMapEvent, "0f 02 02");
  CHECK_FALSE(state.MadClassGearLocked);
  Apply(&QelIngressState::ApplyMapEvent, "0f 02 01");
  CHECK(state.MadClassGearLocked);
  CHECK(player.ClassId == 210);
  CHECK(player.Race == 3);

  Apply(&QelIngressState::ApplyMapEvent, "0f 01 01 00 00");  // another list doesn't take the lent class for the own
  // A zero after the list's opcode ends the event, unlike the list without entries above: the gear
  // is unlocked and the own class and race return.
  Apply(&QelIngressState::ApplyMapEvent, "0f 01 00");
  CHECK_FALSE(state.MadClassGearLocked);
  CHECK(player.ClassId == 101);
  CHECK(player.Race == 1);
  CHECK(mad == "list result2 result1 list cleared ");

  state.MadClassPendingId = 99;  // not in the list
  Apply(&QelIngressState::ApplyMapEvent, "0f 02 01");
  // The success still locks the gear, but without an entry there is no class to lend, so the own
  // one stays.
  CHECK(state.MadClassGearLocked);
  CHECK(player.ClassId == 101);
}

TEST_CASE_FIXTURE(Fixture, "the next character gets neither the class nor the stall nor the place of the last one") {
  player.ClassId = 101;
  Apply(&QelIngressState::ApplyMapEvent, "0f 01 01 00 01" + Choice("07000000", "d200 03"));
  state.StashRegene({1, 2, 3});
  Apply(&QelIngressState::ApplySlave, "01 05000000 01");
  // The stall outlives the connection, since it sells while the player is away; the end of the
  // character's scope takes it.
  OnScopeEnded(GameScope::Connection);
  CHECK(state.SlaveOnline);
  OnScopeEnded(GameScope::Character);
  player.ClassId = 205;
  // The event ends under the next character. Were anything left of the last one, 205 would be
  // overwritten with 101.
  Apply(&QelIngressState::ApplyMapEvent, "0f 01 00");
  CHECK(player.ClassId == 205);
  CHECK_FALSE(state.SlaveOnline);
  CHECK_FALSE(state.TryTakeRegene());
}

TEST_CASE_FIXTURE(Fixture, "a stall sells while the player is away") {
  // How many bytes follow a slot's fixed part depends on the item's class, so the case must supply
  // the classes. ItemClassOf is global and gets its former value back at the end.
  const auto before =
      std::exchange(ItemClassOf, [](uint32_t id) -> uint8_t { return id == 0xA2 ? kFamiliarClass : 0; });
  const std::string sword = "01 a1000000 01000000 02000000 0300 00 05000000", end = Zeros(19);
  const std::string familiar = "02 a2000000 01000000 01000000 0300 00 05000000 01000000 0100 41 010203040506";
  // After the two slots come three amounts of 10, 20 and 30, and the gold is the last of them.
  // They can be found only if both slots were read to their exact end.
  Apply(&QelIngressState::ApplySlave,
        "02 00 02" + sword + "00000000" + end + familiar + end + "0a000000 14000000 1e000000");
  CHECK(state.SlaveOnline);
  REQUIRE(state.SlaveSlots.size() == 2);
  CHECK(state.SlaveGold == 30);

  state.NoteSlaveSale(0xA1);
  CHECK(state.SlaveSlots[0].Count == 1);
  // The sword's slot began with two pieces; the second sale brings it to 0 and removes the slot.
  state.NoteSlaveSale(0xA1);
  CHECK(state.SlaveSlots.size() == 1);
  state.SlaveCash = INT32_MAX - 47;
  // 47 more would fit, so a payout of 100 stops at the largest 32-bit value and doesn't wrap to a
  // negative one.
  state.NoteSlavePayout(2, 100);
  CHECK(state.SlaveCash == INT32_MAX);
  // One listing, two sales and one payout raise an event each; the direct write to SlaveCash
  // raises none.
  CHECK(stalls == 4);

  // A ring of unknown class: nobody knows where the next slot begins, let alone the money.
  Apply(&QelIngressState::ApplySlave, "02 00 01" + sword + "01000000" + end + "ffffff7f ffffff7f ffffff7f");
  CHECK(state.SlaveSlots.empty());
  // The old amount stays, as the bytes behind an unreadable slot can't be told from amounts.
  CHECK(state.SlaveGold == 30);

  // Cut short within a familiar, or within its name: the slots before it are shown.
  Apply(&QelIngressState::ApplySlave, "02 00 02" + sword + "00000000" + end + familiar.substr(0, familiar.size() - 2));
  CHECK(state.SlaveSlots.size() == 1);
  CHECK(stalls == 6);
  // The cut leaves the length of the name, 1, without the letter it promises.
  Apply(&QelIngressState::ApplySlave, "02 00 02" + sword + "00000000" + end + familiar.substr(0, familiar.find(" 41")));
  CHECK(state.SlaveSlots.size() == 1);
  CHECK(stalls == 7);

  Apply(&QelIngressState::ApplySlave, "04 00");
  // The stall is closed by now, so a late payout no longer counts.
  state.NoteSlavePayout(2, 100);
  CHECK(state.SlaveCash == 0);
  ItemClassOf = before;
}

TEST_CASE_FIXTURE(Fixture, "a buying stall counts what was brought") {
  // wanted is what the buyer still lacks. Of 5 pieces with 2 still wanted, 3 were brought; with 0
  // wanted the slot goes. A slot of count 0 counts as one piece, and when more is wanted than the
  // slot holds, nothing was sold, not -1.
  for (const auto& [count, wanted, sold, left] : {std::tuple{5, 2, 3, 1}, {5, 0, 5, 0}, {0, 0, 1, 0}, {2, 3, 0, 1}}) {
    state.SlaveSlots = {{.Slot = 4, .ItemId = 7, .Count = count}};
    const auto brought = state.NoteBuyingBrought(4, wanted);
    CHECK(brought.ItemId == 7);
    CHECK(brought.Sold == sold);
    CHECK(int(state.SlaveSlots.size()) == left);
  }
  // Nothing is on slot 9, which shows as item 0.
  CHECK(state.NoteBuyingBrought(9, 0).ItemId == 0);
}

TEST_CASE_FIXTURE(Fixture, "tables and lists take what fits") {
  Apply(&QelIngressState::ApplyCharacterBonus, "02 0100 0200 0300");
  CHECK(state.KingBonus[1] == 2);
  Apply(&QelIngressState::ApplyCharacterBonus, "07 0100");
  // Both kinds of bonus raise the player's Changed, also the second with its single number.
  CHECK(changes == 2);
  Apply(&QelIngressState::ApplyMapEvent, "00 0a 0102030405060708090a");
  CHECK(state.MonumentNation[7] == 8);
  // Hex 64 promises 100 ids and the 400 zero bytes deliver them, but the list stops at 64.
  Apply(&QelIngressState::ApplyLootOptions, Zeros(10) + "05000000 64000000" + Zeros(400));
  CHECK(state.LootBlacklist.size() == 64);
  Apply(&QelIngressState::ApplyGamble, "02 0300 0100 41 010002 0100 41 010002 0100 42 010002");
  // B is in the list already, so this doesn't add it a second time.
  Apply(&QelIngressState::ApplyGamble, "03 0100 42 000000");
  Apply(&QelIngressState::ApplyGamble, "04 0100 41");
  CHECK(state.GambleUsers == std::vector<std::string>{"A", "B"});
  // Fills the list to its limit; the next newcomer, C, is turned away.
  state.GambleUsers.resize(4096, "A");
  Apply(&QelIngressState::ApplyGamble, "03 0100 43 000000");
  CHECK(state.GambleUsers.size() == 4096);
  Apply(&QelIngressState::ApplyVanguard, "02 02 0200" + Zeros(12) + "0100 41" + Zeros(12) + "0100 42");
  CHECK(state.VanguardNames == std::vector<std::string>{"A", "B"});
  // The count byte promises 255 entries, and the state keeps 8.
  Apply(&QelIngressState::ApplyVoice, "03 ff" + Zeros(3 * 20));
  CHECK(state.VoiceMutedCount == 8);
}

TEST_CASE_FIXTURE(Fixture, "what concerns the own character reaches it") {
  player.SocketId = 5;
  // Opcode 4 starts with the 64-bit amount, while opcode 3 below puts 16 bits before it. Reading
  // one as the other would shift the amount.
  Apply(&QelIngressState::ApplyExpSeal, "04 0700000000000000 0000000000000000");
  CHECK(state.ExpSealActive);
  CHECK(player.ExpSeal == 7);
  Apply(&QelIngressState::ApplyExpSeal, "03 0000 0800000000000000");
  CHECK_FALSE(state.ExpSealActive);
  CHECK(player.ExpSeal == 8);
  Apply(&QelIngressState::ApplyPremiumSwitch, "03 0100");
  CHECK(player.PremiumInUse == 3);
  CHECK(state.ApplyAuthority(5, 250));
  CHECK(player.Authority == 250);
  // The socket id isn't the player's, so the call returns false and leaves the authority alone.
  CHECK_FALSE(state.ApplyAuthority(6, 0));
  // Two seals, the premium and the own authority; the one for somebody else raises nothing.
  CHECK(changes == 4);
  // The player outlives the case, so a later one would otherwise take socket id 5 for its own.
  player.SocketId = QelSocketId::None;
  player.Authority = QelAuthorityType::User;
}
