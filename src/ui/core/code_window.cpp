/*
 * Builds the window's layer on the first Open and afterwards only shows and hides it. Make fails
 * before `_layer` is set when the HUD canvas is missing, so a later Open tries again.
 */
#include "ui/core/code_window.h"

#include "engine/input.h"
#include "engine/node.h"
#include "engine/ui/canvas.h"

bool CodeWindow::Make() {
  Node* parent = _spec.inHud ? hudCanvas.get() : &node();
  if (!parent) return false;
  _layer = {AddLayer(*parent, _spec.name, _spec.layer), *this};
  if (_spec.behind == Behind::Dimmed) _layer.Dimmer([this] { Close(); });
  Build(_layer.Box("Window", Centred(_spec.width, _spec.height), _spec.frame));
  return true;
}

void CodeWindow::Open() {
  if (!_layer && !Make()) return;
  _layer.node().SetActive(true);
  _layer.node().Get<Canvas>()->Raise();
}

void CodeWindow::Close() {
  if (_layer) _layer.node().SetActive(false);
}

bool CodeWindow::IsOpen() const { return _layer && _layer.node().ActiveSelf(); }

void CodeWindow::Update() {
  // IsOpen is asked first, so a hidden or unbuilt window ignores the key.
  if (_spec.escape && IsOpen() && Input::Pressed(Key::Escape)) Close();
}
