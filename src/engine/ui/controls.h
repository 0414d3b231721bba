// All controls. Each has two lists of listeners: `onX` for the program, `storedX` for actions kept in a layout.
//
//   auto& ok = node.Add<Button>();
//   ok.onClick.Add(*this, [this] { Close(); });
#pragma once
#include "engine/scene/event.h"
#include "engine/ui/control.h"
#include "engine/ui/input_field.h"
#include "engine/ui/scroll.h"

namespace engine {

class Button : public Control {
 public:
  using Base = Control;
  Event<> onClick;
  std::vector<StoredCall> storedClick;
  void Click();  // as a tap does, when usable
  void OnPointerClick(PointerEvent&);
  static void Fields(FieldList&);
};

class ToggleGroup : public Component {
 public:
  bool allowNone = false;
  static void Fields(FieldList&);
};

class Toggle : public Control {
 public:
  using Base = Control;
  Event<bool> onChange;  // for every change, by code too
  std::vector<StoredCall> storedChange;
  Ref<Graphic> check;      // shown while on
  Ref<ToggleGroup> group;  // one of them is on
  bool IsOn() const { return _on; }
  void Set(bool on);
  void SetSilently(bool on);
  void OnPointerClick(PointerEvent&);
  void Created();
  static void Fields(FieldList&);

 private:
  bool OthersOff() const;
  bool _on = false;
};

class Slider : public Control {
 public:
  using Base = Control;
  float min = 0, max = 1;
  bool whole = false;
  Ref<UiRect> fill, handle;  // both optional; they follow the value inside their parents
  Event<float> onChange;     // for every change, by code too
  std::vector<StoredCall> storedChange;
  float Value() const { return _value; }
  void Set(float);
  void SetSilently(float);
  void OnPointerDown(PointerEvent&);
  void OnInitializePotentialDrag(PointerEvent&);
  void OnDrag(PointerEvent&);
  void LateUpdate();
  static void Fields(FieldList&);

 private:
  float _value = 0;
};

}  // namespace engine
