/*
 * Plays whole sessions against a server of the test's own: login, choice of server, nation and
 * character, the entry, and what happens when a step is refused, cut off, unanswered or out of
 * turn. Player answers the session's questions as screens would, and Until runs frames till the
 * goal is reached or something is told. What the player is told gathers in told, the disconnect
 * prompts included. Time runs in three ways that tests move separately: real time for the network,
 * the seconds given to Frame, and now for the clock.
 */
#include "net/session/net_session.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/prefs.h"
#include "engine/scene/lifecycle.h"
#include "kit/engine.h"
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "net/game_client/game_client.h"
#include "net/login/password_hash.h"
#include "net/records/game_scope.h"
#include "net/session/new_char_stats.h"
#include "net/wire/socket.h"
#include "support/frame.h"
#include "support/locked_log.h"
#include "support/standin.h"

using namespace std::chrono_literals;

namespace {

// What the player is told, in order.
std::vector<std::string> told;

// Does what the screens do: answers each question of the session, until the character is in the game.
struct Player {
  // The handlers have to be in place before a login begins, for the session goes on through them.
  // told outlives the fixture and is cleared, or one test would find the texts of another.
  Player() {
    Clock::SetSource({[this] { return now; }, {}});
    told.clear();
    session.OnLoginFailed.Set(session, [](const std::string& why) { told.push_back(why); });
    session.OnLoginNeedOtp.Set(session, [] { told.push_back("code?"); });
    session.OnLoginNeedPasswordReset.Set(session, [] { told.push_back("new password?"); });
    // server is read when the list has come, so a test can change it between two logins.
    session.OnLoginSuccess.Set(session,
                               [this] { session.SelectServerAndEnterGame(session.ServerList().at(server), server); });
    session.OnNeedNationSelect.Set(session, [this] { session.SubmitNation(1); });
    session.OnCharactersReady.Set(session, [this] { Characters(); });
    session.OnReentry.Set(session, [](const QelEnterGameContext& context) { QelEnterGameContext::Current = context; });
    // Each ended scope adds the letter at its place in the enum: "CH" means that the fifth ended
    // and then the sixth. A scope added to GameScope needs a letter at the same place here.
    scopes = OnScopeEnded.Listen([this](GameScope scope) { ended += "BLZMCHSA"[static_cast<int>(scope)]; });
  }
  // The session goes while standin is still alive. The clock's source points into this fixture and
  // has to be taken out before now is gone.
  ~Player() {
    Destroy(session.node());
    Lifecycle::FreeDestroyed();
    QelEnterGameContext::Current.reset();
    Clock::SetSource({});
    QelSocket::TraceEnabled = false;
  }

  // Runs whenever the list of characters is ready. An account without any makes one and returns;
  // the list that comes after the creation leads back here, and this time to Enter. The number in
  // the name keeps two creations of one test apart.
  void Characters() {
    if (session.Account.Characters.at(0).IsEmpty()) {
      QelNewCharRequest wanted;
      wanted.Name = "Newt" + std::to_string(++created);
      return session.CreateCharacter(wanted, [](uint8_t) {});
    }
    Enter(hero.empty() ? session.Account.Characters[0].Name : hero);
  }
  // The start is sent only after the selection was granted. selected counts the answers, refusals
  // too, so a test can see that pressing twice was answered once.
  void Enter(const std::string& name) {
    session.EnterSelectedCharacter(name, 21, [=, this](const QelSelCharResult& result) {
      ++selected;
      if (result.Ok()) return session.SendGameStartNextFrame(1, name);
      told.push_back(std::string(result.FailText()));
    });
  }

  // Plays until something has come of it, or the player is told something.
  bool Until(const std::function<bool()>& done) {
    // Whatever is told ends the wait, expected or not, so Until([] { return false; }) waits for
    // the next text. Otherwise the limit is 20000 rounds of at least half a millisecond, ten
    // seconds or more.
    const size_t before = told.size();
    for (int i = 0; i < 20000 && !done() && told.size() == before; ++i) {
      Frame();
      std::this_thread::sleep_for(500us);
    }
    for (int i = 0; i < 5; ++i) Frame();  // whatever comes on top
    // Asked once more, since the extra frames may have undone it.
    return done();
  }
  // Begins from whatever state the session is in, so a login after a loss or out of a running game
  // is tested as well.
  bool Login(const std::string& account, const std::string& password = "sample") {
    session.BeginLogin(account, password);
    return Until([this] { return session.IsInGame(); });
  }
  // Takes the texts out, so each check sees only what came since the one before.
  std::string Told() { return fmt::format("{}", fmt::join(std::exchange(told, {}), "; ")); }

  // Members are built from the top, so the server is there before Ensure makes the session.
  Standin standin;
  double now = 1000;
  QelNetSession& session = QelNetSession::Ensure();
  Token scopes;
  std::string ended;  // first letters of the scopes
  std::string hero;   // to enter with; none: the first
  int server = 0, created = 0, selected = 0;
};

const std::string kLost = "Disconnected from server";

}  // namespace

// The screens above the session.
void SetGameRoutes(QelNetSession&) {}
// The text keeps apart the two prompts that the session can ask for, with and without a reconnect.
void ShowDisconnect(bool canReconnect) { told.push_back(canReconnect ? "prompt with a way back" : "prompt"); }
void HideDisconnect() {}

TEST_CASE_FIXTURE(Player, "every answer to a login ends where it should, and no secret in the log") {
  const LockedLog log;
  // Packets have to reach the log for this test to mean anything. The check for SEND : F5 below
  // shows that they did; without it, finding no secret would prove nothing.
  Config().packetTrace = true;
  struct Answer {
    std::string account, password;
    int code;
  };
  // Account and password pick the server's answer. Its code must arrive both in the text and in
  // LastAuthCode.
  for (const Answer& answer : std::initializer_list<Answer>{{"ada", "wrong", 3},
                                                            {"nobody", "sample", 2},
                                                            {"blocked", "sample", 4},
                                                            {"busy", "sample", 5},
                                                            {"full", "sample", 11}}) {
    CHECK_FALSE(Login(answer.account, answer.password));
    CHECK(Told() == fmt::format("auth={}", answer.code));
    CHECK(session.LastAuthCode == answer.code);
  }

  // The question comes along with code 16, and the session then waits for SubmitOtp without a new
  // login. A wrong code sets 17 and asks again, so the right one can follow directly.
  CHECK_FALSE(Login("otp"));
  CHECK(Told() == "code?; auth=16");
  session.SubmitOtp("000000");
  CHECK_FALSE(Until([this] { return session.IsInGame(); }));
  CHECK(Told() == "code?; Error! OTP number is incorrect.");
  CHECK(session.LastAuthCode == 17);
  session.SubmitOtp("123456");
  CHECK(Until([this] { return session.IsInGame(); }));

  CHECK_FALSE(Login("reset"));
  CHECK(Told() == "new password?; auth=21");
  // A new password equal to the old one leaves the reset open for another try. Success closes it,
  // so the submit after that is turned down at once, without a frame.
  session.SubmitPasswordReset("sample", "sample");
  CHECK_FALSE(Until([this] { return session.IsInGame(); }));
  CHECK(Told() == "new password?; Your new password cannot be the same as your old password.");
  session.SubmitPasswordReset("brandnew", "brandnew");
  CHECK_FALSE(Until([this] { return session.IsInGame(); }));
  CHECK(Told() == "Password changed successfully. Please re-login!");
  session.SubmitPasswordReset("brandnew", "brandnew");
  CHECK(Told() == "Password reset session expired; login again.");
  CHECK(Login("reset", "brandnew"));
  CHECK(log.Holds("SEND : F5"));
  // Each secret is looked for as it is, in hex, hashed, and as the hash in hex, whatever the case
  // of the letters. In a dump of packets the plain form alone would not be found.
  for (const std::string secret : {"sample", "brandnew", "123456"})
    for (const std::string& form :
         {secret, Hex(secret), QelPasswordHash::Hash(secret), Hex(QelPasswordHash::Hash(secret))})
      CHECK_FALSE(ContainsFold(log.Text(), form));

  // Refused on the spot: the text is there before a frame has run.
  session.useNetwork = false;
  session.BeginLogin("ada", "sample");
  CHECK(Told() == "Network disabled");
}

TEST_CASE_FIXTURE(Player, "the way into the game") {
  session.BeginLogin("ada", "sample");
  // This gate hands out the client during play: nothing yet here, the session's own client once
  // the character is in the game, and nothing again after a loss.
  CHECK_FALSE(GameClient(Gate::Gameplay));
  CHECK(Until([this] { return session.IsInGame(); }));
  CHECK(Told() == "");
  CHECK(session.ServerList().size() == 2);
  CHECK(session.LastNews.size() == 2);
  CHECK(session.Account.PremiumHours == 48);
  CHECK(session.Account.Nation == 1);
  CHECK(session.Account.Characters[2].Name == "Sela");
  CHECK(QelPlayerState::Current().Name == "Brann");
  CHECK(GameClient(Gate::Gameplay) == session.Game());
  // The hex is 01, "ada", "Brann" and 01. A plain entry ends in 00, so this has to fail, which
  // also shows that expect notices a single wrong byte. The next command writes the packet with
  // quoted texts and the right ending.
  CHECK(standin.Tell("expect 04 01030061646105004272616e6e01").starts_with("error"));
  CHECK(standin.Tell(R"(expect 04 01 "ada" "Brann" 00)") == "ok");
  CHECK(standin.Tell("unknown") == "");

  // A new account chooses a nation and makes a character.
  CHECK(Login("new"));
  CHECK(standin.Tell("state new") == "nation=1 characters=Newt1,,,");
}

TEST_CASE_FIXTURE(Player, "a character that can't enter") {
  CHECK_FALSE(Login("jail"));
  CHECK(Told() == "This character is in a dungeon.");
  CHECK_FALSE(Login("rename"));
  // One attempt gives two texts: the reason, and then the general failure.
  CHECK(Told() == "This character name must be changed before entering the game.; Character selection failed.");
  // The hall renames it, asks for the characters again, and the way is free.
  session.Game()->SendSelectNameChange("Nobody", "Somebody");
  session.RequestCharacters();
  CHECK(Until([this] { return session.IsInGame(); }));
  CHECK(QelPlayerState::Current().Name == "Somebody");
}

TEST_CASE_FIXTURE(Player, "a request out of turn takes no other's answer away") {
  // An empty handler keeps the session in the hall, so that the test can ask for things in the
  // wrong order.
  session.OnCharactersReady.Set(session, [] {});
  session.BeginLogin("ada", "sample");
  REQUIRE(Until([this] { return !session.Account.Characters.empty(); }));
  std::vector<int> answers;
  const auto create = [&] {
    session.CreateCharacter({.SlotIndex = 1, .Name = "Newt"}, [&](uint8_t result) { answers.push_back(result); });
  };
  create();
  // The creation still waits for its answer. Entering now is refused with a text, and neither it
  // nor the request for the list may swallow that answer: Newt must turn up in slot 1.
  Enter("Brann");
  session.RequestCharacters();
  CHECK(Told() == "Character selection failed.");
  CHECK(Until([this] { return session.Account.Characters[1].Name == "Newt"; }));

  // Now the selection is the one that waits. The creation is turned down with 255, the nation has
  // no effect, and the selection's answer still leads into the game. answers therefore holds 0 for
  // the first creation and 255 for the second.
  Enter("Brann");
  create();
  session.SubmitNation(2);
  CHECK(Until([this] { return session.IsInGame(); }));
  CHECK(answers == std::vector{0, 255});
}

TEST_CASE_FIXTURE(Player, "a connection that ends is told once, and the next try leads into the game") {
  // trap is set for one login, and told is what the player hears of it; empty means that the login
  // gets through all the same. Nation and first character are asked of new accounts, so each of
  // those rows brings its own.
  struct Cut {
    std::string trap, told, account = "ada";
  };
  const std::string back = "prompt with a way back";
  CHECK(Login("ada"));  // from now on it is known that this server lets lost players back in
  const Cut cuts[] = {
      {"drop-on F3", kLost},  // account
      {"drop-after F3", kLost},
      {"drop-on F5", kLost},  // servers
      {"drop-after F5", ""},  // that was all the login server had to say
      {"drop-on 2B", kLost},  // version
      {"drop-after 2B", kLost},
      {"drop-on 01", kLost},  // login
      {"drop-after 01", kLost},
      {"drop-on 05", kLost, "new1"},  // nation
      {"drop-after 05", kLost, "new2"},
      {"drop-on 0C", kLost},             // characters
      {"drop-on 02", "prompt", "new3"},  // new character
      {"drop-after 02", kLost, "new4"},
      {"drop-on 04", "Character selection failed."},  // entering
      {"drop-after 04", back},
      {"drop-on 0D", back},  // the game's start
      {"drop-after 0D", back},
  };
  for (const Cut& cut : cuts) {
    CAPTURE(cut.trap);
    standin.Tell("account " + cut.account);
    CHECK(standin.Tell(cut.trap) == "ok");
    // The first login must get into the game exactly when there is nothing to tell. The trap is
    // used up by then, and the second login, begun on what the first left behind, has to go
    // through in silence.
    CHECK(Login(cut.account) == cut.told.empty());
    CHECK(Told() == cut.told);
    CHECK(Login(cut.account));
    CHECK(Told() == "");
  }
}

TEST_CASE_FIXTURE(Player, "a connection lost or deaf in the character hall: the next press connects again") {
  // No handler enters by itself, so the Enter at the end has to do everything: connect if needed,
  // log in and select.
  session.OnCharactersReady.Set(session, [] {});
  session.BeginLogin("ada", "sample");
  REQUIRE(Until([this] { return !session.Account.Characters.empty(); }));
  // The test runs once for each SUBCASE with a new Player; the steps before and after are shared
  // by the three.
  SUBCASE("lost") {
    standin.Tell("drop");
    CHECK_FALSE(Until([] { return false; }));
    CHECK(Told() == "prompt");
  }
  SUBCASE("deaf") {
    standin.Tell("delay 60000");
    Enter("Brann");
    // Eleven seconds of frames, past the ten that an answer may take. Hardly any real time goes
    // by, so the server is still holding its answer back.
    Frame(11);
    CHECK(Told() == "Character selection failed.");
    standin.Tell("delay 0");
  }
  SUBCASE("lost, and the hall is connecting already") {
    // The delay holds the connection at the version check, so the press below falls into the
    // middle of an attempt that is already running.
    session.LeaveServer();
    standin.Tell("delay 100");
    session.ConnectAgain();
    REQUIRE(Until([this] { return session.CurrentStep() == NetStep::Version; }));
  }
  Enter("Brann");
  CHECK(Until([this] { return session.IsInGame(); }));
  CHECK(Told() == "");
}

TEST_CASE_FIXTURE(Player, "a server that doesn't answer is given up after ten seconds") {
  struct Silence {
    std::string opcode, told, account = "ada";
  };
  const Silence silences[] = {
      {"2B", "Version check timeout"},         // version
      {"01", "Game login timeout"},            // login
      {"05", "Nation select failed", "new1"},  // nation
      {"0C", "Character list timeout"},        // characters
      {"02", "prompt", "new2"},                // a new one
      {"04", "Character selection failed."},   // one of them
  };
  for (const Silence& silence : silences) {
    CAPTURE(silence.opcode);
    standin.Tell("clear");
    standin.Tell("account " + silence.account);
    CHECK(standin.Tell("silent " + silence.opcode) == "ok");
    session.BeginLogin(silence.account, "sample");
    // No packet matches the lone "-", and the reply ends with what did come under this opcode. As
    // long as it ends in "was ", nothing has arrived. The wait for an answer can be measured only
    // from the moment the request is out.
    const auto asked = [&] { return !standin.Tell("expect " + silence.opcode + " -").ends_with("was "); };
    CHECK(Until(asked));
    // 9.5 seconds of frames stay below the limit. The 45 on the clock pass between two frames, as
    // for an app in the background, and must not use up the wait. The 0.2 seconds after that, with
    // the short frames in between, go past ten.
    Frame(9.5);
    now += 45;  // in the background
    Frame();
    CHECK(Told() == "");
    Frame(0.2);
    CHECK(Told() == silence.told);
    // The silence held for one request, so the same account gets in now without a "clear".
    CHECK(Login(silence.account));
  }
}

TEST_CASE_FIXTURE(Player,
                  "a connection on which nothing comes for twenty seconds is lost, unless this device is busy") {
  // Clock and frames move together, a quarter of a second at a time, as in play. Moving now by
  // itself, as below, is time spent in the background.
  const auto pass = [this](int seconds) {
    for (int i = 0; i < 4 * seconds; ++i) {
      now += 0.25;
      Frame(0.25);
    }
  };
  CHECK(Login("ada"));
  standin.Tell("delay 60000");
  // This has to be real time: a packet sent before the delay could otherwise arrive later and
  // start the twenty seconds anew.
  std::this_thread::sleep_for(50ms);  // what was on its way comes
  Frame();
  pass(18);
  now += 60;  // in the background
  Frame();
  CHECK(Told() == "");
  // 18 and 4 make 22 seconds of play, which is past twenty. The 60 in the background alone were
  // not enough for a loss.
  pass(4);
  CHECK(Told() == "prompt with a way back");

  standin.Tell("delay 0");
  CHECK(Login("ada"));
  standin.Tell("zone 48");
  // PeriodicEnabled goes off when the zone changes, and from then on silence is no loss, not even
  // for 60 seconds. After SendZoneChange(1) it counts again, and as 27 01 stays unanswered, 21
  // seconds are enough.
  CHECK(Until([this] { return !session.Game()->PeriodicEnabled; }));
  pass(60);  // the new zone loads
  CHECK(Told() == "");
  standin.Tell("silent 27 01");
  session.Game()->SendZoneChange(1);
  pass(21);
  CHECK(Told() == "prompt with a way back");
}

TEST_CASE_FIXTURE(Player, "of a server that takes the connection and closes it at once one is told once") {
  // The test chooses the server itself, because the port has to be changed first.
  session.OnLoginSuccess.Set(session, [] {});
  session.BeginLogin("ada", "sample");
  REQUIRE(Until([this] { return !session.ServerList().empty(); }));
  TcpListener full;
  Config().gamePort = static_cast<uint16_t>(full.Port());
  session.SelectServerAndEnterGame(session.ServerList()[0], 0);
  Frame();
  // The connection is made and closed again before another frame runs, so the session meets both
  // at once. It must not tell of them separately, as a failed connection and as a lost one.
  full.Accept()->Shutdown();
  while (session.Game()->IsConnecting() || session.Game()->IsConnected()) std::this_thread::sleep_for(1ms);
  CHECK_FALSE(Until([] { return false; }));
  CHECK(Told() == kLost);
  // The setting would outlive this test, while the listener closes with it.
  Config().gamePort = 0;
}

TEST_CASE_FIXTURE(Player, "a character that is created without a connection: the prompt comes") {
  session.OnCharactersReady.Set(session, [] {});
  session.BeginLogin("ada", "sample");
  REQUIRE(Until([this] { return !session.Account.Characters.empty(); }));
  session.LeaveServer();
  // The callback is empty, so the prompt is the one way for the player to hear of it.
  session.CreateCharacter({.SlotIndex = 3, .Name = "Eft"}, {});
  Frame();
  CHECK(Told() == "prompt");
}

TEST_CASE_FIXTURE(Player, "a lost game is restored") {
  hero = "Sela";
  CHECK(Login("ada"));
  const auto playing = [this] { return session.IsInGame(); };
  CHECK(standin.Tell("drop") == "ok");
  CHECK_FALSE(Until([] { return false; }));
  CHECK(Told() == "prompt with a way back");
  CHECK_FALSE(GameClient(Gate::Gameplay));

  standin.Tell("drop-on 01");  // the first try fails: the prompt comes back
  CHECK(session.BeginReconnect());
  // One attempt at a time: a second call is refused while the first is running.
  CHECK_FALSE(session.BeginReconnect());
  CHECK_FALSE(Until(playing));
  CHECK(Told() == "prompt with a way back");
  // The notice must leave the way back open. BeginReconnect still works below and still enters
  // with Sela.
  session.Events.OnLogout(true);  // a late notice, without a character on the connection

  ended.clear();
  CHECK(session.BeginReconnect());
  CHECK(Until(playing));
  // The packet is 00, "ada", "Sela" and 01. The entry in the test of the plain way in began with
  // 01 and ended with 00.
  CHECK(standin.Tell("expect 04 000300616461040053656c6101") == "ok");  // as a session to restore
  CHECK(QelEnterGameContext::Current->CharacterName == "Sela");
  CHECK(ended == "C");
  CHECK_FALSE(session.CanOfferReconnect());
  // The handler is set when the character is in the game already, so "entered" can come from
  // OnGameLoaded alone.
  session.OnEnteredGame.Set(session, [] { told.push_back("entered"); });
  session.Events.OnGameLoaded();
  CHECK(Told() == "entered");

  // A server that ends the game for good offers no way back.
  CHECK(standin.Tell("raw DF 01 00") == "ok");
  CHECK(standin.Tell("drop") == "ok");
  CHECK_FALSE(Until([] { return false; }));
  CHECK(Told() == "prompt");
}

TEST_CASE_FIXTURE(Player, "what belonged to another character ends before the next one plays") {
  // Leaves for the hall without a prompt and enters with the given name. Returns the scopes that
  // ended on the way and empties the record for the next step.
  const auto enter = [&](const std::string& name) {
    session.MarkLeftGame();
    session.SuppressNextDisconnectUi = true;
    Enter(name);
    Enter(name);  // a second press changes nothing
    CHECK(Until([this] { return session.IsInGame(); }));
    return std::exchange(ended, "");
  };
  CHECK(Login("ada"));
  CHECK(std::exchange(ended, "") == "C");
  // The login has counted a selection of its own.
  selected = 0;
  // Another character ends C and H, the same one again just C. Going to the other server with the
  // same character ends S, and another account ends A and H.
  CHECK(enter("Sela") == "CH");
  CHECK(selected == 1);
  CHECK(enter("Sela") == "C");
  server = 1;
  hero = "Sela";
  CHECK(Login("ada"));
  CHECK(std::exchange(ended, "") == "S");
  hero = "";
  CHECK(Login("eli"));
  CHECK(std::exchange(ended, "") == "AH");

  // A loss after leaving stays silent, the next one doesn't.
  session.MarkLeftGame();
  session.SuppressNextDisconnectUi = true;
  standin.Tell("drop");
  // Waits up to a second of real time for the connection to end, without running frames. The five
  // frames after it then give the session the chance to speak, which it must not take.
  for (int i = 0; i < 200 && session.Game()->IsConnected(); ++i) std::this_thread::sleep_for(5ms);
  for (int i = 0; i < 5; ++i) Frame();
  CHECK(Told() == "");
  // enter sets the flag for a silent loss again, yet the next drop is told: the silence must not
  // last into the game that follows.
  CHECK(enter("Tavin") == "C");
  standin.Tell("drop");
  CHECK_FALSE(Until([] { return false; }));
  CHECK(Told() == "prompt with a way back");
}

TEST_CASE_FIXTURE(Player, "hotkeys are saved on the server, at most twice a second") {
  CHECK(Login("ada"));
  // static, so that the lambda can read it without a capture. exportHotkeys is static as well and
  // outlives the session, which is why it is set to nullptr at the end.
  static uint32_t skill;
  QelNetSession::exportHotkeys = [] { return std::optional(std::vector{skill}); };
  skill = 7;
  CHECK(Until([&] { return session.Game()->HotkeyProfiles.HasLoaded(); }));
  // Saving is refused until a profile has been loaded, so the server's keys can't be overwritten
  // before they are known. ApplyLoad counts as loaded even when it brings nothing.
  session.Game()->HotkeyProfiles.Clear();
  CHECK_FALSE(session.SaveHotkeysToServer("edit"));  // as before the server's own have come
  session.Game()->HotkeyProfiles.ApplyLoad({});
  // The skill stands behind the head 010001 as four bytes, low byte first: 7 is 07000000.
  const auto saved = [&](const char* id) {
    const std::string rest = "010002000300040005000600070008000900";
    standin.Tell("traps");  // the next command finds read what was sent before this one
    return standin.Tell(fmt::format("expect 79 010001{}000000{}", id, rest)) == "ok";
  };
  session.AppPaused(true);
  CHECK(saved("07"));
  skill = 8;
  // The clock has stood still since the last save, so this edit is accepted but not sent yet.
  // "server-request" doesn't wait for the half second. Once 0.6 seconds have passed, leaving the
  // game sends 9 by itself.
  CHECK(session.SaveHotkeysToServer("edit"));
  CHECK_FALSE(saved("08"));
  CHECK(session.SaveHotkeysToServer("server-request"));
  CHECK(saved("08"));
  skill = 9;
  now += 0.6;
  session.MarkLeftGame();
  CHECK(saved("09"));
  QelNetSession::exportHotkeys = nullptr;
}

TEST_CASE_FIXTURE(Player, "a renamed character keeps what is kept by its name, and can reconnect") {
  const TempFolder folder;
  // The preferences go into a folder of this test. They are closed at the end, while the folder
  // still exists.
  Files::SetFolders({folder.Path()});
  CHECK(Login("ada"));
  // The name stands inside the key, in a different place in each of the two. The value has to move
  // to the key with the new name, and the old key has to go.
  Prefs::SetInt("QelHotkey2_Brann_79_k", 5);
  Prefs::SetText("QelSkillPt_105_Brann_0", "12,0");
  session.CharacterRenamed("Brann", "Bron");
  CHECK(Prefs::Int("QelHotkey2_Bron_79_k") == 5);
  CHECK(Prefs::Text("QelSkillPt_105_Bron_0") == "12,0");
  CHECK_FALSE(Prefs::Has("QelHotkey2_Brann_79_k"));
  CHECK(session.Account.Characters[0].Name == "Bron");
  standin.Tell("drop");
  CHECK_FALSE(Until([] { return false; }));
  // The session follows the new name, and upper or lower case makes no difference.
  CHECK(session.ShouldRestoreSession("bron"));
  Prefs::Close();
}

TEST_CASE_FIXTURE(Player, "the patch server gets one plain frame") {
  TcpListener patch;
  Config().patchHost = "127.0.0.1";
  Config().patchPort = static_cast<uint16_t>(patch.Port());
  Config().patchProbe = {7, 8, 9};
  session.ProbePatchServer();
  // Larger than the frame, so that a byte too many would show in the count. The nine are AA 55,
  // the length 3 in two bytes with the low one first, the three of patchProbe, and 55 AA.
  std::array<uint8_t, 20> bytes{};
  CHECK(patch.Accept()->Read(bytes) == 9);
  CHECK(std::ranges::equal(std::span(bytes).first(9), std::array{0xAA, 0x55, 3, 0, 7, 8, 9, 0x55, 0xAA}));
}

TEST_CASE("what a new character begins with") {
  using namespace QelNewCharStats;
  struct Case {
    int race, job, str, dex, intel;
    std::string_view avatar;
  };
  // The ending of an avatar's name doesn't give the race, since "wa" occurs under 1 and 13. The
  // part before it does, which lets InferRaceFromAvatarId find the way back.
  for (const Case& c : std::initializer_list<Case>{{1, 106, 65, 60, 50, "ka_at_wa"},
                                                   {2, 111, 50, 60, 70, "ka_tu_pri"},
                                                   {12, 208, 60, 70, 50, "el_rm_rog"},
                                                   {13, 210, 50, 60, 70, "el_rf_wa"},
                                                   {4, 113, 50, 60, 70, "ka_pu_wiz"}}) {
    const Row row = Get(c.race, c.job);
    CHECK(std::tuple(row.Str, row.Dex, row.Int) == std::tuple(c.str, c.dex, c.intel));
    CHECK(ResolveAvatarId(c.race, c.job) == c.avatar);
    CHECK(InferRaceFromAvatarId(c.avatar) == c.race);
  }
}

TEST_CASE("the login server's address") {
  for (int i = 0; i < 50; ++i) {
    // "10.20.30." is nine characters long, so substr(9) leaves the last number. If it can't be
    // parsed it becomes 0 and fails the range. The number is random, hence fifty rounds.
    const auto last = Parse<int>(QelNetSession::WithRandomLastOctet("10.20.30.40").substr(9)).value_or(0);
    // The second pair of parentheses is needed, because CHECK can't take && apart.
    CHECK((last >= 150 && last <= 250));
  }
  // A host name, an address that lacks its last number and an empty text come back as they are.
  for (const std::string same : {"localhost", "10.20.30.", ""}) CHECK(QelNetSession::WithRandomLastOctet(same) == same);
}
