/*
 * Covers the game with a window when the connection is lost, offering one or two buttons depending
 * on whether the session can be resumed. ShowDisconnect first clears other boxes, prompts and
 * invitations, then Show builds the window on first use and fits it to the case. The case is
 * remembered, because the same second button later either ends the application or goes back to the
 * login.
 */
#include "ui/screens/login/disconnect_popup.h"

#include "engine/platform/device.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/template_mount.h"
#include "ui/core/notify.h"
#include "ui/mobile/invite_hud.h"
#include "ui/screens/login/auth_flow.h"
#include "ui/screens/login/session_prompts.h"
#include "world/ports.h"

namespace {

constexpr float kBesideReconnect = 136;

void SetCaption(Node& button, std::string_view caption) {
  if (auto label = button.Below<Text>()) label->Set(caption);
}

}  // namespace

// What was told or asked on the lost connection has no answer any more. The server's own words stay: they may say why
// it closed.
void ShowDisconnect(bool canReconnect) {
  if (auto* box = QelNotify::Instance(); box && !box->IsFromServer()) box->Hide();
  if (auto prompts = First<QelSessionPrompts>()) prompts->Close();
  QelQelmInviteHud::HideAll();
  QelDisconnectPopup::Ensure().Show(canReconnect);
}

void HideDisconnect() {
  // Asks for the instance without creating one, since a popup that was never shown needs no
  // hiding.
  if (auto* popup = QelDisconnectPopup::Instance()) popup->Hide();
}

void QelDisconnectPopup::Build() {
  constexpr int kAboveAllWindows = 8800;  // but below the server's notices
  auto window = MountTemplate(node(), {.path = "UI/QelmExport/Disconnected/Disconnected",
                                       .layerName = "Popup",
                                       .windowName = "Disconnected",
                                       .layer = {kAboveAllWindows, {1920, 1080}, 1}});
  // Without the layout _layer stays empty, and Show and Hide then change nothing on the screen.
  if (!window) return;
  _layer = window->Parent();
  Panel(*_layer, *this).AddDimmer([] {}).node().SetIndex(0);  // nothing else can be done now
  window->SetActive(true);
  window->Need<UiRect>().PinTo(Vec2(0.5f)).SetPos(Vec2(0)).SetScale(Vec2(1));
  const auto part = [&](std::string_view name) { return window->Find(name); };
  if (auto message = window->Child("Text")) SetCaption(*message, "Disconnected from server");
  if (auto more = part("Text (1)")) more->SetActive(false);
  _reconnect = part("Connect Again");
  _quit = part("quitgame");
  if (_reconnect) OnClick(*_reconnect, *this, &QelDisconnectPopup::Reconnect);
  if (_quit) OnClick(*_quit, *this, &QelDisconnectPopup::Leave);
  _layer->SetActive(false);
}

void QelDisconnectPopup::Show(bool canReconnect) {
  // The flag is set before Build runs, so a missing layout is looked for just once.
  if (!std::exchange(_built, true)) Build();
  if (!_layer) return;
  _canReconnect = canReconnect;
  if (_reconnect) {
    _reconnect->SetActive(canReconnect);
    // Undoes what Reconnect did to the button and its caption during an earlier attempt.
    if (auto button = _reconnect->Get<Button>()) button->interactable = true;
    SetCaption(*_reconnect, "Connect Again");
  }
  if (_quit) {
    // Alone, the button sits at x 0; next to the reconnect button it moves 136 aside.
    if (_quit->rect) _quit->rect->SetPos({canReconnect ? kBesideReconnect : 0, _quit->rect->Pos().y});
    SetCaption(*_quit, canReconnect ? "Quit" : "Confirm");
  }
  // A window that is already open takes the new state but does not start ignoring taps again.
  if (_layer->ActiveSelf()) return;
  _layer->SetActive(true);
  IgnoreFirstTaps(*_layer);  // or a tap in the fight would leave the game
}

void QelDisconnectPopup::Hide() {
  if (_layer) _layer->SetActive(false);
}

void QelDisconnectPopup::Leave() {
  const auto flow = First<QelAuthFlow>();
  // As "Quit" the button ends the application. As "Confirm" it returns to the login, unless there
  // is no QelAuthFlow to do so; then the application ends too.
  if (_canReconnect || !flow) return Device::Quit();
  Hide();
  flow->ReturnToLogin();
}

// The session hides this window and shows how far it is.
void QelDisconnectPopup::Reconnect() {
  // If the session does not begin, the button stays usable for another try.
  if (!QelNetSession::Ensure().BeginReconnect()) return;
  _reconnect->Get<Button>()->interactable = false;
  SetCaption(*_reconnect, "Reconnecting...");
}
