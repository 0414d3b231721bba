// QelPazarSlotDrag: lets the item of a slot in a market template be dragged. Its owner decides what a drop means.
//
//   button.Need<QelPazarSlotDrag>().Setup(itemId, [this](PointerEvent& drop) {
//     if (QelPazarSlotDrag::IsOver(_stallList, drop)) Place();
//   });
#pragma once
#include "engine/scene/node.h"
#include "engine/ui/pointer.h"
#include "kit/engine.h"

class QelPazarSlotDrag : public PointerComponent {
 public:
  using Drop = std::function<void(PointerEvent&)>;

  void Setup(uint32_t itemId, Drop onDrop);                      // item 0 can't be dragged
  static bool IsOver(Ref<Node> container, const PointerEvent&);  // or over its parent

  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);
  void Disabled() { DestroyGhost(); }

 private:
  void MoveGhost(Vec2 pixels);
  void DestroyGhost();

  uint32_t _itemId = 0;
  Drop _onDrop;
  Ref<Node> _ghost;
};
