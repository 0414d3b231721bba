#include "ui/mobile/hud_room.h"

#include "engine/base/clock.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "ui/mobile/export_overlay.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/chat/pm_area_hud.h"
#include "ui/screens/chat/pm_window.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/hotkeys/panel_dodge.h"
#include "ui/screens/trade/exchange_screen.h"

namespace {

constexpr float kGap = 8;     // units of the HUD
constexpr float kRim = 3;     // so much of a frame may lie under a window
constexpr float kRound = 14;  // the hotkeys are round, so their corners may lie over something
constexpr float kFadeSec = 0.15f;

PanelDodge* Hotkeys() {
  const auto* bar = QelHotkeyHud::Instance();
  return bar && bar->Root() ? &PanelDodge::Of(*bar->Root()) : nullptr;
}

float UnitOf(const PanelDodge& hotkeys) { return hotkeys.node().rect->WorldScale().x; }

// They may still be on their way, so it is the other part that is moved to where they will have it.
bool MeetsHotkeys(const PixelBox& part, const PanelDodge& hotkeys) {
  const float unit = UnitOf(hotkeys);
  return part.Moved({hotkeys.Ahead() * unit, 0}).Touches(hotkeys.node(), -kRound * unit);
}

}  // namespace

void QelHudRoom::LateUpdate() {
  _places.Update();
  const Vec2 screen = Device::ScreenSize();
  if (auto windows = ShowWindows(); windows != _windows || screen != _screen) {
    _windows = std::move(windows);
    _screen = screen;
    MoveAside();
  }
  ShowFreeParts();
  StepFading();
}

// Those that can be seen and take room.
std::vector<PixelBox> QelHudRoom::ShowWindows() {
  std::vector<PixelBox> seen;
  All<WindowFrame>([&](WindowFrame& frame) {
    if (frame.isQuestion || !frame.node().Active()) return;
    const bool isSeen = !frame.covered && !QelHudLayout::Editing;
    if (isSeen && frame.takesRoom) seen.push_back(frame.Bounds());
    Show(frame.node(), isSeen);
    if (frame.dimmer) Show(frame.dimmer, isSeen);
  });
  return seen;
}

void QelHudRoom::MoveAside() {
  constexpr float kLeft = 0.4f, kRight = 0.6f;  // of the screen: where the middle of a window is that lies at a side
  QelQelmExportMoveController::SetUnderWindow(!_windows.empty());
  PanelDodge* hotkeys = Hotkeys();
  auto* chat = QelChatHud::Instance();
  if (!hotkeys || !chat || !chat->Root()) return;
  chat->Shift(0);
  const float unit = UnitOf(*hotkeys);
  const PixelBox home = PixelBox::Around(hotkeys->node()).Moved({hotkeys->Shifted() * unit, 0});
  const PixelBox lines = PixelBox::Of(*chat->Lines().rect);
  float toLeft = 0, toRight = 0;
  for (const PixelBox& window : _windows) {
    const float middle = (window.min.x + window.max.x) / 2 / _screen.x;
    if (middle > kRight && window.Overlaps(home)) toLeft = std::max(toLeft, home.max.x - window.min.x + kGap * unit);
    if (middle < kLeft && window.Overlaps(lines)) toRight = std::max(toRight, window.max.x - lines.min.x + kGap * unit);
  }
  _hasMoved = toLeft > 0 || toRight > 0;
  hotkeys->Shift(toLeft / unit);
  chat->Shift(toRight / chat->Root()->WorldScale().x);
}

void QelHudRoom::ShowFreeParts() {
  const PanelDodge* hotkeys = Hotkeys();
  const float rim = hotkeys ? kRim * UnitOf(*hotkeys) : kRim;
  const auto any = [&](auto hides) { return std::ranges::any_of(_windows, hides); };
  const bool seesHotkeys = hotkeys && !any([&](const PixelBox& window) { return MeetsHotkeys(window, *hotkeys); });
  if (hotkeys) Show(hotkeys->node(), seesHotkeys);
  const bool givesWay = _hasMoved && seesHotkeys;
  if (auto* chat = QelChatHud::Instance(); chat && chat->Root()) {
    const PixelBox lines = PixelBox::Of(*chat->Lines().rect);
    chat->Fold((givesWay && MeetsHotkeys(lines, *hotkeys)) ||
               any([&](const PixelBox& window) { return window.Overlaps(lines, -rim); }));
  }
  const auto* trade = QelExchangeScreen::Instance();
  const bool isTrading = trade && trade->IsTradePanelSeen();
  if (auto* chats = QelPmAreaHud::Instance()) chats->LieAboveTrade(isTrading);
  All<HudPart>([&](HudPart& part) {
    Node& node = part.node();
    if (!node.Active()) return;
    // A private chat lies above the hotkeys, and is written in there. It lies above a trade, too, as that would end if
    // the player closed it to read what his partner writes.
    const bool isChat = bool(node.Above<PmWindow>());
    const bool isCovered =
        !(isChat && isTrading) && any([&](const PixelBox& window) { return window.Touches(node, -rim); });
    const bool isInTheWay = givesWay && !isChat && MeetsHotkeys(PixelBox::Around(node), *hotkeys);
    Show(node, !isCovered && !isInTheWay);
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
