/*
 * Moves a window with the pointer. The start of a drag chooses the rect to move, or none, and the
 * drag events that follow move that same rect by the grab taken then.
 */
#include "ui/mobile/ui_window.h"

#include "ui/screens/events/collection_race_ui.h"

namespace {

bool IsOnDropTarget(const PointerEvent& event) {
  const std::vector<Ref<Node>> pointed = event.hit ? std::vector{event.hit} : ui::HitAll(event.pos);
  return !pointed.empty() && ui::HandlerAbove(*pointed.front(), PointerKind::Drop);
}

}  // namespace

void UIWindow::Pin(Node& root) {
  root.Each<UIWindow>([](UIWindow& window) { window.SetEnabled(false); });
}

// Of windows inside each other the outermost one moves.
UiRect* UIWindow::ResolveTarget() const {
  if (const auto race = node().Above<CollectionRaceUI>()) return race->node().rect;
  const Node* outermost = &node();
  for (const Node* above = node().Parent(); above; above = above->Parent())
    if (above->Get<UIWindow>()) outermost = above;
  return outermost->rect;
}

void UIWindow::OnBeginDrag(PointerEvent& event) {
  // A drag that begins on something that takes drops leaves _target null, which makes OnDrag do
  // nothing until another drag begins.
  _target = IsOnDropTarget(event) ? nullptr : ResolveTarget();
  if (_target) _grab.Begin(*_target, event.pos);
}

void UIWindow::OnDrag(PointerEvent& event) {
  if (_target) _grab.Move(*_target, event.pos);
}

void UIWindow::Fields(FieldList& f) { f("onClose", &UIWindow::onClose)("PMWindow", &UIWindow::PMWindow); }
