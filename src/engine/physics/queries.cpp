#include "engine/physics/queries.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/base/frame_parts.h"
#include "engine/physics/broad_phase.h"
#include "engine/physics/geometry.h"
#include "engine/scene/node.h"

namespace engine {

namespace {

constexpr float kWorldLimit = 1e6f;  // a collider beyond this would blunt the whole tree's arithmetic

struct Store {
  btDbvt tree;
  std::vector<Collider*> marked;
  // The queries reuse these.
  std::vector<const btDbvtNode*> stack;
  std::vector<Collider*> found;
  std::vector<Triangle> triangles;
};

Store& GetStore() {
  static Store& store = *new Store;  // colliders may outlive every static object
  return store;
}

Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }

bool Passes(const Collider& c, const ColliderFilter& filter) {
  return c.Running() && (filter.layers >> c.node().layer & 1) && (filter.triggers || !c.trigger) &&
         (!filter.wanted || filter.wanted(c));
}

std::span<const Triangle> TrianglesOf(const Collider& collider, const Box& region) {
  auto& triangles = GetStore().triangles;
  triangles.clear();
  collider.AddTriangles(region, triangles);
  return triangles;
}

Capsule CapsuleOf(const Collider& c) { return static_cast<const CapsuleCollider&>(c).InWorld(); }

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
  for (Collider* collider : BroadPhase::Along(ray.from, ray.dir, ray.length, filter)) {
    ray.collider = collider;
    collider->CastRay(ray);
  }
  return ray.buffer.first(ray.count);
}

}  // namespace

void BroadPhase::Mark(Collider& c) {
  if (c._markedAt >= 0) return;
  auto& marked = GetStore().marked;
  c._markedAt = int(marked.size());
  marked.push_back(&c);
}

void BroadPhase::Remove(Collider& c) {
  Store& store = GetStore();
  if (c._leaf) store.tree.remove(std::exchange(c._leaf, nullptr));
  if (c._markedAt < 0) return;
  store.marked[c._markedAt] = store.marked.back();
  store.marked.back()->_markedAt = c._markedAt;
  store.marked.pop_back();
  c._markedAt = -1;
}

void BroadPhase::Refresh(Collider& c) {
  btDbvt& tree = GetStore().tree;
  c._markedAt = -1;
  c._toLocal = glm::inverse(c.node().World());
  c.Prepare();
  const Box box = Grown(c.Bounds(), 0.001f);
  const auto inWorld = [](Vec3 v) { return glm::all(glm::lessThan(glm::abs(v), Vec3(kWorldLimit))); };
  if (!inWorld(box.min) || !inWorld(box.max)) {
    if (c._leaf) tree.remove(std::exchange(c._leaf, nullptr));
    return;
  }
  btDbvtVolume volume = btDbvtVolume::FromMM(ToBullet(box.min), ToBullet(box.max));
  constexpr float kLeeway = 0.5f;  // what has moved once will move again: its box leaves it room for some frames
  if (c._leaf)
    tree.update(c._leaf, volume, kLeeway);
  else
    c._leaf = tree.insert(volume, &c);
}

void BroadPhase::RefreshMarked() {
  Store& store = GetStore();
  const int before = store.tree.m_leaves;
  for (Collider* collider : store.marked) Refresh(*collider);
  store.marked.clear();
  // A map's colliders come row by row, which makes a lopsided tree.
  constexpr int kMany = 64, kSmallGroup = 8;
  if (store.tree.m_leaves - before >= kMany) store.tree.optimizeTopDown(kSmallGroup);
}

template <class Test>
std::span<Collider* const> BroadPhase::Collect(const ColliderFilter& filter, Test meetsBox) {
  Store& store = GetStore();
  if (!store.marked.empty()) RefreshMarked();
  store.found.clear();
  if (store.tree.m_root) store.stack.push_back(store.tree.m_root);
  while (!store.stack.empty()) {
    const btDbvtNode* node = store.stack.back();
    store.stack.pop_back();
    if (!meetsBox(node->volume)) continue;
    if (node->isinternal()) {
      store.stack.push_back(node->childs[0]);
      store.stack.push_back(node->childs[1]);
    } else if (auto* collider = static_cast<Collider*>(node->data); Passes(*collider, filter)) {
      store.found.push_back(collider);
    }
  }
  return store.found;
}

std::span<Collider* const> BroadPhase::Near(const Box& region, const ColliderFilter& filter) {
  if (!IsFinite(region.min) || !IsFinite(region.max)) return {};
  const btDbvtVolume wanted = btDbvtVolume::FromMM(ToBullet(region.min), ToBullet(region.max));
  return Collect(filter, [&](const btDbvtVolume& box) { return Intersect(box, wanted); });
}

std::span<Collider* const> BroadPhase::Along(Vec3 from, Vec3 dir, float length, const ColliderFilter& filter) {
  const Vec3 to = from + dir * length;
  const btDbvtVolume around = btDbvtVolume::FromMM(ToBullet(glm::min(from, to)), ToBullet(glm::max(from, to)));
  return Collect(filter, [&](const btDbvtVolume& box) {
    return Intersect(box, around) && RayThroughBox(from, dir, {FromBullet(box.Mins()), FromBullet(box.Maxs())});
  });
}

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
  region.Add(BoundsOf(Shifted(capsule, dir * length)));
  size_t count = 0;
  for (Collider* collider : BroadPhase::Near(region, filter)) {
    const size_t first = count;
    const auto add = [&](std::optional<Hit> hit) {
      if (!hit) return;
      hit->collider = collider;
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
