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
    int32_t SourceJoint = 0;
    Ref<Node> Target;
    int32_t TargetJoint = 0;
    Ref<Node> Follow;
    Vec3 FollowOffset{0};
    bool InheritFollowRotation = false;
    bool FollowDir3D = false;
    bool Looping = false;
    bool StickParent = false;
    bool PinLive = false;
  };

  int32_t Serial = 0;
  int32_t FxId = 0;
  Ref<Node> Source;
  float ScaleFx = 1;

  bool IsAlive() const;
  void Stop(bool immediately);
  void SeatHaloOnMesh();
};
