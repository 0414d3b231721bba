/*
 * Shows a ghost of the item under the pointer while a slot is dragged. The start of a drag creates
 * the ghost on the canvas, further events move it, and the end of the drag or disabling the slot
 * destroys it. The handler from Setup runs after the ghost is gone.
 */
#include "ui/screens/market/pazar_slot_drag.h"

#include "ui/core/kit/panel.h"
#include "ui/screens/market/pazar_util.h"

void QelPazarSlotDrag::Setup(uint32_t itemId, Drop onDrop) {
  _itemId = itemId;
  _onDrop = std::move(onDrop);
}

bool QelPazarSlotDrag::IsOver(Ref<Node> container, const PointerEvent& event) {
  if (!container) return false;
  const auto covers = [&](const Node* area) { return area && area->rect && area->rect->Contains(event.pos); };
  return covers(container.get()) || covers(container->Parent());
}

void QelPazarSlotDrag::OnBeginDrag(PointerEvent& event) {
  constexpr float kGhostSize = 64;
  constexpr Color kWithoutIcon = kWhite.WithAlpha(0.35f);
  // Removes a ghost left by a drag whose end never arrived.
  DestroyGhost();
  const auto canvas = node().Above<Canvas>();
  if (_itemId == 0 || !canvas) return;
  _ghost = Node::Create("PazarDragGhost", &canvas->node());
  Centred(kGhostSize, kGhostSize).Put(_ghost->Add<UiRect>());
  auto& image = _ghost->Add<Image>();
  image.sprite = QelmPazarUtil::ItemSprite(_itemId);
  image.color = image.sprite ? kWhite : kWithoutIcon;
  // The ghost lies right under the pointer and would otherwise take the hits meant for what is
  // below it.
  image.hit = false;
  MoveGhost(event.pos);
}

void QelPazarSlotDrag::OnDrag(PointerEvent& event) { MoveGhost(event.pos); }

void QelPazarSlotDrag::OnEndDrag(PointerEvent& event) {
  DestroyGhost();
  // A copy, since the drop may rebuild the list that this slot is in.
  if (const Drop onDrop = _onDrop; onDrop && _itemId != 0) onDrop(event);
}

void QelPazarSlotDrag::MoveGhost(Vec2 pixels) {
  if (_ghost) _ghost->rect->SetWorldPos(pixels);
}

void QelPazarSlotDrag::DestroyGhost() {
  if (_ghost) Destroy(*_ghost);
}
