/*
 * Hangs a particle trail on a character as a child node and destroys it after a given time. Attach
 * first removes an earlier trail, then builds the new one and starts its timer. The QelSprintFx
 * component on the trail's node is the mark by which Detach finds it, and one material serves all
 * trails.
 */
#include "fx/sprint_fx.h"

#include "boot/pack.h"
#include "engine/gpu/texture.h"
#include "engine/render/particle_system.h"
#include "engine/scene/step.h"

namespace {

std::shared_ptr<Material> TrailMaterial() {
  static auto& material = *new std::shared_ptr<Material>;  // never freed: its texture would outlive the GPU
  if (material) return material;
  material = Material::Make("Qel/FxAdditive");
  material->Set("_MainTex", QelPack::Load<Texture>("Fx/Tex/fx_particle_0809aprint_p_0809sprint_p_0000"));
  return material;
}

void Build(ParticleSystem& trail) {
  trail.shared = {TrailMaterial()};
  trail.castShadows = false;
  trail.receiveShadows = false;
  trail.playOnStart = false;
  trail.duration = 1;
  trail.space = ParticleSystem::Space::World;
  trail.maxParticles = 64;
  // Motes come from distance, not from time: 14 for each metre covered, so a body that stands
  // still leaves none.
  trail.rate = 0;
  trail.ratePerMetre = 14;
  trail.shape = ParticleSystem::Shape::Box;
  trail.box = {0.22f, 0.02f, 0.18f};
  trail.lifetime = {0.12f, 0.32f};
  trail.speed = {0.02f, 0.18f};
  trail.velocity = {0, 0.12f, 0};
  trail.gravity = 0.15f;
  trail.size = {0.08f, 0.18f};
  trail.maxScreenSize = 0.22f;
  trail.color = {0.92f, 0.96f, 1, 0.55f};
  trail.color2 = {0.55f, 0.72f, 1, 0.28f};
  trail.colorOverLife = {{0, {0.95f, 0.98f, 1, 0.65f}}, {0.45f, {0.725f, 0.854f, 1, 0.35f}}, {1, {0.45f, 0.7f, 1, 0}}};
  trail.sizeOverLife = {{0, 1}, {0.25f, 0.9f}, {0.75f, 0.45f}, {1, 0.35f}};
  trail.Play();
}

}  // namespace

void QelSprintFx::Attach(Node& player, float seconds) {
  Detach(player);
  Node& object = Node::Create("SprintFx", &player);
  object.SetPos({0, 0.04f, -0.05f});
  Build(object.Add<ParticleSystem>());
  const auto end = [&object] { Destroy(object); };
  // A time of zero or less still gives a trail of 0.2 seconds, counted on the real clock.
  After(object.Add<QelSprintFx>(), std::max(seconds, 0.2f), end, Clocks::Real);
}

void QelSprintFx::Detach(Node& player) {
  if (const auto trail = player.Below<QelSprintFx>()) Destroy(trail->node());
}
