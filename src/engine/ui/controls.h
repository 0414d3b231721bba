// Controls. Each has two lists of listeners: `onX` for the program, `storedX` for actions kept in a layout.
#pragma once
#include "engine/event.h"
#include "engine/fields.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer.h"

namespace engine {

struct ButtonLook {
  enum class Kind { None, Tint, Sprite } kind = Kind::Tint;
  Color normal = kWhite, highlighted{0.96f, 0.96f, 0.96f}, pressed{0.78f, 0.78f, 0.78f}, disabled{0.78f, 0.78f, 0.78f, 0.5f};
  float fade = 0.1f;
  std::shared_ptr<Sprite> pressedSprite;
  static void Fields(FieldList&);
};

class Control : public PointerComponent {
 public:
  using Base = PointerComponent;
  bool interactable = true;  // its own switch; canvas groups above may switch it off too
  bool Usable() const;       // both
  Ref<Graphic> target;       // shows the look; none: the graphic beside it
  ButtonLook look;

  void OnPointerEnter(PointerEvent&), OnPointerExit(PointerEvent&), OnPointerDown(PointerEvent&), OnPointerUp(PointerEvent&);
  void Enabled(), Update();
  static void Fields(FieldList&);
};

class Button : public Control {
 public:
  using Base = Control;
  Event<> onClick;
  std::vector<StoredCall> storedClick;
  void Click();  // as a press does, when usable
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
  Ref<Graphic> check;  // shown while on
  Ref<ToggleGroup> group;
  bool IsOn() const { return _on; }
  void Set(bool on), SetSilently(bool on);
  void OnPointerClick(PointerEvent&);
  void Created();
  static void Fields(FieldList&);

 private:
  bool _on = false;
};

class Slider : public Control {
 public:
  using Base = Control;
  float min = 0, max = 1;
  bool whole = false;
  Ref<UiRect> fill, handle;  // both optional
  Event<float> onChange;
  std::vector<StoredCall> storedChange;
  float Value() const { return _value; }
  void Set(float), SetSilently(float);
  void OnPointerDown(PointerEvent&), OnInitializePotentialDrag(PointerEvent&), OnDrag(PointerEvent&);
  void Created();
  static void Fields(FieldList&);

 private:
  float _value = 0;
};

class InputField : public Control {
 public:
  using Base = Control;
  enum class Content { Any, Whole, MaskedDigits, Password };

  Ref<Text> text, placeholder;
  Content content = Content::Any;
  int limit = 0;  // characters; 0 = none
  bool lines = false, readOnly = false;
  Event<const std::string&> onChange;   // typing and code alike, at once
  Event<const std::string&> onEndEdit;  // Return, "done", a press outside, another field, Deactivate()
  std::vector<StoredCall> storedChange, storedEndEdit;

  const std::string& Value() const { return _value; }
  void Set(std::string_view), SetSilently(std::string_view);
  void Focus();  // nothing while its object isn't active
  void Deactivate();
  bool Focused() const;
  void CaretToEnd();
  void OnPointerClick(PointerEvent&);
  void Created(), Disabled(), Update();
  static void Fields(FieldList&);

 private:
  friend class UiInput;
  std::string _value;
  size_t _caret = 0;
};

class Scrollbar : public Control {
 public:
  using Base = Control;
  Ref<UiRect> handle;
  bool onlyWhenNeeded = false;
  Event<float> onChange;
  float Value() const { return _value; }  // 0 bottom, 1 top
  float Share() const { return _share; }  // length of the handle
  void Set(float value), SetShare(float);
  void OnPointerDown(PointerEvent&), OnInitializePotentialDrag(PointerEvent&), OnDrag(PointerEvent&);
  static void Fields(FieldList&);

 private:
  float _value = 1, _share = 1;
};

// A vertical view on higher content. Switched off it is a plain container that takes no drags.
class ScrollView : public PointerComponent {
 public:
  using Base = PointerComponent;
  Ref<UiRect> content, view;  // view: none = its own rectangle
  Ref<Scrollbar> bar;
  float wheel = 40;  // units a notch
  bool inertia = true;
  Event<float> onScroll;
  float Position() const;  // 1 top, 0 bottom
  void SetPosition(float);
  void OnInitializePotentialDrag(PointerEvent&), OnBeginDrag(PointerEvent&), OnDrag(PointerEvent&), OnEndDrag(PointerEvent&);
  void LateUpdate();
  static void Fields(FieldList&);

 private:
  float _speed = 0;
  bool _dragging = false;
};

}  // namespace engine
