/*
 * Keeps colliders' world boxes in a Bullet tree and answers which of them a box or a ray may
 * touch. Moved colliders are only put on a list; the next query refreshes them before it walks the
 * tree, so several changes between two queries cost one update. The tree, that list and the query
 * buffers are shared by all calls and have no lock, and each query that walks the tree overwrites
 * the previous result.
 */
#include "engine/physics/broad_phase.h"

#include <BulletCollision/BroadphaseCollision/btDbvt.h>

#include "engine/physics/geometry.h"
#include "engine/physics/queries.h"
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
};

Store& GetStore() {
  static Store& store = *new Store;  // colliders may outlive every static object
  return store;
}

Vec3 FromBullet(const btVector3& v) { return {v.x(), v.y(), v.z()}; }
btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }

bool Passes(const Collider& c, const ColliderFilter& filter) {
  // Cheap tests come first and the caller's own last. That one runs in the middle of a query and
  // must not start another, which would use the same stack and list.
  return c.Running() && (filter.layers >> c.node().layer & 1) && (filter.triggers || !c.trigger) &&
         (!filter.wanted || filter.wanted(c));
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
  // Fills the gap with the last entry, so nothing else moves: removing A from A, B, C leaves C, B.
  // It also works when the collider is itself the last.
  store.marked[c._markedAt] = store.marked.back();
  store.marked.back()->_markedAt = c._markedAt;
  store.marked.pop_back();
  c._markedAt = -1;
}

void BroadPhase::Refresh(Collider& c) {
  btDbvt& tree = GetStore().tree;
  c._markedAt = -1;
  // Prepare and Bounds come after this, and in that order, since Bounds may use what Prepare has
  // set up.
  c._toLocal = glm::inverse(c.node().World());
  c.Prepare();
  const Box box = Grown(c.Bounds(), 0.001f);
  // NaN fails the comparison as well, so such a collider leaves the tree until it is marked again.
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
  // Counts only the growth: from 60 leaves to 130 is 70, which rebuilds the tree, while moving any
  // number of old ones doesn't.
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
    // The ray test knows no length, so the box around the stretch is what limits it.
    return Intersect(box, around) && RayThroughBox(from, dir, {FromBullet(box.Mins()), FromBullet(box.Maxs())});
  });
}

}  // namespace engine
