// RectGrab: where a finger holds an element, for components that move it with rules of their own.
//
//   void OnBeginDrag(PointerEvent& event) { _grab.Begin(*target, event.pos); }
//   void OnDrag(PointerEvent& event) { _grab.Move(*target, event.pos); }
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"

inline UiRect* ParentRect(const UiRect& rect) { return rect.node().Parent() ? rect.node().Parent()->rect : nullptr; }

// An element whose parent has no rectangle stays where it is.
class RectGrab {
 public:
  void Begin(const UiRect& rect, Vec2 pixels) {
    if (const UiRect* parent = ParentRect(rect)) _offset = parent->ToLocal(pixels) - rect.Pos();
  }
  void Move(UiRect& rect, Vec2 pixels) const {
    if (const UiRect* parent = ParentRect(rect)) rect.SetPos(parent->ToLocal(pixels) - _offset);
  }

 private:
  Vec2 _offset{0};
};
