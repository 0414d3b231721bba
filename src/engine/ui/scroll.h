// ScrollView and its bar.
#pragma once
#include "engine/scene/event.h"
#include "engine/ui/control.h"

namespace engine {

class Scrollbar : public Control {
 public:
  using Base = Control;
  Ref<UiRect> handle;  // follows the value inside its parent
  bool onlyWhenNeeded = false;
  Event<float> onChange;                  // for every change, by code too
  float Value() const { return _value; }  // 0 bottom, 1 top
  float Share() const { return _share; }  // length of the handle
  void Set(float value);
  void SetSilently(float value);
  void SetShare(float);
  void OnPointerDown(PointerEvent&);
  void OnInitializePotentialDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void LateUpdate();
  static void Fields(FieldList&);

 private:
  float ValueAt(Vec2 pixels) const;
  float _value = 1, _share = 1;
  float _grabbed = 0;  // where the handle is held, in values
};

// A vertical view on higher content. Switched off it is a plain container that takes no drags.
class ScrollView : public PointerComponent {
 public:
  using Base = PointerComponent;
  using Needs = UiRect;
  Ref<UiRect> content;  // moves inside its parent, which mostly carries a ClipRect
  Ref<Scrollbar> bar;
  float wheel = 40;  // units a notch
  bool inertia = true;
  Event<float> onScroll;   // with the position, by code too
  float Position() const;  // 1 top, 0 bottom
  void SetPosition(float);
  void Wheel(float notches);
  void OnInitializePotentialDrag(PointerEvent&);
  void OnBeginDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void OnEndDrag(PointerEvent&);
  void Disabled();
  void LateUpdate();
  static void Fields(FieldList&);

 private:
  struct Extent {      // in units of the content's parent
    float offset = 0;  // how far the content has moved up
    float hidden = 0;  // how much higher it is than the room
    float room = 0;
  };
  Extent Measure() const;
  void MoveTo(float offset);  // within bounds; tells the listeners
  void SyncBar();
  float _speed = 0, _told = 1, _barShown = -1;
  bool _dragging = false;
};

}  // namespace engine
