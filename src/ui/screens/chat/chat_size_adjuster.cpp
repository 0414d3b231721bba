#include "ui/screens/chat/chat_size_adjuster.h"

#include "engine/platform/device.h"
#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "ui/core/kit/pixel_box.h"

namespace {

Vec2 ReferenceSize(const Node& element) {
  for (const Node* node = &element; node; node = node->Parent())
    if (auto canvas = node->Get<Canvas>(); canvas && canvas->fitScreen) return canvas->reference;
  return {1920, 1080};
}

}  // namespace

void QelChatSizeAdjuster::Bind(Ref<Node> handle, UiRect* target, Vec2 min, Vec2 max) {
  if (!handle || !target) return;
  auto& adjuster = handle->Need<QelChatSizeAdjuster>();
  adjuster.Target = *target;
  adjuster.MinSize = min;
  adjuster.MaxSize = max;
}

// By now the chat has enlarged what its layout has too small.
void QelChatSizeAdjuster::Started() {
  if (Target) _layoutSize = Target->Size();
}

std::optional<Vec2> QelChatSizeAdjuster::InParent(Vec2 screen) const {
  const Node* parent = Target ? Target->node().Parent() : nullptr;
  if (!parent || !parent->rect) return std::nullopt;
  return parent->rect->ToLocal(screen);
}

void QelChatSizeAdjuster::OnBeginDrag(PointerEvent& e) {
  const auto point = InParent(e.pressPos);
  _dragging = point.has_value();
  if (!_dragging) return;
  _startLocal = *point;
  _startSize = Target->Size();
}

void QelChatSizeAdjuster::OnDrag(PointerEvent& e) {
  const auto point = InParent(e.pos);
  if (!_dragging || !point) return;
  const Vec2 scale = glm::max(glm::abs(Target->Scale()), Vec2(0.01f));
  const Vec2 whole = ReferenceSize(Target->node()) / scale;
  const Vec2 wanted = _startSize + (*point - _startLocal) / scale;
  Target->SetSize(glm::max(glm::min(wanted, MaxSize * whole), MinSize * whole));
  // The log grows to the left, as far as there is room.
  const float room = PixelBox::Of(*Target).min.x - Device::SafeArea().pos.x;
  if (room < 0) Target->SetSize(Target->Size() + Vec2(room / Target->WorldScale().x, 0));
}

// Below a hotkey the player couldn't take the handle again.
void QelChatSizeAdjuster::OnEndDrag(PointerEvent&) {
  if (!std::exchange(_dragging, false) || !Target) return;
  const UiRect& handle = *node().rect;
  const auto hits = ui::HitAll(handle.ToScreen(handle.Local().Center()));
  if (!hits.empty() && !hits.front()->IsWithin(Target->node())) Target->SetSize(_startSize);
  _chosenSize = Target->Size();
  _chosenFor = _screen;
}

// The player may unfold or turn the phone. What he has chosen holds for one screen: on another the handle could lie
// outside.
void QelChatSizeAdjuster::Update() {
  if (!Target || std::exchange(_screen, Device::ScreenSize()) == Device::ScreenSize()) return;
  Target->SetSize(_screen == _chosenFor ? _chosenSize : _layoutSize);
}
