// The local player's side toward the server: its moves, turns and stance, and the places that the server puts it at.
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fx/fx_mgr.h"
#include "model/skills/skill_class_gate.h"
#include "model/trade/own_stall.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "model/zones/enter_game_context.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/ports.h"
#include "world/units/ground_probe.h"
#include "world/units/local_player.h"
#include "world/units/unit_bounds.h"

namespace {

// The first is the kind of change that SendStance names; the other two are the stances sent with
// it.
constexpr uint8_t kStanceChange = 1, kStanding = 1, kSitting = 2;
constexpr uint8_t kStill = 0, kWalking = 1, kRunning = 2;
// For this long after a change, Sit, Stand and EnsureStanding do nothing. The two merchant methods
// don't look at the lock, though their changes start it too.
constexpr double kStanceLockSec = 1.25;

// The first search begins at a fixed height, whatever height the server named. The second follows
// the point: a height of 100 is searched from 140, and one below zero from 40.
constexpr GroundSearch kFromTheSky{.fromY = 80, .reach = 200};
GroundSearch FromAbove(Vec3 point) { return {.fromY = std::max(point.y, 0.f) + 40, .reach = 120}; }

// Has to come before FromAbove, because std::max hands a NaN in its first argument on. X and Z
// stay as they are; Teleport checks those.
Vec3 WithFiniteHeight(Vec3 point) { return {point.x, std::isfinite(point.y) ? point.y : 0, point.z}; }

}  // namespace

// Null without a session or when the session doesn't use the network, so callers have to test it.
QelGameClient* QelLocalPlayer::GetGame() {
  auto* session = QelNetSession::Instance();
  return session && session->useNetwork ? session->Game() : nullptr;
}

// The highest speed that SyncMoveNet tells the server, in metres a second. An unknown class gets
// the lowest of the three.
float QelLocalPlayer::GetClassSpeedCap() {
  using Family = QelSkillClassGate::JobFamily;
  const Family family = QelSkillClassGate::GetJobFamily(QelPlayerState::Current().ClassId);
  return family == Family::Unknown ? 4.5f : family == Family::Rogue ? 9.0f : 6.7f;
}

bool QelLocalPlayer::IsLocalGm() { return QelAuthorityType::IsGm(QelPlayerState::Current().Authority); }
float QelLocalPlayer::WireYawRad() const { return glm::radians(YawDegrees()); }

// ---- Moves and turns

void QelLocalPlayer::SyncMoveNet(bool moving, float speed) {
  // The first message of a movement goes out at once, further ones every moveSendInterval. The
  // exchange below lets the end of a movement be handled once, however often this is called while
  // he stands.
  auto* game = GameClient(Gate::Gameplay);
  if (!game || MerchantBlocksMove()) return;
  if (!moving) {
    if (std::exchange(_wasMoving, false)) SendMoveStop();
    return;
  }
  if (_wasMoving && Clock::Game() < _nextMoveSend) return;
  // With a cap of 6.7, a speed of 9.75 is told as 6.7. Turbo is told in full.
  const float told = Turbo() ? std::abs(speed) : std::min(std::abs(speed), GetClassSpeedCap());
  // The second argument is false for the first message of a movement and true for those that
  // continue it, so _wasMoving may be set only after this call.
  game->SendMove(true, _wasMoving, node().WorldPos(), glm::normalize(node().Forward()), told, WireYawRad(),
                 _running ? kRunning : kWalking, 1, 1);
  _nextMoveSend = Clock::Game() + moveSendInterval;
  // SendMoveStop stays silent after one stop until a move with a speed above 0 has been sent.
  if (told > 0) _stopSent = false;
  _wasMoving = true;
}

void QelLocalPlayer::SendMoveStop() {
  auto* game = GameClient(Gate::Gameplay);
  // Several paths can report the same end of a movement; _stopSent makes one message of them.
  if (!game || MerchantBlocksMove() || _stopSent) return;
  _stopSent = true;
  game->SendMove(false, false, node().WorldPos(), node().Forward(), 0, WireYawRad(), kStill, 1, 1);
  // A turn made right after the stop needn't wait for the rest of the interval.
  _nextRotateSend = 0;
}

// Move messages carry the yaw themselves.
void QelLocalPlayer::SyncRotateNet() {
  auto* game = GameClient(Gate::Gameplay);
  if (!game || _wasMoving || Clock::Game() < _nextRotateSend) return;
  const float yaw = YawDegrees();
  // The remainder takes the short way round the circle: from 359 to 2 degrees is a turn of 3, not
  // 357, and stays below the 8 that are worth a message. Without an earlier yaw it sends at once.
  if (_lastSentYaw && std::abs(std::remainder(yaw - *_lastSentYaw, 360.f)) < rotateSendEpsilon) return;
  game->SendRotate(yaw);
  _lastSentYaw = yaw;
  _nextRotateSend = Clock::Game() + rotateSendInterval;
}

void QelLocalPlayer::HaltMovementForCast() {
  AttackMoveAllowed = false;
  ClearMoveInput();
  SendMoveStop();
  // Otherwise the next step would count as part of the old movement, and SyncRotateNet would keep
  // silent until then.
  _wasMoving = false;
}

// ---- Stance

void QelLocalPlayer::SendStance(uint8_t stance) {
  if (auto* game = GameClient(Gate::Gameplay)) game->SendStateChange(kStanceChange, stance);
}

bool QelLocalPlayer::StanceLocked() const { return Clock::Game() < _sitToggleLockUntil; }

// Checks neither the lock nor _anim; that is up to the callers. It starts the lock anew each time.
void QelLocalPlayer::ChangeStance(bool sit) {
  if (sit)
    _anim->PlaySitDown();
  else
    _anim->PlayStandUp();
  _sitToggleLockUntil = Clock::Game() + kStanceLockSec;
  SendStance(sit ? kSitting : kStanding);
}

void QelLocalPlayer::Sit() {
  if (QelPlayerState::Current().IsDead) return;
  if (!_anim) return LogWarning("[Cmd] Sit — no anim driver");
  if (IsSitting()) return LogInfo("[Cmd] Sit — already sitting");
  if (StanceLocked()) return;
  // The fight and the journey end before he sits down, so that neither goes on while he sits.
  StopAttack();
  EndJourney();
  ChangeStance(true);
  // SyncMoveNet may come to the same end of movement later; _stopSent then keeps it from being
  // told twice.
  SendMoveStop();
  LogInfo("[Cmd] Sit");
}

void QelLocalPlayer::Stand() {
  if (!_anim) return;
  if (QelOwnStall::Live) return LogInfo("[Cmd] Stand blocked — merchant stall open");
  // On one who already stands this works as a toggle and sits him down, with the checks that Sit
  // makes.
  if (!IsSitting()) return Sit();
  if (StanceLocked()) return;
  ChangeStance(false);
  LogInfo("[Cmd] Stand");
}

void QelLocalPlayer::ToggleSitStand() {
  if (IsSitting())
    Stand();
  else
    Sit();
}

void QelLocalPlayer::EnsureStanding() {
  if (IsSitting() && !StanceLocked()) ChangeStance(false);
}

bool QelLocalPlayer::MerchantBlocksMove() {
  // True from the preparation of the stall on, not just while it is open. Meanwhile neither moves
  // nor stops are sent, but turns still are.
  return QelOwnStall::Live || QelOwnStall::Preparing || QelOwnStall::InsertPending;
}

void QelLocalPlayer::HaltLocalForMerchant() {
  ClearMoveInput();
  StopAttack();
  EndHunt();
  // Ends the movement on this side without a message; SendMoveStop would send none while
  // MerchantBlocksMove() holds.
  _wasMoving = false;
}

void QelLocalPlayer::SitForMerchant() {
  if (QelPlayerState::Current().IsDead || !_anim || IsSitting()) return;
  HaltLocalForMerchant();
  ChangeStance(true);
  LogInfo("[Cmd] SitForMerchant");
}

void QelLocalPlayer::StandUpAfterMerchant() {
  // Unlike Stand, this asks neither for the lock nor for an open stall, and never sits him down.
  if (!IsSitting()) return;
  ChangeStance(false);
  LogInfo("[Cmd] StandUpAfterMerchant");
}

// ---- Teleports

void QelLocalPlayer::Teleport(Vec3 ground) {
  // Target, journey, attack and movement are dropped even if the place turns out to be unusable.
  // With _wasMoving cleared, the first step at the new place is sent at once, as a new movement.
  QelTargetable::Clear();
  EndJourney();
  StopAttack();
  _wasMoving = false;
  _verticalVel = 0;
  _touchMove = Vec2(0);
  // One test covers both: the sum isn't finite if either X or Z isn't.
  if (!std::isfinite(ground.x + ground.z)) return LogWarning("[Player] Teleport to a place that is no number; staying");
  if (auto& context = QelEnterGameContext::Current)  // a zone that is still loading puts him there when it is done
    std::tie(context->SpawnX, context->SpawnZ) = std::tie(ground.x, ground.z);
  // He is put 5 cm above the height found, and SnapToSurface does the rest.
  node().SetWorldPos(ground + Vec3(0, 0.05f, 0));
  SnapToSurface(true);
}

void QelLocalPlayer::ApplyRegeneTeleport(Vec3 point) {
  point = WithFiniteHeight(point);
  const auto probe = [&](GroundSearch s) { return QelGroundProbe::TryGetHeight(point.x, point.z, s.fromY, s.reach); };
  // The height from the server is the last resort, used when both searches find no ground.
  auto ground = probe(kFromTheSky);
  if (!ground) ground = probe(FromAbove(point));
  const float height = ground ? ground->height : point.y;
  Teleport({point.x, height, point.z});
  SnapToSurface(true);
  if (_anim) _anim->PlayRevive();
  LogInfo("[Player] Regene teleport → ({:.1f},{:.1f},{:.1f}) pktY={:.1f}", point.x, height, point.z, point.y);
}

// The hunt would lead him back to its camp.
void QelLocalPlayer::ApplyWarpTeleport(Vec3 point) {
  EndHunt();
  const float height = ResolveWarpHeight(point);
  Teleport({point.x, height, point.z});
  // Comes after Teleport, so that the effect gets the node at its new place.
  QelFxMgr& effects = QelFxMgr::Ensure();
  effects.TriggerWarp(node(), QelPlayerState::Current().Nation);
  effects.ReplayStickParticles();
  LogInfo("[Player] Warp teleport → ({:.1f},{:.1f},{:.1f}) pktY={:.1f}", point.x, height, point.z, point.y);
}

float QelLocalPlayer::ResolveWarpHeight(Vec3 point) const {
  point = WithFiniteHeight(point);
  if (const auto ground = GroundHeight(point.x, point.z, {kFromTheSky, FromAbove(point)})) return *ground;
  // A height of 0 counts as none given, as does one that wasn't finite. Then his present height
  // serves if it is above 1, so 7.5 stays 7.5, while 0.4 gives 12.
  if (point.y > 0.01f) return point.y;
  const float current = node().WorldPos().y;
  return current > 1 ? current : 12;
}
