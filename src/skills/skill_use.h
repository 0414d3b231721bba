// QelSkillUse: the own character's casting. It decides whether a skill may be used now, asks the server, and shows the
// skill without waiting for the answer; a rejection undoes that.
//
//   if (auto* caster = QelSkillUse::Instance()) caster->Use(skill);
//
// An instant skill is one effecting request. Any other goes through these phases:
//
//   Idle    --casting request-->                     WindUp
//   WindUp  --the strike; flying request-->          Flying      moving, or another animation: cancel request, Idle
//   WindUp  --the strike; effecting request-->       Tail
//   Flying  --0.1 or 0.2 s; effecting request-->     Tail
//   Tail    --the animation ends-->                  Idle
//
// A rejection of the skill that is cast ends any phase. The last effecting request is pending until it is answered, or
// for 0.35 s. A consumable comes back when its request is rejected later than that, or never answered.
#pragma once
#include "engine/scene/event.h"
#include "engine/scene/step.h"
#include "kit/engine.h"
#include "kit/singleton.h"
#include "world/avatar/body/anim_timing.h"

class QelLocalPlayer;
class QelPlayerAnimDriver;
class QelRegionAim;
struct QelMagicPacket;
struct QelSkillRow;

class QelSkillUse : public Component, public Singleton<QelSkillUse> {
 public:
  static constexpr float PendingConfirmTimeoutSec = 0.35f;

  Event<uint32_t> OnMagicFail;  // the server has rejected this skill

  void Bind(QelLocalPlayer& player, QelPlayerAnimDriver* anim);

  // ---- Using. True when a request was sent or aiming has begun. QelSkillCooldowns knows when a skill is ready.
  bool Use(const QelSkillRow& skill) { return UseWith(skill, std::nullopt); }
  bool UseAt(const QelSkillRow& skill, Vec3 place) { return UseWith(skill, place); }  // an area skill, without aiming
  bool UseRangedBasicAttack();
  bool HasSuppliesToShoot() const;  // arrows and mana for the basic attack
  void ConfirmRegionAim(Vec3 place);

  // ---- Asking
  bool IsCasting() const { return _phase != Phase::Idle; }
  bool IsSpellMagic() const { return IsCasting() || _type1AnimCo.Running(); }  // the body is busy with a skill
  bool HasPending() const { return _pending.has_value(); }
  bool IsAimingRegion() const;
  std::string_view PhaseName() const { return Rules().name; }

  // ---- Ending
  void InterruptCast();
  bool CancelForMove();  // true when it has ended a cast
  void CancelRegionAim();

  // ---- The server's messages
  void HandleMagicIncoming(const QelMagicPacket& magic);
  void HandleMagicFail(const QelMagicPacket& magic);

  void Destroyed() { CancelRegionAim(); }

 private:
  enum class Phase : uint8_t { Idle, WindUp, Flying, Tail };
  struct PhaseRules {
    std::string_view name;
    bool movingCancels;
    bool serverWaits;  // for the cast to go on, so it has to hear of a cancel
  };
  static constexpr PhaseRules kPhases[] = {
      {.name = "idle", .movingCancels = false, .serverWaits = false},
      {.name = "wind-up", .movingCancels = true, .serverWaits = true},
      {.name = "flying", .movingCancels = false, .serverWaits = false},
      {.name = "tail", .movingCancels = false, .serverWaits = false},
  };
  const PhaseRules& Rules() const { return kPhases[size_t(_phase)]; }

  using Data = std::array<int32_t, 9>;
  static constexpr Data kBlowData{1, 1};  // what a melee skill sends in place of a point

  // One use of a skill.
  struct Cast {
    const QelSkillRow* skill = nullptr;
    uint32_t aliasId = 0;  // what the caller named, when the class has it under another id
    int16_t targetId = -1;
    Ref<Node> target;           // of an aimed cast: the marker
    std::optional<Vec3> place;  // of an area skill
    Vec3 wirePlace{0};          // what its requests carry
    float seconds = 0;
    bool shoots = false;  // it flies, and may be cast while walking
    QelAnimPlayInfo play;
    bool bodyShown = false;
    bool flightShown = false;
  };

  // ---- skill_use.cpp: up to the first request
  bool UseWith(const QelSkillRow& named, std::optional<Vec3> place);
  bool MayUse(const QelSkillRow& skill, uint32_t namedId) const;
  bool CastAtTarget(const QelSkillRow& skill, uint32_t namedId);
  bool BeginRegionAim(const QelSkillRow& skill);
  bool CastRegionAt(const QelSkillRow& skill, Vec3 place);
  void SendAtPosition(const QelSkillRow& skill, Vec3 place, Ref<Node> marker);
  void InterruptBasicForSkill(const QelSkillRow& skill);
  void Face(Ref<Node> target);
  void CastInstant(Cast cast);
  void BeginCast(Cast cast);
  void ArmCooldown(const Cast& cast, float seconds);
  void ClearCooldown(uint32_t skillId);
  const QelSkillRow* CurrentSkill() const;
  bool MoveBlocksSkill() const;
  static Data DataAt(Vec3 place, int32_t d3 = 0, int32_t d4 = 0);
  static void Send(uint8_t sub, const Cast& cast, const Data& data);

  // ---- skill_use_cast.cpp: the body, the strike and what follows it
  QelAnimPlayInfo PlaySkillAnimation(const QelSkillRow& skill);
  Step CoPlayType1Act(const QelSkillRow* skill);
  bool StillPlays(const QelAnimPlayInfo& play) const;
  void TakeStance();
  Step CoFinishCast(Cast cast);
  float ExpectedStrike(const Cast& cast) const;
  bool Strike(Cast& cast);
  bool FindTargetAgain(Cast& cast);
  void SendFlying(Cast& cast, float waited);
  void SendEffecting(const Cast& cast, bool flew);
  void EndCast(const Cast& cast, double tailEnd);
  void AbandonCast();
  Step CoArrowVolley(Cast cast, int16_t index);
  int16_t NextType2FlyIdx();
  void PlayFlight(const Cast& cast);

  // ---- skill_use_answers.cpp
  void BeginPending(const Cast& cast);
  bool IsPending(uint32_t skillId) const;
  void AcceptItemOf(uint32_t skillId);
  void ClearPendingWaitOnly();
  void ConfirmPending(std::string_view reason, std::optional<float> remainingSec);
  void ShowOutcome(const Cast& cast);
  void HandleOwnEffect(const QelMagicPacket& magic);
  void HandleOwnMiss(uint32_t skillId);
  void UndoRejected(const QelSkillRow* skill, uint32_t skillId);
  static bool ShouldApplyType4ToSelf(const Cast& cast);

  Ref<QelLocalPlayer> _player;
  Ref<QelPlayerAnimDriver> _anim;
  Ref<QelRegionAim> _regionAim;

  Phase _phase = Phase::Idle;
  const QelSkillRow* _castSkill = nullptr;    // that goes through the phases
  const QelSkillRow* _castFxSkill = nullptr;  // the last one begun, which may be a potion drunk meanwhile
  bool _stickHeldAtCast = false;              // who was walking already goes on
  int16_t _type2FlyIdx = 1;
  std::optional<Cast> _pending;
  std::map<uint32_t, uint32_t> _aliases;  // by skill: the other id that shares its last cooldown
  StepHandle _castCo, _type1AnimCo, _pendingCo, _flyFxCo, _arrowHitsCo;
};
