// QelFxMgr: starts the effects of the world, keeps them going and pools them.
//
//   QelFxMgr& effects = QelFxMgr::Ensure();
//   effects.Trigger(auraId, hero, hero);                                   // follows the hero
//   effects.TriggerBundleAt(ringId, mage, 0, place, 0, QelFxBundle::MoveNone, 0, true);
//   effects.Stop(auraId, hero);
//
// A trigger gives none when the player's settings filter the effect, or its row or its bundle is missing.
#pragma once
#include "engine/scene/node.h"
#include "fx/fx_bundle.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelFxEffectRow;

// The rarer wishes of QelFxMgr::Trigger.
struct QelFxOptions {
  int32_t moveType = QelFxBundle::MoveNone;
  bool looping = false;
  std::optional<Vec3> worldPos;
  Ref<Node> followOverride;
  Vec3 followOffset{0};
  bool snapGround = false;
  bool inheritFollowRotation = true;
  std::optional<Vec3> destPos;
};

class QelFxMgr : public Component, public Singleton<QelFxMgr> {
 public:
  static constexpr int kLateOrder = 9300;  // after the camera, which the boards turn to
  static constexpr size_t MaxLive = 80;    // from here on a new effect pushes an old one out
  static constexpr size_t MaxPooledPerPrefab = 8;
  static constexpr float EffectSoundDist = 48;  // metres from the camera
  static constexpr float FarTickDist = 40;
  static inline bool HideFxObjects = false;  // every effect shows only the kinds of part that its row allows

  // ---- Starting
  QelFxBundle* Trigger(const QelFxBundle::Spawn&);
  QelFxBundle* Trigger(int32_t fxId, Ref<Node> source, Ref<Node> target = {}, const QelFxOptions& = {});
  QelFxBundle* TriggerBundle(int32_t fxId, Ref<Node> source, int32_t sourceJoint, Ref<Node> target, int32_t targetJoint,
                             int32_t idx = 0, int32_t moveType = QelFxBundle::MoveNone);
  QelFxBundle* TriggerBundleAt(int32_t fxId, Ref<Node> source, int32_t sourceJoint, Vec3 targetPos, int32_t idx = 0,
                               int32_t moveType = QelFxBundle::MoveNone, float rotY = 0, bool snapGround = false);
  QelFxBundle* TriggerFile(std::string_view bundleFile, const QelFxBundle::Spawn&);  // unfiltered and silent
  void TriggerWarp(Ref<Node> body, uint8_t nation);
  void TriggerLevelUp(Ref<Node> body, uint8_t nation);
  void TriggerRegen(Ref<Node> body, uint8_t nation);

  // ---- Stopping
  void Stop(Ref<Node> source, int32_t fxId, int32_t idx, bool immediately = false);  // a negative id: any
  void Stop(int32_t fxId, Ref<Node> unit);  // as source, target or what it follows; none: on anybody
  void StopAllOf(Ref<Node> unit);
  void StopAfter(int32_t fxId, Ref<Node> unit, float seconds);

  void ReplayStickParticles();  // after a teleport, so that worn effects leave nothing behind
  void AdoptStandalone(QelFxBundle&);
  std::span<const Ref<QelFxBundle>> Live() const { return _live; }  // oldest first

  void Tick(float dt);
  void Created();
  void LateUpdate();

 private:
  struct Pool {
    std::vector<Ref<QelFxBundle>> idle;
    bool broken = false;  // its template is no bundle
  };
  const QelFxEffectRow* RowOf(int32_t fxId);
  QelFxBundle* FindLive(int32_t fxId, Ref<Node> target) const;
  QelFxBundle* Spawn(const Template&, const QelFxBundle::Spawn&);
  void Attach(QelFxBundle&, const QelFxBundle::Spawn&);
  void MakeRoom();
  QelFxBundle* Acquire(const Template&);
  void Release(QelFxBundle&);
  void TickStandalone(float dt);
  void TickLive(QelFxBundle&, float dt);

  std::vector<Ref<QelFxBundle>> _live;
  std::vector<Ref<QelFxBundle>> _standalone;
  std::vector<Ref<QelFxBundle>> _due;  // a copy of the live ones for the tick, during which they come and go
  Ref<QelFxBundle> _ticking;
  std::unordered_map<const Template*, Pool> _pools;
  std::set<int32_t> _reportedMissing;
};

void RegisterFx();  // makes the components of effects known to templates and scenes
