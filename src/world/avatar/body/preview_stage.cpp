/*
 * Lights a preview stage on its own layer and measures the body shown there from its enabled
 * renderers, particles aside.
 */
#include "world/avatar/body/preview_stage.h"

#include "engine/render/camera.h"
#include "engine/render/particle_system.h"

void PreviewStage::AddLight(Node& stage, std::string_view name, Vec3 euler, float intensity, Color color) {
  Node& lamp = Node::Create(name, &stage);
  lamp.SetEuler(euler);
  auto& light = lamp.Add<Light>();
  light.intensity = intensity;
  light.color = color;
  light.layers = 1u << kLayer;
}

std::optional<Box> PreviewStage::TryBounds(Node& body) {
  Box all;
  const auto add = [&](Renderer& renderer) {
    if (!renderer.IsEnabled() || dynamic_cast<ParticleSystem*>(&renderer)) return;
    const Box part = renderer.Bounds();
    const Vec3 size = part.Size();
    if (size.x <= 4 && size.y >= 0.05f && size.y <= 4.5f) all.Add(part);
  };
  body.Each<Renderer>(add, Inactive::No);
  // Looks at the height of all parts together: one part 0.1 high is counted, but alone it gives no
  // bounds.
  return all.Size().y > 0.2f ? std::optional(all) : std::nullopt;
}
