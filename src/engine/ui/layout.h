// Groups that place their children. Only groups with a change run in a frame; switched off, children stay where code puts them.
#pragma once
#include "engine/ui/rect.h"

namespace engine {

struct Insets {
  float left = 0, bottom = 0, right = 0, top = 0;
  static void Fields(FieldList&);
};

// A row or a column. Per axis: `control` sizes the children by their wishes, `expand` shares out what is left.
class Stack : public Component {
 public:
  using Needs = UiRect;
  bool vertical = true;
  Insets padding;
  float spacing = 0;
  Vec2 align{0, 1};  // of the children in the room: (0, 1) upper left, (0.5, 0.5) middle
  bool controlWidth = false, controlHeight = false, expandWidth = false, expandHeight = false;
  static void Fields(FieldList&);
};

class Grid : public Component {
 public:
  using Needs = UiRect;
  int columns = 1;
  Vec2 cell{100}, spacing{0}, align{0, 1};
  Insets padding;
  static void Fields(FieldList&);
};

// Overrides an element's natural size; below 0 = not given.
class LayoutItem : public Component {
 public:
  using Needs = UiRect;
  Vec2 minimum{-1}, preferred{-1}, flexible{-1};
  bool ignore = false;
  static void Fields(FieldList&);
};

// Makes an element as large as its content wants.
class Fitter : public Component {
 public:
  using Needs = UiRect;
  bool width = false, height = false;
  static void Fields(FieldList&);
};

namespace ui {
void MarkLayout(Node&);  // its content changed size
void Rebuild(UiRect&);   // lays out one subtree now, also under inactive parents
void UpdateNow();        // every canvas
}  // namespace ui

}  // namespace engine
