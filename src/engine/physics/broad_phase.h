// BroadPhase: a tree of all colliders' boxes, so that a query looks only at those near it.
//
//   for (Collider* collider : BroadPhase::Near(region, filter)) ...
//
// A list holds until the next call.
#pragma once
#include "engine/physics/collider.h"

namespace engine {

class BroadPhase {
 public:
  static void Mark(Collider&);  // it is new, or has moved or changed: the next query looks at it again
  static void Remove(Collider&);

  static std::span<Collider* const> Near(const Box& region, const ColliderFilter&);
  static std::span<Collider* const> Along(Vec3 from, Vec3 dir, float length, const ColliderFilter&);

 private:
  static void RefreshMarked();
  static void Refresh(Collider&);
  template <class Test>
  static std::span<Collider* const> Collect(const ColliderFilter&, Test meetsBox);
};

}  // namespace engine
