// Colliders: the shapes that queries meet. Nothing is simulated.
//
//   wall.Add<BoxCollider>().size = {4, 3, 0.5f};
//   for (Collider* met : Overlap(doorway)) met->SetEnabled(false);
#pragma once
#include "engine/render/mesh.h"
#include "engine/scene/component.h"

namespace engine {

// One that is disabled, or whose object is inactive, is never met. Its layer is its object's.
class Collider : public Component {
 public:
  bool trigger = false;  // stands in nobody's way, and is met only by queries that ask for it

  virtual Box Bounds() const = 0;  // in the world
  virtual bool Touches(const Box&) const = 0;
  static void Fields(FieldList&);
};

class BoxCollider : public Collider {
 public:
  using Base = Collider;
  Vec3 center{0}, size{1};

  Box Bounds() const override;
  bool Touches(const Box&) const override;
  static void Fields(FieldList&);
};

// Along its object's Y axis.
class CapsuleCollider : public Collider {
 public:
  using Base = Collider;
  Vec3 center{0};
  float radius = 0.5f, height = 2;  // from tip to tip

  Box Bounds() const override;
  bool Touches(const Box&) const override;
  static void Fields(FieldList&);
};

// Only its triangles count: a box that lies within a closed mesh touches nothing.
class MeshCollider : public Collider {
 public:
  using Base = Collider;
  std::shared_ptr<Mesh> mesh;

  Box Bounds() const override;
  bool Touches(const Box&) const override;
  static void Fields(FieldList&);
};

// Which colliders a query meets.
struct ColliderFilter {
  uint32_t layers = ~0u;
  bool triggers = false;
};

std::vector<Collider*> Overlap(const Box&, ColliderFilter = {});

void RegisterPhysics();

}  // namespace engine
