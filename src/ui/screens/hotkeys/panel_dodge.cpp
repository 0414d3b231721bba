#include "ui/screens/hotkeys/panel_dodge.h"

#include "engine/base/clock.h"

namespace {

constexpr std::string_view kPanel = "ControlsPanel";
constexpr float kGlideSec = 0.22f;
constexpr float kSmallestWidth = 8, kAssumedPanelWidth = 1920;
constexpr float kWindowGap = 120, kLeastShift = 620, kLargestShare = 0.7f;

}  // namespace

PanelDodge& PanelDodge::Of(Node& barRoot) {
  Node* panel = &barRoot;
  if (!barRoot.Named(kPanel)) {
    if (auto child = QelSafeArea::Find(barRoot, kPanel); child && child->rect)
      panel = child.get();
    else if (barRoot.Parent() && barRoot.Parent()->Named(kPanel))
      panel = barRoot.Parent();
  }
  return panel->Need<PanelDodge>();
}

void PanelDodge::Shift(bool open, float occupiedWidth, float extraLeft) {
  if (_suspended) return;
  UiRect& panel = *node().rect;
  const Offsets now = Current();
  panel.SetAnchors({0, 0}, {1, 1}).SetPivot(Vec2(0.5f)).SetOffsets(now.min, now.max);
  if (!_home) _home = now;
  _dodged = open;
  float width = panel.Local().size.x;
  if (open)
    width = std::max(width + _home->max.x - now.max.x, kSmallestWidth);
  else if (width <= kSmallestWidth)
    width = kAssumedPanelWidth;
  const float wanted = std::max(occupiedWidth + kWindowGap, kLeastShift) + std::max(extraLeft, 0.f);
  _distance = std::min(wanted, kLargestShare * width);
}

void PanelDodge::Suspend(bool editing) {
  _suspended = editing;
  if (editing) {
    _dodged = false;
    _progress = 0;
    if (_home) node().rect->SetOffsets(_home->min, _home->max);
  } else if (!_dodged && _progress == 0) {
    _home = Current();
  }
}

void PanelDodge::LateUpdate() {
  if (!_home || (!_dodged && _progress == 0)) return;
  const float step = float(Clock::RealDelta()) / kGlideSec;
  _progress = std::clamp(_progress + (_dodged ? step : -step), 0.f, 1.f);
  const float eased = 1 - std::pow(1 - _progress, 3.f);
  node().rect->SetOffsets(_home->min, _home->max - Vec2(eased * _distance, 0));
}
