/*
 * Finds the ground with a ray that starts 12 m above the point and ends 28 m below it, first
 * against the map, then against whatever stops a pawn.
 */
#include "fx/fx_ground.h"

#include "engine/physics/queries.h"
#include "model/zones/physics_layers.h"

std::optional<QelFxGround::Ground> QelFxGround::TryGroundY(Vec3 pos) {
  constexpr Vec3 kDown{0, -1, 0};
  constexpr float kAbove = 12, kReach = 40;
  const Vec3 from = pos - kDown * kAbove;
  if (const auto hit = Physics::Ray(from, kDown, kReach, {.layers = QelPhysicsLayers::MapMask}))
    return Ground{hit->point.y, hit->normal};
  std::array<Hit, 32> buffer;
  const auto hits = Physics::RayAll(from, kDown, kReach, {.layers = QelPhysicsLayers::StopsPawn}, buffer);
  if (hits.empty()) return std::nullopt;
  // Farthest down the ray means lowest.
  const Hit lowest = std::ranges::max(hits, {}, &Hit::distance);
  return Ground{lowest.point.y, lowest.normal};
}
