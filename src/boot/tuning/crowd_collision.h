// In crowd mode, switches off the map's mesh colliders that are far from the camera.
//
//   QelCrowdCollision::Bind(std::move(colliders));   // when the map stands
//   QelCrowdCollision::Clear();                      // when it is torn down
#pragma once
#include "engine/physics/collider.h"
#include "kit/engine.h"

namespace QelCrowdCollision {

inline constexpr float KeepMeters = 70;

void Bind(std::vector<Ref<MeshCollider>> colliders);
void Clear();  // switches them all on and forgets them
void SetAll(bool on);
void Tick();  // every frame; sweeps now and then

}  // namespace QelCrowdCollision
