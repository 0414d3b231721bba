// QelFreeDrag: a handle by which the player moves a part of the HUD at any time. The new place is saved.
//
//   auto& drag = handle.Need<QelFreeDrag>();
//   drag.WidgetId = QelHudLayout::BuffList;
//   drag.Target = *bar.rect;
#pragma once
#include "engine/ui/pointer.h"
#include "ui/core/kit/rect_grab.h"

class QelFreeDrag : public PointerComponent {
 public:
  std::string WidgetId;  // in the HUD's layout; empty: the place isn't saved
  Ref<UiRect> Target;    // none: the element that has the handle
  bool KeepOnScreen = false;

  static void ClampToCanvas(UiRect&);   // brings its centre back into the safe area
  static Vec2 RoomAround(const Node&);  // its canvas in units, fewer when the player makes the interface larger
  static void SavePlace(std::string_view widgetId, const UiRect&);

  void Created();
  void Update();
  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);

 private:
  Vec2 _room{0};
  RectGrab _grab;
};
