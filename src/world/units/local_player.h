// QelLocalPlayer: the own character in the world. It turns input into movement, and tells the server where it is.
//
//   body.Need<QelLocalPlayer>().Bind(&camera, "upc_el_rm");
//   if (auto* player = QelLocalPlayer::Find()) player->BeginJourney(goal);
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"
#include "world/units/way_round.h"

namespace engine {
class Camera;
class CharacterController;
}  // namespace engine
class QelCombatController;
class QelCombatSync;
class QelGameClient;
class QelGameplayCamera;
class QelLootController;
class QelPlayerAnimDriver;

class QelLocalPlayer : public Component {
 public:
  static constexpr float GmTurboMul = 10;

  float runSpeed = 6.5f, walkSpeed = 3;  // metres a second
  float turnSpeed = 12;
  float maxStepUp = 2.2f, maxStepDown = 2;
  float maxInclineDot = 0.866f;  // the lowest Y of a ground normal that it walks up
  float skin = 0.04f, walkRadius = 0.22f;
  float moveSendInterval = 0.5f;
  float rotateSendEpsilon = 8, rotateSendInterval = 1;

  bool CastMoveLocked = false;     // a cast forbids moving
  bool AttackMoveAllowed = false;  // the attack or cast that plays may be walked out of

  static QelLocalPlayer* Find();                          // on the world's local player object; none outside the world
  void Bind(Camera* camera, std::string_view animSetId);  // again whenever the body is rebuilt

  QelPlayerAnimDriver* Anim() const;
  QelGameplayCamera* GameCamera() const;
  QelCombatController* Combat() const;
  QelCombatSync* CombatSync() const;
  QelLootController* Loot() const;

  // ---- Moving. Setting one of the two targets clears the other, and makes him get up.
  void SetTouchMove(Vec2 stick) { _touchMove = stick; }
  bool WantsToMove() const;
  void BeginJourney(Vec3 point, float reach = 0.45f);  // where the player sends him, out of a fight or the hunt
  void EndJourney();
  void SetQuestMoveTarget(Vec3 point, float reach = 0.45f);  // where it leads by now, and how close he comes, in metres
  void ClearQuestMoveTarget() { _questMoveTarget.reset(); }
  void SetCombatMoveTarget(Vec3 point);
  void ClearCombatMoveTarget() { _combatMoveTarget.reset(); }
  bool ToggleRunWalk();
  void SetRunning(bool running) { _running = running; }
  bool IsRunning() const { return _running; }
  void HaltMovementForCast();

  void SnapToSurface(bool force);
  void ResnapToGround() { SnapToSurface(true); }
  void ApplyRegeneTeleport(Vec3 point);  // where it lives again
  void ApplyWarpTeleport(Vec3 point);
  float ResolveWarpHeight(Vec3 point) const;

  // ---- The speed that counts while there is no buff runtime
  void SetMoveBuffMultiplier(float multiplier);
  void ClearMoveSpeedBuff();
  void ApplyMoveSpeedBuff(float percent, float durationSec);

  // ---- Stance
  bool IsSitting() const;
  void Sit();
  void Stand();
  void ToggleSitStand();
  void EnsureStanding();
  static bool MerchantBlocksMove();
  void HaltLocalForMerchant();
  void SitForMerchant();
  void StandUpAfterMerchant();

  // ---- Buttons
  void CycleCamera();
  bool SelectNearestEnemy();
  bool SelectNextEnemy();
  bool SelectNearestPlayer();
  bool ToggleAttack();

  // ---- The wire
  void SendMoveStop();
  void SendStance(uint8_t stance);
  float WireYawRad() const;
  static QelGameClient* GetGame();
  static float GetClassSpeedCap();
  static bool IsLocalGm();

  void Update();

 private:
  void StayDead();
  void ReadTurboKey();
  void ClearMoveInput();
  Vec3 MoveVector();
  Vec3 SteeredVector();
  Vec3 SteerToQuestTarget();
  bool FreeToMove();
  float Speed();
  float YawDegrees() const;
  bool Turbo() const { return _gmTurbo && IsLocalGm(); }

  Vec3 MoveOpenQelStyle(Vec3 dir, float distance);
  Vec3 MoveWithoutClimb(Vec3 from, Vec3 delta, bool stayGrounded);
  void SetGrounded(bool grounded);
  void Fall(float seconds);

  void SyncMoveNet(bool moving, float speed);
  void SyncRotateNet();
  void StopAttack();
  void ChangeStance(bool sit);
  bool StanceLocked() const;
  void Teleport(Vec3 ground);

  Ref<Camera> _camera;
  Ref<CharacterController> _controller;
  Ref<QelGameplayCamera> _gameCam;
  Ref<QelPlayerAnimDriver> _anim;
  Ref<QelCombatController> _combat;
  Ref<QelCombatSync> _combatSync;
  Ref<QelLootController> _loot;

  Vec2 _touchMove{0};
  std::optional<Vec3> _combatMoveTarget, _questMoveTarget;
  float _questMoveReach = 0;
  WayRound _wayRound;
  double _secondsOnFoot = 0;  // or against a wall
  float _verticalVel = 0;
  bool _grounded = false, _running = true, _gmTurbo = false;
  float _moveBuffMul = 1;
  double _moveBuffUntil = 0;  // real time; 0: it doesn't end

  double _nextMoveSend = 0, _nextRotateSend = 0, _sitToggleLockUntil = 0;
  std::optional<float> _lastSentYaw;
  bool _wasMoving = false;  // the server has been told of a movement, and not yet of its end
  bool _stopSent = false;
};
