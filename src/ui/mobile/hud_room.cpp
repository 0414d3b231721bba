#include "ui/mobile/hud_room.h"

#include "engine/base/clock.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "ui/mobile/export_overlay.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/pm_window.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/hotkeys/panel_dodge.h"

namespace {

constexpr float kGap = 8;           // units of the HUD
constexpr float kRound = 14;        // the hotkeys are round, so their corners may lie over something
constexpr float kSideShare = 0.1f;  // a window this near to an edge of the screen lies at that side
constexpr float kFadeSec = 0.15f;

enum class Side : uint8_t { Left, Middle, Right };

Side SideOf(const PixelBox& window, Vec2 screen) {
  const float left = window.min.x, right = screen.x - window.max.x;
  const float near = kSideShare * screen.x;
  if ((left > near) == (right > near)) return Side::Middle;
  return left < right ? Side::Left : Side::Right;
}

// How far a part moves, in pixels, to come clear of the windows at that side.
float WayFrom(Side side, const PixelBox& part, std::span<const PixelBox> windows, Vec2 screen) {
  float way = 0;
  for (const PixelBox& window : windows)
    if (SideOf(window, screen) == side && window.Overlaps(part))
      way = std::max(way, side == Side::Right ? part.max.x - window.min.x : window.max.x - part.min.x);
  return way;
}

Ref<Node> ControlsOf(const QelHotkeyHud* bar) {
  return bar && bar->Root() ? Ref<Node>(PanelDodge::Of(*bar->Root()).node()) : nullptr;
}

}  // namespace

QelHudRoom::Situation QelHudRoom::Look() {
  Situation now{.screen = Device::ScreenSize(), .editing = QelHudLayout::Editing};
  All<WindowFrame>([&](WindowFrame& frame) {
    if (!frame.node().Active()) return;
    const bool hides = frame.covered || (now.editing && !frame.isQuestion);
    if (!hides) return now.windows.push_back(frame.Bounds());
    now.hidden.push_back(frame.node());
    if (frame.dimmer) now.hidden.push_back(frame.dimmer);
  });
  return now;
}

void QelHudRoom::LateUpdate() {
  _places.Update();
  if (Situation now = Look(); now != _now) {
    _now = std::move(now);
    GoHome();
    for (const Ref<Node>& window : _now.hidden) Show(window, false);
    if (HasToMakeRoom()) MakeRoom();
  }
  if (HasToMakeRoom()) ShowUncoveredParts();
  StepFading();
}

void QelHudRoom::GoHome() {
  if (const auto controls = ControlsOf(QelHotkeyHud::Instance())) controls->Get<PanelDodge>()->Shift(0);
  if (auto* chat = QelChatHud::Instance()) {
    chat->Fold(false);
    chat->Shift(0);
  }
  for (Fading& fading : _fading) fading.visible = true;
  _hotkeysAside = {};
  QelQelmExportMoveController::SetUnderWindow(false);
}

bool QelHudRoom::IsCovered(const PixelBox& part) const {
  return std::ranges::any_of(_now.windows, [&](const PixelBox& window) { return window.Overlaps(part); });
}

// The controls may still be on their way, so it is the part that is moved to where they will have it.
bool QelHudRoom::IsUnderHotkeys(const PixelBox& part) {
  const auto controls = ControlsOf(QelHotkeyHud::Instance());
  if (!controls) return false;
  const float unit = controls->rect->WorldScale().x;
  return part.Moved({controls->Get<PanelDodge>()->Ahead() * unit, 0}).Touches(*controls, -kRound * unit);
}

void QelHudRoom::MakeRoom() {
  QelQelmExportMoveController::SetUnderWindow(true);
  const auto controls = ControlsOf(QelHotkeyHud::Instance());
  auto* chat = QelChatHud::Instance();
  if (!controls || !chat || !chat->Root()) return;

  auto& dodge = *controls->Get<PanelDodge>();
  const float unit = controls->rect->WorldScale().x;
  PixelBox hotkeys = PixelBox::Around(*controls).Moved({dodge.Shifted() * unit, 0});
  PixelBox lines = PixelBox::Around(chat->Lines());
  const float fromRight = WayFrom(Side::Right, hotkeys, _now.windows, _now.screen);
  const float fromLeft = WayFrom(Side::Left, lines, _now.windows, _now.screen);
  const bool between = fromRight > 0 && fromLeft > 0;
  const float aside = fromRight > 0 && !between ? fromRight + kGap * unit : 0;
  dodge.Shift(aside / unit);
  hotkeys = hotkeys.Moved({-aside, 0});
  if (fromLeft > 0 && !between) {
    chat->Shift(fromLeft / chat->Root()->WorldScale().x + kGap);
    lines = PixelBox::Around(chat->Lines());
  }
  const auto isFree = [&](const PixelBox& part) { return !between && !IsCovered(part); };
  const bool seesHotkeys = isFree(hotkeys);
  if (seesHotkeys && aside > 0) _hotkeysAside = hotkeys;
  const auto underHotkeys = [&](const PixelBox& part) { return seesHotkeys && IsUnderHotkeys(part); };
  if (underHotkeys(lines) || IsCovered(lines)) {
    chat->Fold(true);
    lines = PixelBox::Around(chat->Lines());
  }
  Show(controls, seesHotkeys);
  const auto isSeen = [&](const PixelBox& part) { return isFree(part) && !underHotkeys(part); };
  Show(chat->Lines(), isSeen(lines));
  if (const auto log = chat->Logs()) Show(log, isSeen(PixelBox::Around(*log)));
  if (const auto camera = QelQelmExportCameraControls::Panel()) Show(camera, isFree(PixelBox::Around(*camera)));
}

// The parts may move and grow at any time. MakeRoom decides about the chat's, and a private one is written in also
// where it lies over the hotkeys.
void QelHudRoom::ShowUncoveredParts() {
  const auto* chat = QelChatHud::Instance();
  const auto isOfChat = [&](const Node& node) {
    return chat && chat->Root() && (&node == &chat->Lines() || chat->Logs() == &node);
  };
  All<HudPart>([&](HudPart& part) {
    Node& node = part.node();
    if (!node.Active() || isOfChat(node)) return;
    const PixelBox place = PixelBox::Around(node);
    const bool isInTheWay = _hotkeysAside.Overlaps(place) && !node.Above<PmWindow>() && IsUnderHotkeys(place);
    Show(node, !IsCovered(place) && !isInTheWay);
  });
}

void QelHudRoom::Show(Ref<Node> part, bool visible) {
  const auto known = std::ranges::find(_fading, part, &Fading::part);
  if (known != _fading.end())
    known->visible = visible;
  else if (!visible)
    _fading.push_back({part, visible});
}

void QelHudRoom::StepFading() {
  const float step = float(Clock::RealDelta()) / kFadeSec;
  for (Fading& fading : _fading) {
    if (!fading.part) continue;
    auto& group = fading.part->Need<CanvasGroup>();
    group.alpha = std::clamp(group.alpha + (fading.visible ? step : -step), 0.f, 1.f);
    group.interactable = group.blocksHits = fading.visible;
  }
  std::erase_if(_fading, [](const Fading& fading) {
    return !fading.part || (fading.visible && fading.part->Get<CanvasGroup>()->alpha == 1);
  });
}
