// InputField: a text that the player writes. One field at a time has the focus; see ui::Focused and ui::Typing.
#pragma once
#include "engine/scene/event.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"
#include "engine/ui/text_lines.h"

namespace engine {

class InputField : public Control {
 public:
  using Base = Control;
  // Whole: digits and a sign. Amount: digits, with commas that come and go by themselves.
  enum class Content { Any, Whole, MaskedDigits, Password, Amount };

  Ref<Text> text, placeholder;
  Content content = Content::Any;
  int limit = 0;  // characters as the server counts them (Units); 0 = none
  bool lines = false, readOnly = false;
  Event<const std::string&> onChange;  // typing and code alike, at once
  // Return, "done", a press outside, another field, Deactivate(); not when it vanishes.
  Event<const std::string&> onEndEdit;
  Event<const std::string&> onSubmit;  // Return or "done", after the end of the edit
  std::vector<StoredCall> storedChange, storedEndEdit;

  const std::string& Value() const { return _value; }
  void Set(std::string_view);
  void SetSilently(std::string_view);  // the caret keeps its distance from the end
  void Focus();                        // nothing while its object isn't active
  void Deactivate();
  bool Focused() const;
  void CaretToEnd();

  void OnPointerClick(PointerEvent&);
  void Disabled();
  void LateUpdate();
  static void Fields(FieldList&);

  static void DispatchKeys();  // this frame's, to the field with the focus

 private:
  void TakeKeys();
  void Submit();
  void Type(std::string_view typed);
  void Erase(size_t from, size_t to);
  bool Allows(char32_t) const;
  void Changed();

  bool Masked() const { return content == Content::MaskedDigits || content == Content::Password; }
  std::string Shown() const;           // the whole text, masked if need be
  size_t ToShown(size_t place) const;  // a place in the value, as one in the shown text
  size_t ToValue(size_t place) const;
  size_t LineUp(int lines) const;  // where the caret comes to stand
  void ShowPart();
  void ShowMark();

  struct Showing {
    std::string all;
    size_t caret = 0;
    Vec2 room{0};
    TextLook look;
    bool operator==(const Showing&) const = default;
  };
  Showing _showing;   // what the shown part was chosen for
  std::string _part;  // that one

  std::string _value;
  size_t _caret = 0;    // in bytes
  size_t _from = 0;     // the shown part of a long text moves with the caret
  double _movedAt = 0;  // the mark blinks from there
  int _focusedIn = -1;  // frame
  Ref<Image> _mark;     // the caret on the screen
};

}  // namespace engine
