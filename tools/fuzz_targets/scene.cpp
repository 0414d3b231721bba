// Any text as a scene: refused with a reason, or read, run for two frames, walked on, and unloaded.
#include <SDL_log.h>

#include "engine/base/clock.h"
#include "engine/media/audio.h"
#include "engine/physics/queries.h"
#include "engine/render/render.h"
#include "engine/render/terrain.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/scene_store.h"
#include "engine/scene/scenes.h"
#include "support/pack_maker.h"

using namespace engine;

namespace {

// Asks physics and the terrains about one spot near the origin, after each frame, so that
// colliders and heights from the scene are used and not just loaded.
void WalkOn() {
  constexpr Vec3 kDown{0, -1, 0};
  Physics::Ray({0.5f, 50, 0.5f}, kDown, 100);
  std::array<Hit, 16> hits;
  // The shape starts with its lowest point at 0.6 and moves down by 5. At most 16 hits fit in the
  // array.
  Physics::SweepAll({.from = {0.5f, 1, 0.5f}, .to = {0.5f, 2, 0.5f}, .radius = 0.4f}, kDown, 5, {}, hits);
  for (const Ref<Terrain>& terrain : Terrain::Active()) {
    terrain->SampleHeight(0.5f, 0.5f);
    terrain->SampleNormal(0.5f, 0.5f);
  }
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
  RegisterScene3d();
  RegisterPhysics();
  RegisterMedia();
  Audio::Silence();
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  // The scene can name the two other files. The ground is 18 bytes of 0x40, nine heights of 0x4040
  // in either byte order.
  SetBuiltIn(OpenPack({{"fuzz.scene", {bytes, size}},
                       {"ground.bytes", std::string(3 * 3 * sizeof(uint16_t), '\x40')},
                       {"part.prefab", R"({"name":"Part","components":[{"type":"BoxCollider"}]})"}}));
  // The loop below ends only when the job is done, so a refused scene must count as done too.
  const SceneJob job = Scenes::LoadBeside("fuzz");
  while (!job.Done()) SceneStore::Get().ApplyChanges();
  for (int frame = 0; frame < 2; ++frame) {
    Clock::NextFrame();
    Lifecycle::RunStarted();
    Lifecycle::RunUpdates();
    Lifecycle::RunLateUpdates();
    WalkOn();
  }
  // ApplyChanges has to follow the unloading and FreeDestroyed comes last, so that the next input
  // starts without these nodes.
  for (const Scene scene : Scenes::All()) Scenes::Unload(scene);
  SceneStore::Get().ApplyChanges();
  Lifecycle::FreeDestroyed();
  return 0;
}
