#include "engine/physics/collider.h"

#include "engine/assets/fields.h"
#include "engine/scene/node.h"

namespace engine {

namespace {

constexpr Vec3 kAxes[] = {{1, 0, 0}, {0, 1, 0}, {0, 0, 1}};

bool Meet(const Box& a, const Box& b) {
  return glm::all(glm::lessThanEqual(glm::max(a.min, b.min), glm::min(a.max, b.max)));
}

// Whether a box and some corners lie on two sides of a plane with this normal.
bool Parted(const Box& box, std::span<const Vec3> corners, Vec3 normal) {
  const auto along = [&](Vec3 corner) { return glm::dot(corner - box.Center(), normal); };
  const auto [first, last] = std::ranges::minmax(corners, {}, along);
  const float reach = glm::dot(box.Size() * 0.5f, glm::abs(normal));
  return along(first) > reach || along(last) < -reach;
}

// For a triangle or another box, whose edges run in three directions. A plane that parts two convex shapes can be laid
// along two of their edges.
bool Meet(const Box& box, std::span<const Vec3> corners, const std::array<Vec3, 3>& edges) {
  const Vec3 all[] = {kAxes[0], kAxes[1], kAxes[2], edges[0], edges[1], edges[2]};
  for (size_t a = 0; a < std::size(all); ++a)
    for (size_t b = 0; b < a; ++b)
      if (Parted(box, corners, glm::cross(all[a], all[b]))) return false;
  return true;
}

// All points within a distance of a line.
struct Capsule {
  Vec3 from, to;
  float radius;
};

Capsule InWorld(const CapsuleCollider& c) {
  const Vec3 scale = c.node().WorldScale(), middle = c.node().ToWorld(c.center);
  const float radius = c.radius * std::max(scale.x, scale.z);
  const Vec3 half = c.node().DirToWorld({0, std::max(c.height * scale.y / 2 - radius, 0.f), 0});
  return {middle - half, middle + half, radius};
}

}  // namespace

Box BoxCollider::Bounds() const {
  return Box{center - glm::abs(size) * 0.5f, center + glm::abs(size) * 0.5f}.Moved(node().World());
}

bool BoxCollider::Touches(const Box& box) const {
  std::array<Vec3, 8> corners;
  for (int i = 0; i < 8; ++i) corners[i] = node().ToWorld(center + size * (Vec3(i & 1, i >> 1 & 1, i >> 2) - 0.5f));
  const Mat4& world = node().World();
  return Meet(box, corners, {Vec3(world[0]), Vec3(world[1]), Vec3(world[2])});
}

Box CapsuleCollider::Bounds() const {
  const auto [from, to, reach] = InWorld(*this);
  return {glm::min(from, to) - reach, glm::max(from, to) + reach};
}

bool CapsuleCollider::Touches(const Box& box) const {
  auto [from, to, reach] = InWorld(*this);
  const auto distance = [&](Vec3 point) { return glm::distance(point, glm::clamp(point, box.min, box.max)); };
  for (int step = 0; step < 30; ++step) {  // the distance has one valley along the line: the higher third can go
    const Vec3 third = (to - from) / 3.f;
    if (distance(from + third) < distance(to - third))
      to -= third;
    else
      from += third;
  }
  return distance(from) <= reach;
}

Box MeshCollider::Bounds() const { return mesh ? mesh->bounds.Moved(node().World()) : Box{}; }

bool MeshCollider::Touches(const Box& box) const {
  if (!mesh) return false;
  for (const auto& part : mesh->triangles) {
    for (size_t i = 0; i + 2 < part.size(); i += 3) {
      if (std::max({part[i], part[i + 1], part[i + 2]}) >= mesh->positions.size()) continue;
      const auto corner = [&](size_t n) { return node().ToWorld(mesh->positions[part[i + n]]); };
      const Vec3 a = corner(0), b = corner(1), c = corner(2);
      if (Meet(box, std::array{a, b, c}, {b - a, c - b, a - c})) return true;
    }
  }
  return false;
}

std::vector<Collider*> Overlap(const Box& box, ColliderFilter filter) {
  std::vector<Collider*> met;
  All<Collider>([&](Collider& c) {
    const bool wanted = c.Running() && (filter.layers >> c.node().layer & 1) && (filter.triggers || !c.trigger);
    if (wanted && Meet(box, c.Bounds()) && c.Touches(box)) met.push_back(&c);
  });
  return met;
}

void Collider::Fields(FieldList& f) { f("trigger", &Collider::trigger); }

void BoxCollider::Fields(FieldList& f) {
  Collider::Fields(f);
  f("center", &BoxCollider::center)("size", &BoxCollider::size);
}

void CapsuleCollider::Fields(FieldList& f) {
  Collider::Fields(f);
  f("center", &CapsuleCollider::center)("radius", &CapsuleCollider::radius)("height", &CapsuleCollider::height);
}

void MeshCollider::Fields(FieldList& f) {
  Collider::Fields(f);
  f("mesh", &MeshCollider::mesh);
}

void RegisterPhysics() { Register<BoxCollider, CapsuleCollider, MeshCollider>(); }

}  // namespace engine
