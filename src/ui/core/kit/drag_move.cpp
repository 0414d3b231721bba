/*
 * Drags an element by a fixed offset from the finger. `_grab` is set only during a drag, and
 * Release empties it as it reads it, so `onReleased` fires once even if both OnEndDrag and
 * Disabled come.
 */
#include "ui/core/kit/drag_move.h"

#include "engine/scene/node.h"

UiRect& DragMove::Moved() const { return target ? *target : *node().rect; }

// Measured from where the finger went down. Pressed at 90, an element at 100 keeps an offset of 10
// and stands at 160 when the finger is at 150.
void DragMove::OnBeginDrag(PointerEvent& event) { _grab = Moved().WorldPos() - event.pressPos; }

void DragMove::OnDrag(PointerEvent& event) {
  if (!_grab) return;
  Moved().SetWorldPos(event.pos + *_grab);
  if (keepInside) KeepInParent(Moved());
}

void DragMove::Release() {
  if (std::exchange(_grab, std::nullopt)) onReleased();
}

void DragMove::Fields(FieldList& f) { f("target", &DragMove::target)("keepInside", &DragMove::keepInside); }

void KeepInParent(UiRect& rect) {
  const Node* parent = rect.node().Parent();
  if (!parent || !parent->rect) return;
  Rect room = parent->rect->Local();
  Vec2 min(INFINITY), max(-INFINITY);
  for (Vec2 corner : rect.Corners()) {
    Vec2 inside = parent->rect->ToLocal(corner);
    min = glm::min(min, inside);
    max = glm::max(max, inside);
  }
  // In a parent 100 wide, an element 40 wide has a slack of 30, so a middle 45 from the centre
  // moves back to 30. One 140 wide has none and is centred.
  Vec2 middle = (min + max) * 0.5f, half = (max - min) * 0.5f, slack = glm::max(room.size * 0.5f - half, Vec2(0));
  const Vec2 way = glm::clamp(middle, room.Center() - slack, room.Center() + slack) - middle;
  rect.SetPos(rect.Pos() + way);  // exactly where it was, if it is inside
}
