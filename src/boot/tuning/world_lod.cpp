/*
 * Every quarter of a second, marks each NPC as near or not for its animation, by its distance from
 * the main camera.
 */
#include "boot/mobile_perf.h"
#include "boot/settings.h"
#include "engine/render/camera.h"
#include "kit/timing.h"
#include "world/npc/npc_unit.h"
#include "world/npc/npc_world.h"

void QelMobilePerf::TickWorldLod() {
  static Every pass{0.25};
  if (!pass.Due(Clock::Real())) return;
  auto camera = Camera::Main();
  auto* world = QelNpcWorld::Instance();
  if (!camera || !world) return;
  const Vec3 eye = camera->node().WorldPos();
  for (Ref<QelNpcUnit> unit : world->Units()) {
    if (!unit) continue;
    bool near = glm::distance(unit->node().WorldPos(), eye) <= AnimCull();
    // In crowd mode, being on screen is enough at any distance.
    unit->SetAnimNear(near || (QelSettings::CrowdFit && unit->OnScreen()));
  }
}
