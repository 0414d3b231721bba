/*
 * Puts one effect on a body as a child node and runs it without the effect manager. Show makes the
 * node from its template, switches its bundle off and adds a Sign, which from then on turns the
 * meshes and keeps the renderers on each frame. That Sign is also how Show and Hide recognise the
 * node among the body's children.
 */
#include "fx/genie_fx.h"

#include "boot/settings.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fx/fx_math.h"
#include "fx/fx_mesh_part.h"
#include "fx/fx_mgr.h"
#include "fx/fx_particle_part.h"
#include "fx/fx_table.h"

namespace QelGenieFx {

// Turns the meshes of the effect by itself, so that the manager can neither push the sign out nor pool it.
class Sign : public Component {
 public:
  // The parts are gathered once, so the effect must be complete when Sign is added; anything
  // attached later is neither turned nor kept visible.
  void Created() {
    node().Each<QelFxMeshPart>([this](QelFxMeshPart& part) {
      if (part.rotNode) _spins.push_back(part);
    });
    node().Each<Renderer>([this](Renderer& renderer) { _renderers.push_back(renderer); });
    node().Each<ParticleSystem>(KeepEmitting);
    ShowAll();
  }

  void LateUpdate() {
    // Repeated each frame, because a renderer that gets switched off in between would otherwise
    // stay dark.
    ShowAll();
    _age += float(Clock::Delta());
    for (const Ref<QelFxMeshPart>& part : _spins)
      if (part && part->rotNode) Spin(*part);
  }

 private:
  static void KeepEmitting(ParticleSystem& system) {
    constexpr int kDefaultRate = 6;
    const auto part = system.node().Above<QelFxParticlePart>();
    // A system that hardly emits takes the particle count of its part, or 6 if there is no part or
    // its count is below 1. Rates from 0.5 up are kept.
    if (system.rate < 0.5f) system.rate = float(part && part->numParticle >= 1 ? part->numParticle : kDefaultRate);
    system.emission = true;
    system.Play();
  }

  void ShowAll() {
    for (const Ref<Renderer>& renderer : _renderers)
      if (renderer) renderer->SetEnabled(true);
  }

  void Spin(const QelFxMeshPart& part) const {
    // The angle comes from the whole age and isn't added up frame by frame, so rounding errors
    // don't build up.
    part.rotNode->SetRot(QelFxMath::EulerD3D(part.rotVelocity * _age));
    if (part.texMoveDir < 1 || part.renderSets.empty()) return;
    if (const auto renderer = part.renderSets.front().renderer)
      renderer->SetOverride({.uvOffset = Vec2(part.texMoveU, -part.texMoveV) * _age});
  }

  std::vector<Ref<QelFxMeshPart>> _spins;
  std::vector<Ref<Renderer>> _renderers;
  float _age = 0;
};

namespace {

// It is a child of its host, and so goes with it.
Node* SignOf(const Node& host) {
  for (Node* child : host.Children())
    if (child->Get<Sign>()) return child;
  return nullptr;
}

void LogAttached(const Node& host, Node& sign) {
  int enabled = 0;
  int all = 0;
  sign.Each<Renderer>([&](Renderer& renderer) {
    enabled += renderer.IsEnabled();
    ++all;
  });
  LogInfo("[Zever] effect attached {} renderers={}/{}", host.Name(), enabled, all);
}

}  // namespace

void Show(Node& body) {
  static bool loggedOff = false;
  static bool loggedMiss = false;
  if (SignOf(body)) return;
  if (!QelSettings::AllowFx(EffectId)) {
    // Show may be called again and again, so each of the two warnings is given once per run.
    if (!std::exchange(loggedOff, true)) LogWarning("[Zever] effect skipped (GraphicEffects off)");
    return;
  }
  // No sign exists at this point, so this only stops a copy of the effect that the manager may be
  // running on the body.
  Hide(body);
  const Template* prefab = QelFxTable::LoadPrefab(BundleFile);
  if (!prefab) {
    if (!std::exchange(loggedMiss, true)) LogWarning("[Zever] effect prefab missing {}", BundleFile);
    return;
  }
  Node& sign = prefab->Make(&body);
  sign.SetName("GenieFx");
  KeepWhole(sign);
  // The bundle has to be off before Sign takes over, or both could drive the same parts.
  if (const auto bundle = sign.Get<QelFxBundle>()) {
    bundle->PoolKey = prefab;
    bundle->SetEnabled(false);
  }
  sign.SetPos(QelFxMath::Up * ChestLift);
  sign.SetRot(QelFxMath::NoRotation);
  sign.SetScale(Vec3(1));
  sign.Add<Sign>();
  LogAttached(body, sign);
}

// Covers both forms of the effect, the child node and the manager's own, and does nothing where
// neither is there.
void Hide(Node& body) {
  if (Node* sign = SignOf(body)) Destroy(*sign);
  if (QelFxMgr* effects = QelFxMgr::Instance()) effects->Stop(EffectId, body);
}

}  // namespace QelGenieFx
