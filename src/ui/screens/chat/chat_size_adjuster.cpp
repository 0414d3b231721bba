#include "ui/screens/chat/chat_size_adjuster.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"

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

std::optional<Vec2> QelChatSizeAdjuster::InParent(Vec2 screen) const {
  const Node* parent = Target ? Target->node().Parent() : nullptr;
  if (!parent || !parent->rect) return std::nullopt;
  return parent->rect->ToLocal(screen);
}

void QelChatSizeAdjuster::OnBeginDrag(PointerEvent& e) {
  const auto point = InParent(e.pos);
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
}
