/*
 * Lets a handle move its target at any time and keeps the new place in the HUD's layout. A drag
 * grabs the target, follows the finger and, on release, saves the place under the widget's id.
 * When the room on the canvas changes, the saved place is applied again. The clamp, the measuring
 * and the saving are static, so that the handles of the layout editor share them.
 */
#include "ui/mobile/free_drag.h"

#include "engine/ui/canvas.h"
#include "ui/core/safe_area.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"

void QelFreeDrag::ClampToCanvas(UiRect& rect) {
  constexpr float kMargin = 8, kTolerance = 0.5f;
  const auto canvas = rect.node().Above<Canvas>();
  const UiRect* parent = ParentRect(rect);
  if (!canvas || !parent) return;
  const UiRect& bounds = QelSafeArea::Bounds(*canvas->Root()->node().rect);
  const Vec2 low = bounds.Local().pos + kMargin;
  const Vec2 high = bounds.Local().Max() - kMargin;
  // An area under 16 units wide or high has no room between the two margins, and glm::clamp needs
  // low <= high.
  if (low.x > high.x || low.y > high.y) return;
  const Vec2 centre = bounds.ToLocal(rect.ToScreen(rect.Local().Center()));
  const Vec2 inside = glm::clamp(centre, low, high);
  if (glm::distance(centre, inside) < kTolerance) return;
  // The difference of two converted points is a pure shift, whatever the parent's origin is.
  rect.SetPos(rect.Pos() + parent->ToLocal(bounds.ToScreen(inside)) - parent->ToLocal(bounds.ToScreen(centre)));
}

Vec2 QelFreeDrag::RoomAround(const Node& element) {
  const auto canvas = element.Above<Canvas>();
  return canvas ? canvas->Root()->node().rect->Local().size : Vec2(0);
}

void QelFreeDrag::SavePlace(std::string_view widgetId, const UiRect& widget) {
  // The whole layout is loaded first, so that saving one widget keeps the places of the others.
  QelHudLayoutFile layout = QelHudLayout::Load();
  QelHudLayout::Capture(layout, widgetId, &widget);
  QelHudLayout::Save(layout);
}

void QelFreeDrag::Created() {
  if (!Target) Target = node().rect;
  _room = RoomAround(node());
}

// The player may unfold or turn the phone, or choose another size for the interface.
void QelFreeDrag::Update() {
  const Vec2 room = RoomAround(node());
  if (std::exchange(_room, room) != room) QelHudLayout::Apply(QelHudLayout::Load(), WidgetId, Target.get());
}

void QelFreeDrag::OnBeginDrag(PointerEvent& event) {
  if (Target) _grab.Begin(*Target, event.pos);
}

void QelFreeDrag::OnDrag(PointerEvent& event) {
  if (!Target) return;
  _grab.Move(*Target, event.pos);
  if (KeepOnScreen) ClampToCanvas(*Target);
}

void QelFreeDrag::OnEndDrag(PointerEvent&) {
  if (WidgetId.empty() || !Target) return;
  if (KeepOnScreen) ClampToCanvas(*Target);
  SavePlace(WidgetId, *Target);
}
