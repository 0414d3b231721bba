/*
 * Shows a control's state by moving the target's uv to one of four frames in a single texture.
 * Pointer events merely set flags; Refresh, run by LateUpdate and by the setters, turns them into
 * a frame through Shown.
 */
#include "ui/core/uif/ui_button_visual.h"

#include "engine/scene/node.h"
#include "engine/ui/controls.h"

void QelUiButtonVisual::Setup(TexImage& target, std::shared_ptr<Texture> texture, const Frames& frames, bool toggle) {
  _target = target;
  _texture = std::move(texture);
  _isToggle = toggle;
  _frames.assign(frames.begin(), frames.end());
  if (_texture) target.texture = _texture;
  // Both are looked up once, so the control must be on the node before Setup runs.
  _selectable = node().Get<Control>();
  _toggle = node().Get<Toggle>();
  Refresh();
}

void QelUiButtonVisual::UseAsToggle() {
  _isToggle = true;
  Refresh();
}

// A Toggle's own value outranks what SetOn stored.
bool QelUiButtonVisual::IsOn() const { return _toggle ? _toggle->IsOn() : _isOn; }

void QelUiButtonVisual::SetOn(bool on) {
  _isOn = on;
  Refresh();
}

bool QelUiButtonVisual::HasVisibleFrames() const {
  return _texture && _frames.size() > On && _frames[Normal].size.x > 0.001f && _frames[On].size.x > 0.001f;
}

QelUiButtonVisual::Frame QelUiButtonVisual::Shown() const {
  // The order is the precedence: disabled, pressed, on, hovered. Hovering borrows the On frame.
  if (_selectable && !_selectable->interactable) return Disable;
  if (_pressed) return Down;
  if (IsOn()) return _isToggle ? On : Down;
  return _hover ? On : Normal;
}

void QelUiButtonVisual::Refresh() {
  Frame shown = Shown();
  if (!_target || !_texture || _frames.size() <= shown) return;
  const Rect& frame = _frames[shown];
  // An empty frame leaves the previous one showing.
  if (frame.size.x > 0.001f && frame.size.y > 0.001f) _target->uv = frame;
}

void QelUiButtonVisual::Fields(FieldList& f) {
  f("target", &QelUiButtonVisual::_target)("texture", &QelUiButtonVisual::_texture)("frames",
                                                                                    &QelUiButtonVisual::_frames);
  f("selectable", &QelUiButtonVisual::_selectable)("toggle", &QelUiButtonVisual::_toggle);
  f("isToggle", &QelUiButtonVisual::_isToggle)("isOn", &QelUiButtonVisual::_isOn);
}
