// The login scene against the stand-in servers, played as a player would.
#include "ui/screens/login/auth_flow.h"

#include "engine/platform/secrets.h"
#include "model/texts/ui_text.h"
#include "model/zones/enter_game_context.h"
#include "net/game_client/game_client.h"
#include "support/login_player.h"

// Of the routes, only the words of the server.
void SetGameRoutes(QelNetSession& session) { session.Events.OnNoticeBox.Set(session, QelNotify::FromServer); }

// Login gives back the notice that the player sees, and an empty text when there is none. After
// each refusal the form must still be there, since the next answer is tried from it.
TEST_CASE_FIXTURE(LoginPlayer, "what a player reads when signing in fails") {
  struct Answer {
    std::string account, password, told;
  };
  const Answer answers[] = {
      {" ", "sample", "Enter ID and password."},
      {"ada", "", "Enter ID and password."},
      {"ada", "wrong",
       "Invalid password; please try again. If you still cannot login, you may need to update your password."},
      {"nobody", "sample", "No such registered ID"},
      {"blocked", "sample", "Your account is currently blocked. Please contact customer support."},
      {"busy", "sample", "The account is currently in use. Please try again to disconnect the previous connection."},
      {"full", "sample", "You have too many connections. Please try again later."},
  };
  for (const Answer& answer : answers) {
    CHECK(Login(answer.account, answer.password) == answer.told);
    CHECK(Shown("Group_Login"));
  }
  standin.Tell("silent F3");
  Field("Edit_ID").Set("ada");
  Field("Edit_PW").Set("sample");
  // Btn_Ok closes the notice that is still open from the last refusal, and btn_ok sends the form.
  // The two ids differ only in their capitals, here and in the tests below.
  Tap("Btn_Ok");
  Tap("btn_ok");
  CHECK(Until([this] { return Sprung(); }));
  ::Frame(33);
  CHECK(Until([this] { return View() == "form, 'Login server did not answer.'"; }));
  // The wait that ran out must leave nothing behind that hinders the next attempt.
  CHECK(Login("ada") == "");
  CHECK(Shown("Group_ServerList_01"));
}

TEST_CASE_FIXTURE(LoginPlayer, "a one-time code is asked for, and is never taken for the password") {
  CHECK(Login("otp").starts_with("OTP required"));
  // The password field now serves for the code, so it is emptied first; otherwise the password
  // would go out as the code.
  CHECK(Field("Edit_PW").Value() == "");
  Tap("Btn_Ok");
  Tap("btn_ok");
  // An empty code is refused with words of its own, not with the ones for a missing password.
  CHECK(Notice() == "Enter the OTP code in the password field.");
  Field("Edit_PW").Set("000000");
  // Leaving the field stores the password at other times. While a code is asked for, the code must
  // not replace the stored "sample".
  Field("Edit_PW").onEndEdit("000000");  // which stores what is remembered
  CHECK(Secrets::Get("QelLogin.Password") == "sample");
  Tap("Btn_Ok");
  Tap("btn_ok");
  CHECK(Until([this] { return Notice() == "Error! OTP"; }));
  CHECK(Field("Edit_PW").Value() == "");

  // The next one is a code again. When it can't be delivered, the player signs in anew, and isn't asked for a code that
  // would go out as the password.
  Config().loginPort = 1;
  Field("Edit_PW").Set("123456");
  Tap("Btn_Ok");
  Tap("btn_ok");
  CHECK(Sees("form, '" + QelText::LoginFailed() + "'"));
  Config().loginPort = standin.ports.login;

  CHECK(Login("otp").starts_with("OTP required"));
  Field("Edit_PW").Set("123456");
  Tap("Btn_Ok");
  Tap("btn_ok");
  CHECK(Until([this] { return Shown("Group_ServerList_01"); }));
  // Once the code is accepted, the field holds the password again, so that a later sign-in from
  // this form sends the right thing.
  CHECK(Field("Edit_PW").Value() == "sample");
  CHECK(Secrets::Get("QelLogin.Password") == "sample");
}

TEST_CASE_FIXTURE(LoginPlayer, "a new password is set, and the player signs in with it") {
  // From here the password field is read as the new password, until the server has accepted one.
  CHECK(Login("reset").starts_with("Password reset required"));
  Field("Edit_PW").Set("sample");
  Tap("Btn_Ok");
  Tap("btn_ok");
  // The old password is refused without leaving this state: the next text in the field is again
  // taken for a new password.
  CHECK(Until([this] { return Notice() == "Your new password cannot be the same as your old password."; }));
  Field("Edit_PW").Set("fresh");
  Tap("Btn_Ok");
  Tap("btn_ok");
  CHECK(Until([this] { return Notice() == "Password changed successfully. Please re-login!"; }));
  // Nothing is typed before this sign-in: the form still holds "fresh" and sends it as an ordinary
  // password.
  Tap("Btn_Ok");
  Tap("btn_ok");
  CHECK(Until([this] { return Shown("Group_ServerList_01"); }));
  CHECK(Secrets::Get("QelLogin.Password") == "fresh");
}

TEST_CASE_FIXTURE(LoginPlayer, "only who wants it is remembered") {
  auto remember = FindElement<Toggle>(*scene, "btn_remember");
  CHECK(remember->IsOn());
  // The spaces around the account are cut off before it is sent and stored.
  CHECK(Login(" ada ") == "");
  CHECK((Prefs::Text("QelLogin.AccountId") == "ada" && Secrets::Get("QelLogin.Password") == "sample"));
  // Switching it off erases both entries at once, without waiting for the next sign-in. The
  // account lies in the preferences and the password among the secrets, so both places have to be
  // cleared.
  remember->Set(false);
  CHECK_FALSE((Prefs::Has("QelLogin.AccountId") || Secrets::Get("QelLogin.Password")));
}

TEST_CASE_FIXTURE(LoginPlayer, "from the server list to a nation, and back") {
  Login("new");
  CHECK((Shown("Group_Notice_2") && FindElement<Text>(*scene, "text_notice_name_02")->Get() == "Tonight"));
  CHECK(FindElement<Text>(*scene, "server_1")->Get() == "Amber Coast");
  CHECK(FindElement<Text>(*scene, "premium")->Get() == "Premium  ·  2 day(s) remaining");

  CHECK(Connect() == "");
  CHECK((Shown("Group_NationSelect") && !Shown("Group_ServerList_01")));
  Tap("btn_back");
  CHECK((!Shown("Group_NationSelect") && Shown("Group_ServerList_01")));
  // Going back must leave the server list usable, so the same server is entered a second time.
  Connect();
  Tap("btn_vuzi_selection");
  // The nation is settled by the server's answer, and the characters arrive after it. Reading
  // Account.Nation before then could be too early.
  CHECK(Until([this] { return !session->Account.Characters.empty(); }));
  CHECK(session->Account.Nation == 2);
}

TEST_CASE_FIXTURE(LoginPlayer, "from the characters into the game, and back to them") {
  Login("jail");
  Connect();
  CHECK(Until([&] { return Info().starts_with("Kell"); }));
  Tap("btn_exit");
  // Leaving the hall has to close the game connection as well as show the form.
  CHECK((View() == "form" && !session->Game()->IsConnected()));

  // The fixture's account decides whom PlaysIntoGame signs in.
  account = "rename";
  CHECK(PlaysIntoGame());
  CHECK(
      (QelEnterGameContext::Current->CharacterName == "Somebody" && QelEnterGameContext::Current->MapId == "rezaded"));

  ReturnToCharacterSelect();
  // Back in the hall the session goes on but no longer counts as in the game.
  CHECK((Sees("hall") && !session->IsInGame()));
  // The seat to the left is empty, so it offers the button that creates a character.
  Tap("btn_left");
  Tap("btn_create");
  CHECK(Shown("Group_El_CharacterCreate"));
  Tap("btn_cancel");
  CHECK(Shown("Group_El_CharacterSelect"));
}

TEST_CASE_FIXTURE(LoginPlayer, "back in the hall, a late list of the characters doesn't undo the start") {
  CHECK(PlaysIntoGame());
  standin.Tell("silent 0C");
  ReturnToCharacterSelect();
  CHECK(Until([&] { return Info().starts_with("Brann"); }));
  Tap("btn_right");
  // The test hands the list over itself, through OnCharactersReady, to hit one exact moment.
  // Doctest runs the whole case anew for each SUBCASE, so both moments begin from the same fresh
  // return to the hall.
  SUBCASE("it comes while the character steps forward") {
    Tap("btn_start");
    session->OnCharactersReady(session->Account.Characters);
  }
  SUBCASE("it came just before, and the hall is being shown anew") {
    session->OnCharactersReady(session->Account.Characters);
    // Clicked directly and not through Tap, so that both clicks reach the hall before it has
    // finished showing itself again.
    for (const char* id : {"btn_right", "btn_start"}) FindElement<Button>(*scene, id)->Click();  // within one frame
  }
  CHECK(Sees("game"));
  // Sela sits to the right of Brann. A list that put the choice back to the first seat would start
  // Brann instead.
  CHECK(
      (QelEnterGameContext::Current->CharacterName == "Sela" && QelEnterGameContext::Current->AvatarId == "ka_tu_rog"));
}

TEST_CASE_FIXTURE(LoginPlayer,
                  "a connection lost in the hall leaves no window behind, and no button without an answer") {
  Login("ada");
  Connect();
  CHECK(Until([&] { return Info().starts_with("Brann"); }));
  SUBCASE("while the character steps forward") {
    Tap("btn_start");
    // The connection is closed and its event raised by hand, so that the loss falls within the
    // walk. The start that is already under way is carried through to the game.
    session->Game()->Disconnect();
    session->Events.OnDisconnected();
    CHECK(Sees("game"));
  }
  SUBCASE("while the player thinks about hair") {
    Tap("btn_hair");
    standin.Tell("drop");
    // The hair window has to go, and the prompt about the connection is all that remains over the
    // hall.
    CHECK(Sees("hall, [Confirm]"));
  }
  SUBCASE("but the server's last words") {
    CHECK(standin.Tell("raw 2E0800000300427965") == "ok");
    CHECK(Sees("hall, 'Bye'"));
    standin.Tell("drop");
    // A notice from the server stays readable beneath the prompt, since it may say why the
    // connection ended.
    CHECK(Sees("hall, 'Bye', [Confirm]"));
  }
  SUBCASE("before the player thinks about hair") {
    // The connection ends as an answer to the start, so the failed selection is told first.
    standin.Tell("drop-on 04");
    Tap("btn_start");
    CHECK(Sees("hall, 'Character selection failed.'"));
    Tap("Btn_Ok");
    // The hair button is pressed although the connection is gone. It must lead to a window that
    // can be answered, and once every window is closed the bare hall has to be left.
    Tap("btn_hair");
    Tap("SessionPrompt/OK");
    CHECK(Sees("hall, question, 'Connection Please Wait...'"));
    Tap("Btn_Ok");
    Tap("SessionPrompt/OK");
    CHECK(Sees("hall"));
    CHECK(standin.Tell("expect 89 *") == "ok");
  }
}

TEST_CASE_FIXTURE(LoginPlayer, "layouts that name and nest their elements otherwise lead to the hall too") {
  Restart(Layouts::Foreign);
  // The plate belongs to the time after the sign-in and must be hidden until then, also when it is
  // nested elsewhere.
  CHECK_FALSE(Shown("plate"));
  CHECK(Login("ada", "wrong").starts_with("Invalid password"));
  CHECK(Login("new") == "");
  CHECK((Shown("Group_Notice_2") && Shown("plate")));
  Tap("close_news");
  CHECK_FALSE(Shown("Group_Notice_2"));

  // Begins again from the form, so that the way to the hall is walked with nothing left over from
  // the news.
  Restart(Layouts::Foreign);
  Login("ada");
  Tap("close_news");
  Connect();
  CHECK(Sees("hall"));
  CHECK(Node::FindActive("RizadHall"));
}

TEST_CASE_FIXTURE(LoginPlayer, "Back in the hall signs out, also when the game server's client is gone") {
  Login("ada");
  Connect();
  REQUIRE(Sees("hall"));
  // The client is taken away while the hall is still shown, so btn_exit has no connection to close
  // and must reach the form all the same.
  session->LeaveServer();
  Tap("btn_exit");
  CHECK(Sees("form"));
}
