/*
 * Sweeps the bound mesh colliders every 0.4 seconds and leaves on only those within KeepMeters of
 * the main camera. When CrowdFit is off, a sweep switches them all on once, and allOn spares the
 * later ones the work.
 */
#include "boot/tuning/crowd_collision.h"

#include "boot/settings.h"
#include "engine/render/camera.h"
#include "engine/scene/node.h"
#include "kit/timing.h"

namespace {

std::vector<Ref<MeshCollider>> bound;
Every sweep{0.4};
bool allOn = false;

void KeepOnlyNear(Vec3 eye) {
  allOn = false;
  for (Ref<MeshCollider> collider : bound) {
    if (!collider) continue;
    Box box = collider->Bounds();
    // Clamping the eye into the box gives the box's nearest point. Inside it the distance is 0, so
    // large meshes stay on while the camera is within them.
    collider->SetEnabled(glm::distance(eye, glm::clamp(eye, box.min, box.max)) <= QelCrowdCollision::KeepMeters);
  }
}

}  // namespace

void QelCrowdCollision::Bind(std::vector<Ref<MeshCollider>> colliders) {
  bound = std::move(colliders);
  sweep.Reset();
  allOn = false;
}

void QelCrowdCollision::Clear() {
  SetAll(true);
  bound.clear();
  allOn = true;
}

void QelCrowdCollision::SetAll(bool on) {
  for (Ref<MeshCollider> collider : bound)
    if (collider) collider->SetEnabled(on);
}

void QelCrowdCollision::Tick() {
  if (bound.empty() || !sweep.Due(Clock::Real())) return;
  if (!QelSettings::CrowdFit) {
    if (!std::exchange(allOn, true)) SetAll(true);
  } else if (auto camera = Camera::Main()) {
    KeepOnlyNear(camera->node().WorldPos());
  }
}
