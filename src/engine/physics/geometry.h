// The arithmetic of the queries: what a ray hits, how far apart two shapes are, and when they meet.
#pragma once
#include "engine/physics/queries.h"

namespace engine {

// Its front is the side that Normal() points to.
struct Triangle {
  Vec3 a, b, c;

  Vec3 Normal() const { return glm::cross(b - a, c - a); }  // of any length
  Box Bounds() const { return {glm::min(a, glm::min(b, c)), glm::max(a, glm::max(b, c))}; }
};

// The nearest points of a capsule's axis and of something else.
struct Gap {
  Vec3 onAxis, onOther;

  float Length() const { return glm::distance(onAxis, onOther); }
};

// A ray on its way, and what it has hit.
struct RayHits {
  Vec3 from, dir;
  float length;
  std::span<Hit> buffer;
  bool nearestOnly = false;  // then each hit shortens the ray
  Collider* collider = nullptr;
  size_t count = 0;

  void Add(float distance, Vec3 normal);
};

inline bool IsFinite(Vec3 v) { return std::isfinite(v.x + v.y + v.z); }
inline Box Grown(const Box& box, float by) { return {box.min - by, box.max + by}; }
inline Box BoundsOf(const Capsule& c) { return Grown({glm::min(c.from, c.to), glm::max(c.from, c.to)}, c.radius); }
inline Capsule Shifted(const Capsule& c, Vec3 by) { return {c.from + by, c.to + by, c.radius}; }
inline bool Meet(const Box& a, const Box& b) {
  return glm::all(glm::lessThanEqual(glm::max(a.min, b.min), glm::min(a.max, b.max)));
}
bool Meet(const Box&, const Triangle&);
bool Meet(const Box&, const Capsule&);

// Where a ray is within a box, in lengths of `dir`. `enter` is negative for a ray that starts inside.
struct RaySpan {
  float enter = -INFINITY, leave = INFINITY;
  int enterAxis = 0;
};
std::optional<RaySpan> RayThroughBox(Vec3 from, Vec3 dir, const Box&);
std::optional<float> RayOnFront(Vec3 from, Vec3 dir, const Triangle&);  // in lengths of `dir`

Gap GapBetween(const Capsule&, const Triangle&);
Gap GapBetween(const Capsule&, const Capsule&);

// The first touch of a moving capsule. One that touches already is stopped only when it would go deeper.
std::optional<Hit> Sweep(const Capsule&, Vec3 dir, float length, const Triangle&);
std::optional<Hit> Sweep(const Capsule&, Vec3 dir, float length, const Capsule&);

}  // namespace engine
