// Somebody at the login scene, with the stand-in servers behind it: reads the screen, and taps only what a finger can
// reach.
#pragma once
#include "engine/base/clock.h"
#include "engine/platform/input.h"
#include "engine/platform/prefs.h"
#include "engine/scene/step.h"
#include "engine/script/script_view.h"
#include "fx/audio_mgr.h"
#include "net/session/net_session.h"
#include "support/frame.h"
#include "support/pack_maker.h"
#include "support/standin.h"
#include "support/ui_stage.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/loading_overlay.h"
#include "ui/core/notify.h"
#include "ui/core/screen_fade.h"
#include "ui/core/ui_core.h"
#include "ui/screens/login/auth_flow.h"
#include "ui/screens/login/chr_select_avatars.h"
#include "ui/screens/login/chr_select_throne_room.h"
#include "ui/screens/login/disconnect_popup.h"
#include "ui/screens/login/login_screen.h"
#include "world/ports.h"
#include "world/world_bootstrap.h"

class LoginPlayer {
 public:
  LoginPlayer() {
    RegisterUi();
    RegisterUiCore();
    Clock::SetSource({[this] { return now; }, {}});
    Files::SetFolders({_folder.Path()});
    SetBuiltIn(Content(Layouts::Usual));
    StartClient();
  }
  ~LoginPlayer() {
    // The client ends while its pack and clock are still in place. The clock's source holds
    // `this`, so it must be replaced before the object is gone.
    EndClient();
    SetBuiltIn(nullptr);
    Clock::SetSource({});
    Prefs::Close();
  }

  enum class Layouts {
    Usual,
    Foreign,  // their elements are found only by the last resort of each search
  };
  // Like closing and reopening the application: session and scene are new, while the server, the
  // clock, the folder and the passwords learnt so far stay.
  void Restart(Layouts layouts = Layouts::Usual) {
    EndClient();
    SetBuiltIn(Content(layouts));
    StartClient();
  }

  // ---- Time. It crawls while the session awaits an answer, so that a busy machine doesn't miss it.

  void Frame(double seconds = kFrameSeconds) {
    if (!Calm()) seconds = std::min(seconds, 0.002);
    now += seconds;
    ::Frame(seconds);
    if (auto* world = QelWorldBootstrap::Instance()) StopAll(*world);  // it has no map here; scripts play it
    ui::Paint();
  }
  bool Until(const std::function<bool()>& done) {
    // Asks before each frame, so a condition that already holds costs no time. At most 20000 *
    // 0.25 = 5000 seconds of the game's time pass, or 40 while the session awaits an answer
    // throughout.
    for (int i = 0; i < 20000; ++i) {
      if (done()) return true;
      Frame();
      std::this_thread::sleep_for(std::chrono::microseconds(300));
    }
    return false;
  }

  // ---- What is on the screen

  bool Shown(std::string_view id) { return Active(FindElement(*scene, id)); }
  std::string Info() {
    return Shown("text00") ? FindElement<Text>(*scene, "text00")->Get() : "";
  }  // about the selected character
  std::string Notice() {
    auto* box = QelNotify::Instance();
    auto body = box ? FindElement<Text>(box->node(), "Text_Message") : nullptr;
    return body && body->node().Active() ? body->Get() : "";
  }
  // Compares whole texts. If the client words these notices differently, Answered returns too
  // early and GoOn acts in the middle of a request.
  bool Waits() { return Notice() == "Logging in..." || Notice() == "Connection Please Wait..."; }

  // All screens and windows: "hall, 'a notice', [a button of the prompt about a lost connection]".
  std::string View() {
    std::vector<std::string> seen;
    const auto note = [&](bool shown, std::string what) { shown ? seen.push_back(std::move(what)) : void(); };
    note(Shown("Group_Login"), "form");
    note(Shown("Group_ServerList_01"), "servers");
    note(Shown("Group_NationSelect"), "nations");
    note(Shown("Group_El_CharacterSelect"), "hall");
    note(session->IsInGame(), "game");
    note(QelScreenFade::Ensure().IsBlack(), "black");
    note(Active(QelLoadingOverlay::Ensure().node().Find("Dim")), "loading");
    note(Active(scene->Find("RenamePrompt")), "new name?");
    note(Active(scene->Find("SessionPrompt")), "question");
    note(!Notice().empty(), "'" + Notice() + "'");
    for (const char* name : {"Connect Again", "quitgame"})
      if (auto button = QelDisconnectPopup::Ensure().node().Find(name); Active(button))
        seen.push_back("[" + ShownText(*button) + "]");
    return fmt::format("{}", fmt::join(seen, ", "));
  }
  // It comes to this, and is the same a minute later.
  bool Sees(const std::string& view) {
    Until([&] { return Calm() && View() == view; });
    // Twelve frames of 5 seconds make the minute, as long as the session stays calm. The result of
    // Until isn't needed, since the comparison afterwards fails as well if the view never came.
    for (int i = 0; i < 12; ++i) Frame(5);
    if (View() != view) MESSAGE("on the screen: ", View());
    return View() == view;
  }

  // ---- What the player does

  InputField& Field(std::string_view id) { return *FindElement<InputField>(*scene, id); }
  void Tap(std::string_view name) {
    Frame();
    if (!TryTap(name)) FAIL_CHECK(std::string(name), ": ", _why);
  }
  // Both give the notice that comes of it.
  std::string Login(std::string_view name, std::string_view password = "sample") {
    Field("Edit_ID").Set(name);
    Field("Edit_PW").Set(password);
    return Answered("btn_ok");
  }
  std::string Connect() { return Answered("Btn_Connect"); }

  // Does the obvious thing on each screen, until `done`.
  bool Plays(const std::function<bool()>& done) {
    // The comma discards what GoOn does and yields false, so after each action Until runs a frame
    // and asks `done` again.
    return Until([&] { return done() || (GoOn(), false); });
  }
  bool PlaysIntoGame() {
    return Plays([this] { return session->IsInGame(); }) && Sees("game");
  }
  bool Sprung() { return standin.Tell("traps") == "0"; }

  Standin standin;
  double now = 1000;
  std::string account = "ada";  // to play with
  Ref<Node> scene;
  Ref<QelNetSession> session;

 private:
  static constexpr double kFrameSeconds = 0.25;

  bool Calm() const { return session->CurrentStep() == NetStep::Player || session->IsInGame(); }
  // Takes an empty reference as not active, so that the result of a search can be passed straight
  // in.
  static bool Active(const Ref<Node>& node) { return node && node->Active(); }

  void StartClient() {
    session = QelNetSession::Ensure();
    scene = Node::Create("Login");
    scene->Add<QelLoginScreen>();
    scene->Add<QelAuthFlow>();
    // Without this, View could go on listing "black" or "loading" beside "game", and PlaysIntoGame
    // would fail.
    session->OnEnteredGame.Set(*session, [] {  // as a world would do: the player stays in it
      QelLoadingOverlay::Hide();
      QelScreenFade::Ensure().Clear();
    });
    Frame();
  }
  // Singletons go too, which is why StartClient fetches the session anew. The stage's tree stays
  // for the next client.
  void EndClient() { DestroyAllBut(&_stage.root); }

  bool TryTap(std::string_view name) {
    const auto spot = FindSpot(Target(name, false), _why);
    if (!spot) return false;
    // Press and release each get a frame of their own, so that the client sees them one after the
    // other.
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
      PostTouch(0, spot->at, phase);
      Frame();
    }
    return true;
  }
  std::string Answered(std::string_view button) {
    Frame();
    // Closes a notice left from before, so that it isn't taken for the new answer. There may be
    // none, so a miss is ignored. Btn_Ok belongs to the notice box, btn_ok to the login form.
    TryTap("Btn_Ok");
    Tap(button);
    Until([this] { return !Waits(); });
    return Notice();
  }

  // Takes at most one action per call. The order of the checks matters: a notice is dealt with
  // before the screen behind it, and the prompt for a new name before the hall. An empty slot is
  // filled through the session directly, not through the creation screen.
  void GoOn() {
    if (Waits()) return;
    if (!Notice().empty()) return ReadNotice();
    if (Shown("Group_Login")) return SignIn();
    if (Active(scene->Find("RenamePrompt"))) return Rename();
    if (Info() == "Empty Slot")
      return session->CreateCharacter({.Name = "Newt" + account, .Race = 1, .ClassId = 101}, {});
    if (Info() == "Loading...") return;
    // Stops at the first button that can be tapped, so the list is in order of preference.
    std::ranges::any_of(std::array{"Connect Again", "Btn_Connect", "btn_rizad_selection", "btn_start"},
                        [this](auto name) { return TryTap(name); });
  }
  void ReadNotice() {
    // Copied before the tap, which closes the box. If the tap misses, nothing is remembered and
    // the next call tries again.
    const std::string notice = Notice();
    if (!TryTap("Btn_Ok")) return;
    // One who was told nothing about the new password tries both.
    const bool other = notice.starts_with("Password changed") || notice.starts_with("Invalid password");
    if (other) _password = "fresh";
    // An answer for the next sign-in only; other notices clear it. After "OTP required", SignIn
    // types 123456 into the password field once, then goes back to _password.
    _demanded = notice.starts_with("OTP required")              ? "123456"
                : notice.starts_with("Password reset required") ? "fresh"
                                                                : "";
  }
  void SignIn() {
    if (Field("Edit_ID").Value() != account) Field("Edit_ID").Set(account);
    Field("Edit_PW").Set(_demanded.empty() ? _password : _demanded);
    // Forgotten only once the button was really tapped, so that a missed tap doesn't lose the
    // answer.
    if (TryTap("btn_ok")) _demanded.clear();
  }
  void Rename() {
    if (Info() == "Loading..." || Info() == "Sending name change…") return;
    scene->Find("RenamePrompt")->Below<InputField>()->Set("Somebody");
    TryTap("RenamePrompt/Ok");
  }

  // Layouts with all that the screens look for, in rows; a hall and bodies of nothing but names.
  static std::shared_ptr<PackFile> Content(Layouts layouts) {
    const bool foreign = layouts == Layouts::Foreign;
    int row = 0;
    // The row counter runs on through all layouts, so tops go 150, 195 and so on to 555 and then
    // begin again. Elements ten apart share a spot and shouldn't be on the screen together.
    const auto leaves = [&](std::string_view type, std::initializer_list<const char*> ids) {
      std::vector<std::string> all;
      for (const char* id : ids)
        all.push_back(fmt::format(
            R"({{"type": "{}", "id": "{}", "region": {{"left": 150, "top": {}, "width": 60, "height": 16}}}})", type,
            id, 150 + row++ % 10 * 45));
      return fmt::format("{}", fmt::join(all, ","));
    };
    // Fills the whole stage of 1024 by 768, so a group never cuts off the rows inside it.
    const auto group = [](std::string_view id, std::initializer_list<std::string> children) {
      return fmt::format(
          R"({{"type": "base", "id": "{}", "region": {{"width": 1024, "height": 768}}, "children": [{}]}})", id,
          fmt::join(children, ","));
    };
    const auto layout = [&](std::initializer_list<std::string> children) {
      return R"({"root": )" + group("login", children) + "}";
    };
    const char* const named = R"({"name": "model"})";
    // Differs from the usual layout in its structure: btn_ok stands outside Group_Login, and
    // "premium" is in another group. Built in either case, it uses up the first six rows.
    const std::string foreignLogin = layout(
        {group("Group_Login", {leaves("edit", {"Edit_ID", "Edit_PW"})}), leaves("button", {"btn_ok"}),
         group("Group_ServerList_01", {leaves("button", {"Btn_Connect"})}),
         group("Group_Notice_2", {leaves("button", {"close_news"})}), group("plate", {leaves("string", {"premium"})})});
    return OpenPack({
        {"UI/Login/re_login_intro.json",
         foreign ? foreignLogin
                 : layout({group("Group_Login", {leaves("edit", {"Edit_ID", "Edit_PW"}),
                                                 leaves("button", {"btn_remember", "btn_ok"})}),
                           group("Group_ServerList_01", {leaves("button", {"Btn_Connect", "Btn_list_1", "Btn_list_2"}),
                                                         leaves("string", {"server_1"})}),
                           group("Group_Notice_2", {leaves("string", {"text_notice_name_02"})}),
                           group("prebg", {leaves("string", {"premium"})})})},
        {"UI/NationSelect/re_nation_select.json",
         layout({leaves("button", {"btn_rizad_selection", "btn_vuzi_selection", "btn_back"})})},
        {"UI/ElCharacterSelect/el_characterselect.json",
         layout({leaves("string", {"text00"}), leaves("button", {"btn_exit", "btn_left", "btn_right", "btn_hair"})})},
        {"UI/ElCharacterCreate/el_charactercreate.json", layout({leaves("button", {"btn_cancel"})})},
        {"UI/CoMessageBox/co_messagebox.json",
         layout(
             {leaves("string", {"Text_Message", foreign ? "Text_Message" : "unused"}), leaves("button", {"Btn_Ok"})})},
        {"UI/QelmExport/Disconnected/Disconnected.prefab", R"({"name": "Disconnected", "rect": {}, "children": [
          {"name": "Connect Again", "rect": {"pos": [-136, 0], "size": [200, 60]}, "components": [{"type": "Image"}, {"type": "Button"}],
           "children": [{"name": "Label", "components": [{"type": "Text"}]}]},
          {"name": "quitgame", "rect": {"size": [200, 60]}, "components": [{"type": "Image"}, {"type": "Button"}],
           "children": [{"name": "Label", "components": [{"type": "Text"}]}]}]})"},
        {foreign ? "ChrSelect/Chairs/ka_chairs/hall.prefab" : "ChrSelect/Chairs/ka_chairs.prefab", named},
        {"ChrSelect/Chairs/el_chairs.prefab", named},
        {"ChrSelect/Zuroru/upc_ka_at.prefab", named},
        {"ChrSelect/Zuroru/upc_ka_tu.prefab", named},
    });
  }

  Stage _stage{{1024, 768}};
  TempFolder _folder;
  std::string _password = "sample", _demanded;
  std::string _why;  // the last tap found nothing
};
