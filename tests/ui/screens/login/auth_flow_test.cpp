// The login scene against the stand-in servers, played as a player would.
#include "ui/screens/login/auth_flow.h"

#include <doctest/doctest.h>

#include "engine/clock.h"
#include "engine/lifecycle.h"
#include "engine/pack_maker.h"
#include "engine/prefs.h"
#include "engine/secrets.h"
#include "engine/step.h"
#include "engine/ui/stage.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/session/standin.h"
#include "ui/core/notify.h"
#include "ui/core/ui_find.h"
#include "ui/screens/login/login_screen.h"
#include "world/model/enter_game_context.h"
#include "world/ports.h"

using namespace std::chrono_literals;

namespace {

constexpr const char* kLogin = R"({"root": {"type": "root", "id": "login", "children": [
  {"type": "base", "id": "Group_Login", "children": [{"type": "edit", "id": "Edit_ID"}, {"type": "edit", "id": "Edit_PW"},
    {"type": "button", "id": "btn_remember"}, {"type": "button", "id": "btn_ok"}]},
  {"type": "base", "id": "Group_ServerList_01", "children": [{"type": "button", "id": "Btn_Connect"},
    {"type": "button", "id": "Btn_list_1", "children": [{"type": "string", "id": "server_1"}]}]},
  {"type": "base", "id": "Group_Notice_2", "children": [{"type": "string", "id": "text_notice_name_02"}]},
  {"type": "string", "id": "premium"}]}})";
constexpr const char* kNation = R"({"root": {"type": "base", "children": [{"type": "button", "id": "btn_rizad_selection"},
  {"type": "button", "id": "btn_vuzi_selection"}, {"type": "button", "id": "btn_back"}]}})";
constexpr const char* kCharacters = R"({"root": {"type": "base", "children": [{"type": "string", "id": "text00"},
  {"type": "button", "id": "btn_start"}, {"type": "button", "id": "btn_create"}, {"type": "button", "id": "btn_exit"}]}})";
constexpr const char* kNotice = R"({"root": {"type": "base", "children": [{"type": "string", "id": "Text_title"},
  {"type": "string", "id": "Text_Message"}, {"type": "button", "id": "Btn_Ok"}]}})";

struct LoginScene {
  LoginScene() {
    Clock::SetSource({[this] { return now; }, {}});
    Files::SetFolders({folder.Path()});
    SetBuiltIn(OpenPack({{"UI/Login/re_login_intro.json", kLogin},
                         {"UI/NationSelect/re_nation_select.json", kNation},
                         {"UI/ElCharacterSelect/el_characterselect.json", kCharacters},
                         {"UI/CoMessageBox/co_messagebox.json", kNotice}}));
    scene.Add<QelLoginScreen>();
    scene.Add<QelAuthFlow>();
  }
  ~LoginScene() {
    Destroy(scene);
    Destroy(session.node());
    if (auto* box = QelNotify::Instance()) Destroy(box->node());
    Lifecycle::FreeDestroyed();
    SetBuiltIn(nullptr);
    Clock::SetSource({});
    Prefs::Close();
  }

  void Frame() {
    Clock::NextFrame();
    Lifecycle::RunStarted();
    Lifecycle::RunUpdates();
    Steps::Run();
  }
  template <class F>
  bool Until(F done) {
    for (int i = 0; i < 10000 && !done(); ++i) {
      Frame();
      std::this_thread::sleep_for(500us);
    }
    return done();
  }

  bool Shown(std::string_view id) {
    auto element = FindElement(scene, id);
    return element && element->Active();
  }
  void Tap(std::string_view id) { FindElement<Button>(scene, id)->Click(); }
  InputField& Field(std::string_view id) { return *FindElement<InputField>(scene, id); }

  // What the notice box says; "" when there is none.
  std::string Notice() {
    auto* box = QelNotify::Instance();
    auto body = box ? FindElement<Text>(box->node(), "Text_Message") : nullptr;
    return body && body->node().Active() ? body->Get() : "";
  }
  bool Waits() { return Notice() == "Logging in..." || Notice() == "Connection Please Wait..."; }
  std::string Login(std::string_view account, std::string_view password = "sample") {
    Field("Edit_ID").Set(account);
    Field("Edit_PW").Set(password);
    Tap("btn_ok");
    CHECK((Waits() || Shown("Group_ServerList_01") || !Notice().empty()));
    Until([this] { return !Waits(); });
    return Notice();
  }
  std::string Connect() {
    Tap("Btn_Connect");
    Until([this] { return !Waits(); });
    return Notice();
  }

  Stage stage;
  TempFolder folder;
  Standin standin;
  double now = 1000;
  Node& scene = Node::Create("Login");
  QelNetSession& session = QelNetSession::Ensure();
};

}  // namespace

void SetGameRoutes(QelNetSession&) {}

TEST_CASE_FIXTURE(LoginScene, "what a player reads when signing in fails") {
  struct Answer {
    std::string account, password, told;
  };
  const Answer answers[] = {
      {" ", "sample", "Enter ID and password."},
      {"ada", "", "Enter ID and password."},
      {"ada", "wrong", "Invalid password; please try again. If you still cannot login, you may need to update your password."},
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
  Field("Edit_ID").Set("ada"), Field("Edit_PW").Set("sample");
  Tap("btn_ok");
  Until([this] { return standin.Tell("expect F3 -") != "error: was "; });
  now += 33;
  CHECK(Until([this] { return !Waits(); }));
  CHECK(Login("ada") == "");
  CHECK(Shown("Group_ServerList_01"));
}

TEST_CASE_FIXTURE(LoginScene, "a one-time code is asked for, and is never taken for the password") {
  CHECK(Login("otp").starts_with("OTP required"));
  CHECK(Field("Edit_PW").Value() == "");
  Tap("btn_ok");
  CHECK(Notice() == "Enter the OTP code in the password field.");
  Field("Edit_PW").Set("000000");
  Field("Edit_PW").onEndEdit("000000");  // which stores what is remembered
  CHECK(Secrets::Get("QelLogin.Password") == "sample");
  Tap("btn_ok");
  CHECK(Until([this] { return Notice() == "Error! OTP"; }));
  CHECK(Field("Edit_PW").Value() == "");

  CHECK(Login("otp").starts_with("OTP required"));
  Field("Edit_PW").Set("123456");
  Tap("btn_ok");
  CHECK(Until([this] { return Shown("Group_ServerList_01"); }));
  CHECK(Field("Edit_PW").Value() == "sample");
  CHECK(Secrets::Get("QelLogin.Password") == "sample");
}

TEST_CASE_FIXTURE(LoginScene, "a new password is set, and the player signs in with it") {
  CHECK(Login("reset").starts_with("Password reset required"));
  Field("Edit_PW").Set("fresh");
  Tap("btn_ok");
  CHECK(Until([this] { return Notice() == "Password changed successfully. Please re-login!"; }));
  Tap("btn_ok");
  CHECK(Until([this] { return Shown("Group_ServerList_01"); }));
  CHECK(Secrets::Get("QelLogin.Password") == "fresh");
}

TEST_CASE_FIXTURE(LoginScene, "only who wants it is remembered") {
  auto remember = FindElement<Toggle>(scene, "btn_remember");
  CHECK(remember->IsOn());
  CHECK(Login(" ada ") == "");
  CHECK((Prefs::Text("QelLogin.AccountId") == "ada" && Secrets::Get("QelLogin.Password") == "sample"));
  remember->Set(false);
  CHECK_FALSE((Prefs::Has("QelLogin.AccountId") || Secrets::Get("QelLogin.Password")));
}

TEST_CASE_FIXTURE(LoginScene, "from the server list to a nation, and back under the reason when the server refuses") {
  Login("new");
  CHECK((Shown("Group_Notice_2") && FindElement<Text>(scene, "text_notice_name_02")->Get() == "Tonight"));
  CHECK(FindElement<Text>(scene, "server_1")->Get() == "Amber Coast");
  CHECK(FindElement<Text>(scene, "premium")->Get() == "Premium  ·  2 day(s) remaining");

  struct Refusal {
    std::string trap, told;
  };
  for (const Refusal& refusal : std::initializer_list<Refusal>{{"refuse 01 4", "Server is under maintenance. Please try again later."},
                                                               {"drop-on 2B", "Disconnected from server"},
                                                               {"drop-on 01", "Disconnected from server"}}) {
    standin.Tell(refusal.trap);
    CHECK(Connect() == refusal.told);
    CHECK(Shown("Group_ServerList_01"));
  }

  CHECK(Connect() == "");
  CHECK((Shown("Group_NationSelect") && !Shown("Group_ServerList_01")));
  Tap("btn_back");
  CHECK((!Shown("Group_NationSelect") && Shown("Group_ServerList_01")));
  Connect();
  standin.Tell("drop-on 05");
  Tap("btn_vuzi_selection");
  CHECK(Until([this] { return !Waits(); }));
  CHECK((Notice() == "Disconnected from server" && Shown("Group_ServerList_01")));
  Connect();
  Tap("btn_vuzi_selection");
  CHECK(Until([this] { return !session.Account.Characters.empty(); }));
  CHECK(session.Account.Nation == 2);
}

TEST_CASE_FIXTURE(LoginScene, "from the characters into the game, and back to them") {
  const auto enter = [&](std::string_view account) {
    Login(account);
    Connect();
    CHECK(Until([&] { return Shown("Group_El_CharacterSelect"); }));
    Tap("btn_start");
  };
  enter("jail");
  CHECK(Until([&] { return Notice() == "This character is in a dungeon."; }));
  CHECK(Shown("Group_El_CharacterSelect"));
  Tap("btn_exit");
  CHECK((Shown("Group_Login") && !Shown("Group_El_CharacterSelect") && !session.Game()->IsConnected()));

  enter("rename");
  CHECK(Until([&] { return Notice() == "This character name must be changed before entering the game."; }));
  session.Game()->SendSelectNameChange("Nobody", "Somebody");
  const auto renamed = [&] { return session.Account.Characters[0].Name == "Somebody" && session.CurrentStep() == NetStep::Player; };
  CHECK(Until(renamed));
  bool entered = false;
  const Token listener = session.OnEnteredGame.Listen([&] { entered = true; });
  Tap("btn_start");
  CHECK(Until([&] { return entered; }));
  CHECK((QelEnterGameContext::Current->CharacterName == "Somebody" && QelEnterGameContext::Current->MapId == "rezaded"));

  ReturnToCharacterSelect();
  CHECK((Shown("Group_El_CharacterSelect") && !session.IsInGame()));
  Tap("btn_create");  // which can't be done yet
  CHECK(Shown("Group_El_CharacterSelect"));
}
