// Colliders: the shapes that queries meet (engine/physics/queries.h). Nothing is simulated.
//
//   wall.Add<BoxCollider>().size = {4, 3, 0.5f};
//   for (Collider* met : Overlap(doorway)) met->SetEnabled(false);
//
// A collider follows its object by itself. Whoever changes its shape after a query has seen it calls Reshaped().
#pragma once
#include "engine/render/mesh.h"
#include "engine/scene/component.h"

struct btDbvtNode;

namespace engine {

class MeshTree;
class Terrain;
struct RayHits;
struct Triangle;

// All points within a distance of a line. A sphere is a capsule whose ends are one point.
struct Capsule {
  Vec3 from{0}, to{0};
  float radius = 0;
};

// One that is disabled, or whose object is inactive, is never met. Its layer is its object's.
class Collider : public Component {
 public:
  enum class Kind : uint8_t { Box, Capsule, Mesh, Terrain };

  bool trigger = false;  // stands in nobody's way, and is met only by queries that ask for it

  Kind GetKind() const { return _kind; }
  virtual Box Bounds() const = 0;  // in the world
  void Reshaped();

  // ---- For the queries
  virtual void CastRay(RayHits&) const = 0;
  virtual void AddTriangles(const Box& /*region*/, std::vector<Triangle>&) const {}  // at least those in the region
  static void NodeMoved(const Node&);

  void Created();
  void Destroyed();
  static void Fields(FieldList&);

 protected:
  explicit Collider(Kind kind) : _kind(kind) {}
  virtual void Prepare() {}  // before the first query after a change

  Mat4 _toLocal{1};

 private:
  friend class BroadPhase;
  Kind _kind;
  bool _inWorld = false;
  btDbvtNode* _leaf = nullptr;
  int _markedAt = -1;  // its place in the list of those that the next query must look at again
};

class BoxCollider : public Collider {
 public:
  using Base = Collider;
  Vec3 center{0}, size{1};

  BoxCollider() : Collider(Kind::Box) {}
  Box Bounds() const override;
  bool Contains(Vec3 point) const;
  void CastRay(RayHits&) const override;
  void AddTriangles(const Box& region, std::vector<Triangle>&) const override;
  static void Fields(FieldList&);

 private:
  Box Local() const;
};

// Along its object's Y axis.
class CapsuleCollider : public Collider {
 public:
  using Base = Collider;
  Vec3 center{0};
  float radius = 0.5f, height = 2;  // from tip to tip

  CapsuleCollider() : Collider(Kind::Capsule) {}
  Capsule InWorld() const;
  Box Bounds() const override;
  void CastRay(RayHits&) const override;
  static void Fields(FieldList&);
};

// Only the fronts of its triangles stop rays and sweeps, and a shape that lies within a closed mesh touches nothing.
class MeshCollider : public Collider {
 public:
  using Base = Collider;
  std::shared_ptr<Mesh> mesh;

  MeshCollider() : Collider(Kind::Mesh) {}
  Box Bounds() const override;
  void Prepare() override;  // sorts the triangles now instead of at the first query; colliders of one mesh share that
  void CastRay(RayHits&) const override;
  void AddTriangles(const Box& region, std::vector<Triangle>&) const override;
  static void Fields(FieldList&);

 private:
  std::shared_ptr<const MeshTree> _tree;
};

// The surface of the Terrain on the same object.
class TerrainCollider : public Collider {
 public:
  using Base = Collider;

  TerrainCollider() : Collider(Kind::Terrain) {}
  Box Bounds() const override;
  void CastRay(RayHits&) const override;
  void AddTriangles(const Box& region, std::vector<Triangle>&) const override;

 private:
  void Prepare() override;

  Ref<Terrain> _terrain;
};

// Which colliders a query meets.
struct ColliderFilter {
  uint32_t layers = ~0u;
  bool triggers = false;
  bool (*wanted)(const Collider&) = nullptr;  // a further test
};

std::vector<Collider*> Overlap(const Box&, ColliderFilter = {});

void RegisterPhysics();

}  // namespace engine
