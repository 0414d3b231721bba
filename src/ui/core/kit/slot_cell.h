// Slots that hold items, and items that are dragged from one to another.
//
//   class QelWarehouseScreen : public Component, public SlotHost { ... };      // says what its slots do
//   MakeSlot(area, *this, kStored, 7);                                         // an element of a layout becomes one
//   AddSlots(window, {"m", 12, 6, {22, 40}, {54, 64}, 46}, *this, kForSale);   // or code makes them
//   QelInvSlotView::Paint(cell.node(), item);                                  // shows an item in either
#pragma once
#include "ui/core/kit/drag_ghost.h"
#include "ui/core/kit/panel.h"

class SlotCell;
struct QelItemData;

class SlotHost {
 public:
  struct GhostLook {
    float size = 52;
    int order = 5000;  // above the window's
  };

  virtual ~SlotHost() = default;
  virtual void OnTap(SlotCell&, PointerEvent&) {}
  virtual bool OnHold(SlotCell&) { return false; }  // true: lifting the finger is no tap then
  // The icon of what can be dragged away; none: nothing can.
  virtual std::shared_ptr<Texture> IconOf(const SlotCell&) { return nullptr; }
  virtual GhostLook Ghost() const { return {}; }
  virtual void OnLift(SlotCell&) {}  // a drag begins
  // It ends on another slot of this window, or on none.
  virtual void OnPut([[maybe_unused]] SlotCell& from, SlotCell*) {}
  virtual void OnDragOver() {}  // last of all, however it has ended
};

class SlotCell : public PointerComponent {
 public:
  int kind = 0, index = 0;

  void OnPointerDown(PointerEvent&);
  void OnPointerUp(PointerEvent&) { _pressedAt = INFINITY; }
  void OnPointerClick(PointerEvent&);
  void OnInitializePotentialDrag(PointerEvent&);
  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);
  void OnDrop(PointerEvent&);
  void LateUpdate();
  void Disabled() {
    _pressedAt = INFINITY;
    EndLift();
  }

 private:
  friend SlotCell& MakeSlot(Node&, SlotHost&, Component&, int, int);
  SlotHost* Host() const { return _owner ? _host : nullptr; }
  void EndLift();
  SlotHost* _host = nullptr;
  Ref<Component> _owner;
  double _pressedAt = INFINITY;
  bool _held = false;  // and the host has heard of it
};

// A grid of slots; each is found by the prefix and its number, as the areas of layouts are.
struct SlotGrid {
  const char* prefix;
  int count, columns;
  Vec2 at, pitch;  // of the first one, from the upper left; from each to the next
  float size;
};

SlotCell& MakeSlot(Node& area, SlotHost&, Component& owner, int kind, int index);
void AddSlots(const Panel&, const SlotGrid&, SlotHost&, Component& owner, int kind, const Look& = look::kSlot);

// Writes the size of an item's stack and its upgrade level. Either label may be none.
void WriteStackLabels(Text* count, Text* plus, const QelItemData&);
void WriteSlotLabel(Text* label, std::string_view text);  // in front of the icon; hidden when it is empty

template <std::derived_from<SlotHost> T>
SlotCell& MakeSlot(Node& area, T& host, int kind, int index) {
  return MakeSlot(area, host, host, kind, index);
}
template <std::derived_from<SlotHost> T>
void AddSlots(const Panel& panel, const SlotGrid& grid, T& host, int kind, const Look& look = look::kSlot) {
  AddSlots(panel, grid, host, host, kind, look);
}
