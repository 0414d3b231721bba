/*
 * Tells a dead character's player how to come back and sends the request when OK is tapped. Bind
 * leaves one hidden box in _root, either from the message box layout of the player's nation or
 * built in code when that layout cannot be had. Show binds again if there is no box or the nation
 * has changed, then brings the box to the front. OK leads to SendRegene, which lets one request
 * out at a time and leaves the box open; Hide is called separately.
 */
#include "ui/screens/status/dead_hud.h"

#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "fx/sound_ids.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/ok_box.h"
#include "ui/core/kit/panel.h"
#include "ui/core/kit/window_frame.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/ui_groups.h"
#include "ui/core/uif/uif_json.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "world/ports.h"

namespace {

constexpr uint8_t kAtRespawnPoint = 1;

// Runs from the last child to the first, so that a removal cannot shift the children still to be
// looked at.
void RemoveOlderBoxes(Node& canvas) {
  for (size_t i = canvas.Children().size(); i-- > 0;) {
    Node& child = *canvas.Children()[i];
    if (child.Named("DeadConfirm") || ContainsFold(child.Name(), "co_dead") || ContainsFold(child.Name(), "messagebox"))
      Destroy(child);
  }
}

// Nation 2 gets the El layout and every other value the Ka one. A null result sends Bind to the
// box built in code.
Ref<Node> BuildMessageBox(Node& canvas, QelUifBuilder::BuildResult& index, int nation) {
  const std::string_view path = nation == 2 ? "UI/ElMessageBox/el_messagebox" : "UI/KaMessageBox/ka_messagebox";
  const auto layout =
      QelUifJson::Load(path, fmt::format("[DeadHud] Missing Resources/{}.json", path), "[DeadHud] UIF parse failed: ");
  if (!layout) return nullptr;
  const auto group = QelUifBuilder::ReplaceScreenGroup(*layout, canvas, index, QelUiGroups::MessageBox(nation), true);
  return group ? &group->node() : nullptr;
}

Node* FindHudCanvas() {
  const QelGameUi* ui = QelGameUi::Instance();
  if (!ui) return nullptr;
  const auto canvas = ui->node().Child("HudCanvas");
  return canvas ? canvas.get() : &ui->HudRoot();
}

}  // namespace

void ShowDeathBox() {
  if (auto* box = QelDeadHud::Instance()) box->Show();
}

void HideDeathBox() {
  if (auto* box = QelDeadHud::Instance()) box->Hide();
}

// Without a QelDeadHud this is false too: it means that the box's owner exists and shows nothing.
bool IsDeathBoxHidden() {
  const auto* box = QelDeadHud::Instance();
  return box && !box->IsVisible();
}

// The index is filled for this call only, and nation 0 makes the other Bind take the player's.
void QelDeadHud::Bind(Node& canvas) {
  QelUifBuilder::BuildResult index;
  Bind(canvas, index, 0);
}

void QelDeadHud::Bind(Node& canvas, QelUifBuilder::BuildResult& index, int nation) {
  if (_root) Destroy(*_root);  // the safe area may have taken it from the canvas
  RemoveOlderBoxes(canvas);
  // Kept so that Show can tell when the player's nation no longer matches the box.
  _nation = nation ? nation : QelPlayerState::Current().Nation;
  _root = BuildMessageBox(canvas, index, _nation);
  if (_root)
    WireMessageBox();
  else
    BuildFallback(canvas);
  // Both branches leave a box in _root, so no check is needed; it stays hidden until Show.
  _root->SetActive(false);
}

void QelDeadHud::BuildFallback(Node& canvas) {
  constexpr Look kGround = look::Framed({0.08f, 0.09f, 0.12f, 0.96f});
  constexpr Look kOk = look::Framed({0.22f, 0.24f, 0.32f}, {.text = {1, 0.92f, 0.7f}, .style = FontStyle::Bold});
  const Panel box = Panel(canvas, *this).AddBox(QelUiGroups::Dead, Centred(360, 130), kGround);
  // The name matters: SetMessage looks for Text_Message in this box as it does in a loaded one.
  // The text starts at 0.32 * 130 = 41.6 above the bottom, leaving the strip below to the button.
  Text& message = box.AddParagraph("Text_Message", Stretched(), RegenMessage, {.text = kWhite});
  message.node().rect->SetAnchors({0, 0.32f}, {1, 1}).SetOffsets({16, 0}, {-16, -12});
  box.AddButton("btn_ok", Pinned({0.5f, 0}, {0, 14}, 96, 30), "OK", kOk, [this] { OnOk(); });
  _root = box.node();
}

void QelDeadHud::WireMessageBox() {
  _root->rect->SetScale(Vec2(1));
  SetMessage(RegenMessage);
  if (!KeepOnlyOk(*_root, *this, [this] { OnOk(); })) LogWarning("[DeadHud] btn_ok not found in messagebox UIF");
}

void QelDeadHud::SetMessage(std::string_view text) {
  const auto message = FindElement<Text>(*_root, "Text_Message");
  if (!message) return;
  message->rich = false;
  message->wrap = true;
  message->cut = true;
  message->align = Align::Center;
  message->Set(text);
}

void QelDeadHud::Show() {
  // A box made for nation 1 is replaced here once the player's nation reads 2. If no canvas is
  // found, the box at hand is kept.
  if (!_root || _nation != QelPlayerState::Current().Nation)
    if (Node* canvas = FindHudCanvas()) Bind(*canvas);
  if (!_root) return;
  const bool wasVisible = IsVisible();
  SetMessage(RegenMessage);
  PlaceFront();
  _root->SetActive(true);
  // A repeated Show renews the text and the place, but must not block taps or play the sound
  // again.
  if (wasVisible) return;
  IgnoreFirstTaps(*_root);
  QelAudioMgr::Ensure().PlayUi(QelSoundIds::UiLose);
}

void QelDeadHud::Hide() {
  if (_root) _root->SetActive(false);
}

void QelDeadHud::PlaceFront() {
  constexpr float kAboveChat = 80;  // in which the dead may ask for help
  constexpr float kBesideParty = 0.85f;
  _root->rect->PinTo(Vec2(0.5f)).SetPos({0, kAboveChat}).SetScale(Vec2(kBesideParty));
  QelMobilePanelLayout::RaisePanel(*_root->rect);  // no window that was open may hide it
  _root->Get<WindowFrame>()->takesRoom = false;
}

void QelDeadHud::OnOk() { SendRegene(kAtRespawnPoint); }

void QelDeadHud::SendRegene(uint8_t type) {
  auto& player = QelPlayerState::Current();
  auto* game = GameClient(Gate::Gameplay);
  // Both checks come before Begin: without a client the player would be marked as reviving with
  // nothing sent, and later taps would be refused.
  if (player.Reviving.Busy() || !game) return;
  player.Reviving.Begin();
  game->SendRegene(type);
  LogInfo("[DeadHud] Send MSG_REGENE type={}", type);
}
