// Where the chat window lies, and how it gives way to windows on the left.
#include "engine/ui/canvas.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"

namespace {

constexpr float kLeastShift = 420, kShiftShare = 0.32f, kUsualWidth = 1920;

float CanvasWidth(const Node& element) {
  auto canvas = element.Above<Canvas>();
  const float width = canvas ? canvas->node().rect->Local().size.x : 0;
  return width > 8 ? width : kUsualWidth;
}

Node* OwnOverlay(const Node& root) {
  Node* parent = root.Parent();
  return parent && parent->Named("ChatNew") ? parent : nullptr;
}

// The HUD's canvas is not the chat's to sort.
Ref<Canvas> FindOverlay(const Node& root) {
  Node* own = OwnOverlay(root);
  auto canvas = own ? own->Get<Canvas>() : root.Above<Canvas>();
  const bool isHud = canvas && (canvas->node().Named("GameCanvas") || canvas->node().Named("HudCanvas"));
  return isHud ? nullptr : canvas;
}

}  // namespace

void QelChatHud::EnsureHome() {
  if (!_rootHome && _root) _rootHome = _root->Pos();
}

void QelChatHud::ApplyLeftDodge() {
  if (!_root || !_rootHome || QelHudLayout::Editing) return;
  const float shift = _leftDodged ? std::max(kLeastShift, kShiftShare * CanvasWidth(_root->node())) : 0;
  _root->SetPos(*_rootHome + Vec2(shift, 0));
}

void QelChatHud::ClearForWindow(const UiRect* window) { SetShiftedForLeftPanel(window != nullptr); }

void QelChatHud::SetShiftedForLeftPanel(bool open, float) {
  EnsureHome();
  _leftDodged = open;
  ApplyLeftDodge();
  SetChatSortUnderHud(open);
}

void QelChatHud::PrepareForLayoutEdit() {
  EnsureHome();
  _leftDodged = false;
  if (_root) _root->SetPos(*_rootHome);
}

void QelChatHud::AdoptPlace(Vec2 anchored) {
  _rootHome = anchored;
  if (_root && !_leftDodged) _root->SetPos(anchored);
}

void QelChatHud::BringToFront() {
  if (!_root) return;
  Node* overlay = OwnOverlay(_root->node());
  (overlay ? *overlay : _root->node()).SetIndex(-1);
  QelMobilePanelLayout::RaiseOpenPanels(_root->node());
}

void QelChatHud::SetChatSortUnderHud(bool underHud) {
  QelQelmExportChatNew::SetSortUnderHud(underHud);
  if (!_chatOverlay && _root) _chatOverlay = FindOverlay(_root->node());
  if (!_chatOverlay) return;
  _chatOverlay->ownOrder = true;
  _chatOverlay->order = underHud ? QelQelmExportChatNew::SortBehindSheet : QelQelmExportChatNew::SortNormal;
}
