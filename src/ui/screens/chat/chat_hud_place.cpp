// Where the chat window lies, and how it gives way to other windows.
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/pixel_box.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/chat/chat_hud.h"

namespace {

// An index orders a node among its siblings, so a root inside "ChatNew" has to be raised by way of
// that parent.
Node* OwnOverlay(const Node& root) {
  Node* parent = root.Parent();
  return parent && parent->Named("ChatNew") ? parent : nullptr;
}

}  // namespace

// Taken once, before the first move; later the shift would be counted in. With a home at x 20,
// Shift(300) gives 320 and Shift(0) gives 20 again.
void QelChatHud::EnsureHome() {
  if (!_rootHome && _root) _rootHome = _root->Pos();
}

void QelChatHud::Shift(float distance) {
  EnsureHome();
  _shift = distance;
  if (_root) _root->SetPos(*_rootHome + Vec2(distance, 0));
}

void QelChatHud::Fold(bool folded) {
  if (!_chatNew || !_input || folded == _folded) return;
  _folded = folded;
  if (folded) {
    // Parts hidden already aren't noted, so unfolding doesn't reveal them.
    for (Node* part : _input->node().Parent()->Children())
      if (part != &_input->node() && part->ActiveSelf()) _foldedAway.emplace_back(*part);
  }
  for (const Ref<Node>& part : _foldedAway)
    if (part) part->SetActive(!folded);
  if (!folded) _foldedAway.clear();
}

void QelChatHud::PrepareForLayoutEdit() {
  EnsureHome();
  _shift = 0;
  if (_root) _root->SetPos(*_rootHome);
}

void QelChatHud::AdoptPlace(Vec2 anchored) {
  _rootHome = anchored;
  // While shifted, the new home waits for the next Shift.
  if (_root && !_shift) _root->SetPos(anchored);
}

void QelChatHud::BringToFront() {
  if (!_root) return;
  Node* overlay = OwnOverlay(_root->node());
  (overlay ? *overlay : _root->node()).SetIndex(-1);
  QelMobilePanelLayout::RaiseOpenPanels(_root->node());
}
