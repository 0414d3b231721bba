/*
 * Moves the own character. Once Bind has fetched the components, Update turns the intents (stick,
 * keys, quest target, enemy target) into one level direction through MoveVector, steps along it in
 * MoveOpenQelStyle, and reports the way really covered to the animation and the network. Ground
 * probes choose the height of a step, while the CharacterController stops it at obstacles.
 * _grounded and _verticalVel link the parts: a step or a snap sets them, and Fall runs in frames
 * where no ground holds him. For a dead character StayDead takes the place of all this.
 */
#include "world/units/local_player.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/physics/character_controller.h"
#include "engine/platform/input.h"
#include "engine/ui/pointer.h"
#include "fx/fx_mgr.h"
#include "model/units/player_state.h"
#include "model/zones/physics_layers.h"
#include "skills/skill_use.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/npc/npc_world.h"
#include "world/ports.h"
#include "world/quest_goto.h"
#include "world/units/buff_runtime.h"
#include "world/units/character_ground_snap.h"
#include "world/units/combat_controller.h"
#include "world/units/combat_sync.h"
#include "world/units/gameplay_camera.h"
#include "world/units/ground_probe.h"
#include "world/units/loot_controller.h"
#include "world/units/select_target_marker.h"
#include "world/world_bootstrap.h"

using QelCharacterGroundSnap::SmoothToward;

namespace {

constexpr float kHeight = 1.8f;
constexpr float kDeadZoneSquared = 0.01f;
constexpr float kGravity = -28;
constexpr float kProbeLift = 1.25f;  // a look for the ground starts this far above the highest that it could be
constexpr float kStepUp = 0.08f;     // a rise above this is taken at once

Vec3 Flat(Vec3 v) { return {v.x, 0, v.z}; }
float Squared(auto v) { return glm::dot(v, v); }

// The direction to a target, which is dropped on arrival.
Vec3 Toward(std::optional<Vec3>& target, Vec3 from, float reach) {
  const Vec3 way = Flat(*target - from);
  // A target at NaN or infinity is dropped as well, since normalizing the way to it would spoil
  // the position. A zero vector tells the caller that there is nothing left to walk to.
  if (Squared(way) > reach * reach && std::isfinite(Squared(way))) return glm::normalize(way);
  target.reset();
  return Vec3(0);
}

// They write into the field that has the focus. Nothing else rests meanwhile: not the stick, nor a way that goes on by
// itself.
Vec2 KeyAxes() { return ui::Typing() ? Vec2(0) : Input::MoveAxes(); }

bool IsLedge(Vec3 at) {
  if (QelGroundProbe::HasHorizontalSupportAt(at.x, at.z, at.y, QelGroundProbe::RimRadius)) return false;
  const auto floor = QelGroundProbe::TryGetWalkHeight(at.x, at.z, at.y);
  return floor && *floor < at.y - 0.55f;
}

}  // namespace

QelLocalPlayer* QelLocalPlayer::Find() {
  const Node* body = QelWorldBootstrap::OwnBody();
  return body ? body->Get<QelLocalPlayer>().get() : nullptr;
}

void QelLocalPlayer::Bind(Camera* camera, std::string_view animSetId) {
  _camera = camera;
  _controller = node().Need<CharacterController>();
  _controller->height = kHeight;
  _controller->radius = walkRadius;
  _controller->center = {0, kHeight / 2, 0};
  _controller->skinWidth = skin;
  _controller->stepOffset = 0.4f;
  // maxInclineDot is the least Y of a walkable normal; 0.5 would give 60 degrees. The clamp keeps
  // acos within its domain.
  _controller->slopeLimit = glm::degrees(std::acos(std::clamp(maxInclineDot, 0.05f, 1.f)));
  _controller->stoppedBy = QelPhysicsLayers::StopsPawn;
  _controller->Reshaped();

  _anim = node().Need<QelPlayerAnimDriver>();
  _anim->ApplyGameplayController(animSetId);
  _gameCam = node().Need<QelGameplayCamera>();
  _gameCam->Bind(camera, &node(), YawDegrees());

  _combat = node().Need<QelCombatController>();
  _combat->Bind(*this, Anim(), camera);
  QelSelectTargetMarker::Ensure(this);
  node().Need<QelSkillUse>().Bind(*this, Anim());
  QelBuffRuntime::Ensure().Bind(*this);
  _combatSync = node().Need<QelCombatSync>();
  _combatSync->Bind(Anim());
  _loot = node().Need<QelLootController>();

  QelNpcWorld::Ensure();
  QelFxMgr::Ensure();
  _running = true;
  node().SetLayerBelow(QelPhysicsLayers::Pawn);
}

QelPlayerAnimDriver* QelLocalPlayer::Anim() const { return _anim.get(); }
QelGameplayCamera* QelLocalPlayer::GameCamera() const { return _gameCam.get(); }
QelCombatController* QelLocalPlayer::Combat() const { return _combat.get(); }
QelCombatSync* QelLocalPlayer::CombatSync() const { return _combatSync.get(); }
QelLootController* QelLocalPlayer::Loot() const { return _loot.get(); }
bool QelLocalPlayer::IsSitting() const { return _anim && _anim->IsSitting(); }
float QelLocalPlayer::YawDegrees() const { return ToEuler(node().WorldRot()).y; }

// ---- Buttons

void QelLocalPlayer::CycleCamera() {
  if (_gameCam) _gameCam->CycleViewPoint();
}

bool QelLocalPlayer::SelectNearestEnemy() { return _combat && _combat->SelectNearestEnemy(); }
bool QelLocalPlayer::SelectNextEnemy() { return _combat && _combat->SelectNextEnemy(); }
bool QelLocalPlayer::SelectNearestPlayer() { return _combat && _combat->SelectNearestPlayer(); }

bool QelLocalPlayer::ToggleAttack() {
  return !QelPlayerState::Current().IsDead && _combat && _combat->ToggleContinuousAttack();
}

void QelLocalPlayer::StopAttack() {
  if (_combat) _combat->StopAttack();
}

bool QelLocalPlayer::ToggleRunWalk() {
  _running = !_running;
  LogInfo("[Cmd] {} mode", _running ? "Run" : "Walk");
  return _running;
}

// ---- Each frame

void QelLocalPlayer::Update() {
  if (!_camera || !_controller) return;
  if (_anim) _anim->RetryBind();
  if (QelPlayerState::Current().IsDead) return StayDead();

  if (!ui::Typing()) ReadTurboKey();
  // Before MoveVector, which would throw the input away while CastMoveLocked is set; this way the
  // step can start in the same frame. WantsToMove looks at stick and keys, so a quest target by
  // itself doesn't break off a cast.
  if (auto skills = node().Get<QelSkillUse>(); skills && WantsToMove() && skills->CancelForMove())
    CastMoveLocked = AttackMoveAllowed = false;

  const float seconds = float(Clock::Delta());
  const Vec3 move = MoveVector();
  const float speed = Speed();
  Vec3 moved(0);
  if (Squared(move) <= 0.001f) {
    SnapToSurface(false);
  } else if (FreeToMove()) {
    // Counts walking time alone, without the frames in which an action holds him;
    // SteerToQuestTarget gives it to _wayRound as its clock.
    _secondsOnFoot += seconds;
    // With turnSpeed 10 and a frame of 0.02 s he turns a fifth of the remaining angle; the cap
    // stops a long frame from overshooting.
    node().SetWorldRot(glm::slerp(node().WorldRot(), LookRotation(move), std::min(turnSpeed * seconds, 1.f)));
    moved = MoveOpenQelStyle(glm::normalize(move), seconds * speed);
  }
  // After the step, so that one over an edge begins to fall in the same frame.
  if (!_grounded) Fall(seconds);

  // From the way covered, so pushing against a wall counts as standing. The lower bound avoids a
  // division by zero.
  const float planarSpeed = glm::length(moved) / std::max(seconds, 0.0001f);
  if (_anim) _anim->UpdateLocomotion(planarSpeed, _running);
  SyncMoveNet(planarSpeed > 0.05f, speed);
  SyncRotateNet();
}

void QelLocalPlayer::StayDead() {
  ClearMoveInput();
  EndJourney();
  StopAttack();
  SnapToSurface(false);
}

void QelLocalPlayer::ReadTurboKey() {
  if (!Input::Pressed(Key::G) || !IsLocalGm()) return;
  _gmTurbo = !_gmTurbo;
  LogInfo("[Cmd] GM speed {}", _gmTurbo ? "on" : "off");
}

// ---- Where it wants to go

bool QelLocalPlayer::WantsToMove() const { return Squared(_touchMove) > kDeadZoneSquared || KeyAxes() != Vec2(0); }

// Whatever else moves him would turn him round again.
void QelLocalPlayer::BeginJourney(Vec3 point, float reach) {
  // EndJourney clears the quest target, so the new one has to be set last.
  EndJourney();
  StopAttack();
  EndHunt();
  SetQuestMoveTarget(point, reach);
}

void QelLocalPlayer::EndJourney() {
  ClearQuestMoveTarget();
  if (auto* travel = QelQuestGoto::Instance()) travel->Cancel();
}

void QelLocalPlayer::SetQuestMoveTarget(Vec3 point, float reach) {
  constexpr float kFarthestWalk = 10;  // of a unit, until the way to it is set anew
  // A target that drifts, say 3 units with a walking NPC, keeps the detour under way; a jump of
  // more than 10 counts as a new way and starts afresh.
  if (!_questMoveTarget || glm::distance(*_questMoveTarget, point) > kFarthestWalk) _wayRound = {};
  _questMoveTarget = point;
  _questMoveReach = reach;
  _combatMoveTarget.reset();
}

void QelLocalPlayer::SetCombatMoveTarget(Vec3 point) {
  _combatMoveTarget = point;
  _questMoveTarget.reset();
}

void QelLocalPlayer::ClearMoveInput() {
  _touchMove = Vec2(0);
  _questMoveTarget.reset();
  _combatMoveTarget.reset();
}

Vec3 QelLocalPlayer::MoveVector() {
  if (CastMoveLocked || MerchantBlocksMove()) {
    ClearMoveInput();
    // The flag falls right after, so a lock that lasts many frames sends one stop.
    if (CastMoveLocked && _wasMoving) SendMoveStop();
    _wasMoving = false;
    return Vec3(0);
  }
  if (!IsSitting()) return SteeredVector();
  // A target makes him stand up, but the walk waits until he does; stick and keys alone leave him
  // sitting.
  if (_questMoveTarget || _combatMoveTarget) EnsureStanding();
  return Vec3(0);
}

// The player's own hand wins over quest travel, and that over the way to an enemy.
Vec3 QelLocalPlayer::SteeredVector() {
  Vec2 manual = KeyAxes();
  if (Squared(_touchMove) > kDeadZoneSquared) manual += _touchMove;
  if (Squared(manual) > kDeadZoneSquared) {
    _combatMoveTarget.reset();
    if (_questMoveTarget) EndJourney();
    if (Squared(manual) > 1) manual = glm::normalize(manual);
    // Relative to the camera: forward is where it looks, not where he faces.
    return Yaw(_gameCam ? _gameCam->Yaw() : YawDegrees()) * Vec3(manual.x, 0, manual.y);
  }
  if (_questMoveTarget) return SteerToQuestTarget();
  if (_combatMoveTarget) return Toward(_combatMoveTarget, node().WorldPos(), 0.6f);
  return Vec3(0);
}

Vec3 QelLocalPlayer::SteerToQuestTarget() {
  const Vec3 here = node().WorldPos();
  // Called for its side effect too: on arrival it drops the target, which is dereferenced below.
  if (Toward(_questMoveTarget, here, _questMoveReach) == Vec3(0)) return Vec3(0);
  const auto isFree = [&](Vec3 dir) { return !QelGroundProbe::HitsWall(here, kHeight, walkRadius, dir, 0.55f); };
  return _wayRound.Next(Flat(here), Flat(*_questMoveTarget), isFree, _secondsOnFoot);
}

// An action holds the character in place, unless it may be walked out of or movement ends it.
bool QelLocalPlayer::FreeToMove() { return !_anim || AttackMoveAllowed || _anim->EndActionForMovement(); }

// ---- How fast

float QelLocalPlayer::Speed() {
  // The buff ends here, when the speed is next asked for; a _moveBuffUntil of 0 means no end time.
  if (_moveBuffUntil > 0 && Clock::Real() >= _moveBuffUntil) ClearMoveSpeedBuff();
  const auto* buffs = QelBuffRuntime::Instance();
  // QelBuffRuntime's multiplier replaces the own one where it exists; the two aren't multiplied.
  return (Turbo() ? GmTurboMul : 1) * (buffs ? buffs->MoveSpeedMul() : _moveBuffMul) *
         (_running ? runSpeed : walkSpeed);
}

void QelLocalPlayer::SetMoveBuffMultiplier(float multiplier) {
  _moveBuffMul = multiplier < 0.1f ? 1 : multiplier;
  if (multiplier <= 1.01f) _moveBuffUntil = 0;
}

void QelLocalPlayer::ClearMoveSpeedBuff() { SetMoveBuffMultiplier(1); }

void QelLocalPlayer::ApplyMoveSpeedBuff(float percent, float durationSec) {
  SetMoveBuffMultiplier(percent / 100);
  // Set after SetMoveBuffMultiplier, which zeroes it for 1.01 and less: a slowdown to 50 percent
  // would otherwise lose its end time.
  _moveBuffUntil = durationSec > 0.05f ? Clock::Real() + durationSec : 0;
  LogInfo("[Move] Speed buff {}% for {:.1f}s", percent, durationSec);
}

// ---- Over the ground. The moves give the level way that the character has come.

Vec3 QelLocalPlayer::MoveOpenQelStyle(Vec3 dir, float distance) {
  const Vec3 from = node().WorldPos();
  const Vec3 step = Flat(dir) * distance;
  const Vec3 to = from + step;
  const float reach = _grounded ? maxStepDown : maxStepDown + 2.5f;
  const auto ground = QelGroundProbe::TryGetHeight(to.x, to.z, from.y + maxStepUp + kProbeLift, reach, from.y);
  const float rise = ground ? ground->height - from.y : 0;
  // Not grounded, so Update lets him fall after the step.
  if (!ground || (std::abs(rise) < 0.45f && IsLedge(to))) return MoveWithoutClimb(from, dir * distance, false);

  const bool cliffOrWall = rise < -8 || rise > maxStepUp;
  if (cliffOrWall) return MoveWithoutClimb(from, step, true);
  // Holds uphill alone; the way down a steep slope stays open.
  if (rise > 0.001f && ground->normal.y < maxInclineDot) {
    SetGrounded(true);
    return Vec3(0);
  }
  if (rise > kStepUp) {
    // Lifted first, or the level move could run into the step. MoveWithoutClimb still gets the old
    // place, so a refusal also undoes the lift.
    node().SetWorldPos({from.x, ground->height, from.z});
    return MoveWithoutClimb(from, step, true);
  }
  // A rise of 0.03 is ignored and one of 0.07 eased in, as are drops from 0.06 on.
  const float height = std::abs(rise) < 0.06f ? from.y : SmoothToward(from.y, ground->height);
  return MoveWithoutClimb(from, {step.x, height - from.y, step.z}, true);
}

Vec3 QelLocalPlayer::MoveWithoutClimb(Vec3 from, Vec3 delta, bool stayGrounded) {
  _controller->Move(delta);
  const Vec3 at = node().WorldPos();
  // The controller can climb by itself through its stepOffset, so a gain of over 2 cm is checked
  // and taken back if the ground there is too steep.
  if (at.y > from.y + 0.02f) {
    const auto ground = QelGroundProbe::TryGetHeight(at.x, at.z, at.y + kProbeLift, 2.8f, at.y);
    if (ground && at.y - ground->height <= 0.45f && ground->normal.y < maxInclineDot) {
      node().SetWorldPos(from);
      SetGrounded(true);
      return Vec3(0);
    }
  }
  SetGrounded(stayGrounded);
  return Flat(at - from);
}

void QelLocalPlayer::SetGrounded(bool grounded) {
  _grounded = grounded;
  // Otherwise the next fall would start at the speed of the last.
  if (grounded) _verticalVel = 0;
}

void QelLocalPlayer::Fall(float seconds) {
  constexpr float kTerminalSpeed = -120;  // over a hole in the map it would grow without end
  // From rest, a frame of 0.02 s gives -0.56, and the limit is reached after about 4.3 s.
  _verticalVel = std::max(_verticalVel + kGravity * seconds, kTerminalSpeed);
  _controller->Move({0, _verticalVel * seconds, 0});
  SnapToSurface(false);
}

void QelLocalPlayer::SnapToSurface(bool force) {
  const Vec3 at = node().WorldPos();
  const float fromY = at.y + maxStepUp + kProbeLift;
  const auto ground = force ? QelGroundProbe::TryGetHeight(at.x, at.z, fromY, 50)
                            : QelGroundProbe::TryGetHeight(at.x, at.z, fromY, maxStepDown + 0.35f, at.y);
  const float rise = ground ? ground->height - at.y : 0;
  // Ground outside this range counts as none, and he falls. A forced snap accepts whatever the
  // probe found.
  SetGrounded(ground && (force || (rise >= -maxStepDown && rise <= maxStepUp)));
  if (!_grounded) return;
  // Small differences are eased; a rise above 0.08 or a drop beyond 0.35 is taken at once.
  const bool eased = !force && rise >= -0.35f && rise <= kStepUp;
  const float height = eased ? SmoothToward(at.y, ground->height) : ground->height;
  if (std::abs(height - at.y) > 0.001f) node().SetWorldPos({at.x, height, at.z});
}
