// The server knows no walls and no heights: everybody goes in straight lines.
#pragma once
#include "engine/base/math.h"
#include "engine/base/random.h"
#include "kit/engine.h"
#include "kit/pick.h"

inline Vec3 FlatWay(Vec3 from, Vec3 to) { return {to.x - from.x, 0, to.z - from.z}; }

// So many metres on the way to the goal, and no further than the goal.
inline Vec3 Toward(Vec3 from, Vec3 goal, float metres) {
  const float distance = FlatDistance(from, goal);
  return distance <= metres ? goal : from + FlatWay(from, goal) * (metres / distance);
}

inline Vec3 SomewhereAround(Vec3 centre, float radius, Random& random) {
  const float angle = random.Range(0, glm::radians(360.0f));
  return centre + Vec3(std::sin(angle), 0, std::cos(angle)) * radius * std::sqrt(random.Range(0.1f, 1));
}
