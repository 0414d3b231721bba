// sources: src/engine/**/*.cpp src/fx/fx_[abg]*.cpp src/fx/fx_*part.cpp
// Any text as an effect bundle: refused with a reason, or played in each way that it can move, and stopped.
#include "fx/fx_bundle.h"

#include <SDL_log.h>

#include "engine/assets/fields.h"
#include "engine/assets/template.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "engine/render/render.h"
#include "engine/scene/lifecycle.h"
#include "fx/fx_board_parts.h"
#include "fx/fx_mesh_part.h"
#include "fx/fx_mgr.h"
#include "fx/fx_particle_part.h"
#include "support/ground.h"
#include "world/avatar/body/chr_body.h"

// The manager and the bodies would bring the whole game along.
void QelFxMgr::Created() {}
void QelFxMgr::LateUpdate() {}
void QelFxMgr::AdoptStandalone(QelFxBundle&) {}
Ref<Node> QelChrBody::FindJoint(Node& root, int) { return root; }

namespace {

TestGround* volatile ground = nullptr;  // stays to the end; volatile keeps it in sight of the leak check
Ref<Node> unit;

void Run(QelFxBundle& bundle) {
  for (const float seconds : {0.f, 0.016f, 0.3f, 2.f}) {
    bundle.Tick(seconds);
    All<ParticleSystem>([=](ParticleSystem& system) { system.Advance(seconds); });
    All<Renderer>([](Renderer& renderer) { renderer.Bounds(); });
  }
}

void Play(QelFxBundle& bundle) {
  for (const int32_t move : {QelFxBundle::MoveNone, QelFxBundle::MoveFlex, QelFxBundle::MoveCurve}) {
    bundle.Trigger({.MoveType = move, .Source = unit, .DestPos = Vec3(0, 0, 9), .SnapGround = true, .Looping = true});
    bundle.SeatHaloOnMesh();
    Run(bundle);
    bundle.Stop();
    Run(bundle);
  }
  bundle.Trigger({.MoveType = QelFxBundle::MoveNone, .Follow = unit, .StickParent = true});
  Run(bundle);
}

}  // namespace

extern "C" int LLVMFuzzerInitialize(int*, char***) {
  SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
  RegisterScene3d();
  Register<QelFxBundle, QelFxQuad, QelFxBillboardPart, QelFxBottomBoardPart, QelFxMeshPart, QelFxParticlePart>();
  ground = new TestGround;
  ground->Hills({-16, -1, -16}, {32, 1, 32}, std::vector<float>(9 * 9));
  ground->Quads({Ramp({-1, -1}, {1, 1}, 0, 1)});
  unit = Node::Create("Unit");
  QelFxActor::CameraOverride = Node::Create("Eye").Add<Camera>();
  QelFxActor::CameraOverride->node().SetPos({0, 3, -6});
  return 0;
}

extern "C" int LLVMFuzzerTestOneInput(const char* bytes, size_t size) {
  std::shared_ptr<Template> made;
  try {
    made = Template::Load({.path = "fuzz.prefab", .bytes = std::as_bytes(std::span(bytes, size))});
  } catch (const std::runtime_error&) {
    return 0;
  }
  Node& live = made->Make();
  live.Each<MeshRenderer>(
      [](MeshRenderer& renderer) { renderer.mesh = Mesh::Cube(); });  // there is no pack to name one in
  live.Each<QelFxBundle>(Play);
  Destroy(live);
  Lifecycle::FreeDestroyed();
  return 0;
}
