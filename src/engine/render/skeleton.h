// The nodes that an animator moves: found once per clip, remembered in the pose they rested in, written once per frame.
#pragma once
#include "engine/render/animation.h"
#include "engine/scene/node.h"

namespace engine {

class Skeleton {
 public:
  explicit Skeleton(Node& root) : _root(root) {}
  void Forget();  // where the clips' nodes are; rest poses stay
  void Add(const std::shared_ptr<Clip>&, float time, float weight);
  void Write();

 private:
  struct Value {
    Vec4 rest, sum{0};
    float weight = 0;
  };
  struct Joint {
    Ref<Node> node;
    std::array<Value, 3> values;  // by ClipTrack::Kind
  };
  struct Bound {
    uint32_t joint, key = 0;
  };
  struct Binding {
    std::shared_ptr<Clip> clip;
    std::vector<Bound> tracks;
  };
  static constexpr uint32_t kNone = ~0u;
  Binding& BindingOf(const std::shared_ptr<Clip>&);
  uint32_t JointOf(Ref<Node>);

  Ref<Node> _root;
  std::vector<Joint> _joints;
  std::vector<std::unique_ptr<Binding>> _bindings;
};

}  // namespace engine
