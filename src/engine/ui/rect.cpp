/*
 * Works out where elements lie. Anchors, pivot, position and size give each rectangle a local box,
 * with its own pivot as the origin, and a plane that carries local points to the screen. Nothing
 * is kept between calls: Local and Place climb to the root canvas or the topmost rectangle, so a
 * change above shows in everything below at the next call.
 */
#include "engine/ui/rect.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

namespace engine {

// Solves p = at + x * a + y * b for a and b. A flat plane has no such answer and gives zero, which
// callers can't tell from a real one.
Vec2 Plane::Back(Vec2 p) const {
  p -= at;
  return Flat() ? Vec2(0) : Vec2(p.x * y.y - p.y * y.x, p.y * x.x - p.x * x.y) / Area();
}

UiRect::UiRect() { node().rect = this; }
UiRect::~UiRect() {
  // A newer rectangle may have taken the node over; its pointer must stay.
  if (node().rect == this) node().rect = nullptr;
}

UiRect& UiRect::SetAnchors(Vec2 min, Vec2 max) {
  _anchorMin = min;
  _anchorMax = max;
  return *this;
}
UiRect& UiRect::SetPivot(Vec2 pivot) {
  _pivot = pivot;
  return *this;
}
UiRect& UiRect::PinTo(Vec2 point) { return SetAnchors(point, point).SetPivot(point); }
UiRect& UiRect::SetPos(Vec2 pos) {
  _pos = pos;
  return *this;
}
UiRect& UiRect::SetSize(Vec2 size) {
  _size = size;
  return *this;
}
UiRect& UiRect::SetScale(Vec2 scale) {
  _scale = scale;
  return *this;
}
UiRect& UiRect::SetTurn(float degrees) {
  _turn = degrees;
  return *this;
}

// Distances of the lower left corner from the lower anchor and of the upper right from the upper
// one. Uses the present pivot, so that has to be set before.
UiRect& UiRect::SetOffsets(Vec2 min, Vec2 max) {
  _size = max - min;
  _pos = min + _size * _pivot;
  return *this;
}

UiRect& UiRect::Stretch(float left, float bottom, float right, float top) {
  return SetAnchors({0, 0}, {1, 1}).SetOffsets({left, bottom}, {-right, -top});
}

UiRect& UiRect::SetLength(Axis axis, float length) {
  int i = axis == Axis::Y;
  UiRect* above = Above();
  // Only the part that the anchors don't give: under a parent of 200, anchors 0 to 1 and a length
  // of 150 store -50. It doesn't follow when the parent changes later.
  _size[i] = length - (above ? above->Local().size[i] * (_anchorMax[i] - _anchorMin[i]) : 0);
  return *this;
}

// PlaceIn's pivot formula solved for _pos, so anchors and pivot have to be set before.
UiRect& UiRect::SetWorldPos(Vec2 pixels) {
  UiRect* above = Above();
  UiPlace parent = above ? above->Place() : UiPlace();
  _pos = parent.toScreen.Back(pixels) - parent.local.pos - parent.local.size * glm::mix(_anchorMin, _anchorMax, _pivot);
  return *this;
}

// The next rectangle above; plain objects between are skipped.
UiRect* UiRect::Above() const {
  for (Node* n = node().Parent(); n; n = n->Parent())
    if (n->rect) return n->rect;
  return nullptr;
}

Rect UiRect::LocalIn(const Rect& parent) const {
  Vec2 size = parent.size * (_anchorMax - _anchorMin) + _size;
  // A size of 100 by 40 with its pivot in the middle starts at (-50, -20).
  return {-_pivot * size, size};
}

UiPlace UiRect::PlaceIn(const UiPlace& parent) const {
  Vec2 pivot = parent.local.pos + parent.local.size * glm::mix(_anchorMin, _anchorMax, _pivot) + _pos;
  // Scale and turn go into the axes, around the pivot; the local box keeps its unscaled size.
  Plane own{{_scale.x, 0}, {0, _scale.y}, pivot};
  if (_turn) {
    float sin = std::sin(glm::radians(_turn)), cos = std::cos(glm::radians(_turn));
    own.x = Vec2(cos, sin) * _scale.x;
    own.y = Vec2(-sin, cos) * _scale.y;
  }
  return {LocalIn(parent.local), parent.toScreen(own)};
}

Rect UiRect::Local() const {
  auto* canvas = Part<Canvas>();
  if (canvas && canvas->IsRoot()) return Place().local;
  UiRect* above = Above();
  return LocalIn(above ? above->Local() : Rect());
}

UiPlace UiRect::Place() const {
  auto* canvas = Part<Canvas>();
  if (canvas && canvas->IsRoot()) return canvas->OnScreen();
  UiRect* above = Above();
  return PlaceIn(above ? above->Place() : UiPlace());
}

std::array<Vec2, 4> UiRect::Corners() const {
  UiPlace place = Place();
  Vec2 min = place.local.pos, max = place.local.Max();
  return {place.toScreen(min), place.toScreen({min.x, max.y}), place.toScreen(max), place.toScreen({max.x, min.y})};
}

Vec2 UiRect::WorldPos() const { return Place().toScreen.at; }
Vec2 UiRect::WorldScale() const {
  Plane p = Place().toScreen;
  return {glm::length(p.x), glm::length(p.y)};
}
Vec2 UiRect::ToLocal(Vec2 screen) const { return Place().toScreen.Back(screen); }
Vec2 UiRect::ToScreen(Vec2 local) const { return Place().toScreen(local); }
bool UiRect::Contains(Vec2 screen) const {
  UiPlace place = Place();
  // A flat plane would send every point to the pivot, and the element would seem hit everywhere.
  return !place.toScreen.Flat() && place.local.Contains(place.toScreen.Back(screen));
}

void UiRect::Fields(FieldList& f) {
  f("min", &UiRect::_anchorMin)("max", &UiRect::_anchorMax)("pivot", &UiRect::_pivot)("pos", &UiRect::_pos)(
      "size", &UiRect::_size);
  f("scale", &UiRect::_scale)("turn", &UiRect::_turn);
}

UiPart::UiPart(Slot slot) : _kind(slot) {
  // The node needs its rectangle before any part.
  auto& parts = node().rect->_parts;
  _next = std::exchange(parts[slot], this);
}

UiPart::~UiPart() {
  if (!node().rect) return;
  // Pointing at the link rather than the part lets the first one be unhooked like the others.
  UiPart** at = &node().rect->_parts[_kind];
  while (*at && *at != this) at = &(*at)->_next;
  if (*at) *at = _next;
}

}  // namespace engine
