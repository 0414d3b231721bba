#include "ui/core/kit/code_window.h"

#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

bool CodeWindow::Make() {
  Node* parent = _spec.inHud ? hudCanvas.get() : &node();
  if (!parent) return false;
  Panel outside(*parent, *this);
  bool needsLayer = !_spec.inHud || _spec.behind == Behind::Dimmed;
  if (needsLayer) outside = {AddLayer(*parent, _spec.name, _spec.layer), *this};
  if (_spec.behind == Behind::Dimmed) outside.AddDimmer([this] { Close(); });
  Panel window = outside.AddBox(needsLayer ? "Window" : _spec.name, _spec.place, _spec.frame);
  if (!needsLayer) MakeLayer(window.node(), _spec.layer);
  _root = needsLayer ? outside.node() : window.node();
  Build(window);
  return true;
}

void CodeWindow::Open() {
  if (!_root && !Make()) return;
  _root->SetActive(true);
  _root->Get<Canvas>()->Raise();
}

void CodeWindow::Close() {
  if (_root) _root->SetActive(false);
}

bool CodeWindow::IsOpen() const { return _root && _root->ActiveSelf(); }

void CodeWindow::Update() {
  if (_spec.escape && IsOpen() && Input::Pressed(Key::Escape)) Close();
}

// The object that it stood on may stay.
void CodeWindow::Destroyed() {
  if (_root) Destroy(*_root);
}
