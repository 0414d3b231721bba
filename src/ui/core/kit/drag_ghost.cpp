/*
 * Keeps the dragged icon on a layer of its own, held by `_node`. Show starts with Hide, so an old
 * icon goes even when no new one can be shown.
 */
#include "ui/core/kit/drag_ghost.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"
#include "ui/core/kit/panel.h"
#include "ui/core/safe_area.h"

void DragGhost::Show(Node& near, std::shared_ptr<Texture> icon, float size, int order, Color tint) {
  Hide();
  auto canvas = near.Above<Canvas>();
  if (!canvas || !icon) return;
  // Stays in front of a canvas with a high order of its own: 6000 there gives 6001 here, not 5000.
  if (canvas->ownOrder) order = std::max(order, canvas->order + 1);
  _node = AddLayer(QelSafeArea::Bounds(*canvas->Root()->node().rect).node(), "DragGhost", {.order = order});
  _node->rect->SetAnchors(Vec2(0.5f), Vec2(0.5f)).SetSize(Vec2(size));
  _node->Get<Canvas>()->takesHits = false;
  auto& image = _node->Add<TexImage>();
  image.texture = std::move(icon);
  image.color = tint;
  image.hit = false;
}

void DragGhost::MoveTo(Vec2 pixels) {
  if (_node) _node->rect->SetWorldPos(pixels);
}

void DragGhost::Hide() {
  if (_node) Destroy(*_node);
  _node = nullptr;
}
