/*
 * Finds out which part of the screen an element tree visibly takes. AnyShown walks the tree and
 * hands the box of each visible element to a callback, which ends the walk by returning true.
 * Around returns false throughout to join all boxes, while Touches stops at the first overlap.
 */
#include "ui/core/kit/pixel_box.h"

#include "engine/scene/node.h"
#include "engine/ui/canvas.h"
#include "engine/ui/graphic.h"

namespace {

// Each element that can be seen, until one is what the caller looks for.
template <class F>
bool AnyShown(const Node& node, F wanted) {
  constexpr float kUnseen = 0.01f;  // some areas that only take touches have a trace of color
  const Graphic* graphic = node.rect ? node.rect->Part<Graphic>() : nullptr;
  const ClipRect* clip = node.rect ? node.rect->Part<ClipRect>() : nullptr;
  if (((graphic && graphic->color.a > kUnseen) || clip) && wanted(PixelBox::Of(*node.rect))) return true;
  const auto below = [&](const Node* child) { return child->ActiveSelf() && AnyShown(*child, wanted); };
  // The box of a clip was already reported and stands for all its content, so its children aren't
  // visited.
  return !clip && std::ranges::any_of(node.Children(), below);
}

}  // namespace

PixelBox PixelBox::Of(const UiRect& rect) {
  PixelBox box;
  // Each corner goes in as a box without size, so the result also encloses a rotated element.
  for (Vec2 corner : rect.Corners()) box.Include({corner, corner});
  return box;
}

PixelBox PixelBox::Around(const Node& root) {
  PixelBox box;
  const auto include = [&](const PixelBox& part) {
    box.Include(part);
    return false;
  };
  if (root.Active()) AnyShown(root, include);
  // If nothing is visible, the root's own rectangle is the answer; without one the box stays
  // empty.
  return box.Empty() && root.rect ? Of(*root.rect) : box;
}

bool PixelBox::Touches(const Node& root, float gap) const {
  return root.Active() && AnyShown(root, [=, this](const PixelBox& part) { return Overlaps(part, gap); });
}

// Edges that merely meet don't count: a box ending at 100 and one starting at 100 overlap with a
// gap of 5, but not with 0.
bool PixelBox::Overlaps(const PixelBox& other, float gap) const {
  return min.x - gap < other.max.x && other.min.x < max.x + gap && min.y - gap < other.max.y &&
         other.min.y < max.y + gap;
}
