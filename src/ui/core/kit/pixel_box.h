// PixelBox: the part of the screen that elements take, in pixels from the bottom left.
//
//   const PixelBox window = PixelBox::Around(*_root);
//   if (window.Overlaps(PixelBox::Around(chat))) chat.Fold();
#pragma once
#include "engine/ui/rect.h"
#include "kit/engine.h"

namespace engine {
class Node;
}

struct PixelBox {
  Vec2 min{INFINITY}, max{-INFINITY};

  static PixelBox Of(const UiRect&);         // the element's own place
  static PixelBox Around(const Node& root);  // all that is shown of it; what a clip cuts off can't be seen

  bool operator==(const PixelBox&) const = default;
  bool Empty() const { return min.x >= max.x || min.y >= max.y; }
  bool Overlaps(const PixelBox& other, float gap = 0) const;
  bool Touches(const Node& root, float gap = 0) const;  // any element that is shown of it
  PixelBox Moved(Vec2 by) const { return {min + by, max + by}; }
  void Include(const PixelBox& other) {
    min = glm::min(min, other.min);
    max = glm::max(max, other.max);
  }
};
