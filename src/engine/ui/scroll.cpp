/*
 * Scrolls a list and keeps its bar in step. The view stores no offset: Measure reads it from where
 * the content lies, and wheel, drag, glide and bar all end in MoveTo, which bounds it, moves the
 * content and tells listeners. In LateUpdate a bar value that differs from the one SyncBar wrote
 * last counts as a wish from outside; after that the content's place goes back to the bar,
 * silently.
 */
#include "engine/ui/scroll.h"

#include "engine/base/clock.h"
#include "engine/scene/node.h"

namespace engine {

namespace {
constexpr float kSlowing = 0.135f;  // share of its speed that a released list keeps after a second
constexpr float kRest = 1;          // units a second
constexpr float kFollow = 10;       // how fast a list's speed follows the finger's
}  // namespace

// ---- Scrollbar

void Scrollbar::Set(float value) {
  // Compared after clamping: Set(1.5) at value 1 tells nobody.
  float before = _value;
  SetSilently(value);
  if (_value != before) onChange(_value);
}
void Scrollbar::SetSilently(float value) { _value = glm::clamp(value, 0.f, 1.f); }
void Scrollbar::SetShare(float share) { _share = glm::clamp(share, 0.02f, 1.f); }

// The value at which the handle's middle lies there.
float Scrollbar::ValueAt(Vec2 pixels) const {
  // Undoes the placing in LateUpdate: with a share of 0.2 the handle's middle runs from 0.1 to 0.9
  // of the track, so height 0.5 gives (0.5 - 0.1) / 0.8 = 0.5. The result may leave 0 to 1; Set
  // clamps it. A full share would divide by zero.
  const Node* track = handle ? handle->node().Parent() : nullptr;
  if (!track || !track->rect || _share >= 1) return _value;
  Rect local = track->rect->Local();
  float height = (track->rect->ToLocal(pixels).y - local.pos.y) / std::max(local.size.y, 1.f);
  return (height - _share / 2) / (1 - _share);
}

void Scrollbar::OnPointerDown(PointerEvent& e) {
  if (e.button != PointerButton::Left || !Usable()) return;
  bool onHandle = handle && handle->Contains(e.pos);
  // Kept through the drag, else the handle's middle would jump to the pointer.
  _grabbed = onHandle ? ValueAt(e.pos) - _value : 0;
  if (!onHandle) Set(ValueAt(e.pos));
}
void Scrollbar::OnInitializePotentialDrag(PointerEvent& e) { Usable() && _share < 1 ? e.NoThreshold() : e.Decline(); }
void Scrollbar::OnDrag(PointerEvent& e) { Set(ValueAt(e.pos) - _grabbed); }

void Scrollbar::LateUpdate() {
  if (!handle) return;
  float bottom = _value * (1 - _share);
  handle->SetAnchors({handle->AnchorMin().x, bottom}, {handle->AnchorMax().x, bottom + _share});
}

void Scrollbar::Fields(FieldList& f) {
  Control::Fields(f);
  f("handle", &Scrollbar::handle)("onlyWhenNeeded", &Scrollbar::onlyWhenNeeded)("value", &Scrollbar::_value)(
      "share", &Scrollbar::_share);
}

// ---- ScrollView

ScrollView::Extent ScrollView::Measure() const {
  // Room 300 and content 1000 high give hidden 700; offset is 0 at the top and 700 at the end.
  // Without a parent rectangle all are 0 and nothing moves.
  const Node* parent = content ? content->node().Parent() : nullptr;
  if (!parent || !parent->rect) return {};
  Rect room = parent->rect->Local(), all = content->Local();
  Plane place = content->PlaceIn({room, Plane()}).toScreen;  // to the parent's units, not to the screen
  float height = all.size.y * std::abs(place.y.y);
  return {place(all.Max()).y - room.Max().y, std::max(0.f, height - room.size.y), room.size.y};
}

float ScrollView::Position() const {
  Extent e = Measure();
  return e.hidden > 0 ? glm::clamp(1 - e.offset / e.hidden, 0.f, 1.f) : 1;
}

void ScrollView::SetPosition(float position) {
  _speed = 0;
  MoveTo((1 - position) * Measure().hidden);
}

void ScrollView::MoveTo(float offset) {
  if (!content) return;
  Extent e = Measure();
  float bounded = glm::clamp(offset, 0.f, e.hidden);
  // An edge ends the glide.
  if (bounded != offset) _speed = 0;
  // Moves by the difference, so the content's anchors and pivot don't matter.
  if (std::abs(bounded - e.offset) > 0.001f) content->SetPos(content->Pos() + Vec2(0, bounded - e.offset));
  float position = Position();
  // Stored before the call, so a listener that sets the same position again starts no loop.
  if (std::exchange(_told, position) != position) onScroll(position);
}

void ScrollView::Wheel(float notches) {
  _speed = 0;
  MoveTo(Measure().offset - notches * wheel);
}

// A list that shows everything leaves the finger to others: a thumb that slips keeps its tap.
void ScrollView::OnInitializePotentialDrag(PointerEvent& e) {
  _speed = 0;
  if (Measure().hidden <= 0) e.Decline();
}
void ScrollView::OnBeginDrag(PointerEvent&) { _dragging = true; }
void ScrollView::OnEndDrag(PointerEvent&) { _dragging = false; }
void ScrollView::Disabled() {
  _dragging = false;
  _speed = 0;
}

void ScrollView::OnDrag(PointerEvent& e) {
  float way = e.delta.y / std::max(node().rect->WorldScale().y, 1e-3f);
  float seconds = std::max(float(Clock::RealDelta()), 1e-3f);
  // Together with the decay in LateUpdate this is a running mean of the finger's speed: 5 units in
  // 0.02 s are 250 a second, of which a fifth is added.
  _speed += way / seconds * std::min(1.f, seconds * kFollow);
  MoveTo(Measure().offset + way);
}

void ScrollView::LateUpdate() {
  if (!content) return;
  auto seconds = float(Clock::RealDelta());
  // Released, 1000 units a second become 135 after one second, at any frame rate.
  _speed *= _dragging ? 1 - std::min(1.f, seconds * kFollow) : std::pow(kSlowing, seconds);
  if (!inertia || std::abs(_speed) < kRest) _speed = 0;
  // _barShown is -1 until the first SyncBar, so the bar's initial value does not move the list.
  if (bar && _barShown >= 0 && bar->Value() != _barShown) SetPosition(bar->Value());
  MoveTo(Measure().offset + (_dragging ? 0 : _speed * seconds));  // also when the content has become shorter
  if (bar) SyncBar();
}

void ScrollView::SyncBar() {
  Extent e = Measure();
  bar->SetShare(e.room / std::max(e.room + e.hidden, 1.f));
  bar->SetSilently(Position());
  _barShown = bar->Value();
  if (bar->onlyWhenNeeded) bar->node().SetActive(e.hidden > 0);
}

void ScrollView::Fields(FieldList& f) {
  f("content", &ScrollView::content)("bar", &ScrollView::bar)("wheel", &ScrollView::wheel)("inertia",
                                                                                           &ScrollView::inertia);
}

}  // namespace engine
