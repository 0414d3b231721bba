// Asks what is in the way. Queries see every collider where it is now, and allocate nothing.
//
//   if (auto hit = Physics::Ray(eye, {0, -1, 0}, 40, {.layers = kGround})) Land(hit->point);
//
//   std::array<Hit, 16> hits;
//   for (const Hit& hit : Physics::SweepAll(body, forward, 0.5f, {}, hits)) ...
//
// Directions have the length 1. A ray or sweep doesn't meet what it is leaving. Results come in any order, and those
// that don't fit the buffer are dropped. A query with a number that isn't finite meets nothing.
#pragma once
#include "engine/physics/collider.h"

namespace engine {

struct Hit {
  Collider* collider = nullptr;
  Vec3 point{0}, normal{0, 1, 0};
  float distance = 0;
};

namespace Physics {

std::optional<Hit> Ray(Vec3 from, Vec3 dir, float length, ColliderFilter = {});  // the nearest
// Each triangle of a mesh or terrain is a hit of its own.
std::span<Hit> RayAll(Vec3 from, Vec3 dir, float length, ColliderFilter, std::span<Hit> buffer);
std::span<Hit> SweepAll(const Capsule&, Vec3 dir, float length, ColliderFilter, std::span<Hit> buffer);
std::span<Collider*> Overlap(const Capsule&, ColliderFilter, std::span<Collider*> buffer);

}  // namespace Physics
}  // namespace engine
