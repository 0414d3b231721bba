// DragGhost: the icon under the finger while something is dragged. Touches go through it.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/ref.h"
#include "kit/engine.h"

namespace engine {
class Node;
class Texture;
}  // namespace engine

class DragGhost {
 public:
  ~DragGhost() { Hide(); }
  // On the screen that shows `near`, in front of its windows. Without an icon nothing is seen.
  void Show(Node& near, std::shared_ptr<Texture> icon, float size = 52, int order = 5000,
            Color tint = kWhite.WithAlpha(0.92f));
  void MoveTo(Vec2 pixels);
  void Hide();

 private:
  Ref<Node> _node;
};
