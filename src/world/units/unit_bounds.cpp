/*
 * Measures objects by walking down their tree and joining the boxes of their renderers, and finds
 * the ground height by trying several searches in turn.
 */
#include "world/units/unit_bounds.h"

#include "engine/render/label3d.h"
#include "engine/render/particle_system.h"
#include "engine/scene/node.h"
#include "world/units/ground_probe.h"

Box UnionBounds(const Node& root, bool (*counts)(const Renderer&)) {
  Box all;
  for (const Component* component : root.Components()) {
    if (!component->Class().Is(ClassOf<Renderer>())) continue;
    const auto& renderer = static_cast<const Renderer&>(*component);
    // A renderer without a mesh has nothing to measure, except particles, which draw without one.
    const bool empty = !renderer.GetMesh() && !IsParticles(renderer);
    if (!empty && (!counts || counts(renderer))) all.Add(renderer.Bounds());
  }
  for (const Node* child : root.Children()) all.Add(UnionBounds(*child, counts));
  return all;
}

bool IsParticles(const Renderer& renderer) { return renderer.Class().Is(ClassOf<ParticleSystem>()); }
bool IsNameplatePart(const Renderer& renderer) { return bool(renderer.node().Get<Label3d>()); }

std::optional<float> GroundHeight(float x, float z, std::initializer_list<GroundSearch> searches) {
  // The order of the searches is their priority: the first hit wins, even if a later one would
  // find higher ground.
  for (const GroundSearch& search : searches)
    if (const auto ground = QelGroundProbe::TryGetHeight(x, z, search.fromY, search.reach, search.preferY))
      return ground->height;
  return QelGroundProbe::TrySampleMainTerrain(x, z);
}
