// UiRect: the place of an interface element. Lengths are canvas units; screen points are pixels from the bottom left.
//
//   n.rect->PinTo({1, 0}).SetPos({-40, 28}).SetSize({220, 52});   // lower right corner
//   // Over the parent, with insets.
//   n.rect->Stretch(8, 4, 8, 4);
//
// Everything is computed on demand from the parents: right while hidden, before the first frame, and right after a
// setter.
#pragma once
#include "engine/assets/fields.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

enum class Axis { X, Y };
class UiPart;

// Turns, scales and moves points of the plane.
struct Plane {
  Vec2 x{1, 0}, y{0, 1}, at{0};
  Vec2 operator()(Vec2 p) const { return x * p.x + y * p.y + at; }
  Plane operator()(const Plane& inner) const {
    return {x * inner.x.x + y * inner.x.y, x * inner.y.x + y * inner.y.y, (*this)(inner.at)};
  }
  Vec2 Back(Vec2 p) const;                        // the point that comes to lie there
  bool Flat() const { return Area() == 0; }       // shrunk to nothing
  bool Straight() const { return !x.y && !y.x; }  // not turned
  float Area() const { return x.x * y.y - x.y * y.x; }
};

// Where an element is: its rectangle in its own units, and how those come to the screen.
struct UiPlace {
  Rect local;
  Plane toScreen;
};

class UiRect : public Component {
 public:
  UiRect();
  ~UiRect() override;

  // Each setter changes its own value only; the element moves when the anchors or the pivot do.
  UiRect& SetAnchors(Vec2 min, Vec2 max);
  UiRect& SetPivot(Vec2);
  UiRect& PinTo(Vec2 point);               // its anchors and its pivot: {0.5, 0.5} the middle, {1, 1} upper right
  UiRect& SetPos(Vec2);                    // of the pivot, from its anchor
  UiRect& SetSize(Vec2);                   // relative to the anchors: the size itself when they coincide
  UiRect& SetOffsets(Vec2 min, Vec2 max);  // the same data, as distances of two corners from the anchors
  UiRect& Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
  UiRect& SetLength(Axis, float);  // keeps the anchors
  UiRect& SetWorldPos(Vec2 pixels);
  UiRect& SetScale(Vec2);
  UiRect& SetTurn(float degrees);  // about z, counter-clockwise

  Vec2 AnchorMin() const { return _anchorMin; }
  Vec2 AnchorMax() const { return _anchorMax; }
  Vec2 Pivot() const { return _pivot; }
  Vec2 Pos() const { return _pos; }
  Vec2 Size() const { return _size; }
  Vec2 OffsetMin() const { return _pos - _size * _pivot; }
  Vec2 OffsetMax() const { return _pos + _size * (Vec2(1) - _pivot); }
  Vec2 Scale() const { return _scale; }
  float Turn() const { return _turn; }

  Rect Local() const;                   // origin at the pivot, y up
  std::array<Vec2, 4> Corners() const;  // pixels: bottom left, top left, top right, bottom right
  Vec2 WorldPos() const;                // of the pivot, in pixels
  Vec2 WorldScale() const;              // pixels that a unit takes here
  Vec2 ToLocal(Vec2 screen) const;
  Vec2 ToScreen(Vec2 local) const;
  bool Contains(Vec2 screen) const;

  UiPlace Place() const;
  UiPlace PlaceIn(const UiPlace& parent) const;
  template <class T>
  T* Part() const;  // the Canvas, Graphic, ClipRect... beside it, or none

  static void Fields(FieldList&);

 private:
  friend class UiPart;
  friend class UiPainter;
  UiRect* Above() const;
  Rect LocalIn(const Rect& parent) const;

  Vec2 _anchorMin{0.5f}, _anchorMax{0.5f}, _pivot{0.5f}, _pos{0}, _size{100}, _scale{1};
  float _turn = 0;
  std::array<UiPart*, 8> _parts{};  // by UiPart::Slot
};

// A component that drawing and layout look for on every element. Its rectangle knows it, so that nobody searches.
class UiPart : public Component {
 public:
  using Needs = UiRect;
  enum Slot : uint8_t { kCanvas, kGroup, kClip, kGraphic, kOutline, kItem, kLayout, kFitter, kSlots };

 protected:
  explicit UiPart(Slot);
  ~UiPart() override;
  UiPart* Next() const { return _next; }

 private:
  friend class UiRect;
  friend class UiPainter;
  Slot _kind;
  UiPart* _next = nullptr;  // an older one of its kind on the same object
};

template <class T>
T* UiRect::Part() const {
  UiPart* p = _parts[T::kSlot];
  while (p && !p->Listed()) p = p->_next;
  return static_cast<T*>(p);
}

}  // namespace engine
