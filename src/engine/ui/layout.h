// Groups that place their children. In each frame those run whose children's wishes or own size have changed; what code
// moves stays until then. Switched off, a group leaves its children alone.
#pragma once
#include "engine/ui/rect.h"

namespace engine {

struct Insets {
  float left = 0, bottom = 0, right = 0, top = 0;
  static void Fields(FieldList&);
};

// How long an element wants to be along an axis.
struct PreferredSize {
  float min = 0, preferred = 0, flexible = 0;  // flexible: its share of what is left over
};

class LayoutGroup : public UiPart {
 public:
  using Base = UiPart;
  static constexpr Slot kSlot = kLayout;
  Vec2 align{0, 1};  // of the children in the room: (0, 1) upper left, (0.5, 0.5) middle
  Insets padding;
  static void Fields(FieldList&);

 protected:
  LayoutGroup() : UiPart(kSlot) {}
  struct Child {
    UiRect* rect;
    PreferredSize preferred;
  };
  std::vector<Child> Children(int axis) const;  // those that take part
  float Before(int axis) const { return axis ? padding.top : padding.left; }
  float Around(int axis) const { return axis ? padding.top + padding.bottom : padding.left + padding.right; }
  float Start(int axis, float needed) const;  // from the left or the top, for a block of that length
  static void Put(UiRect&, int axis, float from, float length);

 private:
  friend class UiLayout;
  virtual PreferredSize Natural(int axis) const = 0;
  virtual void Place(int axis) = 0;
  virtual bool Controls(int) const { return false; }  // whether the children's wishes count; else they keep their size
  virtual void AddSettings(std::vector<float>&) const = 0;
  const std::vector<float>& State(int axis) const;
  std::array<std::vector<float>, 2> _placedFor;
};

// A row or a column. Per axis: `control` sizes the children by their wishes, `expand` shares out what is left.
class Stack : public LayoutGroup {
 public:
  using Base = LayoutGroup;
  bool vertical = true;
  float spacing = 0;
  bool controlWidth = false, controlHeight = false, expandWidth = false, expandHeight = false;
  static void Fields(FieldList&);

 private:
  PreferredSize Natural(int axis) const override;
  void Place(int axis) override;
  bool Controls(int axis) const override { return axis ? controlHeight : controlWidth; }
  void AddSettings(std::vector<float>&) const override;
  std::vector<Child> Stretched(int axis) const;
};

class Grid : public LayoutGroup {
 public:
  using Base = LayoutGroup;
  int columns = 1;
  Vec2 cell{100}, spacing{0};
  static void Fields(FieldList&);

 private:
  PreferredSize Natural(int axis) const override;
  void Place(int axis) override;
  void AddSettings(std::vector<float>&) const override;
  float Length(int axis, size_t cells) const;
};

// Overrides an element's natural size; below 0 = not given.
class LayoutItem : public UiPart {
 public:
  using Base = UiPart;
  static constexpr Slot kSlot = kItem;
  LayoutItem() : UiPart(kSlot) {}
  Vec2 minimum{-1}, preferred{-1}, flexible{-1};
  bool ignore = false;
  static void Fields(FieldList&);
};

// Makes an element as large as its content wants: a text, or the children of its group.
class Fitter : public UiPart {
 public:
  using Base = UiPart;
  static constexpr Slot kSlot = kFitter;
  Fitter() : UiPart(kSlot) {}
  bool width = false, height = false;
  static void Fields(FieldList&);
};

namespace ui {
PreferredSize PreferredSizeOf(UiRect&, Axis);
void Rebuild(UiRect&);  // lays out one subtree now, also under inactive parents
void UpdateNow();       // every canvas; the loop does it before drawing
}  // namespace ui

}  // namespace engine
