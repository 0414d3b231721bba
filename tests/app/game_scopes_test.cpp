// What the models hold when the connection, the character, the server or the account changes.
#include "engine/base/log.h"
#include "model/chat/msg_bus.h"
#include "model/quests/quest_state.h"
#include "model/skills/skill_cooldowns.h"
#include "model/skills/skill_soul.h"
#include "model/social/friend_state.h"
#include "model/social/king_title_registry.h"
#include "model/social/party_state.h"
#include "model/social/tovriks_state.h"
#include "model/trade/exchange_state.h"
#include "model/trade/own_stall.h"
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "net/game_client/clan_mark_cache.h"
#include "net/game_client/game_client.h"
#include "net/records/ingress_state.h"
#include "net/records/zur_store.h"
#include "net/wire/opcodes.h"
#include "support/login_player.h"
#include "support/record_bytes.h"
#include "world/avatar/remote/stealth_visual.h"

namespace {

using enum GameScope;

// Each visit to the game has a letter, by which all that it brought is known: as a name or as a number.
struct Model {
  std::string name;
  // The narrowest scope whose end must clear the model; it has to outlast the end of those before
  // it in GameScope.
  GameScope endsWith;
  Opcode opcode;
  std::string body;  // "##" is the letter
  bool (*holds)(char);
};
// The same for what the player's own doing puts there.
struct OwnModel {
  std::string name;
  GameScope endsWith;
  void (*fill)(char);
  bool (*holds)(char);
};

QelIngressState& Ingress() { return QelIngressState::Current(); }
QelTovriksState& Clan() { return QelTovriksState::Current(); }
std::string Name(char letter) { return {letter}; }
bool Any(const auto& rows, const auto& value, auto field) { return std::ranges::count(rows, value, field) > 0; }

// The clan's lines of the log, which end with the character, and those of the chat, which end with
// the account, are looked up in the same snapshot.
bool HasLine(const std::string& text) { return Any(QelMsgBus::Snapshot(), text, &QelMsgBus::Line::Text); }

bool RespawnWaits() {
  // Taking it removes it, so it is put back; otherwise a check would itself clear what the next
  // one looks for.
  const auto at = Ingress().TryTakeRegene();
  if (at) Ingress().StashRegene(*at);
  return at.has_value();
}

// A name of one character: its length in two bytes, the low one first, and then the letter.
const std::string kName = " 0100 ## ";

// Filled by raw messages. Some checks ignore the letter and see only whether anything is there.
// That is enough, because CheckModels looks for the remains of a visit before FillModels brings
// the data of the next.
const Model kModels[] = {
    {"party", Connection, Opcode::PartyOrForce, "03 ##00 00" + kName + Zeros(40),
     [](char c) { return QelPartyState::Current().Find(c) != nullptr; }},
    {"party invitation", Connection, Opcode::PartyOrForce, "02 ##00" + kName,
     [](char c) { return QelPartyState::Current().PendingInviterSocketId == c; }},
    {"trade", Connection, Opcode::PerTrade, "01 ##00",
     [](char c) { return QelExchangeState::Current().PartnerSid == c; }},
    {"flashes", Connection, Opcode::Notice, "09 01 ##000000 3c000000",
     [](char c) { return Ingress().Flashes[1].Bonus == uint32_t(c); }},
    {"soul gems", Connection, Opcode::SkillHotkey, "03 0100 ##00 0200 0300 0400",
     [](char) { return !QelSkillSoul::SkillSouls.empty(); }},

    {"quests", Character, Opcode::Quest, "01 00 0100 ##00 01",
     [](char c) { return QelQuestState::Current().StateOf(c) == 1; }},
    {"quest counters", Character, Opcode::Quest, "09 01 ##00 0500" + Zeros(6),
     [](char c) { return QelQuestState::Current().TryGetKills(c) != nullptr; }},
    {"automatic quest", Character, Opcode::Quest, "0d 01" + kName + Zeros(8),
     [](char c) { return QelQuestState::Current().AutoTitle == Name(c); }},
    {"friends", Character, Opcode::FriendInfo, "03 00" + kName + "0700 00000000 01",
     [](char c) { return Any(QelFriendState::Current().Friends, Name(c), &QelFriendEntry::Name); }},
    {"clan members", Character, Opcode::Tovriks,
     "0d 01 3200" + kName + Zeros(9) + "0100" + Zeros(6) + kName + Zeros(10),
     [](char c) { return Any(Clan().Members, Name(c), &QelTovriksMemberInfo::Name); }},
    {"clan points", Character, Opcode::Tovriks, "3b 01 05000000 ##000000",
     [](char c) { return Clan().ClanPoint == c; }},
    {"clan donors", Character, Opcode::Tovriks, "40 01" + kName + "##000000",
     [](char c) { return Any(Clan().PointsList, uint8_t(c), &QelTovriksPackets::PointsEntry::Points); }},
    {"clan memo", Character, Opcode::Tovriks, "58 03 01" + kName, [](char c) { return Clan().MyMemo == Name(c); }},
    {"alliance", Character, Opcode::Tovriks, "22 01" + kName + "0900" + kName + "00 00",
     [](char) { return Clan().Alliance.has_value(); }},
    {"clan heirs", Character, Opcode::Tovriks, "3e 01 0100" + kName,
     [](char c) { return Clan().HandoverCandidates == std::vector{Name(c)}; }},
    {"lines of the log", Character, Opcode::Tovriks, "27" + kName,
     [](char c) { return HasLine("Clan member " + Name(c) + " has logged in."); }},
    {"class pick", Character, Opcode::MapEvent, "0f 01 01 00 01 ##000000" + kName + Zeros(43),
     [](char c) { return Any(Ingress().MadClass, Name(c), &QelMadClassChoice::Name); }},
    {"respawn", Character, Opcode::Regene, "0000##42" + Zeros(8), [](char) { return RespawnWaits(); }},
    {"stall while away", Character, Opcode::Merchant, "31 01 ##000000 01",
     [](char c) { return Ingress().SlaveDuration == uint32_t(c); }},

    {"clan marks", Server, Opcode::Tovriks, "23 00 0100 ##00 0100 0000",
     [](char c) { return QelClanMarkCache::Current().TryGetClan(c) != nullptr; }},
    {"clan grades", Server, Opcode::Tovriks, "0c 0100 ##00 01 01", [](char c) { return Clan().Grades.contains(c); }},
    {"kings", Server, Opcode::King, "01 00000000 01 02 ####",
     [](char c) { return QelKingTitleRegistry::IsKing(Name(c) + c, 1); }},

};

// Whether a mark is asked for, on a connection that is none.
bool AsksForMark(char letter) {
  // EnsurePlayer tries to send through a client without a connection, which shows as this line in
  // the log. The first call for a letter asks, and a further one only when the cache has forgotten
  // the letter. So a check on a forgotten letter marks it as asked for again; the next visit uses
  // another.
  bool sent = false;
  const LogListener log(
      [&](LogLevel, std::string_view line) { sent |= line.find("Send: not connected") != line.npos; });
  QelGameClient nobody(GameEvents());
  QelClanMarkCache::Current().EnsurePlayer(&nobody, letter, 1);
  return sent;
}

const OwnModel kOwnModels[] = {
    {"hunt", Connection, [](char) { QelGameClient::ServerGenieActive = true; },
     [](char) { return QelGameClient::ServerGenieActive; }},
    {"cooldowns", Connection, [](char c) { QelSkillCooldowns::Arm(c, 1e6); },
     [](char c) { return QelSkillCooldowns::IsOn(c); }},
    {"stall to open", Connection, [](char) { QelOwnStall::InsertPending = true; },
     [](char) { return QelOwnStall::InsertPending; }},
    {"wanted items", Connection,
     [](char c) {
       // The 11 is the same on each visit; only the count carries the letter.
       QelOwnStall::WantedRows[0] = {11, c};
     },
     [](char c) { return QelOwnStall::WantedRows[0].Count == c; }},
    {"cash shop", Connection, [](char c) { QelZurStore::AddBasket(c, 11, 1); },
     [](char c) { return Any(QelZurStore::Basket, uint32_t(c), &QelZurBasketLine::StoreItemId); }},
    {"hiding", Connection, [](char) { QelStealthVisual::SetLocalWireInvis(1); },
     [](char) { return QelStealthVisual::LocalIsInvisible(); }},
    {"marks asked for", Connection, [](char c) { AsksForMark(c); }, [](char c) { return !AsksForMark(c); }},
    {"lines of the chat", Account, [](char c) { QelMsgBus::Chat("Said by " + Name(c), 1); },
     [](char c) { return HasLine("Said by " + Name(c)); }},
    {"nation by the server", Character, [](char) { QelEnterGameContext().Place({.VictoryNation = 1}); },
     [](char) { return Ingress().ServerNation == 1; }},
};

void CheckModels(char letter, std::optional<GameScope> ended) {
  const auto check = [&](const auto& model) {
    CAPTURE(model.name);
    // Relies on GameScope running from the narrowest to the widest. When Character has ended, the
    // friends must be gone, as Character < Character is false, while the clan marks, which end
    // with Server, must still hold the old letter. With nothing ended, all must hold.
    CHECK(model.holds(letter) == (!ended || *ended < model.endsWith));
  };
  std::ranges::for_each(kModels, check);
  std::ranges::for_each(kOwnModels, check);
}

void FillModels(Standin& standin, char letter) {
  for (const Model& model : kModels) {
    // For 'A', the body "02 ##00" + kName becomes 024100010041: the number 65 in two bytes, then
    // the name "A" behind its length.
    const std::string body = Replace(Replace(model.body, "##", Hex(Name(letter))), " ", "");
    REQUIRE(standin.Tell(fmt::format("raw {:02X}{}", int(model.opcode), body)) == "ok");
  }
  for (const OwnModel& model : kOwnModels) model.fill(letter);
  // The stand-in would answer the game's start with empty lists.
  for (const Opcode list : {Opcode::FriendInfo, Opcode::SkillHotkey, Opcode::SkillHotkey})
    standin.Tell(fmt::format("silent {:02X}", int(list)));
}

}  // namespace

TEST_CASE_FIXTURE(LoginPlayer, "nothing is left of what has ended, and nothing lost of what goes on or begins") {
  const auto toHall = [this] {
    ReturnToCharacterSelect();
    CHECK(Sees("hall"));
  };
  // Expects to be in the hall already; the tap there brings up Sela.
  const auto toSela = [this] {
    CHECK(Sees("hall"));
    Tap("btn_right");
  };
  const auto toSecondServer = [&](const char* name) {
    toHall();
    Tap("btn_exit");
    Login(name);
    Tap("Btn_list_2");
    Connect();
  };
  struct Change {
    std::string what;
    std::function<void()> make;
    // The widest scope that the change ends; models of wider ones must survive it.
    GameScope ends;
    std::string plays;
  };
  // Each change starts where the one before has left off, so their order counts. The last two both
  // log in to the second server, and so the step between them is a change of account, not of
  // server.
  const Change changes[] = {
      {"a reconnect",
       [&] {
         standin.Tell("drop");
         Sees("[Connect Again], [Quit]");
       },
       Connection, "Brann"},
      {"the same character", toHall, Connection, "Brann"},
      {"another character",
       [&] {
         toHall();
         toSela();
       },
       Character, "Sela"},
      {"another server",
       [&] {
         toSecondServer("ada");
         toSela();
       },
       Server, "Sela"},
      {"another account", [&] { toSecondServer("eli"); }, Account, "Tavin"},
  };

  // The new visit's messages come right behind the answer to the selection, before the game starts.
  char letter = 'A';
  // Empty on the first visit, when there is nothing earlier to check.
  std::optional<GameScope> ended;
  auto& player = QelPlayerState::Current();
  // Runs on each answer to a selection. After a change it checks the old letter against the scope
  // that has ended and moves on to the next letter; then it fills the models for the visit that
  // begins. Their data must survive the start of the game, which is what CheckModels asks for
  // after play().
  session->OnSelCharResult.Set(*session, [&] {
    if (ended) CheckModels(letter++, ended);
    // The player's own data may outlive only a change that ends no more than the connection.
    if (ended) CHECK(player.HasMyInfo == (ended == Connection));
    FillModels(standin, letter);
  });
  const auto play = [&] {
    REQUIRE(PlaysIntoGame());
    standin.Tell(fmt::format("stall-time {}", int(letter)));  // the stand-in has told its own at the arrival
    // CheckModels looks for the letter here right after play(), so this waits until the new value
    // has come in.
    Until([&] { return Ingress().SlaveDuration == uint32_t(letter); });
  };
  play();
  CheckModels(letter, {});
  for (const Change& change : changes) {
    CAPTURE(change.what);
    // Set before the change is made, since the handler above reads it once the new selection is
    // answered.
    ended = change.ends;
    change.make();
    play();
    CheckModels(letter, {});
    CHECK((player.HasMyInfo && player.Name == change.plays && player.Nation == session->Account.Nation));
  }
  // Five changes take 'A' to 'F', so the handler has made its check once for each; a selection
  // answered twice, or not at all, would show here.
  CHECK(letter == 'F');
  // The models are shared by the whole program, so what the last visit left is ended here at the
  // widest scope, before other tests run.
  OnScopeEnded(Account);
}
