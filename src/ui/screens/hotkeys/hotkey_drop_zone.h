// HotkeyDropZone: lets a slot of the hotkey bar take the picked skill, and lets its own be dragged out.
//
//   HotkeyDropZone::Add(slot, bar, position);
#pragma once
#include "engine/ui/pointer.h"
#include "kit/engine.h"

class QelHotkeyHud;

class HotkeyDropZone : public PointerComponent {
 public:
  // The element's button, if it has one, fires the slot from now on.
  static void Add(Node& element, QelHotkeyHud& owner, int position);

  void OnDrop(PointerEvent&);
  void OnPointerUp(PointerEvent&);
  void OnPointerClick(PointerEvent&);
  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);
  void Disabled();

 private:
  void TakePick();
  void DropOut(Vec2 screen);

  Ref<QelHotkeyHud> _owner;
  int _position = 0;
  bool _draggingOut = false;
};
