/*
 * Keeps two flags, over and held, set by pointer events, and eases the tint of the shown graphic
 * towards the colour they call for. Usability is worked out afresh at every showing, so a change
 * in a canvas group above needs no notice. Enabling and disabling jump to the colour at once; late
 * updates fade.
 */
#include "engine/ui/control.h"

#include "engine/base/clock.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

namespace engine {

namespace {

// On the way from one colour to the next; there when next to nothing is missing.
float Approach(float from, float to, float share) {
  // The snap at the end lets the tint equal its goal exactly, which ShowLook needs to stop early.
  float next = from + (to - from) * share;
  return std::abs(next - to) < 0.004f ? to : next;
}

}  // namespace

// Walks its own copy of the list, so an action may destroy the component that stored it.
void RunStored(std::vector<StoredCall> calls) {
  for (const StoredCall& call : calls) call.Run();
}

bool Control::Usable() const {
  if (!interactable) return false;
  // Climbs from the control's own node. A group with ignoreAbove still has its own switch checked
  // before the climb ends.
  for (const Node* n = &node(); n; n = n->Parent()) {
    auto* group = n->rect ? n->rect->Part<CanvasGroup>() : nullptr;
    if (!group || !group->IsEnabled()) continue;
    if (!group->interactable) return false;
    if (group->ignoreAbove) break;
  }
  return true;
}

void Control::OnPointerEnter(PointerEvent&) { _over = true; }
void Control::OnPointerExit(PointerEvent&) { _over = false; }
void Control::OnPointerDown(PointerEvent&) { _held = true; }
void Control::OnPointerUp(PointerEvent&) { _held = false; }

void Control::Enabled() { ShowLook(true); }
void Control::Disabled() {
  _over = _held = false;
  ShowLook(true);
}
void Control::LateUpdate() { ShowLook(false); }

void Control::ShowLook(bool atOnce) {
  Graphic* shown = target ? target.get() : node().rect->Part<Graphic>();
  if (!shown) return;
  // Held alone is not enough: a pointer dragged off shows the normal look until it returns.
  bool usable = Usable(), pressed = usable && _held && _over;
  if (auto* image = dynamic_cast<Image*>(shown))
    image->_pressed = pressed && look.kind == ButtonLook::Kind::Sprite ? look.pressedSprite : nullptr;
  Color goal = kWhite;
  if (look.kind != ButtonLook::Kind::None && !usable) goal = look.disabled;
  if (look.kind == ButtonLook::Kind::Tint && usable)
    goal = pressed ? look.pressed : _over ? look.highlighted : look.normal;
  Color& tint = shown->_tint;
  if (tint == goal) return;
  // With a fade of 0.1 and a frame of 0.01 seconds the share is 0.3; after ten such frames about
  // 3% is missing.
  float share = atOnce || look.fade <= 0 ? 1 : std::min(1.f, 3 * float(Clock::RealDelta()) / look.fade);
  tint = {Approach(tint.r, goal.r, share), Approach(tint.g, goal.g, share), Approach(tint.b, goal.b, share),
          Approach(tint.a, goal.a, share)};
}

void ButtonLook::Fields(FieldList& f) {
  f.Enum("kind", &ButtonLook::kind, {"none", "tint", "sprite"})("normal", &ButtonLook::normal);
  f("highlighted", &ButtonLook::highlighted)("pressed", &ButtonLook::pressed)("disabled", &ButtonLook::disabled);
  f("fade", &ButtonLook::fade)("pressedSprite", &ButtonLook::pressedSprite);
}

void Control::Fields(FieldList& f) {
  f("interactable", &Control::interactable)("target", &Control::target)("look", &Control::look);
}

}  // namespace engine
