/*
 * Wraps a unit in a solid capsule on a child node, sized from the renderers that count as its
 * body; calling it again refits the same child.
 */
#include "world/units/click_volume.h"

#include "engine/physics/collider.h"
#include "engine/ui/canvas.h"
#include "kit/pick.h"
#include "model/zones/physics_layers.h"
#include "world/units/unit_bounds.h"

namespace {

bool IsBody(const Renderer& part) {
  const Node& node = part.node();
  if (!part.IsEnabled() || IsParticles(part) || ContainsAny(node.Name(), {"fx", "glow", "spark"})) return false;
  return !node.Above<Canvas>() && !ContainsFold(node.Name(), "Nameplate");
}

void Fit(CapsuleCollider& capsule, const Node& unit) {
  const Box body = UnionBounds(unit, IsBody);
  if (body.Empty()) {
    capsule.height = 1.8f;
    capsule.radius = 0.55f;
    capsule.center = {0, 0.9f, 0};
    return;
  }
  // Bounds are in world units but the capsule's fields are local, so the scale is divided out; an
  // axis scaled to 0.001 or less counts as 1. A width of 3 at scale 2 becomes 1.5, and the radius
  // 0.72.
  const Vec3 scale = unit.WorldScale();
  const Vec3 size = body.Size() / glm::mix(Vec3(1), scale, glm::greaterThan(scale, Vec3(0.001f)));
  capsule.center = unit.ToLocal(body.Center());
  capsule.radius = std::clamp(std::max(size.x, size.z) * 0.48f, 0.55f, 3.4f);
  capsule.height = std::clamp(std::max(size.y, capsule.radius * 2.2f), 1.4f, 6.5f);
}

}  // namespace

void QelClickVolume::Ensure(Node& unit) {
  const Ref<Node> old = unit.Child(ChildName);
  Node& volume = old ? *old : Node::Create(ChildName, &unit);
  volume.layer = QelPhysicsLayers::Npc;
  auto& capsule = volume.Need<CapsuleCollider>();
  Fit(capsule, unit);
  capsule.trigger = false;
  // Comes last, once all the fields are set.
  capsule.Reshaped();
}
