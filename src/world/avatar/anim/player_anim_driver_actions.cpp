// The members of QelPlayerAnimDriver that begin an action: blows and casts, sitting, greeting, dying.
#include "boot/mobile_perf.h"
#include "engine/base/log.h"
#include "world/avatar/anim/player_anim_driver.h"
#include "world/avatar/body/chr_clip_binder.h"

namespace {

// A cast time up to this counts as none. QelAnimTiming::CastSpeed has the same limit, so a cast
// that PlayTimed takes as untimed also plays at normal speed.
constexpr float kNoCastTime = 0.05f;
constexpr float kSwingFade = 0.08f;

// Searches depth first and stops at the first match; the name of the starting node counts too.
bool HasWingsBelow(const Node& node) {
  return node.Name().starts_with("Plug_Cosp_Wing") ||
         std::ranges::any_of(node.Children(), [](const Node* child) { return HasWingsBelow(*child); });
}

}  // namespace

// ---- Blows and casts

float QelPlayerAnimDriver::PlayAttack(std::string_view state, float speedMul, bool holdPose) {
  if (!CanAct()) return 0;
  if (!HasState(state)) state = States().SwingInstead(Hands());
  if (state.empty()) return 0;
  // Zero or a negative factor means normal speed. A factor of 4 is cut to 2.5, so a clip of 1.5
  // seconds locks the body for 0.6.
  const float speed = speedMul > 0 ? std::clamp(speedMul, 0.5f, 2.5f) : 1;
  const float seconds = States().Length(state, 0.7f) / speed;
  // PlayState leaves a state alone that plays already, so a second blow with the same clip has to
  // be forced to start over.
  if (state == _current)
    ForcePlay(state);
  else
    PlayState(state, kSwingFade);
  SetAnimatorSpeed(speed);
  Begin(Phase::Acting, seconds, holdPose ? Phase::Posing : Phase::Free);
  return seconds;
}

// Stretches the clip to last as long as the cast.
QelAnimPlayInfo QelPlayerAnimDriver::PlayTimed(std::string_view state, float castSec, Phase next) {
  const bool timed = castSec > kNoCastTime;
  const float length = States().Length(state, timed ? 1.2f : 0.6f);
  const QelClipMeta meta = TryGetClipMeta(state).value_or(QelClipMeta{.Blend = QelAnimTiming::DefaultBlend});
  const float speed = QelAnimTiming::CastSpeed(length, castSec);

  // There is nothing to blend from on a fresh body, and a clip that follows itself has to restart,
  // so both cut hard.
  const bool blends = !_current.empty() && _current != state && meta.Blend > 0.001f;
  const float blend = blends ? meta.Blend : 0;
  // PlayAttack may have left another speed on the animator. Here the clip's own speed, given to
  // Play, does the stretching.
  SetAnimatorSpeed(1);
  QelChrClipBinder::Play(_animator, state, blend, 0, speed, blends);
  // Without a blend the new pose is applied at once instead of with the next step of the animator.
  if (!blends) _animator->Evaluate(0);
  _current = state;

  // The blend comes on top of the stretched clip. A clip of 1.2 seconds for a cast of 2 plays at
  // 0.6 and takes 2.25 in all with a blend of 0.25; a strike at 0.6 then falls at 0.25 + 1 = 1.25.
  const float total = length / speed + blend;
  Begin(Phase::Acting, total, next);
  // A clip without a strike counts as striking at the end of the cast, or at the clip's end when
  // there is no cast time.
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
          .Total = total};
}

// Gives a result with Ok false when the phase forbids acting or no state fits. A cast ends in
// Free, never in the pose that may follow a blow.
QelAnimPlayInfo QelPlayerAnimDriver::PlayCast(std::string_view requested, float castSec) {
  const std::string_view state = CanAct() ? States().Cast(requested, Hands()) : "";
  if (state.empty()) return {};
  QelAnimPlayInfo info = PlayTimed(state, castSec, Phase::Free);
  LogInfo(
      "[Anim] Cast '{}' len={:.3f} cast={:.2f} speed={:.3f} blend={:.2f} strike0={:.3f}→@{:.3f} total={:.3f} serial={}",
      info.State, info.ClipLen, castSec, info.Speed, info.Blend, info.Strike0, info.StrikeAt, info.Total, info.Serial);
  return info;
}

// A missing state is replaced by the current swing without flipping the variant, so the
// alternation of NextAttackState isn't disturbed.
QelAnimPlayInfo QelPlayerAnimDriver::PlayType1Hit(std::string_view state, bool holdPose, float castSec) {
  if (!CanAct()) return {};
  if (!HasState(state)) state = AttackClipWithoutAdvance();
  if (state.empty()) return {};
  WarnIfNaked(state);
  return PlayTimed(state, castSec, holdPose ? Phase::Posing : Phase::Free);
}

// Skill 0 never matches, because 0 is also the value of the field when no skill is marked.
bool QelPlayerAnimDriver::IsStretchedCastPlaying(uint32_t skillId) const {
  return skillId != 0 && skillId == _stretchedSkill && IsActionLocked();
}

// ---- Sitting, greeting and dying

bool QelPlayerAnimDriver::HasWings() const { return HasWingsBelow(node()); }

void QelPlayerAnimDriver::LogPose(std::string_view what, std::string_view state) const {
  if (_isLocal || QelMobilePerf::VerboseLog) LogInfo("[Anim] {} → {}", what, state);
}

void QelPlayerAnimDriver::PlaySitDown() {
  // The dead are left out because TakeStance would revive them. They fall through to CanAct, which
  // refuses them.
  if (!_ready && !IsDead()) return TakeStance(true);  // which shows once the clips are there
  if (!CanAct()) return;
  const std::string_view state = States().SitDown(HasWings());
  ForcePlay(state);
  Begin(Phase::SittingDown, QelChrClipBinder::ClipLength(_animator, state, 1.05f), Phase::Seated);
  LogPose("Sit", state);
}

void QelPlayerAnimDriver::PlayStandUp() {
  // Works in the middle of sitting down as well, but a second call doesn't restart the rise.
  if (!IsSitting() || _phase == Phase::StandingUp) return;
  if (!_ready) return TakeStance(false);
  const std::string_view state = States().StandUp(HasWings());
  ForcePlay(state);
  Begin(Phase::StandingUp, QelChrClipBinder::ClipLength(_animator, state, 0.95f), Phase::Free);
  LogPose("Stand", state);
}

void QelPlayerAnimDriver::PlayEmote(uint32_t value) {
  const std::string_view state = CanAct() ? States().Emote(value) : "";
  if (state.empty()) return;
  ForcePlay(state);
  // The action ends a little before its clip: 2.2 seconds give 2.024. Very short clips still hold
  // the body for 0.4.
  Begin(Phase::Acting, std::max(States().Length(state, 2.2f) * 0.92f, 0.4f), Phase::Free);
  LogInfo("[Anim] Emote buff={} → {}", value, state);
}

// Also of a body whose clips aren't there yet: it lies there once they are.
void QelPlayerAnimDriver::PlayDeath() {
  // A second death must not restart the fall. Nothing else is checked, so death breaks into any
  // other phase and IsDead holds even when no clip can play.
  if (IsDead()) return;
  const std::string_view state = States().Death();
  if (_ready && state.empty()) LogWarning("[Anim] No death state on controller");
  ForcePlay(state);
  Begin(Phase::Dying, std::max(QelChrClipBinder::ClipLength(_animator, state, 1.4f), 0.2f), Phase::Dead);
  LogPose("Death", state);
}

void QelPlayerAnimDriver::PlayRevive() {
  TakeStance(false);
  LogInfo("[Anim] Revive → ANI_BREATH");
}
