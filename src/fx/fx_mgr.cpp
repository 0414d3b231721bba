/*
 * Turns trigger requests into running effect bundles, then ticks, evicts and recycles them. A
 * request passes the settings filter and the table row to reach a template; Spawn then makes room,
 * takes an idle bundle or builds one, and Attach starts it. Tick runs the standalone bundles first
 * and then the live ones, and a live bundle whose own Tick gives false goes back to the pool of
 * its template. `_live` stays in order of starting, which eviction relies on, and `_ticking` marks
 * the bundle at work so that nothing it starts can evict it.
 */
#include "fx/fx_mgr.h"

#include "boot/settings.h"
#include "engine/assets/fields.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/render/camera.h"
#include "engine/scene/step.h"
#include "fx/audio_mgr.h"
#include "fx/fx_board_parts.h"
#include "fx/fx_ids.h"
#include "fx/fx_math.h"
#include "fx/fx_mesh_part.h"
#include "fx/fx_particle_part.h"
#include "fx/fx_table.h"
#include "fx/fx_weapon_glow.h"
#include "world/world_bootstrap.h"

namespace {

// Protected effects may fill the live list past MaxLive, up to 160; from there on the oldest of
// them gives way too.
constexpr size_t kMostProtected = 2 * QelFxMgr::MaxLive;
constexpr int kFeet = QelFxActor::JointFeet;

// Without a camera the distance is 0, so everything counts as near: sounds play and no effect
// rests.
float CameraDistance(Vec3 pos) {
  const Camera* camera = QelFxActor::Camera();
  return camera ? glm::distance(camera->node().WorldPos(), pos) : 0;
}

void PlaySound(const QelFxEffectRow& row, Vec3 pos) {
  if (row.SoundId >= 1 && CameraDistance(pos) < QelFxMgr::EffectSoundDist) QelAudioMgr::Play(row.SoundId, pos);
}

// The lambda dereferences `player`, so the null test has to stay first in the returned expression.
bool IsLocalAnchor(const QelFxBundle& bundle) {
  const Node* player = QelWorldBootstrap::OwnBody();
  const auto isOnPlayer = [player](const Ref<Node>& node) { return node && node->IsWithin(*player); };
  return player && (isOnPlayer(bundle.Source) || isOnPlayer(bundle.Follow));
}

// Only effects that never end by themselves may rest while they are far away.
bool NearEnough(const QelFxBundle& bundle) {
  // An effect outside these three cases has to be ticked at any distance, since only its ticks
  // bring it to its end and free its place in `_live`.
  const bool endless = bundle.StickParent || bundle.Standalone || (bundle.Looping && bundle.Follow);
  if (!endless || IsLocalAnchor(bundle)) return true;
  const Node& anchor = bundle.Follow ? *bundle.Follow : bundle.node();
  return CameraDistance(anchor.WorldPos()) <= QelFxMgr::FarTickDist;
}

// A looping effect that is worn or pinned would not come back by itself once evicted, so MakeRoom
// passes over it as long as it can.
bool IsProtected(const QelFxBundle& bundle) { return bundle.Looping && (bundle.StickParent || bundle.PinLive); }

// The callers deal with an empty unit first, as it would match a bundle that merely lacks a
// source, a target or a followed node.
bool Concerns(const QelFxBundle& bundle, Ref<Node> unit) {
  return bundle.Source == unit || bundle.Target == unit || bundle.Follow == unit;
}

}  // namespace

void RegisterFx() {
  Register<QelFxBundle, QelFxQuad, QelFxBillboardPart, QelFxBottomBoardPart, QelFxMeshPart, QelFxParticlePart>();
  Register<QelWeaponGlowAnchor>();
}

void QelFxMgr::Created() { QelFxTable::EnsureLoaded(); }

// ---- Starting

QelFxBundle* QelFxMgr::Trigger(const QelFxBundle::Spawn& request) {
  if (request.FxId <= 0 || !QelSettings::AllowFx(request.FxId)) return nullptr;
  const QelFxEffectRow* row = RowOf(request.FxId);
  const Template* prefab = row ? QelFxTable::LoadPrefab(row->File) : nullptr;
  if (!prefab) return nullptr;

  QelFxBundle::Spawn spawn = request;
  // The row limits the visible kinds of part only for worn effects, or for all while HideFxObjects
  // is on; otherwise no limit is passed.
  spawn.Visible = HideFxObjects || spawn.StickParent ? std::optional(row->Visible) : std::nullopt;
  // With Duplicate set, a live bundle of the same id and target is started again in place. It
  // needs no room, and keeps its old position in `_live`, so its age for eviction is not renewed.
  QelFxBundle* bundle = row->Duplicate ? FindLive(spawn.FxId, spawn.Target) : nullptr;
  if (bundle)
    Attach(*bundle, spawn);
  else
    bundle = Spawn(*prefab, spawn);
  // Played after the start, from the bundle's own place; a restarted duplicate sounds again.
  if (bundle) PlaySound(*row, bundle->Pos);
  return bundle;
}

QelFxBundle* QelFxMgr::Trigger(int32_t fxId, Ref<Node> source, Ref<Node> target, const QelFxOptions& options) {
  const bool stays = options.moveType == QelFxBundle::MoveNone;
  // An override counts only for an effect that does not move. Trigger(id, hero, hero) follows the
  // hero; Trigger(id, hero, foe) follows nobody and keeps the foe as its target; with a `worldPos`
  // and no override, the target is dropped so that the place alone decides.
  Ref<Node> follow = stays ? options.followOverride : nullptr;
  if (stays && !follow && !options.worldPos && (!target || target == source)) follow = source;
  if (stays && !follow && options.worldPos) target = nullptr;
  return Trigger({.FxId = fxId,
                  .MoveType = options.moveType,
                  .Source = source,
                  .SourceJoint = kFeet,
                  .Target = target,
                  .TargetJoint = stays ? kFeet : 0,
                  .WorldPos = options.worldPos,
                  .DestPos = options.destPos,
                  .Follow = follow,
                  .FollowOffset = options.followOffset,
                  .SnapGround = options.snapGround,
                  .InheritFollowRotation = options.inheritFollowRotation,
                  .Looping = options.looping});
}

QelFxBundle* QelFxMgr::TriggerBundle(int32_t fxId, Ref<Node> source, int32_t sourceJoint, Ref<Node> target,
                                     int32_t targetJoint, int32_t idx, int32_t moveType) {
  return Trigger({.FxId = fxId,
                  .Idx = idx,
                  .MoveType = moveType,
                  .Source = source,
                  .SourceJoint = sourceJoint,
                  .Target = target,
                  .TargetJoint = targetJoint});
}

QelFxBundle* QelFxMgr::TriggerBundleAt(int32_t fxId, Ref<Node> source, int32_t sourceJoint, Vec3 targetPos, int32_t idx,
                                       int32_t moveType, float rotY, bool snapGround) {
  // The place is passed as the destination in any case, but as the starting place only when the
  // effect does not move.
  return Trigger({.FxId = fxId,
                  .Idx = idx,
                  .MoveType = moveType,
                  .Source = source,
                  .SourceJoint = sourceJoint,
                  .WorldPos = moveType == QelFxBundle::MoveNone ? std::optional(targetPos) : std::nullopt,
                  .DestPos = targetPos,
                  .SnapGround = snapGround,
                  .RotationY = rotY});
}

QelFxBundle* QelFxMgr::TriggerFile(std::string_view bundleFile, const QelFxBundle::Spawn& request) {
  // No row is read here, so `Visible` stays as the caller set it and a running duplicate is not
  // looked for.
  const Template* prefab = QelFxTable::LoadPrefab(bundleFile);
  return prefab ? Spawn(*prefab, request) : nullptr;
}

void QelFxMgr::TriggerWarp(Ref<Node> body, uint8_t nation) {
  if (body) TriggerBundle(QelFxIds::WarpForNation(nation), body, kFeet, body, kFeet);
}

void QelFxMgr::TriggerLevelUp(Ref<Node> body, uint8_t nation) {
  if (body) TriggerBundle(QelFxIds::LevelUpForNation(nation), body, kFeet, body, kFeet);
}

void QelFxMgr::TriggerRegen(Ref<Node> body, uint8_t nation) {
  if (body) TriggerBundle(QelFxIds::RegenForNation(nation), body, kFeet, body, kFeet);
}

void QelFxMgr::AdoptStandalone(QelFxBundle& bundle) {
  // Adopting twice changes nothing. Standalone bundles stay out of `_live`, so they do not count
  // towards MaxLive, are not evicted or pooled, and the Stop methods do not reach them.
  if (std::ranges::count(_standalone, Ref(bundle))) return;
  bundle.TriggerStandalone();
  _standalone.push_back(bundle);
}

const QelFxEffectRow* QelFxMgr::RowOf(int32_t fxId) {
  const QelFxEffectRow* row = QelFxTable::Find(fxId);
  // The insertion succeeds only the first time, so a missing id is logged once and not at each
  // trigger.
  if (!row && _reportedMissing.insert(fxId).second) LogWarning("[Fx] No effect has the id {}", fxId);
  return row;
}

QelFxBundle* QelFxMgr::FindLive(int32_t fxId, Ref<Node> target) const {
  for (const Ref<QelFxBundle>& bundle : _live)
    if (bundle && bundle->FxId == fxId && bundle->Target == target) return bundle.get();
  return nullptr;
}

QelFxBundle* QelFxMgr::Spawn(const Template& prefab, const QelFxBundle::Spawn& request) {
  // Tested before MakeRoom, so that a template known to be broken pushes nothing out.
  if (_pools[&prefab].broken) return nullptr;
  // Making room comes before Acquire: an evicted bundle of the same template lies in the pool by
  // then and can be taken at once.
  MakeRoom();
  QelFxBundle* bundle = Acquire(prefab);
  if (!bundle) return nullptr;
  Attach(*bundle, request);
  _live.push_back(bundle);
  return bundle;
}

void QelFxMgr::Attach(QelFxBundle& bundle, const QelFxBundle::Spawn& request) {
  bundle.node().SetActive(true);  // its last owner may have hidden it
  bundle.Trigger(request);
  // Read from the bundle after its Trigger. The local place, turn and scale are reset after the
  // change of parent, so that the object sits exactly on what it follows.
  if (!bundle.StickParent || !request.Follow) return;
  Node& object = bundle.node();
  object.SetParent(request.Follow.get());
  object.SetPos(Vec3(0));
  object.SetRot(QelFxMath::NoRotation);
  object.SetScale(Vec3(1));
}

// ---- The pools

// The bundle that is being ticked never gives way: what it starts on arrival would take over its object.
void QelFxMgr::MakeRoom() {
  if (_live.size() < MaxLive) return;
  // The list is oldest first, so this finds the oldest bundle that may go; an emptied reference is
  // taken as well, as it costs nothing.
  auto victim = std::ranges::find_if(_live, [this](const Ref<QelFxBundle>& bundle) {
    return !bundle || (bundle != _ticking && !IsProtected(*bundle));
  });
  if (victim == _live.end()) {
    if (_live.size() < kMostProtected) return;
    // The comparison adds 1 when the oldest is the one being ticked, so the second oldest goes
    // instead. The list holds at least 160 here, so there is a second.
    victim = _live.begin() + (_live.front() == _ticking);
  }
  // Copied first, because the erase makes the iterator invalid.
  const Ref<QelFxBundle> evicted = *victim;
  _live.erase(victim);
  if (evicted) Release(*evicted);
}

QelFxBundle* QelFxMgr::Acquire(const Template& prefab) {
  Pool& pool = _pools[&prefab];
  // Pooled bundles can be destroyed while they lie idle; their empty references are dropped until
  // a living one turns up.
  while (!pool.idle.empty()) {
    const Ref<QelFxBundle> idle = pool.idle.back();
    pool.idle.pop_back();
    if (idle) return idle.get();
  }
  if (!prefab.Source().Get<QelFxBundle>()) {
    LogWarning("[Fx] The template '{}' has no QelFxBundle on its root", prefab.Source().Name());
    // From now on Spawn refuses this template at once, so the warning comes only once.
    pool.broken = true;
    return nullptr;
  }
  QelFxBundle& bundle = *prefab.Make(&node()).Get<QelFxBundle>();
  // Release finds the way back to the right pool by this key.
  bundle.PoolKey = &prefab;
  KeepWhole(bundle.node());
  return &bundle;
}

void QelFxMgr::Release(QelFxBundle& bundle) {
  bundle.Stop(true);
  auto& idle = _pools[bundle.PoolKey].idle;
  if (idle.size() >= MaxPooledPerPrefab) return Destroy(bundle.node());
  // A worn bundle hangs below the node it followed, and would be destroyed along with it if it
  // stayed there.
  if (bundle.node().Parent() != &node()) bundle.node().SetParent(&node());
  idle.push_back(bundle);
}

// ---- Stopping

void QelFxMgr::Stop(Ref<Node> source, int32_t fxId, int32_t idx, bool immediately) {
  // This only asks the bundles to stop. They leave `_live` in a later tick, once their own Tick
  // gives false.
  for (const Ref<QelFxBundle>& bundle : _live)
    if (bundle && bundle->Source == source && bundle->Idx == idx && (fxId < 0 || bundle->FxId == fxId))
      bundle->Stop(immediately);
}

void QelFxMgr::Stop(int32_t fxId, Ref<Node> unit) {
  for (const Ref<QelFxBundle>& bundle : _live)
    if (bundle && bundle->FxId == fxId && (!unit || Concerns(*bundle, unit))) bundle->Stop();
}

void QelFxMgr::StopAllOf(Ref<Node> unit) {
  if (!unit) return;
  for (const Ref<QelFxBundle>& bundle : _live)
    if (bundle && Concerns(*bundle, unit)) bundle->Stop(true);
}

void QelFxMgr::StopAfter(int32_t fxId, Ref<Node> unit, float seconds) {
  const bool onAnybody = !unit;  // a unit that is gone by then must not come to mean that
  // A delay of 0 still waits 0.1 seconds.
  After(*this, std::max(seconds, 0.1f), [=, this] {
    if (unit || onAnybody) Stop(fxId, unit);
  });
}

void QelFxMgr::ReplayStickParticles() {
  for (const Ref<QelFxBundle>& bundle : _live)
    if (bundle && bundle->StickParent && bundle->Looping) bundle->ReplayParticles();
}

// ---- Each frame

void QelFxMgr::LateUpdate() { Tick(float(Clock::Delta())); }

void QelFxMgr::Tick(float dt) {
  TickStandalone(dt);
  std::erase(_live, nullptr);
  // Newest first, and from a copy, because arrivals and evictions change `_live` meanwhile. A
  // bundle started during this loop gets its first tick in the next frame.
  _due.assign(_live.rbegin(), _live.rend());
  for (const Ref<QelFxBundle>& bundle : _due) {
    _ticking = bundle;
    if (bundle) TickLive(*bundle, dt);
  }
  _ticking = nullptr;
}

void QelFxMgr::TickStandalone(float dt) {
  std::erase(_standalone, nullptr);
  // A standalone bundle that has ended is started again, so it repeats for as long as it is
  // running and near.
  for (const Ref<QelFxBundle>& bundle : _standalone)
    if (bundle->Running() && NearEnough(*bundle) && !bundle->Tick(dt)) bundle->TriggerStandalone();
}

void QelFxMgr::TickLive(QelFxBundle& bundle, float dt) {
  // A far bundle is skipped but keeps its place. One that is no longer alive goes on to Tick at
  // any distance, so that it can be released.
  if (bundle.IsAlive() && !NearEnough(bundle)) {
    // While resting it would not notice that its wearer is gone, so it is stopped from here.
    if (bundle.StickParent && !bundle.Follow) bundle.Stop(true);
    return;
  }
  // The bundle may be destroyed during its own tick. `_ticking` is then empty, and `bundle` must
  // not be touched any more.
  if (bundle.Tick(dt) || !_ticking) return;
  if (std::erase(_live, _ticking)) Release(bundle);  // else it was evicted earlier in this tick, and is released
}
