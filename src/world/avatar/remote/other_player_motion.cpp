/*
 * Carries another player's body toward the place the server last reported and keeps its animation
 * in step. MoveTo stores a ground-snapped target, a speed and a heading, and TickMotion then walks
 * the node there frame by frame, measures how fast it really moved and hands that to the animation
 * driver. TickAnim advances the driver separately, at a throttled rate. Attacks and stance changes
 * use the same driver, which EnsureAnimDriver fetches on first need; until then the ticks move the
 * body without animating it.
 */
#include "engine/base/clock.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "model/zones/zone_catalog.h"
#include "skills/polymorph_view.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/blink_fx.h"
#include "world/avatar/remote/other_player.h"
#include "world/units/character_ground_snap.h"
#include "world/units/remote_player_state.h"
#include "world/world_bootstrap.h"

namespace {

constexpr float kDefaultSpeed = 3.5f;
constexpr float kArrivedWithin = 0.2f;
constexpr float kMostLag = 6;  // metres that a runner is behind his server's word
constexpr float kEasing = 10;  // of turning and of the measured speed, for each second
constexpr float kRunsAtServerSpeed = 4.5f, kRunsAtMeasuredSpeed = 4.2f;
constexpr float kCombatStanceSeconds = 6;
constexpr double kMeasureFeetEverySeconds = 0.75;
constexpr int kStanceEveryFrames = 32, kResnapEveryFrames = 64;  // of a standing body

enum StateChange : uint8_t { kStance = 1, kBlink = 3, kEmote = 4, kPartyLeader = 6, kInvisibility = 7 };

Vec2 Planar(Vec3 point) { return {point.x, point.z}; }

// Planar y is world z, so 0 degrees looks along +z and {1, 0} gives 90. For {-1, 0} atan2 gives
// -90, which mod turns into 270.
float Heading(Vec2 direction) { return glm::mod(glm::degrees(std::atan2(direction.x, direction.y)), 360.f); }

}  // namespace

QelPlayerAnimDriver& QelOtherPlayer::EnsureAnimDriver() {
  if (!_anim) _anim = node().Need<QelPlayerAnimDriver>();
  // Runs on every call, so a changed AvatarId reaches the driver before it is used.
  _anim->EnsureSet(QelZoneCatalog::AnimSetForAvatar(AvatarId));
  return *_anim;
}

// ---- Moving

void QelOtherPlayer::MoveTo(Vec3 serverPosition, float speed) {
  // A NaN or infinite target would spread into the node's position, so the report is dropped
  // before any field changes.
  if (!std::isfinite(serverPosition.x) || !std::isfinite(serverPosition.z)) return;
  if (_anim && _anim->IsSitting()) _anim->TakeStance(false);
  _authoredY = serverPosition.y;
  _targetPos = {serverPosition.x, 0, serverPosition.z};
  QelCharacterGroundSnap::SnapAuthoredPosition(_targetPos, _authoredY);
  _hasTarget = true;
  // NaN fails the first comparison. It, infinity and speeds up to 0.05 become 3.5, so the body
  // still gets to its target.
  _moveSpeed = speed > 0.05f && std::isfinite(speed) ? speed : kDefaultSpeed;
  const Vec2 ahead = Planar(_targetPos - node().WorldPos());
  // Closer than 0.1 m (0.01 squared) the old heading stays. The turn is only stored here;
  // StepTowardTarget eases the body into it.
  if (glm::dot(ahead, ahead) > 0.01f) _yaw = Heading(ahead);
}

void QelOtherPlayer::SetYaw(float degrees) {
  if (!std::isfinite(degrees)) return;
  _yaw = degrees;
  node().SetWorldRot(Yaw(degrees));
}

void QelOtherPlayer::FaceToward(Vec3 point) {
  const Vec2 ahead = Planar(point - node().WorldPos());
  if (glm::dot(ahead, ahead) > 0.001f) SetYaw(Heading(ahead));
}

void QelOtherPlayer::ResnapGround() {
  const Vec3 place = node().WorldPos();
  QelCharacterGroundSnap::PlaceOnGround(node(), place.x, place.z, _authoredY);
}

void QelOtherPlayer::StepTowardTarget(float dt) {
  using namespace QelCharacterGroundSnap;
  const Vec3 before = node().WorldPos();
  const Vec2 ahead = Planar(_targetPos - before);
  const float distance = glm::length(ahead);
  const float step = _moveSpeed * dt;
  // Lands on the target instead of passing it: at 3.5 m/s and dt 0.1 the step is 0.35, so 0.3 m is
  // covered whole. This branch also keeps a zero distance out of the division.
  const Vec2 next = distance <= step ? Planar(_targetPos) : Planar(before) + ahead * (step / distance);

  if (Clock::Game() >= _measureFeetAt) {
    _measureFeetAt = Clock::Game() + kMeasureFeetEverySeconds;
    _pivotAboveFeet = before.y - VisualFeetY(node());
  }
  const float ground = ResolveSurfaceY(next.x, next.y, EffectiveFloorHint(_authoredY));
  // The feet are smoothed toward the ground, not the pivot: the offset comes off the old height
  // and goes back on the result.
  node().SetWorldPos({next.x, _pivotAboveFeet + SmoothToward(before.y - _pivotAboveFeet, ground), next.y});
  node().SetWorldRot(glm::slerp(node().WorldRot(), Yaw(_yaw), std::min(dt * kEasing, 1.f)));
  // The distance was taken before the step, so the difference is what is left to walk.
  if (distance - step >= kArrivedWithin) return;
  _hasTarget = false;
  ResnapGround();
}

void QelOtherPlayer::TickMotion(float dt, int frameCount) {
  if (_hasTarget) {
    StepTowardTarget(dt);
  } else if (_planarSpeed <= 0.001f) {
    // Adding ServerId spreads the upkeep of standing bodies over different frames: id 5 gets its
    // stance update on frame 27, id 6 on frame 26.
    const int phase = frameCount + ServerId;
    if (_anim && phase % kStanceEveryFrames == 0) _anim->UpdateLocomotion(0, false);
    if (phase % kResnapEveryFrames == 0) ResnapGround();
    return;
  }

  const Vec3 now = node().WorldPos();
  const float measured = glm::length(Planar(now - std::exchange(_lastPos, now))) / std::max(dt, 0.0001f);
  // Exponential easing behaves alike at different frame rates; a dt of 0.1 closes 1 - 1/e, about
  // 63%, of the gap.
  _planarSpeed = glm::mix(_planarSpeed, measured, std::clamp(1 - std::exp(-kEasing * dt), 0.f, 1.f));
  // Easing only approaches zero. The cut-off lets the standing branch above take over.
  if (!_hasTarget && _planarSpeed < 0.02f) _planarSpeed = 0;
  if (!_anim) return;
  const float coasting = _planarSpeed > 0.35f ? _planarSpeed : 0;
  // With a target the driver gets at least the server's speed, so the legs don't wait for the
  // measured speed to rise.
  _anim->UpdateLocomotion(_hasTarget ? std::max(_planarSpeed, _moveSpeed) : coasting,
                          _moveSpeed >= kRunsAtServerSpeed || _planarSpeed >= kRunsAtMeasuredSpeed);
}

void QelOtherPlayer::TickAnim(int frameCount, float dt) {
  if (!_anim) return;
  _anim->RetryBind();
  const int frames = _throttle.FramesDue(frameCount, QelPlayerAnimDriver::IsLocomotion(_anim->CurrentState()));
  // Skipped frames are made up for: three due frames at 0.016 advance the clip by 0.048.
  if (frames > 0) _anim->Advance(dt * float(frames));
}

// Where it is seen, unless that is far from where the server has it.
void QelOtherPlayer::Halt() {
  _planarSpeed = 0;
  const float lag = glm::length(Planar(node().WorldPos() - _targetPos));
  // Without a target _targetPos may be long out of date, so the body is then not moved to it.
  if (std::exchange(_hasTarget, false) && lag > kMostLag) node().SetWorldPos(_targetPos);
  ResnapGround();
}

// ---- Acting

Vec3 QelOtherPlayer::ResolveAttackLook(int16_t targetId) const {
  const Node* own = QelWorldBootstrap::OwnBody();
  if (own && targetId == QelPlayerState::Current().SocketId) return own->WorldPos();
  if (const QelTargetable* unit = QelTargetable::FindByServerId(targetId)) return unit->node().WorldPos();
  // An unknown target yields a point straight ahead, so FaceToward keeps the present heading.
  return node().WorldPos() + node().Forward();
}

void QelOtherPlayer::PlayAttack(int16_t targetId) {
  QelPlayerAnimDriver& driver = EnsureAnimDriver();
  FaceToward(ResolveAttackLook(targetId));
  driver.PlayAttack(driver.NextAttackState(), 1, false);
  driver.HoldRemoteCombat(kCombatStanceSeconds);
}

void QelOtherPlayer::ApplyStateChange(uint8_t type, uint32_t buff) {
  // Only the low byte counts: 0x102 is read as 2.
  const auto value = uint8_t(buff);
  switch (type) {
    case kBlink: return QelBlinkFx::Apply(node(), value);
    case kInvisibility: return SetInvisibility(value);
    case kStance: return ChangeStance(value);
    case kEmote: return EnsureAnimDriver().PlayEmote(value);
    case kPartyLeader: PartyLeader = value != 0; return RefreshNameplate();
  }
}

void QelOtherPlayer::SetDead(bool dead) {
  // The exchange stores the new state and compares the old one, so a repeated report doesn't clear
  // the health again.
  if (!_targetable || std::exchange(_targetable->IsDead, dead) == dead) return;
  if (!dead) _targetable->Hp = _targetable->HpMax = 0;  // until the server tells those of its new life
  if (const auto disguise = node().Get<QelPolymorphView>(); disguise && dead) disguise->Expire();
}

void QelOtherPlayer::ChangeStance(uint8_t stance) {
  const bool dies = stance == QelRemotePlayerState::StanceDead, sits = stance == QelRemotePlayerState::StanceSitting;
  if (!dies && !sits && stance != QelRemotePlayerState::StanceStanding) return;
  QelPlayerAnimDriver& driver = EnsureAnimDriver();
  // Sitting and standing both pass false here, so either one also revives a dead player.
  SetDead(dies);
  if (dies) {
    Halt();
    driver.PlayDeath();
  } else if (sits && !driver.IsDead()) {
    driver.PlaySitDown();
  } else if (driver.IsSitting()) {
    driver.PlayStandUp();
  } else {
    driver.TakeStance(sits);
  }
}

bool QelOtherPlayer::DeathSettled() const { return _anim && _anim->DeathSettled(); }
