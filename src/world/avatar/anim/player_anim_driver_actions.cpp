#include "boot/mobile_perf.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/ani_states.h"
#include "world/avatar/body/chr_clip_binder.h"

using namespace QelWeaponAnimResolve;

namespace {

constexpr float kShortestAction = 0.05f;
constexpr float kSwingFade = 0.08f;

struct Emote {
  uint32_t value;
  std::string_view states[4];  // the first that the body can play
};
constexpr Emote kEmotes[] = {
    {1, {"ANI_GREETING0", "ANI_GREETING1"}},
    {2, {"ANI_GREETING1", "ANI_GREETING0", "ANI_GREETING2"}},
    {3, {"ANI_GREETING2", "ANI_GREETING1", "ANI_GREETING0"}},
    {11, {"ANI_WAR_CRY1", "ANI_WAR_CRY0", "ANI_WAR_CRY2"}},
    {12, {"ANI_WAR_CRY2", "ANI_WAR_CRY1", "ANI_WAR_CRY3"}},
    {13, {"ANI_WAR_CRY3", "ANI_WAR_CRY2", "ANI_WAR_CRY4", "ANI_WAR_CRY1"}},
};

bool HasWingsBelow(const Node& node) {
  return node.Name().starts_with("Plug_Cosp_Wing") ||
         std::ranges::any_of(node.Children(), [](const Node* child) { return HasWingsBelow(*child); });
}

}  // namespace

// ---- Swings

std::string_view QelPlayerAnimDriver::ChooseSwing(const QelWeaponHands& hands) const {
  std::string_view state = Pick({JudgeAttack(hands, _attackVariant)});
  if (state.empty() && hands.IsCrossbow)
    state = Pick({"ANI_SHOOT_QUARREL_A", "ANI_SHOOT_QUARREL_B", "ANI_CROSS_BOW_BREATH"});
  if (state.empty() && (hands.IsBow || hands.IsLauncher))
    state = Pick({"ANI_SHOOT_ARROW_A", "ANI_SHOOT_ARROW_B", "ANI_SHOOT_JAVELIN_A", "ANI_SHOOT_JAVELIN_B"});
  if (!state.empty()) return state;
  if (EffectiveWeaponClass(hands) == Staff)
    return Pick({"ANI_DAGGER_ATTACK_A0", "ANI_DAGGER_ATTACK_A1", "ANI_SPELLMAGIC0_A", "ANI_SPELLMAGIC0_B"});
  return Pick({"ANI_NAKED_ATTACK_A0", "ANI_NAKED_ATTACK_A1", "ANI_BREATH"});
}

std::string_view QelPlayerAnimDriver::NextAttackState(const QelWeaponHands& hands) {
  _attackVariant ^= 1;
  return ChooseSwing(hands);
}

std::string_view QelPlayerAnimDriver::NextAttackState(uint8_t itemClass, bool dualWield) {
  _attackVariant ^= 1;
  const uint8_t right = dualWield && itemClass == 0 ? Sword : itemClass;
  const uint8_t offHand = itemClass == Axe || itemClass == Dagger ? itemClass : Sword;
  const std::string_view state = JudgeAttack(FromClasses(right, dualWield ? offHand : 0), _attackVariant);
  return state.empty() ? Pick({"ANI_NAKED_ATTACK_A0", "ANI_NAKED_ATTACK_A1"}) : state;
}

std::string_view QelPlayerAnimDriver::PickFallbackAttack() const {
  const QelWeaponHands hands = Hands();
  const bool ranged = hands.IsBow || hands.IsLauncher;
  std::string_view state;
  if (hands.IsCrossbow) state = Pick({"ANI_SHOOT_QUARREL_A", "ANI_SHOOT_QUARREL_B"});
  if (state.empty() && ranged) state = Pick({"ANI_SHOOT_ARROW_A", "ANI_SHOOT_JAVELIN_A"});
  if (!ranged && EffectiveWeaponClass(hands) != 0) state = Pick({JudgeAttack(hands, 0)});
  return Pick({state, "ANI_NAKED_ATTACK_A0", "ANI_SWORD_ATTACK_A0", "ANI_ATTACK_WITH_WEAPON_WHEN_MOVE"});
}

float QelPlayerAnimDriver::PlayAttack(std::string_view state, float speedMul, bool holdPose) {
  if (!CanAct()) return 0;
  if (!HasState(state)) state = PickFallbackAttack();
  if (state.empty()) return 0;
  BeginAction();
  _holdCombatPose = holdPose;
  const float speed = speedMul > 0 ? std::clamp(speedMul, 0.5f, 2.5f) : 1;
  const float seconds = EstimateClipLength(state, 0.7f) / speed;
  if (!_current.empty() && _current != state) {
    _animator->speed = speed;
    QelChrClipBinder::Play(_animator, state, kSwingFade);
    _current = state;
  } else {
    ForcePlay(state, speed);
  }
  _actionCo = Start(*this, CoReleaseLock(seconds, holdPose));
  return seconds;
}

Step QelPlayerAnimDriver::CoReleaseLock(float seconds, bool holdPose) {
  co_await Seconds(std::max(seconds, kShortestAction));
  _actionLock = false;
  SetAnimatorSpeed(1);
  if (_sitting) co_return;
  const bool hostile = ResolveLocalHostile();
  if (!holdPose) PlayState(JudgeBreath(Hands(), hostile), false);
}

// ---- Casts and weapon skills

// Stretches the clip to last as long as the cast.
QelAnimPlayInfo QelPlayerAnimDriver::PlayTimed(std::string_view state, float castSec, bool holdPose) {
  const bool timed = castSec > kShortestAction;
  float length = ExactClipLength(state, 0);
  if (length < kShortestAction) length = EstimateClipLength(state, timed ? 1.2f : 0.6f);
  const QelClipMeta meta = TryGetClipMeta(state).value_or(QelClipMeta{.Blend = QelAnimTiming::DefaultBlend});
  const float speed = QelAnimTiming::CastSpeed(length, castSec);

  BeginAction();
  _holdCombatPose = holdPose;
  _animator->speed = 1;
  const bool blends = !_current.empty() && _current != state && meta.Blend > 0.001f;
  const float blend = blends ? meta.Blend : 0;
  QelChrClipBinder::Play(_animator, state, blend, 0, speed, blends);
  if (!blends) _animator->Evaluate(0);
  _current = state;

  const float strikeAt = meta.HasStrike0() ? QelAnimTiming::StrikeWallTime(blend, meta.Strike0, speed)
                                           : (timed ? castSec : length) + blend;
  return {.Ok = true,
          .State = _current,
          .Serial = LastPlaySerial(),
          .Speed = speed,
          .Blend = blend,
          .ClipLen = length,
          .Strike0 = meta.Strike0,
          .Strike1 = meta.Strike1,
          .StrikeAt = strikeAt,
          .Total = length / speed + blend};
}

std::string_view QelPlayerAnimDriver::ResolvePlayableCastState(std::string_view requested) const {
  if (HasState(requested)) return requested;
  if (requested.starts_with("ANI_SPELLMAGIC")) {
    return Pick({"ANI_SPELLMAGIC0_A", "ANI_SPELLMAGIC2_A", "ANI_SPELLMAGIC0_B", "ANI_SPELLMAGIC2_B",
                 "ANI_SPELLMAGIC1_A", "ANI_SPELLMAGIC3_A"});
  }
  return requested.starts_with("ANI_SHOOT_") ? Pick({Type2ShootStart(Hands())}) : "";
}

QelAnimPlayInfo QelPlayerAnimDriver::PlayCast(std::string_view requested, float castSec, bool holdPose) {
  const std::string_view state = CanAct() ? ResolvePlayableCastState(requested) : "";
  if (state.empty()) return {};
  QelAnimPlayInfo info = PlayTimed(state, castSec, holdPose);
  _actionCo = Start(*this, CoCastRelease(info.Total));
  LogInfo(
      "[Anim] Cast '{}' len={:.3f} cast={:.2f} speed={:.3f} blend={:.2f} strike0={:.3f}→@{:.3f} total={:.3f} serial={}",
      info.State, info.ClipLen, castSec, info.Speed, info.Blend, info.Strike0, info.StrikeAt, info.Total, info.Serial);
  return info;
}

Step QelPlayerAnimDriver::CoCastRelease(float seconds) {
  co_await Seconds(std::max(seconds, kShortestAction));
  _actionLock = false;
  _holdCombatPose = false;
  MoveCancelable = false;
  SetAnimatorSpeed(1);
  if (!_sitting) PlayWeaponBreath(false);
}

QelAnimPlayInfo QelPlayerAnimDriver::PlayType1Hit(std::string_view state, bool holdPose, float castSec) {
  if (!CanAct()) return {};
  if (!HasState(state)) state = AttackClipWithoutAdvance();
  if (state.empty()) return {};
  WarnIfNaked(state);
  QelAnimPlayInfo info = PlayTimed(state, castSec, holdPose);
  _actionCo = Start(*this, CoReleaseLock(info.Total, holdPose));
  return info;
}

int QelPlayerAnimDriver::ResolveAct(int raw, const QelWeaponHands& hands) const {
  if (raw <= 0) return 0;
  for (int act : {raw, RemapSkillAct(raw, hands)})
    if (HasState(QelEAni::ToStateName(act))) return act;
  return 0;
}

int QelPlayerAnimDriver::ResolveType1Act(int act1, int act2, int act3) const {
  const QelWeaponHands hands = Hands();
  const int act = ResolveAct(SelectType1Act(act1, act2, act3, hands), hands);
  return act ? act : ResolveAct(act1, hands);
}

std::string_view QelPlayerAnimDriver::ResolveType1State(int act1, int act2, int act3) const {
  const int act = ResolveType1Act(act1, act2, act3);
  return act ? QelEAni::ToStateName(act) : "";
}

void QelPlayerAnimDriver::MarkStretchedCast(uint32_t skillId, std::string_view state) {
  _stretchedSkill = skillId;
  _stretchedState = state;
}

bool QelPlayerAnimDriver::IsStretchedCastPlaying(uint32_t skillId) const {
  return skillId != 0 && skillId == _stretchedSkill && _actionLock && _current == _stretchedState;
}

void QelPlayerAnimDriver::ReleaseSkillPose() {
  ReleaseActionLock();
  if (!_sitting) PlayWeaponBreath(true);
}

// ---- Sitting

bool QelPlayerAnimDriver::HasWingPlug() {
  if (std::exchange(_wingCheckFrame, Clock::Frame()) != Clock::Frame()) _hasWingPlug = HasWingsBelow(node());
  return _hasWingPlug;
}

std::string_view QelPlayerAnimDriver::SitDownState() { return UseWingSit() ? "ANI_WING_SITDOWN" : "ANI_SITDOWN"; }

std::string_view QelPlayerAnimDriver::SitBreathState() {
  const std::string_view breath = UseWingSit() ? "ANI_WING_SITDOWN_BREATH" : "ANI_SITDOWN_BREATH";
  return HasState(breath) ? breath : SitDownState();
}

std::string_view QelPlayerAnimDriver::StandUpState() {
  return UseWingSit() && HasState("ANI_WING_STANDUP") ? "ANI_WING_STANDUP" : "ANI_STANDUP";
}

void QelPlayerAnimDriver::LogPose(std::string_view what, std::string_view state) const {
  if (_isLocal || QelMobilePerf::VerboseLog) LogInfo("[Anim] {} → {}", what, state);
}

void QelPlayerAnimDriver::PlaySitDown() {
  if (!CanPlay()) return LogWarning("[Anim] Sit ignored — animator not ready");
  if (_sitting) return;
  BeginAction();
  _sitting = true;
  const std::string_view state = SitDownState();
  ForcePlay(state);
  _actionCo = Start(*this, CoSitHold(ExactClipLength(state, 1.05f)));
  LogPose("Sit", state);
}

Step QelPlayerAnimDriver::CoSitHold(float seconds) {
  co_await Seconds(seconds);
  if (_sitting) ForcePlay(SitBreathState());
  _actionLock = false;
}

void QelPlayerAnimDriver::PlayStandUp() {
  if (!CanPlay() || !_sitting) return;
  BeginAction();
  const std::string_view state = StandUpState();
  ForcePlay(state);
  _actionCo = Start(*this, CoStand(ExactClipLength(state, 0.95f)));
  LogPose("Stand", state);
}

Step QelPlayerAnimDriver::CoStand(float seconds) {
  co_await Seconds(seconds);
  _sitting = false;
  _actionLock = false;
  ForcePlay("ANI_BREATH");
}

// ---- Emotes

void QelPlayerAnimDriver::PlayEmote(uint32_t value) {
  const auto* emote = std::ranges::find(kEmotes, value, &Emote::value);
  if (!CanAct() || emote == std::end(kEmotes)) return;
  const auto* state = std::ranges::find_if(emote->states, [this](std::string_view name) { return HasState(name); });
  if (state == std::end(emote->states)) return;
  BeginAction();
  ForcePlay(*state);
  _actionCo = Start(*this, CoEmoteHold(EstimateClipLength(*state, 2.2f)));
  LogInfo("[Anim] Emote buff={} → {}", value, *state);
}

Step QelPlayerAnimDriver::CoEmoteHold(float seconds) {
  co_await Seconds(std::max(seconds * 0.92f, 0.4f));
  _actionLock = false;
  if (!_sitting) ForcePlay("ANI_BREATH");
}

// ---- Death. The dead keep the action lock until they are revived.

void QelPlayerAnimDriver::PlayDeath() {
  if (!CanPlay() || IsDeathPose()) return;
  BeginAction();
  _sitting = false;
  const std::string_view state = Pick({"ANI_DEAD_NEATLY", "ANI_DEAD_ROLL", "ANI_DEAD_KNOCKDOWN"});
  if (state.empty()) return LogWarning("[Anim] No death state on controller");
  _deathState = state;
  ForcePlay(state);
  _actionCo = Start(*this, CoHoldDeath(_deathState));
  LogPose("Death", state);
}

Step QelPlayerAnimDriver::CoHoldDeath(std::string state) {
  co_await Seconds(std::max(ExactClipLength(state, 1.4f), 0.2f));
  if (_current != state || !_animator) co_return;
  QelChrClipBinder::Hold(_animator, 0.999f);
  _deathHeld = true;
}

void QelPlayerAnimDriver::ClearDeathPose() {
  _deathHeld = false;
  _deathState.clear();
}

void QelPlayerAnimDriver::PlayRevive() {
  if (!CanPlay()) return;
  ClearDeathPose();
  StopActionCo();
  _sitting = false;
  ForcePlay("ANI_BREATH");
  LogInfo("[Anim] Revive → ANI_BREATH");
}
