/*
 * Binds a set of clips to the one animator that drives a body and decides which state it plays.
 * Until ApplyGameplayController has succeeded, locomotion and ForcePlay do nothing, and RetryBind
 * can try again. The phase settles who may change the state: Begin starts an action whose timer
 * enters the next phase, while locomotion works only where the phase's rules allow walking. The
 * own body takes its stance from equipped weapons and target; another player's uses the hands and
 * combat time it was given, and Advance moves its clips.
 */
#include "world/avatar/anim/player_anim_driver.h"

#include "boot/mobile_perf.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "model/units/targetable.h"
#include "world/avatar/anim/footfalls.h"
#include "world/avatar/body/chr_anim_load.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/units/local_player.h"

using namespace QelWeaponAnimResolve;

namespace {

constexpr std::string_view kDefaultSet = "upc_ka_at";
constexpr double kRebindSeconds = 1;
constexpr float kStandsBelow = 0.15f;  // metres a second
constexpr float kCrossFade = 0.12f;
constexpr float kShortestAction = 0.05f;

}  // namespace

// ---- Binding

// Only one animator may drive the body.
void QelPlayerAnimDriver::ChooseAnimator() {
  // The first animator visited is kept and later ones are switched off; a body without one gets a
  // new one.
  _animator = nullptr;
  node().Each<Animator>([this](Animator& animator) {
    if (_animator)
      animator.SetEnabled(false);
    else
      _animator = animator;
  });
  if (!_animator) _animator = node().Add<Animator>();
}

bool QelPlayerAnimDriver::ApplyGameplayController(std::string_view animSetId) {
  ChooseAnimator();
  // RetryBind passes a view of _boundSet itself, so the text is copied before the assignment
  // replaces it.
  _boundSet = std::string(animSetId.empty() ? kDefaultSet : animSetId);
  _ready = QelChrAnimLoad::Apply(_animator, _boundSet);
  if (!_ready) {
    static TextSet missingClipSets;
    _rebindAt = Clock::Real() + kRebindSeconds;
    if (missingClipSets.insert(_boundSet).second) LogWarning("[Anim] no clips '{}'", _boundSet);
    return false;
  }
  _isLocal = bool(node().Get<QelLocalPlayer>());
  AttachBinder();
  if (_isLocal) _remoteHands.reset();
  _animator->culling = Culling::Always;
  _animator->SetEnabled(true);
  // A rebind must not raise a dead body, so the death clip is put on first and Enter then holds it
  // near its end.
  if (IsDead()) {
    ForcePlay(States().Death());
    Enter(Phase::Dead);
  } else {
    TakeStance(IsSitting());
  }
  if (QelMobilePerf::VerboseLog)
    LogInfo("[Anim] Gameplay controller '{}' on '{}' → {}", _boundSet, _animator->node().Name(), _current);
  return true;
}

bool QelPlayerAnimDriver::EnsureSet(std::string_view animSetId) {
  if (animSetId.empty()) animSetId = kDefaultSet;
  // A set that failed at second 10 gives false without another load until second 11; a different
  // set is tried at once.
  if (animSetId == _boundSet && (_ready || Clock::Real() < _rebindAt)) return _ready;
  return ApplyGameplayController(animSetId);
}

void QelPlayerAnimDriver::RetryBind() {
  if (!_ready && !_boundSet.empty() && Clock::Real() >= _rebindAt) ApplyGameplayController(_boundSet);
}

void QelPlayerAnimDriver::AttachBinder() {
  // The old binder must be let go before _binder is replaced, or its strikes could still arrive
  // here.
  if (_binder) _binder->Strike.Drop(*this);
  _binder = QelChrClipBinder::Of(_animator);
  if (!_binder) return;
  _binder->Strike.Set(*this, &QelPlayerAnimDriver::RelayStrike);
  // Clips of other players don't run by themselves; Advance gives them their time.
  _binder->SetManualTime(!_isLocal);
  _binder->node().Need<QelFootfalls>();
}

void QelPlayerAnimDriver::RelayStrike(int serial, int index) {
  LogInfo("[Anim] Strike{} '{}' t={:.3f} serial={}", index, _current, CurrentClipTime(), serial);
  OnStrike(serial, index);
}

// Another player whose weapons aren't known yet fights with empty hands, never with ours.
QelWeaponHands QelPlayerAnimDriver::Hands() const {
  return _isLocal ? FromLocalEquipped() : _remoteHands.value_or(FromClasses(0, 0));
}

// ---- Playing a state

void QelPlayerAnimDriver::WarnIfNaked(std::string_view state) const {
  if (!state.starts_with("ANI_NAKED")) return;
  const QelWeaponHands hands = Hands();
  if (EffectiveWeaponClass(hands) == 0) return;
  LogWarning("[Anim] NAKED '{}' requested with weapon equipped (cur={} rh={} lh={} bow={} go={})", state, _current,
             hands.RhClass, hands.LhClass, hands.IsBow ? "True" : "False", node().Name());
}

void QelPlayerAnimDriver::PlayState(std::string_view state, float fade) {
  // Asking for the state that already plays doesn't restart it, so this can be called every frame.
  if (state == _current || !HasState(state)) return;
  WarnIfNaked(state);
  QelChrClipBinder::Play(_animator, state, _current.empty() ? 0 : fade);
  _current = state;
}

// Unlike PlayState, this restarts a state that already plays, without a fade. Evaluate(0) sets the
// pose now, not at the next update.
void QelPlayerAnimDriver::ForcePlay(std::string_view state) {
  if (!_ready || !_animator || state.empty()) return;
  if (!HasState(state)) return LogWarning("[Anim] Missing state '{}'", state);
  WarnIfNaked(state);
  SetAnimatorSpeed(1);
  QelChrClipBinder::Play(_animator, state);
  _animator->Evaluate(0);
  _current = state;
}

void QelPlayerAnimDriver::SetAnimatorSpeed(float speed) {
  if (_animator) _animator->speed = speed;
}

void QelPlayerAnimDriver::SetPlaybackSpeed(float speed) {
  // Only walking phases take the speed, so an action keeps its own. A speed of 3 becomes 2.2.
  if (Rules().walks) SetAnimatorSpeed(std::clamp(speed, 0.5f, 2.2f));
}

// ---- The phases

// The next phase comes by itself when the action's clip has ended.
void QelPlayerAnimDriver::Begin(Phase phase, float seconds, Phase next) {
  _phase = phase;
  _next = next;
  _stretchedSkill = 0;
  _actionEnd.Stop();
  // The timer reads _next when it fires, so ClearCombatHold can still change what follows. The
  // stop above keeps an earlier action's timer from ending this one.
  _actionEnd = After(*this, std::max(seconds, kShortestAction), [this] { Enter(_next); });
}

void QelPlayerAnimDriver::Enter(Phase phase) {
  _actionEnd.Stop();
  _phase = phase;
  if (phase == Phase::Seated) return ForcePlay(States().SitBreath(HasWings()));
  if (phase == Phase::Dead) return QelChrClipBinder::Hold(_animator, 0.999f);
  SetAnimatorSpeed(1);
  // FacesEnemy may set _wantTargetStance, even in a phase that doesn't play the breath. Posing
  // keeps the clip it has.
  const std::string_view breath = States().Breath(Hands(), FacesEnemy());
  if (phase == Phase::Free) PlayState(breath, kCrossFade);
}

void QelPlayerAnimDriver::TakeStance(bool seated) {
  _actionEnd.Stop();
  _phase = seated ? Phase::Seated : Phase::Free;
  ForcePlay(seated ? States().SitBreath(HasWings()) : "ANI_BREATH");
}

void QelPlayerAnimDriver::LetMovementEndAction() {
  // The clip and its timer go on; only now may EndActionForMovement cut them short.
  if (_phase == Phase::Acting) _phase = Phase::Recovering;
}

bool QelPlayerAnimDriver::EndActionForMovement() {
  if (_phase == Phase::Recovering) {
    _actionEnd.Stop();
    _phase = Phase::Free;
    SetAnimatorSpeed(1);
  }
  return Rules().walks;
}

void QelPlayerAnimDriver::InterruptAction() {
  if (CanAct()) Enter(Phase::Free);
}

// ---- Walking and standing

// The own body keeps its combat stance until it moves or its target changes.
bool QelPlayerAnimDriver::FacesEnemy() {
  if (!_isLocal) return Clock::Game() < _remoteCombatUntil;
  // Once a hostile target was seen, this stays true without one until movement clears it or
  // PlayTargetStance judges again.
  _wantTargetStance = _wantTargetStance || HasHostileTarget(QelTargetable::Current.get());
  return _wantTargetStance;
}

void QelPlayerAnimDriver::UpdateLocomotion(float planarSpeed, bool wantRun) {
  if (!_ready || !Rules().walks) return;
  // Movement leads from any walking phase to Free, but a body that stands changes its state only
  // if it's already Free, so a pose lasts.
  if (planarSpeed >= kStandsBelow) {
    _phase = Phase::Free;
    _wantTargetStance = false;
    PlayState(States().Walk(wantRun), kCrossFade);
  } else if (_phase == Phase::Free) {
    PlayState(FacesEnemy() ? States().Breath(Hands(), true) : "ANI_BREATH", kCrossFade);
  }
}

bool QelPlayerAnimDriver::IsLocomotion(std::string_view state) {
  return state == "ANI_WALK" || state == "ANI_RUN" || state == "ANI_WALK_BACKWARD" || state.ends_with("_BREATH");
}

void QelPlayerAnimDriver::PlayTargetStance() {
  if (!_isLocal) return;
  // The target is judged before the return below, so the stance is remembered even while the body
  // can't take it.
  _wantTargetStance = HasHostileTarget(QelTargetable::Current.get());
  if (!_ready || !Rules().walks) return;
  const QelWeaponHands hands = Hands();
  const std::string_view state = States().Breath(hands, _wantTargetStance);
  if (state != _current) {
    LogInfo("[Anim] TargetStance rh={} lh={} hostile={} → {}", hands.RhClass, hands.LhClass,
            _wantTargetStance ? "True" : "False", state);
  }
  _phase = Phase::Free;
  PlayState(state, kCrossFade);
}

void QelPlayerAnimDriver::ClearCombatHold() {
  // The pose may still lie ahead as the next phase or be held already, so both are cleared.
  if (_next == Phase::Posing) _next = Phase::Free;
  if (_phase == Phase::Posing) Enter(Phase::Free);
}

// ---- The clip that plays

int QelPlayerAnimDriver::LastPlaySerial() const { return _binder ? _binder->PlaySerial : 0; }

float QelPlayerAnimDriver::CurrentClipTime() const { return _binder ? _binder->CurrentClipTime() : 0; }

bool QelPlayerAnimDriver::StrikeFired(int serial, int index) const {
  // A serial from an earlier play gets false, so a later clip can't answer for it.
  return _binder && _binder->PlaySerial == serial && _binder->StrikeFired(index);
}

bool QelPlayerAnimDriver::ClipEnded(int serial) const {
  return _binder && _binder->PlaySerial == serial && _binder->EndedFired();
}

std::optional<QelClipMeta> QelPlayerAnimDriver::TryGetClipMeta(std::string_view state) const {
  return _binder ? _binder->TryGetMeta(state) : std::nullopt;
}

// ---- Bodies of other players

void QelPlayerAnimDriver::BindRemoteHands(const QelWeaponHands& hands) {
  _isLocal = false;
  _remoteHands = hands;
  _wantTargetStance = false;
}

void QelPlayerAnimDriver::HoldRemoteCombat(float seconds) {
  // The end is set anew, not added to: 3 seconds at time 10 last until 13, but 1 second given at
  // 11 shortens that to 12.
  if (!_isLocal) _remoteCombatUntil = Clock::Game() + std::max(seconds, 0.f);
}

void QelPlayerAnimDriver::Advance(float seconds) {
  if (_binder && !_isLocal) _binder->Evaluate(seconds);
}

void QelPlayerAnimDriver::ResetRemote() {
  _wantTargetStance = false;
  _remoteCombatUntil = 0;
  _remoteHands.reset();
  // TakeStance also stops the action timer, so an old action can't change the phase after the
  // reset.
  TakeStance(false);
}
