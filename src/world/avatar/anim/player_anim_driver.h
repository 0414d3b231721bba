// QelPlayerAnimDriver: decides which animation state a player's body shows. One sits on every player's body.
//
//   driver.ApplyGameplayController("upc_el_rm");
//   driver.UpdateLocomotion(speed, running);                              // every frame
//   float seconds = driver.PlayAttack(driver.NextAttackState(), 1, true);
//
// An action (a swing, a cast, sitting down, an emote, dying) takes the action lock, which keeps locomotion away until
// the action's coroutine ends or another action replaces it. An empty state name means that there is none.
#pragma once
#include "engine/render/animation.h"
#include "engine/scene/step.h"
#include "kit/engine.h"
#include "world/avatar/anim/weapon_anim_resolve.h"
#include "world/avatar/body/anim_timing.h"

class QelChrClipBinder;

class QelPlayerAnimDriver : public Component {
 public:
  float moveSpeedThreshold = 0.15f;  // metres a second; below it the body stands
  float crossFade = 0.12f;
  Event<int, int> OnStrike;     // serial of the play, and 0 or 1 for the clip's first or second strike
  bool MoveCancelable = false;  // movement may end the running action
  double AttackLockStartedAt = 0;

  // ---- Binding. False when the set has no clips; it is then tried again once a second.
  bool ApplyGameplayController(std::string_view animSetId);
  bool EnsureSet(std::string_view animSetId);
  bool IsLocal() const { return _isLocal; }
  bool IsReady() const { return _ready; }
  const std::string& BoundSet() const { return _boundSet; }
  QelWeaponHands Hands() const;

  // ---- States
  void PlayState(std::string_view state, bool force);
  void ForcePlay(std::string_view state, float speed = 1);  // shows the first frame at once
  bool HasState(std::string_view state) const;
  std::string_view Pick(std::initializer_list<std::string_view> states) const;  // the first that the body can play
  const std::string& CurrentState() const { return _current; }
  void SetPlaybackSpeed(float speed);

  // ---- Locomotion and stance
  void UpdateLocomotion(float planarSpeed, bool wantRun);
  static bool IsLocomotion(std::string_view state);
  void PlayTargetStance();
  void ClearCombatHold();
  void PlayWeaponBreath(bool force);

  // ---- The action lock
  bool IsActionLocked() const { return _actionLock; }
  void BeginActionLock();
  void ReleaseActionLock();
  void StopActionCo();

  // ---- The clip that plays
  int LastPlaySerial() const;
  float CurrentClipTime() const;
  bool StrikeFired(int serial, int index) const;
  bool ClipEnded(int serial) const;
  std::optional<QelClipMeta> TryGetClipMeta(std::string_view state) const;
  float ExactClipLength(std::string_view state, float fallback) const;
  float EstimateClipLength(std::string_view state, float fallback) const;
  float ResolvePlayedClipLength(std::string_view state, float fallback) const;

  // ---- Swings and casts. Seconds are those until the action ends, and 0 when nothing was played.
  std::string_view NextAttackState() { return NextAttackState(Hands()); }
  std::string_view NextAttackState(const QelWeaponHands&);
  std::string_view NextAttackState(uint8_t itemClass, bool dualWield);
  std::string_view AttackClipWithoutAdvance() const { return ChooseSwing(Hands()); }
  float PlayAttack(std::string_view state, float speedMul, bool holdPose);
  QelAnimPlayInfo PlayCast(std::string_view state, float castSec, bool holdPose);
  float PlayCastPose(std::string_view state, float holdSec) { return PlayCast(state, holdSec, true).Total; }
  QelAnimPlayInfo PlayType1Hit(std::string_view state, bool holdPose, float castSec = 0);
  int ResolveType1Act(int act1, int act2, int act3) const;  // an act that the body can play, or 0
  std::string_view ResolveType1State(int act1, int act2, int act3) const;
  void MarkStretchedCast(uint32_t skillId, std::string_view state);
  bool IsStretchedCastPlaying(uint32_t skillId) const;
  void ReleaseSkillPose();
  void InterruptAction() { ReleaseSkillPose(); }

  // ---- Sitting, emotes and death
  void PlaySitDown();
  void PlayStandUp();
  void PlayEmote(uint32_t value);
  void PlayDeath();
  void PlayRevive();
  bool IsSitting() const { return _sitting; }  // until the body has stood up completely
  bool IsDeathPose() const { return _deathHeld || (!_deathState.empty() && _deathState == _current); }
  bool DeathSettled() const { return _deathHeld; }
  bool HasWingPlug();
  bool UseWingSit() { return HasWingPlug() && HasState("ANI_WING_SITDOWN"); }
  std::string_view SitDownState();
  std::string_view SitBreathState();
  std::string_view StandUpState();

  // ---- Bodies of other players. Their clips advance only in TickThrottle.
  void BindRemoteHands(const QelWeaponHands&);
  void ApplyRemoteStance(bool seated);
  void HoldRemoteCombat(float seconds);
  void SetThrottle(int everyNFrames);
  void TickThrottle(int frameCount, float deltaTime);
  void SetCulled(bool culled);
  void ResetRemote();

  void RetryBind();  // once a frame by whoever drives the body; TickThrottle does it itself

 private:
  void ChooseAnimator();
  void AttachBinder();
  void RelayStrike(int serial, int index);
  void WarnIfNaked(std::string_view state) const;
  bool CanPlay() const { return _ready && _animator; }
  bool CanAct() const { return CanPlay() && !_sitting; }
  void SetAnimatorSpeed(float speed);
  void BeginAction();
  bool LocalHostileTarget() const;
  bool ResolveLocalHostile();
  void TickFootsteps();

  std::string_view ChooseSwing(const QelWeaponHands&) const;
  std::string_view PickFallbackAttack() const;
  std::string_view ResolvePlayableCastState(std::string_view requested) const;
  int ResolveAct(int raw, const QelWeaponHands&) const;
  QelAnimPlayInfo PlayTimed(std::string_view state, float castSec, bool holdPose);
  void LogPose(std::string_view what, std::string_view state) const;
  void ClearDeathPose();

  Step CoReleaseLock(float seconds, bool holdPose);
  Step CoCastRelease(float seconds);
  Step CoSitHold(float seconds);
  Step CoStand(float seconds);
  Step CoEmoteHold(float seconds);
  Step CoHoldDeath(std::string state);

  Ref<QelChrClipBinder> _binder;
  Ref<Animator> _animator;
  std::string _current, _boundSet;
  bool _ready = false, _isLocal = false;
  double _rebindAt = 0;

  StepHandle _actionCo;
  bool _actionLock = false, _sitting = false;
  bool _holdCombatPose = false;    // the last pose of a swing or cast stays while the body stands
  bool _wantTargetStance = false;  // the own body stands in its combat stance
  bool _deathHeld = false;
  std::string _deathState;
  int _attackVariant = 0;
  uint32_t _stretchedSkill = 0;
  std::string _stretchedState;
  int _wingCheckFrame = -1;
  bool _hasWingPlug = false;

  uint32_t _stepCursor = 0;
  int _stepMarks = 0;  // one bit for each footfall that the clip has passed in this cycle

  std::optional<QelWeaponHands> _remoteHands;
  double _remoteCombatUntil = 0;
  int _throttle = 1, _throttlePhase = 0, _lastThrottleFrame = -1;
};
