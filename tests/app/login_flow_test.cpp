// From the login form into the game with everything that can go wrong on the way, as the player sees it.
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "support/login_player.h"

namespace {

struct Mishap {
  std::vector<std::string> traps;  // for the stand-in servers, all about one request
  std::string view;
  std::string account = "ada";
};

// A view reads as the place, then the message in quotes, then the buttons in brackets. Which
// constant a row takes thus also says how far back the player is thrown: to the form, the server
// list or the hall.
const std::string kNoLogin = "form, 'Log in failed.  Please contact customer service.'",
                  kNoServer = "servers, 'Disconnected from server'";
// kWayBack names no place, so rows put one in front, as in "black, ", or use it alone for a game
// lost during play.
const std::string kNoEntry = "hall, 'Character selection failed.'", kLostOnEntry = "hall, 'Disconnected from server'",
                  kWayBack = "[Connect Again], [Quit]";

// The player goes on until the trap has sprung, sees what the row says, and then gets into the game.
void Meet(LoginPlayer& player, const Mishap& mishap) {
  // Many rows run in one test case, so a failure has to name its account and traps.
  CAPTURE(fmt::format("{}: {}", mishap.account, fmt::join(mishap.traps, ", ")));
  player.account = mishap.account;
  // The traps are set before the player moves. REQUIRE ends the test case if one isn't accepted,
  // because waiting for it to spring would then prove nothing.
  for (const std::string& trap : mishap.traps) REQUIRE(player.standin.Tell(trap) == "ok");
  CHECK(player.Plays([&] { return player.Sprung(); }));
  CHECK(player.Sees(mishap.view));
  // The expected view decides, not the one on screen. "black, [Confirm]" comes through here, so
  // the player quits to the form and has to log in anew. Views with kWayBack end in [Quit] and
  // skip this.
  if (mishap.view.ends_with("[Confirm]")) {  // the server keeps no game to return to
    // Such views come with and without a message, so OK is tapped only if there is a notice to
    // close.
    if (!player.Notice().empty()) player.Tap("Btn_Ok");
    player.Tap("quitgame");
    CHECK(player.Sees("form"));
  }
  // Each mishap must leave a way into the game. The tests that call Meet in a loop also rely on
  // this ending, since their next round starts from a running game.
  CHECK(player.PlaysIntoGame());
}

// A new player for each row keeps one mishap from colouring the next. The tests below that want a
// history call Meet themselves and keep their player.
void MeetEach(std::initializer_list<Mishap> mishaps) {
  for (const Mishap& mishap : mishaps) {
    LoginPlayer player;
    Meet(player, mishap);
  }
}

}  // namespace

TEST_CASE("the connection is cut at each station, before and after the answer") {
  // The rows follow the order of the requests. "drop-on" cuts before the answer and "drop-after"
  // behind it, so the same request can end in two views: without the answer to F5 the player is
  // back at the form, with it the servers are already listed.
  MeetEach({
      {{"drop-on F3"}, kNoLogin},  // account
      {{"drop-after F3"}, kNoLogin},
      {{"drop-on FA"}, kNoLogin, "otp"},  // one-time code
      {{"drop-after FA"}, kNoLogin, "otp"},
      {{"drop-on FB"}, "form, 'Disconnected from server'", "reset"},  // new password
      {{"drop-after FB"}, "form, 'Password changed successfully. Please re-login!'", "reset"},
      {{"drop-on F5"}, kNoLogin},  // servers
      {{"drop-after F5"}, "servers"},
      {{"drop-on 2B"}, kNoServer},  // version
      {{"drop-after 2B"}, kNoServer},
      {{"drop-on 01"}, kNoServer},  // login
      {{"drop-after 01"}, kNoServer},
      {{"drop-after 01"}, "nations, [Confirm]", "new"},
      {{"drop-on 05"}, kNoServer, "new"},  // nation
      {{"drop-after 05"}, kNoServer, "new"},
      {{"drop-on 0C"}, kNoServer},  // characters
      {{"drop-after 0C"}, "hall, [Confirm]"},
      {{"drop-on 04"}, kNoEntry},  // one of them
      {{"drop-after 04"}, "black, [Confirm]"},
      {{"drop-after 04"}, "hall, new name?, [Confirm]", "rename"},
      {{"drop-on 6E"}, "hall, new name?, [Confirm]", "rename"},  // its new name
      {{"drop-after 6E"}, "hall, 'Disconnected from server'", "rename"},
      {{"drop-on 0D"}, "black, [Confirm]"},  // the game's start
      {{"drop-after 0D"}, "black, " + kWayBack},
  });
}

TEST_CASE("a server that refuses: the player reads why, also when it closes the connection") {
  // The reason must win over the cut that follows it. "drop-after 01" alone shows 'Disconnected
  // from server', but with "refuse 01 4" before it the maintenance text has to stay. Code 9 for
  // request 04 has no text of its own here and gives the general kNoEntry.
  MeetEach({
      {{"refuse 01 4", "drop-after 01"}, "servers, 'Server is under maintenance. Please try again later.'"},
      {{"refuse 05 0", "drop-after 05"}, "servers, 'Nation select failed'", "new"},
      {{"refuse 04 2"}, "hall, 'This character is blocked.'"},
      {{"refuse 04 5", "drop-after 04"}, "hall, 'The server is under maintenance.', [Confirm]"},
      {{"refuse 04 9"}, kNoEntry},
  });
}

TEST_CASE("where each sample account comes to") {
  const std::pair<const char*, const char*> accounts[] = {
      {"ada", "game"},
      {"eli", "game"},
      {"solo", "game"},
      {"trio", "game"},
      {"jail", "hall, 'This character is in a dungeon.'"},
      {"rename", "hall, new name?, 'This character name must be changed before entering the game.'"},
  };
  // One player serves all accounts, so the Restart at the end of each round is what brings the
  // next account back to a login.
  LoginPlayer player;
  for (const auto& [account, view] : accounts) {
    CAPTURE(account);
    player.account = account;
    // Stops at the character selection, so that the single tap on start below is what leads to the
    // view.
    CHECK(player.Plays([&] { return player.Shown("Group_El_CharacterSelect"); }));
    player.Tap("btn_start");
    CHECK(player.Sees(view));
    player.Restart();
  }
}

TEST_CASE_FIXTURE(LoginPlayer, "the connection is cut on the way from the hall into a second game") {
  CHECK(PlaysIntoGame());
  const Mishap mishaps[] = {
      {{"drop-on 2B"}, kLostOnEntry},
      {{"drop-after 2B"}, kLostOnEntry},
      {{"drop-on 01"}, kLostOnEntry},
      {{"drop-after 01"}, kLostOnEntry},
      {{"refuse 01 21"}, "hall, 'You have too many connections. Please try again later.'"},
      {{"drop-on 0C"}, kLostOnEntry},
      {{"drop-after 0C"}, kNoEntry},
      {{"drop-on 04"}, kNoEntry},
      {{"drop-after 04"}, "black, " + kWayBack},
      {{"drop-on 0D"}, "black, " + kWayBack},
  };
  // Each Meet ends in a game, which is what ReturnToCharacterSelect starts from. The cuts now lead
  // to the hall where the first login fell back to the server list: compare "drop-on 2B" here and
  // in the first test.
  for (const Mishap& mishap : mishaps) {
    ReturnToCharacterSelect();
    CHECK(Sees("hall"));
    Meet(*this, mishap);
  }
}

TEST_CASE_FIXTURE(LoginPlayer, "a lost game is restored, wherever the first try is cut") {
  Login("ada");
  Connect();
  // Waits for the first character before stepping to the next one. Restoring must bring back Sela,
  // so a client that simply took the first of the list would be noticed.
  CHECK(Until([this] { return Info().starts_with("Brann"); }));
  Tap("btn_right");
  CHECK(PlaysIntoGame());
  for (const std::string request : {"2B", "01", "0C", "04", "0D"})
    for (const std::string when : {"drop-on ", "drop-after "}) {
      // This drop loses the running game. Only when the way back is offered does Meet set its
      // trap, so the trap hits the attempt to restore and not the game before it.
      standin.Tell("drop");
      CHECK(Sees(kWayBack));
      Meet(*this, {{when + request}, kWayBack});
      CHECK(standin.Tell("expect 04 000300616461040053656c6101") == "ok");  // Sela, as a session to restore
      // The server has seen the right request; the client's own state must name the same character
      // too, after each of the ten rounds.
      CHECK((QelPlayerState::Current().Name == "Sela" && QelEnterGameContext::Current->AvatarId == "ka_tu_rog"));
    }
  // Told why, the player may try again. But a game that the server keeps no longer isn't offered again.
  standin.Tell("drop");
  CHECK(Sees(kWayBack));
  Meet(*this, {{"refuse 01 4"}, "'Server is under maintenance. Please try again later.', " + kWayBack});
  standin.Tell("drop");
  CHECK(Sees(kWayBack));
  // Unlike the refusal before, this one leads to the form without [Connect Again], and the player
  // gets in by a new login.
  Meet(*this, {{"refuse 04 0"}, "form, 'Your game could not be restored. Please log in again.'"});
  standin.Tell("raw DF 01 00");
  standin.Tell("drop");
  // After the raw message the same drop offers [Confirm] where it gave the way back before.
  CHECK(Sees("[Confirm]"));
}
