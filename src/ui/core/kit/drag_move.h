// DragMove: a handle by which the player moves an element about the screen.
//
//   auto& drag = titleBar.Add<DragMove>();
//   drag.target = *_panel.node().rect;
//   drag.onReleased.Add(*this, &QelMapScoreHud::SavePlace);
#pragma once
#include "engine/scene/event.h"
#include "engine/ui/pointer.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"

class DragMove : public PointerComponent {
 public:
  Ref<UiRect> target;      // none: the element that has the handle
  bool keepInside = true;  // its parent
  Event<> onReleased;

  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&) { Release(); }
  void Disabled() { Release(); }  // hidden under a finger: the rest of the touch never comes
  static void Fields(FieldList&);

 private:
  UiRect& Moved() const;
  void Release();
  std::optional<Vec2> _grab;  // from the finger to the element
};

// Moves an element back into its parent, or into the middle of one that is too small.
void KeepInParent(UiRect&);
