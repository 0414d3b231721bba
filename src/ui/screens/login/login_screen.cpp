/*
 * Runs the login form, from finding or building its canvas to opening the server list. Created
 * subscribes to the session's events and tries to set up the canvas; Update tries again until it
 * stands or the packs are ready and still lack it. A press of the button sends the account or, if
 * the session has asked for it, a code or new password typed into the same field. Await then
 * blocks further presses until success, failure, the time limit or a return to the form ends the
 * wait. _wanted tells what the next press sends, _fieldIsDemanded whether the password field holds
 * something that must not be remembered.
 */
#include "ui/screens/login/login_screen.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/device.h"
#include "engine/platform/prefs.h"
#include "engine/platform/secrets.h"
#include "engine/ui/canvas.h"
#include "fx/audio_mgr.h"
#include "model/texts/ui_text.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/login_groups.h"
#include "ui/core/mobile_touch.h"
#include "ui/core/notify.h"
#include "ui/core/screen_fade.h"
#include "ui/core/uif/uif_json.h"
#include "ui/screens/login/auth_flow.h"
#include "ui/screens/login/chr_select_throne_room.h"
#include "ui/screens/login/login_intro_orc.h"

namespace {

constexpr std::string_view kAccountId = "QelLogin.AccountId", kPassword = "QelLogin.Password",
                           kRemember = "QelLogin.Remember";
constexpr double kLoginSeconds = 32;
constexpr uint8_t kAccepted = 1;

std::string TextOf(const Ref<InputField>& field) { return field ? field->Value() : ""; }

Ref<Node> ExistingCanvas(Node& screen) {
  // The screen itself may be the canvas; otherwise the first direct child with that name or a
  // Canvas component is taken.
  if (screen.Named("GameCanvas")) return screen;
  for (Node* child : screen.Children())
    if (child->Named("GameCanvas") || child->Get<Canvas>()) return child;
  return nullptr;
}

void DestroyChildren(Node& node) {
  // Runs backwards, so the indices still to come hold even if a destroyed child leaves the list at
  // once.
  for (size_t i = node.Children().size(); i-- > 0;) Destroy(*node.Children()[i]);
}

void ForgetAccount() {
  Prefs::Delete(kAccountId);
  Secrets::Delete(kPassword);
  Prefs::Save();
}

}  // namespace

void QelLoginScreen::Fields(FieldList& f) {
  f("uifResourcePath", &QelLoginScreen::uifResourcePath)("gameCanvasResourcePath",
                                                         &QelLoginScreen::gameCanvasResourcePath);
  f("homepageUrl", &QelLoginScreen::homepageUrl);
}

void QelLoginScreen::Created() {
  QelNetSession& session = QelNetSession::Ensure();
  session.OnLoginSuccess.Set(*this, &QelLoginScreen::HandleLoginSuccess);
  session.OnLoginFailed.Set(*this, &QelLoginScreen::HandleLoginFailed);
  session.OnServerList.Set(*this, [this](const std::vector<QelServerInfo>& servers) { _liveServers = servers; });
  session.OnLoginNeedOtp.Set(*this, [this] { Demand(Wanted::Otp); });
  session.OnLoginNeedPasswordReset.Set(*this, [this] { Demand(Wanted::PasswordReset); });
  QelText::AuditOnce();
  session.ProbePatchServer();
  TryInitializeUi();
  QelAudioMgr::Ensure().PlayLoginBgm();
  Start(*this, QelPack::CoPreloadCharacterHall());
}

void QelLoginScreen::Update() {
  // Waits for the packs before trying again, and _uiInitFailed keeps a final failure from being
  // repeated and logged every frame.
  if (!_build.Root && !_uiInitFailed && QelPack::LoginPacksReady()) TryInitializeUi();
}

// ---- The window

void QelLoginScreen::TryInitializeUi() {
  if (!FindUi()) {
    // A failure is final only when the packs are there; before that the canvas may still arrive
    // with them.
    _uiInitFailed = QelPack::LoginPacksReady();
    if (_uiInitFailed) LogError("[QelUI] There is no login canvas");
    return;
  }
  WireControls();
  // When character selection is to be resumed, the form is wired all the same but kept hidden.
  QelAuthFlow::ResumeCharacterSelect ? SetLoginCanvasVisible(false) : ShowLoginOnly();
}

// What the scene holds already, else the authored canvas, else the layout.
bool QelLoginScreen::FindUi() {
  auto canvas = ExistingCanvas(node());
  if (!canvas)
    if (auto authored = QelPack::Load<Template>(gameCanvasResourcePath)) {
      // Cleared only once the template has loaded, so a failed load leaves the children for the
      // next attempt.
      DestroyChildren(node());
      canvas = authored->Make(&node());
      canvas->SetName("GameCanvas");
    }
  if (canvas) {
    _build = QelUifBuilder::CollectFromHierarchy(*canvas);
  } else if (auto file =
                 QelUifJson::Load(uifResourcePath, fmt::format("[QelUI] Missing Resources/{}.json", uifResourcePath),
                                  "[QelUI] UIF JSON parse failed: ")) {
    DestroyChildren(node());
    _build = QelUifBuilder::Build(*file, node());
    if (!_build.Root) LogError("[QelUI] Failed to parse login UIF JSON.");
  }
  LogInfo("[QelUI] Login canvas ids={} buttons={} toggles={} inputs={}", _build.ById.Count(), _build.Buttons.Count(),
          _build.Toggles.Count(), _build.Inputs.Count());
  return bool(_build.Root);
}

void QelLoginScreen::WireControls() {
  // A canvas may lack any of these three, so each use of them is checked.
  _editId = _build.Inputs["Edit_ID"];
  _editPw = _build.Inputs["Edit_PW"];
  _remember = _build.Toggles["btn_remember"];
  // Comes before the handlers below are attached, so filling the fields here sets none of them
  // off.
  LoadRememberedAccount();
  if (_remember) {
    _remember->interactable = true;
    _remember->onChange.Set(*this, &QelLoginScreen::OnRememberChanged);
  }
  if (_editId) {
    _editId->onChange.Set(*this, [this] {  // what was demanded was for another one
      if (std::exchange(_wanted, Wanted::Account) != Wanted::Account && _editPw) _editPw->Set("");
    });
    _editId->onSubmit.Set(*this, [this] {
      if (_editPw) _editPw->Focus();
    });
  }
  if (_editPw) {
    _editPw->onEndEdit.Set(*this, [this] {
      if (_remember && _remember->IsOn()) StoreRememberedFields();
    });
    _editPw->onSubmit.Set(*this, &QelLoginScreen::OnClickLogin);
  }

  const auto form = _build.Element("Group_Login");
  // The notices have a btn_ok of their own, so the one inside the login group goes first and the
  // lookup across the whole canvas is the fallback.
  auto login = form ? FindElement<Button>(*form, "btn_ok") : nullptr;
  if (!login) login = _build.Buttons["btn_ok"];
  Wire("Btn_Cancel", [] { LogInfo("[QelUI] Cancel / quit requested"); });
  Wire("Btn_Option", [] { LogInfo("[QelUI] Option clicked (stub)"); });
  Wire("btn_homepage", [this] { Device::OpenUrl(homepageUrl); });
  Show("btn_homepage", !homepageUrl.empty());
  Wire("Btn_Connect", [this] { OnClickConnect(); });
  // The rows are named from 1 but servers are counted from 0: Btn_list_1 selects server 0,
  // Btn_list_20 server 19.
  for (int i = 1; i <= kServerRows; ++i) Wire(fmt::format("Btn_list_{}", i), [this, i] { SelectServer(i - 1); });
  if (login) OnClick(login->node(), *this, &QelLoginScreen::OnClickLogin);
  for (size_t i = 1; i <= kMostNews; ++i) {
    const auto notice = _build.Element(fmt::format("Group_Notice_{}", i));
    auto ok = notice ? FindElement<Button>(*notice, "btn_ok") : nullptr;
    if (notice && !ok) ok = notice->Below<Button>();
    if (ok) OnClick(ok->node(), *this, &QelLoginScreen::HideAllNotices);
  }
}

void QelLoginScreen::Wire(std::string_view button, std::function<void()> action) {
  if (auto found = _build.Buttons[button]) OnClick(found->node(), *this, std::move(action));
}

void QelLoginScreen::Show(std::string_view group, bool visible) {
  if (auto found = _build.Element(group)) found->SetActive(visible);
}

void QelLoginScreen::SetLoginCanvasVisible(bool visible) {
  auto canvas = QelUiPanels::FindGameCanvas();
  if (!canvas && _build.Root) canvas = _build.Root->node();
  if (!canvas) return;
  QelUiPanels::EnsureCanvasActive(*canvas);
  if (auto root = canvas->Find("root_login")) root->SetActive(visible);
  // Hiding closes the form, the list and the notices too. Showing leaves them to the caller, as
  // ShowLoginOnly does.
  if (!visible) {
    Show("Group_Login", false);
    SetServerListVisible(false);
    HideAllNotices();
  }
  QelLoginIntroOrc::SetVisible(visible);
}

void QelLoginScreen::ShowLoginOnly() {
  QelScreenFade::Ensure().Clear();
  EndWait();
  SetLoginCanvasVisible(true);
  Show("Group_Login", true);
  SetServerListVisible(false);
  HideAllNotices();
  ShowPremium(0);
  const auto canvas = QelUiPanels::FindGameCanvas();
  QelUiPanels::HideAuthPanels(canvas ? *canvas : node());
  QelChrSelectThroneRoom::HideIfPresent();
}

// ---- Signing in

void QelLoginScreen::OnClickLogin() {
  // One attempt at a time; otherwise a second tap or the submit key would send the login twice.
  if (_awaitingLogin) return;
  try {
    _wanted == Wanted::Account ? SubmitAccount() : SubmitDemanded();
  } catch (const std::exception& error) {
    // The session may throw after Await has set the flag. Without this the button would stay dead
    // until the time limit.
    EndWait();
    LogError("[QelUI] {}", error.what());
    QelNotify::Ok(QelText::ConnectFail(), error.what());
  }
}

void QelLoginScreen::SubmitAccount() {
  // The ID loses its outer spaces, the password keeps them, though one made of nothing but blanks
  // is refused.
  const std::string id = Trim(TextOf(_editId)), password = TextOf(_editPw);
  if (id.empty() || Blank(password)) return QelNotify::Info("Enter ID and password.");
  // Must precede RememberAccount, which stores the password only while _fieldIsDemanded is false.
  // Failures from here on are explained by their code, not by the session's words.
  _fieldIsDemanded = _toldInWords = false;
  RememberAccount();
  Await();
  QelNetSession& session = QelNetSession::Ensure();
  LogInfo("[QelUI] Login id='{}' {}", id,
          session.useNetwork ? "→ LoginServer" : "(offline stub → notices/server list)");
  if (!session.useNetwork) return HandleLoginSuccess();
  session.BeginLogin(id, password);
}

void QelLoginScreen::SubmitDemanded() {
  const std::string answer = TextOf(_editPw);
  const bool otp = _wanted == Wanted::Otp;
  if (Blank(answer))
    return QelNotify::Info(otp ? "Enter the OTP code in the password field."
                               : "Enter the new password in the password field.");
  // The press uses up the demand: the next one sends the account again unless Demand is called in
  // between. _fieldIsDemanded stays set, so the answer is not stored as the password.
  _wanted = Wanted::Account;
  _toldInWords = !otp;
  Await();
  if (otp)
    QelNetSession::Ensure().SubmitOtp(Trim(answer));
  else
    QelNetSession::Ensure().SubmitPasswordReset(answer, answer);
}

void QelLoginScreen::Await() {
  _awaitingLogin = true;
  QelNotify::Busy("", QelText::LoggingIn());
  // Stops the timer of an earlier wait, which could otherwise cut this one short.
  _loginTimeout.Stop();
  _loginTimeout = After(*this, kLoginSeconds, [this] {
    // Does nothing if the wait has ended meanwhile; else it clears the flag, so the button works
    // again after 32 seconds.
    if (!std::exchange(_awaitingLogin, false)) return;
    ForgetUsedCode();
    QelNotify::Ok(QelText::ConnectFail(), "Login server did not answer.");
    LogError("[QelUI] Login timed out.");
  });
}

// Whether an answer was awaited.
bool QelLoginScreen::EndWait() {
  _loginTimeout.Stop();
  // Hides whatever box is open, so callers end the wait first and show their own message
  // afterwards.
  if (auto* box = QelNotify::Instance()) box->Hide();
  return std::exchange(_awaitingLogin, false);
}

void QelLoginScreen::HandleLoginSuccess() {
  EndWait();
  _toldInWords = true;
  // After a code or a new password the field is emptied, then refilled from what is remembered, if
  // that is switched on.
  if (std::exchange(_fieldIsDemanded, false) && _editPw) {
    _editPw->Set("");
    LoadRememberedAccount();
  }
  _selectedServer = 0;
  OpenServerList();
}

// A code that was sent is no password.
void QelLoginScreen::ForgetUsedCode() {
  // _wanted is back at Account only once the answer was sent. While a demand is still open, the
  // text being typed for it stays.
  if (_fieldIsDemanded && _wanted == Wanted::Account && _editPw) _editPw->Set("");
}

void QelLoginScreen::HandleLoginFailed(const std::string& why) {
  LogError("[QelUI] Login failed: {}", why);
  EndWait();
  const uint8_t code = QelNetSession::Ensure().LastAuthCode;
  if (code != kAccepted) ForgetUsedCode();  // a new password that was taken stays there for the login
  // Failures of the account itself get a text chosen by their code; the others show the words that
  // came with them.
  if (_toldInWords) return QelNotify::Info(why);
  QelNotify::Ok(QelText::ConnectFail(), QelText::ForAuthCode(code));
}

void QelLoginScreen::Demand(Wanted wanted) {
  _wanted = wanted;
  // Stays set until an account is submitted or the login succeeds, and keeps StoreRememberedFields
  // from saving a code as the password.
  _fieldIsDemanded = true;
  if (!_editPw) return;
  _editPw->Set("");
  _editPw->Focus();
}

// ---- What is remembered for the next time

void QelLoginScreen::LoadRememberedAccount() {
  // Remembering counts as on until the player has chosen otherwise.
  const bool on = Prefs::Int(kRemember, 1) != 0;
  // Silently, because a change event would run OnRememberChanged. After a login with a code the
  // password field has just been emptied, and that empty text would replace the stored password.
  if (_remember) _remember->SetSilently(on);
  if (!on) return;
  const std::string id = Prefs::Text(kAccountId), password = Secrets::Get(kPassword).value_or("");
  if (_editId && !id.empty()) _editId->Set(id);
  if (_editPw && !password.empty()) _editPw->Set(password);
}

void QelLoginScreen::OnRememberChanged(bool on) {
  Prefs::SetInt(kRemember, on);
  // Switching it off deletes the stored ID and password at once, not at the next login.
  on ? StoreRememberedFields() : ForgetAccount();
}

void QelLoginScreen::StoreRememberedFields() {
  const std::string id = Trim(TextOf(_editId));
  // An empty ID keeps the stored one, whereas an empty password is stored as it is.
  if (!id.empty()) Prefs::SetText(kAccountId, id);
  if (!_fieldIsDemanded) Secrets::Set(kPassword, TextOf(_editPw));
  Prefs::Save();
}

// A canvas without the toggle counts as switched on.
void QelLoginScreen::RememberAccount() { OnRememberChanged(!_remember || _remember->IsOn()); }
