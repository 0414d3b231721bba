// Canvas: a layer of interface over the screen. Lower orders lie below; of equal ones the last shown lies on top.
#pragma once
#include "engine/ui/rect.h"

namespace engine {

class Canvas : public Component {
 public:
  using Needs = UiRect;

  int order = 0;
  bool ownOrder = false;  // a canvas inside another one sorts by its own order
  bool takesHits = true;
  bool fitScreen = false;  // scale with the screen against the reference; else one unit is one pixel
  Vec2 reference{1920, 1080};
  float match = 1;  // 0 the width decides, 1 the height

  float Scale() const;  // pixels per unit
  Canvas* Root();
  bool IsRoot() const;

  void Enabled(), Disabled();
  static void Fields(FieldList&);
};

// Fades, switches off or lets pointers through a whole subtree.
class CanvasGroup : public Component {
 public:
  float alpha = 1;
  bool interactable = true, blocksHits = true, ignoreAbove = false;
  static void Fields(FieldList&);
};

// Cuts off what lies outside its rectangle, for drawing and for pointers. Clips nest.
class ClipRect : public Component {
 public:
  using Needs = UiRect;
  bool round = false;  // the ellipse inside the rectangle
  static void Fields(FieldList&);
};

}  // namespace engine
