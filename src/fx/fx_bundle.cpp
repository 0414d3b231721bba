/*
 * Runs one effect from its start to its end. Trigger copies the spawn, works out start,
 * destination and direction and makes the parts ready; after that each Tick moves the bundle,
 * checks whether it has ended and drives its parts. The movers share Pos, Dir and DestPos: the
 * destination is found anew before a move, unless the effect belongs to a place, and MoveType
 * picks how Pos gets there. Stop lets the parts fade out, or kills them at once through Die.
 */
#include "fx/fx_bundle.h"

#include "engine/assets/fields.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "fx/fx_ground.h"
#include "fx/fx_math.h"
#include "fx/fx_mgr.h"
#include "fx/fx_part.h"

using namespace QelFxMath;

namespace {

constexpr float kLongestFade = 60;  // seconds
constexpr float kGravity = 9.8f;

// Shared by all bundles, so every Trigger gets a new number and a reused bundle can be told from
// its former run.
uint32_t lastSerial = 0;

Vec3 AlongGround(Vec3 v) { return {v.x, 0, v.z}; }

void EachPart(const QelFxBundle& bundle, auto use) {
  for (const Ref<QelFxPart>& part : bundle.parts)
    if (part) use(*part);
}

}  // namespace

void QelFxBundle::Fields(FieldList& f) {
  using B = QelFxBundle;
  f("life0", &B::life0)("velocity", &B::velocity)("dependScale", &B::dependScale)("isStatic", &B::isStatic);
  f("jointRotation", &B::jointRotation)("parts", &B::parts);
}

// Only a bundle that came from no pool and was not triggered yet is handed over as one that stands
// in a scene.
void QelFxBundle::Started() {
  if (!PoolKey && !IsAlive()) QelFxMgr::Ensure().AdoptStandalone(*this);
}

float QelFxBundle::Velocity() const { return velocity > 0 ? velocity : FlyingSpeedFallback; }

// With dependScale only TargetScale counts. Otherwise ScaleFx wins unless it is exactly 1, which
// lets ScaleFromGame through.
float QelFxBundle::FxScale() const {
  if (dependScale) return std::max(TargetScale, 0.f);
  return std::max(ScaleFx != 1 ? ScaleFx : ScaleFromGame, 0.f);
}

std::optional<Quat> QelFxBundle::TryJointRotation() {
  QelFxActor& actor = TargetJoint >= 0 && Target ? _target : _source;
  const Node* joint = actor.ResolveJoint(TargetJoint >= 0 ? TargetJoint : SourceJoint);
  return joint ? std::optional(joint->WorldRot()) : std::nullopt;
}

// 10 m at speed 20 take 0.5 s; 1 m would take 0.05 s and is raised to 0.12. The floor under the
// speed prevents a division by zero.
float QelFxBundle::FlightSeconds(Vec3 from, Vec3 to, float speed) {
  return std::max(glm::distance(from, to) / std::max(speed, 0.1f), 0.12f);
}

Vec3 QelFxBundle::Chest(Ref<Node> unit) { return unit ? unit->WorldPos() + Up * 1.05f : Vec3(0); }

// ---- Starting

void QelFxBundle::Trigger(const Spawn& spawn) {
  // Parts are bound once per bundle object, not once per run.
  if (!std::exchange(_bound, true)) EachPart(*this, [this](QelFxPart& part) { part.Bind(*this); });
  // Must come first: the start and the destination are read from the actors and the Follow that it
  // sets.
  TakeOver(spawn);
  const Vec3 start = StartOf(spawn);
  const Vec3 destination = DestinationOf(spawn, start);
  if (dependScale && Target && !SelfTargeted()) TargetScale = _target.DependScale();
  Dir = DirectionOf(destination - start);
  // With a source alone, the destination is a point ahead of it. That point only gives Dir, set
  // just before; the effect itself stays at its start.
  const bool staysAtStart = !IsFlying() && _region && !isStatic && !spawn.DestPos;
  DestPos = staysAtStart ? start : destination;
  Pos = IsFlying() ? start : DestPos;
  _origin = Pos;
  SnapToGround();
  State = QelFxBundleState::Live;
  if (!StickParent) {
    node().SetWorldPos(Pos);
    node().SetWorldRot(NoRotation);
    node().SetScale(Vec3(1));
  }
  RestartParts();
  // Written on every start, also without a filter, so a reused bundle does not keep the types
  // hidden by its last run.
  EachPart(*this, [&](QelFxPart& part) { part.TypeHidden = spawn.Visible && !(*spawn.Visible)[size_t(part.Type())]; });
}

void QelFxBundle::TakeOver(const Spawn& spawn) {
  Serial = int32_t(++lastSerial);
  FxId = spawn.FxId;
  Idx = spawn.Idx;
  MoveType = spawn.MoveType;
  Source = spawn.Source;
  SourceJoint = spawn.SourceJoint;
  Target = spawn.Target;
  TargetJoint = spawn.TargetJoint;
  // A flight never follows a node, so its destination comes from the target or from DestPos.
  Follow = IsFlying() ? nullptr : spawn.Follow;
  Looping = spawn.Looping;
  StickParent = spawn.StickParent;
  PinLive = spawn.PinLive;
  RotationAngleY = spawn.RotationY;
  _followOffset = spawn.FollowOffset;
  _snapGround = spawn.SnapGround;
  _inheritFollowRotation = spawn.InheritFollowRotation;
  _followDir3D = spawn.FollowDir3D;

  _source.Bind(Source);
  _target.Bind(Target);
  // Remembered so that AnchorLost can tell an anchor that has gone from one that was never given.
  _hadFollow = bool(Follow);
  _hadTarget = bool(Target);
  _region = spawn.DestPos || isStatic || (!Follow && !Target);

  // From here on, what an earlier run or its caller left behind is cleared.
  RotationAngle.reset();
  ScaleOverride.reset();
  OnArrived = nullptr;
  ScaleFx = ScaleFromGame = TargetScale = 1;
  // NAN equals no coordinate, so the first SnapToGround of a run has to probe.
  _ground = Vec3(NAN);
  _curveTime = 0;
  _curvePrev = Vec3(0);
}

Vec3 QelFxBundle::StartOf(const Spawn& spawn) {
  if (spawn.WorldPos) return *spawn.WorldPos;
  if (Follow) return Follow->ToWorld(_followOffset);
  if (Source) return SourceJoint < 0 ? _source.Feet() : _source.JointPos(SourceJoint);
  return Target ? _target.Feet() : node().WorldPos();
}

Vec3 QelFxBundle::DestinationOf(const Spawn& spawn, Vec3 start) {
  if (spawn.DestPos) return *spawn.DestPos;
  if (Follow) return start;
  if (Target && !SelfTargeted()) return _target.JointPos(TargetJoint);
  return Source ? _source.Feet() + _source.FlatForward() : start;
}

// Below a millimetre the way has no usable direction, so the facing of the source or of the
// followed node stands in.
Vec3 QelFxBundle::DirectionOf(Vec3 way) const {
  if (glm::length(way) > 0.001f) return glm::normalize(way);
  if (Source) return _source.FlatForward();
  return Follow ? Flat(Follow->Forward()) : Forward;
}

void QelFxBundle::TriggerStandalone() {
  const Vec3 here = node().WorldPos();
  const Vec3 facing = Standalone ? Dir : Flat(node().Forward());  // a trigger takes the object's own rotation away
  Standalone = true;
  Trigger({.MoveType = MoveNone,
           .SourceJoint = QelFxActor::JointFeet,
           .TargetJoint = QelFxActor::JointFeet,
           .WorldPos = here,
           .DestPos = here,
           .Looping = true});
  // Start and destination were the same point and there was no source, so Trigger has set Dir to
  // plain forward.
  Dir = facing;
}

// Serves both a new start and the next round of a loop. Tick begins each part once Life reaches
// its startTime.
void QelFxBundle::RestartParts() {
  Life = 0;
  EachPart(*this, [](QelFxPart& part) {
    part.Init();
    part.state = QelFxPartState::Ready;
  });
}

// ---- Living and ending

bool QelFxBundle::Tick(float dt) {
  if (!IsAlive()) return false;
  Life += dt;
  if (SelfTargeted()) {
    ScaleFromGame = Source->WorldScale().y;
    if (dependScale) TargetScale = ScaleFromGame;
  }
  Advance(dt);
  // Advance may already have ended the bundle, so it is asked again whether it lives. A loop that
  // restarts here ticks its parts only from the next call on.
  if (IsAlive() && HasEnded()) {
    if (Looping && State == QelFxBundleState::Live) {
      RestartParts();
      return true;
    }
    Die();
  }
  if (!IsAlive()) return false;
  if (!StickParent) node().SetWorldPos(Pos);
  EachPart(*this, [&](QelFxPart& part) {
    if (part.IsReady() && part.startTime <= Life) part.Begin();
    part.Tick(dt);
  });
  return true;
}

// A bundle without parts counts as ended at once. Otherwise life0 sets the limit, and with life0
// at 0 only a dying bundle is cut off, when Life passes kLongestFade.
bool QelFxBundle::HasEnded() const {
  if (std::ranges::all_of(parts, [](const Ref<QelFxPart>& part) { return !part || part->IsDeadState(); })) return true;
  return life0 != 0 ? life0 < Life : State == QelFxBundleState::Dying && Life > kLongestFade;
}

// If there was something to follow, only its loss counts, and losing the target does not matter.
bool QelFxBundle::AnchorLost() const {
  if (_region) return false;
  return _hadFollow ? !Follow : _hadTarget && !Target;
}

void QelFxBundle::Stop(bool immediately) {
  if (!IsAlive()) return;
  // Otherwise Tick could not let it end for good.
  Looping = false;
  State = QelFxBundleState::Dying;
  if (immediately) return Die();
  EachPart(*this, [](QelFxPart& part) {
    if (!part.IsDeadState()) part.Stop();  // what is over must not show again to fade out
  });
}

void QelFxBundle::Die() {
  State = QelFxBundleState::Dead;
  EachPart(*this, [](QelFxPart& part) { part.Kill(); });
  OnArrived = nullptr;
}

// ---- Moving

void QelFxBundle::Advance(float dt) {
  // The scene moves this one: its node sets Pos, not the other way round.
  if (Standalone) {
    Pos = DestPos = node().WorldPos();
    return;
  }
  if (State != QelFxBundleState::Live) return;
  // A stuck bundle is carried by its parent, so Pos is only read back. When its Follow has gone it
  // ends at once, while a loose one that lost its anchor fades out.
  if (StickParent && Follow)
    Pos = node().WorldPos();
  else if (StickParent || AnchorLost())
    Stop(StickParent);
  else
    Move(dt);
}

void QelFxBundle::Move(float dt) {
  if (!_region) DestPos = TrackedDestination();
  switch (MoveType) {
    case MoveNone: return StayAtDestination();
    case MoveFixed:
    case MoveSlow:
    case MoveSanta: return StepFlight(dt, false);
    case MoveFlex:
    case MoveFlexRatio: return StepFlight(dt, !_region);
    case MoveCurve: return StepArc(dt);
    default:
      if (IsDamageSlot()) TakeDamageSlot();
  }
}

Vec3 QelFxBundle::TrackedDestination() {
  if (Follow) return Follow->ToWorld(_followOffset);
  if (!Target) return DestPos;
  // Slots aimed at the feet are lifted by the target's height, so they appear above its head.
  const bool overHead = IsDamageSlot() && TargetJoint == QelFxActor::JointFeet;
  return _target.JointPos(TargetJoint) + Up * (overHead ? _target.Height() : 0);
}

void QelFxBundle::StayAtDestination() {
  Pos = DestPos;
  if (Follow && _followDir3D)
    Dir = Follow->Forward();
  else if (Follow && _inheritFollowRotation)
    Dir = Flat(Follow->Forward());
  else if (!Follow && SelfTargeted())
    Dir = _source.FlatForward();
  else
    Dir = Flat(Dir);
  SnapToGround();
}

void QelFxBundle::StepFlight(float dt, bool homing) {
  const Vec3 way = DestPos - Pos;
  if (homing && SquaredLength(way) > 1e-8f) Dir = Normalized(way);
  const float step = Velocity() * dt;
  // Arrives within one step or ArriveEpsilon, whichever is longer: at speed 20 and a dt of 0.02
  // that is 0.4 m. The dot product ends a flight that has passed its destination.
  if (glm::length(way) <= std::max(step, ArriveEpsilon) || glm::dot(way, Dir) <= 0) {
    Pos = DestPos;
    return Arrive();
  }
  Pos += Dir * step;
  // Too far along the ground from its origin, the flight ends without calling OnArrived.
  if (SquaredLength(AlongGround(Pos - _origin)) > MaxFlightXZ * MaxFlightXZ) Stop(true);
}

// Thrown at 45 degrees, just fast enough to come down at the destination.
void QelFxBundle::StepArc(float dt) {
  _curveTime += dt;
  const Vec3 way = AlongGround(DestPos - _origin);
  const float distance = glm::length(way);
  const bool onTheSpot = !(distance > 0.001f);
  const Vec3 heading = onTheSpot ? Flat(Dir) : way / distance;
  // A 45 degree throw reaches speed² / gravity. For 10 m that gives about 9.9 m/s, 7 of it along
  // the ground, so it lands after about 1.43 s.
  const float speed = std::sqrt(std::max(distance, 0.01f) * kGravity);
  const float ahead = speed * glm::one_over_root_two<float>() * _curveTime;
  const Vec3 offset = heading * ahead + Up * (ahead - kGravity / 2 * _curveTime * _curveTime);
  // Adding only the change since the last step keeps the height at which Pos started, which
  // _origin may lack after a snap to the ground.
  Pos += offset - std::exchange(_curvePrev, offset);
  if (onTheSpot ? offset.y < 0 : glm::dot(heading, DestPos - Pos) <= 0) Arrive();
}

void QelFxBundle::TakeDamageSlot() {
  constexpr float kSlotWidth = 0.26f;
  const Camera* camera = QelFxActor::Camera();
  const Vec3 back = camera ? Flat(-camera->node().Forward()) : -Forward;
  Dir = {back.z, 0, -back.x};  // the viewer's left
  // MoveDamage5 is the middle; MoveDamage1 lies 4 * 0.26 = 1.04 m to the left and MoveDamage9 as
  // far to the right.
  Pos = DestPos + Dir * (float(MoveDamage5 - MoveType) * kSlotWidth);
}

void QelFxBundle::Arrive() {
  const int32_t flight = Serial;
  // Taken out before the call, because a callback that triggers this bundle again resets
  // OnArrived.
  if (const auto arrived = std::exchange(OnArrived, nullptr)) arrived();
  if (Serial == flight) Stop(true);  // the callback may have started this very bundle again
}

void QelFxBundle::SnapToGround() {
  if (!_snapGround) return;
  // Probes again only when x or z has changed, so an effect that stands still costs one ray query
  // or two, not one per tick.
  if (Pos.x != _ground.x || Pos.z != _ground.z) _ground = {Pos.x, QelFxGround::HeightAt(Pos.x, Pos.z, Pos.y), Pos.z};
  Pos.y = _ground.y;
}

// ---- Changes from outside

void QelFxBundle::Place(Vec3 pos) {
  Pos = DestPos = pos;
  // From now on the destination is no longer tracked and a lost anchor no longer ends the effect.
  _region = true;
  _hadFollow = _hadTarget = false;
}

void QelFxBundle::SetScale(Vec3 scale) {
  ScaleOverride = scale;
  TargetScale = scale.y;
}

void QelFxBundle::SeatHaloOnMesh() {
  constexpr float kHighestAboveMesh = 0.75f;
  // Without a mesh this stays infinite, so no part is moved. With the lowest mesh at 0.1, a part
  // at 0.9 comes down and one at 0.8 stays.
  float lowest = INFINITY;
  EachPart(*this, [&](QelFxPart& part) {
    if (part.Type() == QelFxPartType::Mesh) lowest = std::min(lowest, part.pos.y);
  });
  EachPart(*this, [&](QelFxPart& part) {
    if (part.Type() != QelFxPartType::Mesh && part.pos.y > lowest + kHighestAboveMesh) part.MatchHeight(lowest);
  });
}

void QelFxBundle::ReplayParticles() {
  node().Each<ParticleSystem>([](ParticleSystem& emitter) {
    emitter.Clear();
    emitter.Play();
  });
}
