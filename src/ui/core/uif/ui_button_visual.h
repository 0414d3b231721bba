// QelUiButtonVisual: shows the state of the button or toggle beside it by a part of its texture.
#pragma once
#include "engine/ui/pointer.h"
#include "kit/engine.h"

namespace engine {
class Control;
class TexImage;
class Texture;
class Toggle;
}  // namespace engine

class QelUiButtonVisual : public PointerComponent {
 public:
  enum Frame { Normal, Down, On, Disable };
  using Frames = std::array<Rect, 4>;  // of the texture; an empty one is never shown

  void Setup(TexImage&, std::shared_ptr<Texture>, const Frames&, bool toggle);
  void UseAsToggle();
  bool IsOn() const;
  void SetOn(bool);  // a button that is on looks pressed; a toggle shows its own value
  bool HasVisibleFrames() const;
  void Refresh();

  void OnPointerEnter(PointerEvent&) { _hover = true; }
  void OnPointerExit(PointerEvent&) { _hover = _pressed = false; }
  void OnPointerDown(PointerEvent&) { _pressed = true; }
  void OnPointerUp(PointerEvent&) { _pressed = false; }
  void Disabled() { _hover = _pressed = false; }  // hidden under a finger: the rest of the touch never comes
  void LateUpdate() { Refresh(); }
  static void Fields(FieldList&);

 private:
  Frame Shown() const;
  Ref<TexImage> _target;
  std::shared_ptr<Texture> _texture;
  std::vector<Rect> _frames;
  Ref<Control> _selectable;
  Ref<Toggle> _toggle;
  bool _isToggle = false, _isOn = false, _hover = false, _pressed = false;
};
