/*
 * Moves the right edge of the panel by a distance that eases from _from to _to. Shift sets a new
 * goal; LateUpdate advances the glide and writes the offsets, reckoned from _home and not from the
 * last frame. _home is first taken at the first Shift, when the panel hasn't been moved yet.
 */
#include "ui/screens/hotkeys/panel_dodge.h"

#include "engine/base/clock.h"

namespace {

constexpr std::string_view kPanel = "ControlsPanel";
constexpr float kGlideSec = 0.22f;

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

float PanelDodge::Shifted() const {
  const float eased = 1 - std::pow(1 - _progress, 3.f);
  return glm::mix(_from, _to, eased);
}

void PanelDodge::Shift(float distance) {
  if (_suspended || distance == _to) return;
  UiRect& panel = *node().rect;
  const Offsets now = Current();
  panel.SetAnchors({0, 0}, {1, 1}).SetPivot(Vec2(0.5f)).SetOffsets(now.min, now.max);
  if (!_home) _home = now;
  // Read before _to and _progress change, so that a turn in mid-glide starts from where the panel
  // is.
  _from = Shifted();
  _to = distance;
  _progress = 0;
}

void PanelDodge::Suspend(bool editing) {
  _suspended = editing;
  if (editing) {
    _from = _to = 0;
    _progress = 1;
    if (_home) node().rect->SetOffsets(_home->min, _home->max);
  } else if (_to == 0 && _progress == 1) {
    _home = Current();
  }
}

void PanelDodge::AtHome(const std::function<void()>& act) {
  const Offsets now = Current();
  if (_home) node().rect->SetOffsets(_home->min, _home->max);
  act();
  node().rect->SetOffsets(now.min, now.max);
}

void PanelDodge::LateUpdate() {
  // At rest away from home it goes on writing, since the safe area may have stretched the panel
  // anew.
  if (!_home || (_to == 0 && _progress == 1)) return;
  _progress = std::min(_progress + float(Clock::RealDelta()) / kGlideSec, 1.f);
  node().rect->SetOffsets(_home->min, _home->max - Vec2(Shifted(), 0));
}
