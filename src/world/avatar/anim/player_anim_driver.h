// QelPlayerAnimDriver: decides which animation state a player's body shows. One sits on every player's body.
//
//   driver.ApplyGameplayController("upc_el_rm");
//   driver.UpdateLocomotion(speed, running);                              // every frame
//   float seconds = driver.PlayAttack(driver.NextAttackState(), 1, true);
//
// What the body does goes through these phases, and the table below tells what each allows:
//
//   Free        --a blow, a cast, a greeting--> Acting --its clip ends--> Free, or Posing after a blow
//   Acting      --the blow has fallen-->        Recovering    which ends with the clip too, or when the player moves
//   Free        --sits down-->                  SittingDown --> Seated --stands up--> StandingUp --> Free
//   any of them --dies-->                       Dying --> Dead
//
// A living body may begin another action at any time, and only a revival ends the last two.
#pragma once
#include "engine/render/animation.h"
#include "engine/scene/step.h"
#include "kit/engine.h"
#include "world/avatar/anim/playable_states.h"
#include "world/avatar/anim/weapon_anim_resolve.h"
#include "world/avatar/body/anim_timing.h"

class QelChrClipBinder;

class QelPlayerAnimDriver : public Component {
 public:
  Event<int, int> OnStrike;  // serial of the play, and 0 or 1 for the clip's first or second strike

  // ---- Binding. False when the set has no clips; it is then tried again once a second.
  bool ApplyGameplayController(std::string_view animSetId);
  bool EnsureSet(std::string_view animSetId);
  void RetryBind();  // once a frame by whoever drives the body
  bool IsLocal() const { return _isLocal; }
  bool IsReady() const { return _ready; }
  const std::string& BoundSet() const { return _boundSet; }

  // ---- The body's states, which depend on what it holds. An empty name means that there is none.
  QelPlayableStates States() const { return QelPlayableStates(_animator); }
  bool HasState(std::string_view state) const { return States().Has(state); }
  const std::string& CurrentState() const { return _current; }
  QelWeaponHands Hands() const;

  // ---- Walking and standing
  void UpdateLocomotion(float planarSpeed, bool wantRun);
  static bool IsLocomotion(std::string_view state);
  void SetPlaybackSpeed(float speed);
  void PlayTargetStance();  // of the own body, toward what is selected now
  void ClearCombatHold();   // ends the pose after a blow

  // ---- Blows and casts. Seconds are those until the action ends, and 0 when nothing was played.
  std::string_view NextAttackState() { return States().Swing(Hands(), _attackVariant ^= 1); }
  std::string_view AttackClipWithoutAdvance() const { return States().Swing(Hands(), _attackVariant); }
  float PlayAttack(std::string_view state, float speedMul, bool holdPose);
  QelAnimPlayInfo PlayCast(std::string_view state, float castSec);
  QelAnimPlayInfo PlayType1Hit(std::string_view state, bool holdPose, float castSec = 0);
  void MarkStretchedCast(uint32_t skillId) { _stretchedSkill = skillId; }  // the action that has just begun
  bool IsStretchedCastPlaying(uint32_t skillId) const;
  bool IsActionLocked() const { return !Rules().walks; }
  void LetMovementEndAction();
  bool EndActionForMovement();  // whether the body may walk now
  void InterruptAction();

  // ---- The clip that plays
  int LastPlaySerial() const;
  float CurrentClipTime() const;
  bool StrikeFired(int serial, int index) const;
  bool ClipEnded(int serial) const;
  std::optional<QelClipMeta> TryGetClipMeta(std::string_view state) const;

  // ---- Sitting, greeting and dying
  void PlaySitDown();
  void PlayStandUp();
  bool IsSitting() const { return Rules().sits; }  // until the body has stood up completely
  void PlayEmote(uint32_t value);
  void PlayDeath();
  void PlayRevive();
  void TakeStance(bool seated);  // at once, whatever the body did before; it revives too
  bool IsDead() const { return _phase == Phase::Dying || _phase == Phase::Dead; }
  bool DeathSettled() const { return _phase == Phase::Dead; }

  // ---- Bodies of other players
  void BindRemoteHands(const QelWeaponHands&);
  void HoldRemoteCombat(float seconds);
  void Advance(float seconds);  // their clips don't by themselves
  void ResetRemote();

 private:
  enum class Phase : uint8_t { Free, Posing, Acting, Recovering, SittingDown, Seated, StandingUp, Dying, Dead };
  struct PhaseRules {
    bool walks;
    bool acts;  // strikes, casts, greets and sits down
    bool sits;
  };
  static constexpr PhaseRules kPhases[] = {
      {.walks = true, .acts = true, .sits = false},    // free
      {.walks = true, .acts = true, .sits = false},    // posing
      {.walks = false, .acts = true, .sits = false},   // acting
      {.walks = false, .acts = true, .sits = false},   // recovering
      {.walks = false, .acts = false, .sits = true},   // sitting down
      {.walks = false, .acts = false, .sits = true},   // seated
      {.walks = false, .acts = false, .sits = true},   // standing up
      {.walks = false, .acts = false, .sits = false},  // dying
      {.walks = false, .acts = false, .sits = false},  // dead
  };
  const PhaseRules& Rules() const { return kPhases[size_t(_phase)]; }
  bool CanAct() const { return _ready && _animator && Rules().acts; }

  void ChooseAnimator();
  void AttachBinder();
  void RelayStrike(int serial, int index);
  void PlayState(std::string_view state, float fade);  // unless it plays already
  void ForcePlay(std::string_view state);              // from its first frame, which shows at once
  void WarnIfNaked(std::string_view state) const;
  void SetAnimatorSpeed(float speed);

  void Begin(Phase phase, float seconds, Phase next);
  void Enter(Phase phase);
  bool FacesEnemy();
  QelAnimPlayInfo PlayTimed(std::string_view state, float castSec, Phase next);
  bool HasWings() const;
  void LogPose(std::string_view what, std::string_view state) const;

  Ref<QelChrClipBinder> _binder;
  Ref<Animator> _animator;
  std::string _current, _boundSet;
  bool _ready = false, _isLocal = false;
  double _rebindAt = 0;

  Phase _phase = Phase::Free, _next = Phase::Free;  // the second when the action's clip ends
  StepHandle _actionEnd;
  bool _wantTargetStance = false;  // the own body stands in its combat stance
  int _attackVariant = 0;
  uint32_t _stretchedSkill = 0;  // whose cast has stretched the clip of this action

  std::optional<QelWeaponHands> _remoteHands;
  double _remoteCombatUntil = 0;
};
