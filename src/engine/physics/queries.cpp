/*
 * Answers ray, sweep and overlap queries in two stages: BroadPhase, given the filter, names the
 * candidates, then an exact test settles each one. Rays leave that test to the collider's own
 * CastRay, while sweeps and overlaps measure a capsule directly and take the other kinds as
 * triangles. Those triangles pass through one vector that the queries share, so each collider is
 * finished before the next is begun.
 */
#include "engine/physics/queries.h"

#include "engine/base/frame_parts.h"
#include "engine/physics/broad_phase.h"
#include "engine/physics/geometry.h"
#include "engine/scene/node.h"

namespace engine {

namespace {

// The span holds only until the next call, which refills the vector. It is empty for a capsule,
// and may include triangles outside the region, so callers still test each.
std::span<const Triangle> TrianglesOf(const Collider& collider, const Box& region) {
  static auto& triangles = *new std::vector<Triangle>;  // every query uses it again
  triangles.clear();
  collider.AddTriangles(region, triangles);
  return triangles;
}

Capsule CapsuleOf(const Collider& c) { return static_cast<const CapsuleCollider&>(c).InWorld(); }

// A box is solid, but its triangles are only its skin: a shape wholly inside may touch none of
// them, and is found by this test of one point.
bool Encloses(const Collider& c, Vec3 point) {
  return c.GetKind() == Collider::Kind::Box && static_cast<const BoxCollider&>(c).Contains(point);
}

bool Touches(const Collider& c, const Box& box) {
  if (c.GetKind() == Collider::Kind::Capsule) return Meet(box, CapsuleOf(c));
  return Encloses(c, box.Center()) ||
         std::ranges::any_of(TrianglesOf(c, box), [&](const Triangle& t) { return Meet(box, t); });
}

bool Touches(const Collider& c, const Capsule& capsule) {
  if (c.GetKind() == Collider::Kind::Capsule) {
    const Capsule other = CapsuleOf(c);
    return GapBetween(capsule, other).Length() <= capsule.radius + other.radius;
  }
  const auto near = [&](const Triangle& t) { return GapBetween(capsule, t).Length() <= capsule.radius; };
  return Encloses(c, capsule.from) || std::ranges::any_of(TrianglesOf(c, BoundsOf(capsule)), near);
}

std::span<Hit> Cast(RayHits ray, const ColliderFilter& filter) {
  const FramePartTimer timer(FramePart::Physics);
  if (!IsFinite(ray.from) || !IsFinite(ray.dir * ray.length)) return {};
  // With nearestOnly, RayHits::Add shortens this copy of the ray: after a hit at 5, one at 7 is
  // refused and one at 3 takes its place, so the order of the colliders doesn't matter.
  for (Collider* collider : BroadPhase::Along(ray.from, ray.dir, ray.length, filter)) {
    ray.collider = collider;
    collider->CastRay(ray);
  }
  return ray.buffer.first(ray.count);
}

}  // namespace

std::vector<Collider*> Overlap(const Box& box, ColliderFilter filter) {
  const FramePartTimer timer(FramePart::Physics);
  std::vector<Collider*> met;
  for (Collider* collider : BroadPhase::Near(box, filter))
    if (Touches(*collider, box)) met.push_back(collider);
  return met;
}

namespace Physics {

std::optional<Hit> Ray(Vec3 from, Vec3 dir, float length, ColliderFilter filter) {
  Hit nearest;
  const RayHits ray{.from = from, .dir = dir, .length = length, .buffer = {&nearest, 1}, .nearestOnly = true};
  if (Cast(ray, filter).empty()) return std::nullopt;
  return nearest;
}

std::span<Hit> RayAll(Vec3 from, Vec3 dir, float length, ColliderFilter filter, std::span<Hit> buffer) {
  return Cast({.from = from, .dir = dir, .length = length, .buffer = buffer}, filter);
}

std::span<Hit> SweepAll(const Capsule& capsule, Vec3 dir, float length, ColliderFilter filter, std::span<Hit> buffer) {
  const FramePartTimer timer(FramePart::Physics);
  if (!IsFinite(capsule.from + capsule.to + dir * length)) return {};
  Box region = BoundsOf(capsule);
  // The box around both ends of the way also holds every position between them.
  region.Add(BoundsOf(Shifted(capsule, dir * length)));
  size_t count = 0;
  for (Collider* collider : BroadPhase::Near(region, filter)) {
    const size_t first = count;
    const auto add = [&](std::optional<Hit> hit) {
      if (!hit) return;
      hit->collider = collider;
      // A count above first means that this collider already has its hit at buffer[first]. If 3
      // hits were there before, its first goes to slot 3, and a nearer one from another triangle
      // replaces it there.
      if (collider->GetKind() == Collider::Kind::Box && count > first) {  // a box is hit once
        if (hit->distance < buffer[first].distance) buffer[first] = *hit;
      } else if (count < buffer.size()) {
        buffer[count++] = *hit;
      }
    };
    if (collider->GetKind() == Collider::Kind::Capsule) add(Sweep(capsule, dir, length, CapsuleOf(*collider)));
    for (const Triangle& triangle : TrianglesOf(*collider, region)) {
      std::optional<Hit> hit = Sweep(capsule, dir, length, triangle);
      if (hit) hit->normal = glm::normalize(triangle.Normal());  // also at an edge, which may lie within a flat face
      add(hit);
    }
  }
  return buffer.first(count);
}

std::span<Collider*> Overlap(const Capsule& capsule, ColliderFilter filter, std::span<Collider*> buffer) {
  const FramePartTimer timer(FramePart::Physics);
  size_t count = 0;
  for (Collider* collider : BroadPhase::Near(BoundsOf(capsule), filter))
    if (count < buffer.size() && Touches(*collider, capsule)) buffer[count++] = collider;
  return buffer.first(count);
}

}  // namespace Physics
}  // namespace engine
