/*
 * Moves windows by a handle and keeps the registered ones apart. The panels share one list, which
 * Separate searches for an overlap and pushes the dragged panel out of it; ClampInside then brings
 * it back into its parent. During a drag the window is only clamped; the others count when it is
 * released.
 */
#include "ui/mobile/hud_panel_drag.h"

#include "ui/core/kit/pixel_box.h"
#include "ui/core/kit/rect_grab.h"

namespace {

std::vector<Ref<UiRect>> panels;

// The shorter way that takes `a` out of `b` and the gap around it; none when they are apart.
std::optional<Vec2> PushOut(const PixelBox& a, const PixelBox& b) {
  // Only `a` is widened by the gap. With `a` at 0 to 100 and `b` at 104 to 200 the overlap is 108
  // - 104 = 4, and a push of -4 leaves 8 pixels between them.
  const Vec2 overlap = glm::min(a.max + QelHudPanelDrag::Gap, b.max) - glm::max(a.min - QelHudPanelDrag::Gap, b.min);
  if (overlap.x <= 0 || overlap.y <= 0) return std::nullopt;
  const int axis = overlap.x < overlap.y ? 0 : 1;
  const bool before = a.min[axis] + a.max[axis] < b.min[axis] + b.max[axis];
  Vec2 push(0);
  push[axis] = before ? -overlap[axis] : overlap[axis];
  return push;
}

std::optional<Vec2> FirstPush(const UiRect& panel) {
  const PixelBox bounds = PixelBox::Around(panel.node());
  for (const auto& other : panels) {
    if (!other || other == &panel || !other->node().Active()) continue;
    if (const auto push = PushOut(bounds, PixelBox::Around(other->node()))) return push;
  }
  return std::nullopt;
}

}  // namespace

void QelHudPanelDrag::Register(UiRect& panel) {
  // References to panels that are gone read as empty, and are dropped here.
  std::erase_if(panels, [](const auto& known) { return !known; });
  if (std::ranges::none_of(panels, [&](const auto& known) { return known == &panel; })) panels.emplace_back(panel);
}

void QelHudPanelDrag::Unregister(UiRect& panel) {
  std::erase_if(panels, [&](const auto& known) { return known == &panel; });
}

void QelHudPanelDrag::PlaceClear(UiRect& panel) {
  Register(panel);
  Separate(panel);
  ClampInside(panel);
}

void QelHudPanelDrag::Separate(UiRect& panel) {
  // A push out of one panel may lead into the next, so it looks again. The limit ends a push to
  // and fro between two neighbours; the panel may still overlap then.
  constexpr int kMostRounds = 6;
  for (int round = 0; round < kMostRounds; ++round) {
    const auto push = FirstPush(panel);
    if (!push) return;
    panel.SetWorldPos(panel.WorldPos() + *push);
  }
}

void QelHudPanelDrag::ClampInside(UiRect& panel) {
  const UiRect* parent = ParentRect(panel);
  if (!parent) return;
  const PixelBox room = PixelBox::Of(*parent);
  const PixelBox bounds = PixelBox::Around(panel.node());
  Vec2 shift(0);
  for (int axis : {0, 1}) {
    // In a parent that is too small for the panel, the lower edge wins.
    if (bounds.min[axis] < room.min[axis])
      shift[axis] = room.min[axis] - bounds.min[axis];
    else if (bounds.max[axis] > room.max[axis])
      shift[axis] = room.max[axis] - bounds.max[axis];
  }
  if (shift != Vec2(0)) panel.SetWorldPos(panel.WorldPos() + shift);
}

UiRect& QelHudPanelDrag::Window() const { return Target ? *Target : *node().rect; }

void QelHudPanelDrag::OnBeginDrag(PointerEvent& event) {
  _moved = false;
  _start = event.pos;
  Window().node().SetIndex(-1);
}

void QelHudPanelDrag::OnDrag(PointerEvent& event) {
  constexpr float kShortestDrag = 8, kSmallestScale = 0.01f;
  // A shorter gesture stays a tap: nothing moves, and OnEndDrag neither separates nor raises
  // Released.
  if (!_moved && glm::distance(event.pos, _start) < kShortestDrag) return;
  _moved = true;
  UiRect& window = Window();
  const UiRect* parent = ParentRect(window);
  const float scale = parent ? std::abs(parent->WorldScale().x) : 1;
  // The finger moves in pixels, the place is in the parent's units: 30 pixels at a scale of 1.5
  // are 20 units. A scale near zero counts as 1.
  window.SetPos(window.Pos() + event.delta / (scale > kSmallestScale ? scale : 1));
  ClampInside(window);
}

void QelHudPanelDrag::OnEndDrag(PointerEvent&) {
  if (!_moved) return;
  Separate(Window());
  // Clamping comes last, so staying inside the parent matters more than keeping clear of the
  // others.
  ClampInside(Window());
  Released();
}
