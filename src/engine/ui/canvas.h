// Canvas: a layer of interface over the screen. Lower orders lie below; of equal ones the last shown lies on top.
#pragma once
#include "engine/ui/rect.h"

namespace engine {

// A canvas with none above it is a root: its rectangle is the screen. Switched off, a root hides all that hangs below
// it, an inner one becomes part of the canvas around it.
class Canvas : public UiPart {
 public:
  using Base = UiPart;
  static constexpr Slot kSlot = kCanvas;
  Canvas() : UiPart(kSlot) {}

  int order = 0;
  bool ownOrder = false;  // a canvas inside another one sorts by its own order
  bool takesHits = true;
  bool fitScreen = false;  // scale with the screen against the reference; else one unit is one pixel
  Vec2 reference{1920, 1080};
  float match = 1;  // 0 the width decides, 1 the height

  float Scale() const;       // pixels per unit
  UiPlace OnScreen() const;  // of a root
  Canvas* Root();
  bool IsRoot() const;
  void Raise();  // above the others of its order, as if shown again

  void Enabled();
  static void Fields(FieldList&);

 private:
  friend class UiPainter;
  uint32_t _shown = 0;  // counts up with every showing
};

// Fades, switches off or lets pointers through a whole subtree.
class CanvasGroup : public UiPart {
 public:
  using Base = UiPart;
  static constexpr Slot kSlot = kGroup;
  CanvasGroup() : UiPart(kSlot) {}

  float alpha = 1;
  bool interactable = true, blocksHits = true, ignoreAbove = false;
  static void Fields(FieldList&);
};

// Cuts off what lies outside its rectangle, for drawing and for pointers. Clips nest.
class ClipRect : public UiPart {
 public:
  using Base = UiPart;
  static constexpr Slot kSlot = kClip;
  ClipRect() : UiPart(kSlot) {}

  bool round = false;  // the ellipse inside the rectangle
  static void Fields(FieldList&);
};

}  // namespace engine
