#include "ui/core/kit/code_window.h"

#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "ui/core/safe_area.h"

bool CodeWindow::Make() {
  Node* parent = _spec.inHud ? hudCanvas.get() : &node();
  if (!parent) return false;
  Panel outside(*parent, *this);
  bool needsLayer = !_spec.inHud || _spec.behind == Behind::Dimmed;
  if (needsLayer) outside = {AddLayer(*parent, _spec.name, _spec.layer), *this};
  if (_spec.behind == Behind::Dimmed)
    outside.AddDimmer([this] {
      if (_spec.closesOnTapBeside) Dismiss();
    });
  _window = outside.AddBox(needsLayer ? "Window" : _spec.name, _spec.place, _spec.frame);
  if (!needsLayer) MakeLayer(_window.node(), _spec.layer);
  _root = needsLayer ? outside.node() : _window.node();
  Build(_window);
  return true;
}

// On wide phones what the case leaves of the canvas can be lower than a tall window.
void CodeWindow::FitToScreen() {
  constexpr float kSmallest = 0.2f;
  UiRect& rect = *_window.node().rect;
  const Vec2 room = QelSafeArea::Bounds(*_window.node().Parent()->rect).Local().size - glm::abs(_spec.place.pos);
  const Vec2 largest = room / glm::max(rect.Local().size, 1.f);
  rect.SetScale(Vec2(std::min(_scale, std::max(std::min(largest.x, largest.y), kSmallest))));
}

void CodeWindow::SetScale(float scale) {
  _scale = scale;
  if (_window) FitToScreen();
}

bool CodeWindow::Open() {
  if (!_root && !Make()) return false;
  _root->SetActive(true);
  _root->Get<Canvas>()->Raise();
  FitToScreen();
  Opened();
  return true;
}

void CodeWindow::Close() {
  if (_root) _root->SetActive(false);
  Closed();
}

void CodeWindow::ToggleOpen() {
  if (IsOpen())
    Close();
  else
    Open();
}

bool CodeWindow::IsOpen() const { return _root && _root->ActiveSelf(); }

void CodeWindow::Update() {
  if (_spec.closesOnEscape && IsOpen() && Input::Pressed(Key::Escape)) Dismiss();
}

// The screen, the size of the interface and the window's contents may change while it is open.
void CodeWindow::LateUpdate() {
  if (IsOpen()) FitToScreen();
}

// The object that it stood on may stay.
void CodeWindow::Destroyed() {
  if (_root) Destroy(*_root);
}
