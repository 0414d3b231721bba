/*
 * Gives each collider shape its world bounds, its answer to a ray and, for the controller's
 * sweeps, its triangles. A change marks the collider in the BroadPhase, which later sets _toLocal,
 * calls Prepare and then asks for Bounds; rays and triangles rely on that having happened. Meshes
 * are searched through a shared tree in local space, terrains through their regular grid in world
 * space.
 */
#include "engine/physics/collider.h"

#include <BulletCollision/BroadphaseCollision/btQuantizedBvh.h>

#include "engine/assets/fields.h"
#include "engine/physics/broad_phase.h"
#include "engine/physics/character_controller.h"
#include "engine/physics/geometry.h"
#include "engine/render/terrain.h"
#include "engine/scene/node.h"

namespace engine {

namespace {

btVector3 ToBullet(Vec3 v) { return {v.x, v.y, v.z}; }
Vec3 PointIn(const Mat4& space, Vec3 point) { return Vec3(space * Vec4(point, 1)); }
Vec3 DirIn(const Mat4& space, Vec3 dir) { return Vec3(space * Vec4(dir, 0)); }
// Multiplying from the left applies the transposed inverse, which keeps a normal upright on its
// surface under uneven scale. With x doubled, (1, 1, 0) becomes (0.5, 1, 0), still at a right
// angle to the stretched slope (2, -1, 0). The length isn't kept.
Vec3 NormalToWorld(const Mat4& toLocal, Vec3 normal) { return normal * glm::mat3(toLocal); }
// One mirrored axis gives a negative determinant. Two cancel out, as they amount to a rotation.
bool Mirrors(const Mat4& space) { return glm::determinant(glm::mat3(space)) < 0; }

// A mirror turns the winding over, and the front must stay the front.
Triangle ToWorld(const Triangle& t, const Mat4& world, bool mirrors) {
  return {PointIn(world, t.a), PointIn(world, mirrors ? t.c : t.b), PointIn(world, mirrors ? t.b : t.c)};
}

}  // namespace

// The triangles of a mesh in trees of boxes. It keeps a copy of them, so the mesh may drop its own.
class MeshTree {
 public:
  // Colliders with the same mesh share one tree, which lives as long as one of them holds it. It
  // is built anew when the mesh has changed; a mesh that is no longer readable keeps the tree it
  // has.
  static std::shared_ptr<const MeshTree> Of(const Mesh& mesh) {
    auto& known = Known()[mesh.Id()];
    auto tree = known.lock();
    if (!tree || (mesh.Readable() && tree->_version != VersionOf(mesh)))
      known = tree = std::make_shared<MeshTree>(mesh);
    return tree;
  }

  explicit MeshTree(const Mesh& mesh) : _meshId(mesh.Id()), _version(VersionOf(mesh)) {
    // An incomplete triple at the end and triangles that name a missing vertex are left out.
    for (const auto& part : mesh.triangles)
      for (size_t i = 0; i + 2 < part.size(); i += 3)
        if (std::max({part[i], part[i + 1], part[i + 2]}) < mesh.positions.size())
          Keep({mesh.positions[part[i]], mesh.positions[part[i + 1]], mesh.positions[part[i + 2]]});
    if (!_triangles.empty()) Sort();
  }

  ~MeshTree() {
    // When a changed mesh has got a new tree, the entry already belongs to that one, and the old
    // tree must leave it alone. Only an expired entry is erased.
    if (auto entry = Known().find(_meshId); entry != Known().end() && entry->second.expired()) Known().erase(entry);
  }

  const Box& Bounds() const { return _bounds; }

  template <class Visit>
  void EachIn(const Box& region, Visit visit) const {
    // The sum tests both corners at once, as an infinite or NaN part in either makes it infinite
    // or NaN.
    if (!IsFinite(region.min + region.max) || !Meet(region, _bounds)) return;
    Visitor<Visit> visitor(_triangles, visit);
    // The tree's boxes are rounded outwards, so visit may also get triangles that lie just outside
    // the region.
    _tree.reportAabbOverlappingNodex(&visitor, ToBullet(region.min), ToBullet(region.max));
  }

  template <class Visit>
  void EachAlong(Vec3 from, Vec3 to, Visit visit) const {
    // A ray along an axis, as all that look for the ground are, is its own box.
    if (int(from.x == to.x) + int(from.y == to.y) + int(from.z == to.z) >= 2)
      return EachIn({glm::min(from, to), glm::max(from, to)}, visit);
    if (_triangles.empty() || !IsFinite(from + to)) return;
    Visitor<Visit> visitor(_triangles, visit);
    _tree.reportRayOverlappingNodex(&visitor, ToBullet(from), ToBullet(to));
  }

 private:
  // Bullet numbers a triangle by a part and an index within it.
  static constexpr int kIndexBits = 31 - MAX_NUM_PARTS_IN_BITS;

  template <class Visit>
  struct Visitor : btNodeOverlapCallback {
    Visitor(const std::vector<Triangle>& all, Visit& given) : triangles(all), visit(given) {}
    // Puts together the number that Sort has stored and Bullet has split. With 10 bits for the
    // part, 21 are left for the index, so part 1 and index 5 mean triangle 2097152 + 5.
    void processNode(int part, int index) override { visit(triangles[size_t(part) << kIndexBits | size_t(index)]); }
    const std::vector<Triangle>& triangles;
    Visit& visit;
  };

  static std::unordered_map<uint32_t, std::weak_ptr<const MeshTree>>& Known() {
    // Never destroyed, because a tree that dies during exit still looks itself up here.
    static auto& known = *new std::unordered_map<uint32_t, std::weak_ptr<const MeshTree>>;
    return known;
  }

  static uint64_t VersionOf(const Mesh& mesh) {
    uint64_t version = mesh.positions.Version();
    // The factor makes the order count, so versions 1 and 2 of two parts differ from 2 and 1. An
    // overflow just wraps around.
    for (const auto& part : mesh.triangles) version = version * 1000003 + part.Version();
    return version;
  }

  void Keep(const Triangle& t) {
    const float area = glm::length(t.Normal());
    // Written as a negation so that NaN is caught too. A triangle without area has no normal to
    // collide with.
    if (!(area > 0 && std::isfinite(area))) return;
    _triangles.push_back(t);
    _bounds.Add(t.Bounds());
  }

  void Sort() {
    // Sets the scale for the rounding below, so it must come first.
    _tree.setQuantizationValues(ToBullet(_bounds.min), ToBullet(_bounds.max));
    auto& leaves = _tree.getLeafNodeArray();
    leaves.resize(int(_triangles.size()));
    for (int i = 0; i < leaves.size(); ++i) {
      const Box box = _triangles[i].Bounds();
      // The last argument chooses the direction: the minimum is rounded down and the maximum up,
      // so the coarse box never cuts off a part of its triangle.
      _tree.quantizeWithClamp(leaves[i].m_quantizedAabbMin, ToBullet(box.min), 0);
      _tree.quantizeWithClamp(leaves[i].m_quantizedAabbMax, ToBullet(box.max), 1);
      // The build reorders the leaves, so each carries the index of its triangle. It must not be
      // negative, which is how Bullet marks an inner node.
      leaves[i].m_escapeIndexOrTriangleIndex = i;
    }
    _tree.buildInternal();
  }

  uint32_t _meshId;
  uint64_t _version;
  std::vector<Triangle> _triangles;
  Box _bounds;
  btQuantizedBvh _tree;
};

// ---- Collider

void Collider::Reshaped() {
  if (_inWorld) BroadPhase::Mark(*this);
}

void Collider::Created() {
  // Set first, since Reshaped ignores a collider that isn't in the world.
  _inWorld = true;
  Reshaped();
}

void Collider::Destroyed() {
  // Cleared first, so that a later Reshaped can't mark a collider that is going away.
  _inWorld = false;
  BroadPhase::Remove(*this);
}

// Marks each collider on the node, as there may be several.
void Collider::NodeMoved(const Node& node) {
  const ComponentClass& collider = ClassOf<Collider>();
  for (Component* component : node.Components())
    if (component->Class().Is(collider)) static_cast<Collider*>(component)->Reshaped();
}

void Collider::Fields(FieldList& f) { f("trigger", &Collider::trigger); }

// ---- BoxCollider

Box BoxCollider::Local() const { return {center - glm::abs(size) * 0.5f, center + glm::abs(size) * 0.5f}; }
Box BoxCollider::Bounds() const { return Local().Moved(node().World()); }

bool BoxCollider::Contains(Vec3 point) const {
  const Vec3 local = node().ToLocal(point);
  // The point is tested as a box without size. One that has no finite local position is in no box.
  return IsFinite(local) && Meet(Local(), Box{local, local});
}

void BoxCollider::CastRay(RayHits& ray) const {
  // Not normalized, so that distances stay those of the world: at a scale of 2 the direction (1,
  // 0, 0) becomes (0.5, 0, 0), and a face 3 local units away is met at 6.
  const Vec3 dir = DirIn(_toLocal, ray.dir);
  const auto span = RayThroughBox(PointIn(_toLocal, ray.from), dir, Local());
  if (!span) return;
  Vec3 normal(0);
  // Only the axis through which the ray enters counts, and the sign points against the ray.
  normal[span->enterAxis] = -dir[span->enterAxis];
  ray.Add(span->enter, NormalToWorld(_toLocal, normal));
}

// Adds all twelve triangles whatever the region is; the character controller sorts out those that
// lie outside.
void BoxCollider::AddTriangles(const Box&, std::vector<Triangle>& triangles) const {
  // A vertex's bits say on which axes it is at the maximum.
  constexpr int kFaces[6][4] = {{0, 4, 6, 2}, {1, 3, 7, 5}, {0, 1, 5, 4}, {2, 6, 7, 3}, {0, 2, 3, 1}, {4, 5, 7, 6}};
  const Box box = Local();
  const Mat4& world = node().World();
  const bool mirrors = Mirrors(world);
  // Corner 6 is binary 110: minimum x, maximum y, maximum z.
  const auto vertex = [&](int bits) { return box.min + box.Size() * Vec3(bits & 1, bits >> 1 & 1, bits >> 2); };
  // Each face is split along a to c. The corners run so that the normal points outwards: 0, 4, 6
  // gives one along minus x.
  for (const auto& [a, b, c, d] : kFaces) {
    triangles.push_back(ToWorld({vertex(a), vertex(b), vertex(c)}, world, mirrors));
    triangles.push_back(ToWorld({vertex(a), vertex(c), vertex(d)}, world, mirrors));
  }
}

void BoxCollider::Fields(FieldList& f) {
  Collider::Fields(f);
  f("center", &BoxCollider::center)("size", &BoxCollider::size);
}

// ---- CapsuleCollider

Capsule CapsuleCollider::InWorld() const {
  const Vec3 scale = node().WorldScale();
  const Vec3 middle = node().ToWorld(center);
  // A capsule stays round, so the wider of the two sideways scales counts. With radius 0.5, height
  // 2 and scale (1, 2, 3) it is 1.5 wide, and 2 * 2 / 2 - 1.5 = 0.5 is left for half the axis. One
  // that is too short for its width becomes a sphere.
  const float wide = radius * std::max(scale.x, scale.z);
  const Vec3 half = node().DirToWorld({0, std::max(height * scale.y / 2 - wide, 0.f), 0});
  return {middle - half, middle + half, wide};
}

Box CapsuleCollider::Bounds() const { return BoundsOf(InWorld()); }

void CapsuleCollider::CastRay(RayHits& ray) const {
  const Capsule shape = InWorld();
  // The ray is swept as a capsule without length or radius. One that starts inside the shape
  // doesn't hit it.
  const Capsule tip{ray.from, ray.from, 0};
  if (GapBetween(tip, shape).Length() < shape.radius) return;
  if (const auto hit = Sweep(tip, ray.dir, ray.length, shape)) ray.Add(hit->distance, hit->normal);
}

void CapsuleCollider::Fields(FieldList& f) {
  Collider::Fields(f);
  f("center", &CapsuleCollider::center)("radius", &CapsuleCollider::radius)("height", &CapsuleCollider::height);
}

// ---- MeshCollider

void MeshCollider::Prepare() { _tree = mesh ? MeshTree::Of(*mesh) : nullptr; }

Box MeshCollider::Bounds() const {
  // Before the first Prepare there is no tree yet, and the mesh's own bounds stand in.
  const Box local = !mesh ? Box{} : _tree ? _tree->Bounds() : mesh->bounds;
  return local.Empty() ? local : local.Moved(node().World());
}

void MeshCollider::CastRay(RayHits& ray) const {
  if (!_tree) return;
  const Vec3 from = PointIn(_toLocal, ray.from);
  const Vec3 dir = DirIn(_toLocal, ray.dir);
  // The tree only proposes triangles; RayOnFront decides. As the direction keeps its scale, the
  // distance it returns holds in the world too.
  _tree->EachAlong(from, from + dir * ray.length, [&](const Triangle& t) {
    if (const auto distance = RayOnFront(from, dir, t)) ray.Add(*distance, NormalToWorld(_toLocal, t.Normal()));
  });
}

void MeshCollider::AddTriangles(const Box& region, std::vector<Triangle>& triangles) const {
  if (!_tree) return;
  const Mat4& world = node().World();
  const bool mirrors = Mirrors(world);
  // A turned region gets a larger local box around it, so some of these triangles may lie outside
  // the region.
  _tree->EachIn(region.Moved(_toLocal), [&](const Triangle& t) { triangles.push_back(ToWorld(t, world, mirrors)); });
}

void MeshCollider::Fields(FieldList& f) {
  Collider::Fields(f);
  f("mesh", &MeshCollider::mesh);
}

// ---- TerrainCollider

namespace {

// The quads of a terrain, which are its tree.
class TerrainGrid {
 public:
  // A row of 129 heights has 128 quads between them. The terrain is only referred to, so a grid is
  // made for one call and not kept.
  explicit TerrainGrid(const Terrain& terrain)
      : _terrain(terrain), _origin(terrain.Origin()), _quads(terrain.heights->Resolution() - 1) {}

  float QuadLength() const { return std::min(_terrain.size.x, _terrain.size.z) / float(_quads); }

  template <class Visit>
  void EachIn(const Box& region, Visit visit) const {
    // Chosen by x and z alone; the y of these indices is the row along z.
    const glm::ivec2 first = QuadAt(region.min);
    const glm::ivec2 last = QuadAt(region.max);
    for (int z = first.y; z <= last.y; ++z) {
      for (int x = first.x; x <= last.x; ++x) {
        const Vec3 near = At(x, z);
        const Vec3 far = At(x + 1, z + 1);
        visit(Triangle{near, At(x, z + 1), far});
        visit(Triangle{near, far, At(x + 1, z)});
      }
    }
  }

 private:
  Vec3 At(int x, int z) const { return _origin + _terrain.Vertex(x, z); }
  glm::ivec2 QuadAt(Vec3 point) const {
    const Vec2 share = Vec2(point.x - _origin.x, point.z - _origin.z) / Vec2(_terrain.size.x, _terrain.size.z);
    // On a terrain 256 wide with 128 quads, a point 100 from the origin is in quad 50. Clamping
    // puts the far border into quad 127, and also points beyond the terrain into its border quads,
    // so callers still have to test the triangles.
    return glm::ivec2(glm::clamp(share * float(_quads), 0.f, float(_quads - 1)));
  }

  const Terrain& _terrain;
  Vec3 _origin;
  int _quads;
};

// The grid divides by the size, so a terrain without extent counts as having no surface.
bool HasSurface(const Ref<Terrain>& terrain) {
  return terrain && terrain->heights && terrain->size.x > 0 && terrain->size.z > 0;
}

}  // namespace

void TerrainCollider::Prepare() { _terrain = node().Get<Terrain>(); }

Box TerrainCollider::Bounds() const {
  const Ref<Terrain> terrain = node().Get<Terrain>();
  return HasSurface(terrain) ? terrain->Bounds() : Box{};
}

// A slanting ray is followed in pieces of a quad's length.
void TerrainCollider::CastRay(RayHits& ray) const {
  if (!HasSurface(_terrain)) return;
  // Grown a little, so that the box of a level terrain isn't without thickness.
  const auto span = RayThroughBox(ray.from, ray.dir, Grown(_terrain->Bounds(), 0.001f));
  if (!span) return;
  const TerrainGrid grid(*_terrain);
  const float sideways = glm::length(Vec2(ray.dir.x, ray.dir.z));
  // The distance in which the ray moves sideways by one quad: with quads of 2 and a sideways share
  // of 0.5 it is 4. A vertical ray stays over one spot and needs a single endless piece.
  const float piece = sideways > 0 ? std::max(grid.QuadLength() / sideways, 0.1f) : INFINITY;
  for (float start = std::max(span->enter, 0.f); start <= std::min(span->leave, ray.length); start += piece) {
    Box region;
    region.Add(ray.from + ray.dir * start);
    region.Add(ray.from + ray.dir * std::min(start + piece, span->leave));
    grid.EachIn(region, [&](const Triangle& t) {
      const auto distance = RayOnFront(ray.from, ray.dir, t);
      // Neighbouring pieces may visit the same quad, so a hit counts only in the piece that
      // contains its distance and is added once.
      if (distance && *distance >= start && *distance < start + piece) ray.Add(*distance, t.Normal());
    });
    if (start + piece == start) break;  // so far away that floats can't tell the pieces apart
  }
}

void TerrainCollider::AddTriangles(const Box& region, std::vector<Triangle>& triangles) const {
  if (!HasSurface(_terrain)) return;
  TerrainGrid(*_terrain).EachIn(region, [&](const Triangle& t) {
    // The grid ignores height, so triangles far above or below the region are dropped here.
    if (Meet(region, t.Bounds())) triangles.push_back(t);
  });
}

void RegisterPhysics() { Register<BoxCollider, CapsuleCollider, MeshCollider, TerrainCollider, CharacterController>(); }

}  // namespace engine
