/*
 * Turns clicks and drags into values and tells the listeners. In toggles and sliders the pointer
 * handlers call Set, which returns early if nothing changes, stores through SetSilently, then runs
 * the stored actions before the program's listeners. A slider places its bar and handle in late
 * updates, so writes to its range show too.
 */
#include "engine/ui/controls.h"

#include "engine/base/text.h"
#include "engine/scene/node.h"

namespace engine {

void Button::Click() {
  if (!Running() || !Usable()) return;
  RunStored(storedClick);
  onClick();
}

void Button::OnPointerClick(PointerEvent& e) {
  if (e.button == PointerButton::Left) Click();
}

// Fields gives a layout direct access to _on, past SetSilently, so the check graphic is brought in
// line here.
void Toggle::Created() { SetSilently(_on); }

void Toggle::OnPointerClick(PointerEvent& e) {
  if (e.button == PointerButton::Left && Usable()) Set(!_on);
}

bool Toggle::OthersOff() const {
  bool off = true;
  All<Toggle>([&](Toggle& other) { off &= &other == this || other.group != group || !other._on; });
  return off;
}

void Toggle::Set(bool on) {
  if (on == _on || (!on && group && !group->allowNone && OthersOff())) return;
  // This one goes on before the others go off: their Set(false) would otherwise find no other
  // toggle on and refuse.
  SetSilently(on);
  if (on && group)
    All<Toggle>([&](Toggle& other) {
      if (&other != this && other.group == group) other.Set(false);
    });
  RunStored(storedChange);
  onChange(on);
}

void Toggle::SetSilently(bool on) {
  _on = on;
  if (check) check->SetEnabled(on);
}

void Slider::Set(float value) {
  float before = _value;
  SetSilently(value);
  if (_value == before) return;
  RunStored(storedChange);
  onChange(_value);
}

void Slider::SetSilently(float value) {
  // The bounds are sorted first, so a slider may run backwards, say from 10 down to 0.
  _value = glm::clamp(whole ? float(RoundEven(value)) : value, std::min(min, max), std::max(min, max));
}

void Slider::OnPointerDown(PointerEvent& e) {
  if (e.button != PointerButton::Left || !Usable()) return;
  UiRect* moved = handle ? handle.get() : fill.get();
  Node* track = moved ? moved->node().Parent() : &node();
  const UiRect& rect = track && track->rect ? *track->rect : *node().rect;
  Rect local = rect.Local();
  // On a track 200 wide that starts at -100, a pointer at -50 gives 0.25; a range of 0 to 10 then
  // gives 2.5.
  if (local.size.x > 0)
    Set(min + (max - min) * glm::clamp((rect.ToLocal(e.pos).x - local.pos.x) / local.size.x, 0.f, 1.f));
}
void Slider::OnInitializePotentialDrag(PointerEvent& e) { Usable() ? e.NoThreshold() : e.Decline(); }
void Slider::OnDrag(PointerEvent& e) { OnPointerDown(e); }

void Slider::LateUpdate() {
  // An empty range would divide by zero.
  float share = max == min ? 0 : (_value - min) / (max - min);
  auto* bar = fill ? dynamic_cast<Image*>(fill->Part<Graphic>()) : nullptr;
  if (bar && bar->kind == Image::Kind::Filled)
    bar->fill = share;
  else if (fill)
    fill->SetAnchors({0, fill->AnchorMin().y}, {share, fill->AnchorMax().y});
  if (handle) handle->SetAnchors({share, handle->AnchorMin().y}, {share, handle->AnchorMax().y});
}

void Button::Fields(FieldList& f) {
  // Static functions don't chain by themselves: without this call the fields of Control would be
  // missing.
  Control::Fields(f);
  f("onClick", &Button::storedClick);
}

void ToggleGroup::Fields(FieldList& f) { f("allowNone", &ToggleGroup::allowNone); }

void Toggle::Fields(FieldList& f) {
  Control::Fields(f);
  f("on", &Toggle::_on)("check", &Toggle::check)("group", &Toggle::group)("onChange", &Toggle::storedChange);
}

void Slider::Fields(FieldList& f) {
  Control::Fields(f);
  f("min", &Slider::min)("max", &Slider::max)("whole", &Slider::whole)("value", &Slider::_value);
  f("fill", &Slider::fill)("handle", &Slider::handle)("onChange", &Slider::storedChange);
}

}  // namespace engine
