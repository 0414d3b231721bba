// CharacterController: an upright capsule that moves its object without going through things. It slides along walls
// and walks up low steps and gentle slopes. It knows no gravity.
//
//   controller.Move(direction * speed * float(Clock::Delta()));
#pragma once
#include "engine/physics/collider.h"

namespace engine {

class CharacterController : public CapsuleCollider {
 public:
  using Base = CapsuleCollider;
  float skinWidth = 0.08f;   // the gap that it keeps to walls
  float stepOffset = 0.3f;   // the highest step that it walks up
  float slopeLimit = 45;     // degrees
  uint32_t stoppedBy = ~0u;  // layers

  void Move(Vec3 delta);  // does nothing while it is disabled
};

}  // namespace engine
