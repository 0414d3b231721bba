/*
 * Shows a chest button while the local player has loot of their own nearby, and collects it at a
 * tap. Bind adopts the button from the chat's layout or builds one, wires it and leaves it hidden;
 * _group then marks it as bound. From there LateUpdate switches it by what the player's loot
 * controller reports, and OnClick asks that same controller to collect.
 */
#include "ui/screens/inventory/loot_button_hud.h"

#include "boot/pack.h"
#include "model/chat/msg_bus.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/panel.h"
#include "ui/core/safe_area.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "world/units/local_player.h"
#include "world/units/loot_controller.h"

namespace {

constexpr Vec2 kAnchor{0.35f, 0.42f};
constexpr int kAboveChat = -19;  // which the player may have moved here
constexpr Place kPlace{.min = kAnchor, .max = kAnchor, .pivot = {0.5f, 0.5f}, .size = {80, 80}};

QelLootController* LocalLoot() {
  const QelLocalPlayer* player = QelLocalPlayer::Find();
  return player ? player->Loot() : nullptr;
}

// Looks beside the canvas first, then inside it. The canvas itself is the last resort, so there is
// always a host.
Node& FindChatOverlay(Node& canvas) {
  auto overlay = canvas.Parent() ? QelSafeArea::Find(*canvas.Parent(), "ChatNew") : nullptr;
  if (!overlay) overlay = QelSafeArea::Find(canvas, "ChatNew");
  return overlay ? *overlay : canvas;
}

// The chat's layout brings the button along.
Node& AdoptOrBuild(Node& canvas) {
  Node& host = FindChatOverlay(canvas);
  const auto chat = QelQelmExportChatNew::Ensure(canvas);
  auto found = chat ? chat->Find("Loot") : nullptr;
  if (!found) found = host.Find("Loot");
  Node& button = found ? *found : Node::Create(QelLootButtonHud::ObjectName, &host);
  button.SetParent(&host);
  button.SetName(QelLootButtonHud::ObjectName);
  button.layer = host.layer;
  return button;
}

}  // namespace

void QelLootButtonHud::Bind(Node& canvas) {
  // A second call changes nothing while the button exists.
  if (_group) return;
  Node& button = AdoptOrBuild(canvas);
  button.SetActive(false);
  kPlace.Put(button.Need<UiRect>().SetScale(Vec2(1)));
  QelMobilePanelLayout::RaiseOverlay(*button.rect, kAboveChat);
  const auto collect = button.Child("Collect");
  if (collect) {
    collect->SetActive(true);
    collect->Need<UiRect>().Stretch().SetScale(Vec2(1));
  }
  // If the layout has a Collect child, that is what gets picture and tap; otherwise the button
  // itself.
  Wire(collect ? *collect : button);
  _group = button.Need<CanvasGroup>();
}

void QelLootButtonHud::Wire(Node& face) {
  auto& image = face.Need<Image>();
  if (!image.sprite) image.sprite = QelPack::Load<Sprite>("UI/QelmExport/ChatNew/art/CHEST-UI");
  // Without a sprite the image is switched off instead of showing as a plain white square.
  image.SetEnabled(bool(image.sprite));
  image.keepAspect = true;
  image.color = kWhite;
  face.Need<Button>().look.kind = ButtonLook::Kind::Tint;
  ::OnClick(face, *this, OnClick, Tap::Make);
}

// An empty box before Bind has succeeded.
PixelBox QelLootButtonHud::Place() const { return _group ? PixelBox::Of(*_group->node().rect) : PixelBox(); }

void QelLootButtonHud::LateUpdate() {
  if (!_group) return;
  const QelLootController* loot = LocalLoot();
  // No player or no controller counts as no loot, so the button disappears then.
  const bool near = loot && loot->HasNearbyOwnLoot();
  if (_group->node().ActiveSelf() != near) _group->node().SetActive(near);
  _group->alpha = near ? 1 : 0;
  _group->blocksHits = _group->interactable = near;
}

void QelLootButtonHud::OnClick() {
  QelLootController* loot = LocalLoot();
  // Without a controller the tap passes silently; the message is only for a search that found
  // nothing.
  if (loot && !loot->TryCollectNearby()) QelMsgBus::System("No loot nearby.");
}
