/*
 * Builds a window on its first Open and then keeps it, hidden or shown. `_root` is what gets
 * switched and raised: the layer around the window, or the window itself where it has no such
 * layer. Open fits the window to the screen before it calls Opened, and LateUpdate repeats the
 * fitting while it is open.
 */
#include "ui/core/kit/code_window.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "ui/core/kit/window_frame.h"

bool CodeWindow::Make() {
  Node* parent = _spec.inHud ? hudCanvas.get() : &node();
  if (!parent) return false;
  Panel outside(*parent, *this);
  // A dimmer needs a layer to share with the window. Only an undimmed HUD window does without, and
  // then bears the name from the spec itself.
  bool needsLayer = !_spec.inHud || _spec.behind == Behind::Dimmed;
  if (needsLayer) outside = {AddLayer(*parent, _spec.name, _spec.layer), *this};
  Ref<Node> dimmer;
  if (_spec.behind == Behind::Dimmed) {
    const auto tappedBeside = [this] {
      if (_spec.closesOnTapBeside) Dismiss();
    };
    dimmer = outside.AddDimmer(tappedBeside).node();
  }
  _window = outside.AddBox(needsLayer ? "Window" : _spec.name, _spec.place, _spec.frame);
  if (_spec.partOfHud) {
    _window.node().Need<HudPart>();
  } else {
    auto& frame = _window.node().Need<WindowFrame>();
    frame.dismiss = [this] { Dismiss(); };
    frame.dimmer = dimmer;
    frame.isQuestion = _spec.layer.order >= kAboveWindows;
    Color& ground = _window.node().Get<Image>()->color;
    // A ground with no alpha at all is meant to be unseen and stays so.
    if (ground.a > 0) ground.a = 1;  // names and chat behind it would mix with its own texts
  }
  // Open raises the Canvas of `_root`, so a window without a layer around it must have its own.
  if (!needsLayer) MakeLayer(_window.node(), _spec.layer);
  _root = needsLayer ? outside.node() : _window.node();
  Build(_window);
  return true;
}

void CodeWindow::FitToScreen() {
  UiRect& rect = *_window.node().rect;
  // Starts from the wanted `_scale`, not the present one, so a window that was shrunk can grow
  // again.
  rect.SetScale(Vec2(LargestScale(rect, _scale, _spec.place.pos)));
}

void CodeWindow::SetScale(float scale) {
  _scale = scale;
  if (_window) FitToScreen();
}

bool CodeWindow::Open() {
  if (!_root && !Make()) return false;
  _root->SetActive(true);
  _root->Get<Canvas>()->Raise();
  ComeBack();
  FitToScreen();
  Opened();
  return true;
}

void CodeWindow::Close() {
  if (_root) _root->SetActive(false);
  Closed();
}

void CodeWindow::ToggleOpen() {
  if (!IsOpen())
    Open();
  else if (!ComeBack())
    Close();
}

bool CodeWindow::IsOpen() const { return _root && _root->ActiveSelf(); }

bool CodeWindow::IsSeen() const { return WindowFrame::IsSeen(_root.get()); }

bool CodeWindow::ComeBack() const { return WindowFrame::ComeBack(_root.get()); }

// The screen, the size of the interface and the window's contents may change while it is open.
void CodeWindow::LateUpdate() {
  if (IsOpen()) FitToScreen();
}

// The object that it stood on may stay.
void CodeWindow::Destroyed() {
  if (_root) Destroy(*_root);
}
