#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

// One running effect.
class QelFxBundle : public Component {
 public:
  static constexpr int32_t MoveNone = -1;

  // What an effect is started with.
  struct Spawn {
    int32_t FxId = 0;
    int32_t MoveType = 0;
    Ref<Node> Source;
    Ref<Node> Target;
    Ref<Node> Follow;
    Vec3 FollowOffset{0};
    bool InheritFollowRotation = false;
    bool Looping = false;
  };

  int32_t FxId = 0;
  Ref<Node> Source;

  bool IsAlive() const;
  void Stop(bool immediately);
  void SeatHaloOnMesh();
};
