#include "world/avatar/anim/player_anim_driver.h"

#include "boot/mobile_perf.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "fx/audio_mgr.h"
#include "fx/footsteps.h"
#include "model/units/targetable.h"
#include "world/avatar/body/chr_anim_load.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/units/local_player.h"

using namespace QelWeaponAnimResolve;

namespace {

constexpr std::string_view kDefaultSet = "upc_ka_at";
constexpr double kRebindSeconds = 1;
constexpr float kUsableLength = 0.05f;

// Where in a cycle of the clip a foot comes down.
constexpr float kRunFootfalls[] = {0.08f, 0.40f, 0.72f};
constexpr float kWalkFootfalls[] = {0.12f, 0.62f};

int FootfallsPassed(std::span<const float> footfalls, float normalizedTime) {
  int marks = 0;
  for (size_t i = 0; i < footfalls.size(); ++i)
    if (normalizedTime >= footfalls[i]) marks |= 1 << i;
  return marks;
}

}  // namespace

// ---- Binding

// Only one animator may drive the body.
void QelPlayerAnimDriver::ChooseAnimator() {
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
  _animator->speed = 1;
  _animator->SetEnabled(true);
  _sitting = false;
  _actionLock = false;
  PlayState("ANI_BREATH", true);
  if (QelMobilePerf::VerboseLog)
    LogInfo("[Anim] Gameplay controller '{}' on '{}' → ANI_BREATH", _boundSet, _animator->node().Name());
  return true;
}

bool QelPlayerAnimDriver::EnsureSet(std::string_view animSetId) {
  if (animSetId.empty()) animSetId = kDefaultSet;
  if (animSetId == _boundSet && (_ready || Clock::Real() < _rebindAt)) return _ready;
  return ApplyGameplayController(animSetId);
}

void QelPlayerAnimDriver::RetryBind() {
  if (!_ready && !_boundSet.empty() && Clock::Real() >= _rebindAt) ApplyGameplayController(_boundSet);
}

void QelPlayerAnimDriver::AttachBinder() {
  if (_binder) _binder->Strike.Drop(*this);
  _binder = QelChrClipBinder::Of(_animator);
  if (!_binder) return;
  _binder->Strike.Set(*this, &QelPlayerAnimDriver::RelayStrike);
  _binder->SetManualTime(!_isLocal);
}

void QelPlayerAnimDriver::RelayStrike(int serial, int index) {
  LogInfo("[Anim] Strike{} '{}' t={:.3f} serial={}", index, _current, CurrentClipTime(), serial);
  OnStrike(serial, index);
}

// Another player whose weapons aren't known yet fights with empty hands, never with ours.
QelWeaponHands QelPlayerAnimDriver::Hands() const {
  return _isLocal ? FromLocalEquipped() : _remoteHands.value_or(FromClasses(0, 0));
}

// ---- States

bool QelPlayerAnimDriver::HasState(std::string_view state) const { return QelChrClipBinder::Has(_animator, state); }

std::string_view QelPlayerAnimDriver::Pick(std::initializer_list<std::string_view> states) const {
  for (std::string_view state : states)
    if (HasState(state)) return state;
  return "";
}

void QelPlayerAnimDriver::WarnIfNaked(std::string_view state) const {
  if (!state.starts_with("ANI_NAKED")) return;
  const QelWeaponHands hands = Hands();
  if (EffectiveWeaponClass(hands) == 0) return;
  LogWarning("[Anim] NAKED '{}' requested with weapon equipped (cur={} rh={} lh={} bow={} go={})", state, _current,
             hands.RhClass, hands.LhClass, hands.IsBow ? "True" : "False", node().Name());
}

void QelPlayerAnimDriver::PlayState(std::string_view state, bool force) {
  if ((!force && state == _current) || !HasState(state)) return;
  WarnIfNaked(state);
  QelChrClipBinder::Play(_animator, state, force || _current.empty() ? 0 : crossFade);
  _current = state;
}

void QelPlayerAnimDriver::ForcePlay(std::string_view state, float speed) {
  if (!_animator || state.empty()) return;
  if (!HasState(state)) return LogWarning("[Anim] Missing state '{}'", state);
  WarnIfNaked(state);
  _animator->speed = std::max(speed, 0.05f);
  QelChrClipBinder::Play(_animator, state);
  _animator->Evaluate(0);
  _current = state;
}

void QelPlayerAnimDriver::SetAnimatorSpeed(float speed) {
  if (_animator) _animator->speed = speed;
}

void QelPlayerAnimDriver::SetPlaybackSpeed(float speed) {
  if (!_actionLock) SetAnimatorSpeed(std::clamp(speed, 0.5f, 2.2f));
}

// ---- Locomotion and stance

bool QelPlayerAnimDriver::LocalHostileTarget() const {
  return _isLocal && HasHostileTarget(QelTargetable::Current.get());
}

// Whether the standing body takes its combat stance. The own one keeps it until it moves or the target changes.
bool QelPlayerAnimDriver::ResolveLocalHostile() {
  _wantTargetStance = _isLocal && (_wantTargetStance || LocalHostileTarget());
  return _isLocal ? _wantTargetStance : Clock::Game() < _remoteCombatUntil;
}

void QelPlayerAnimDriver::UpdateLocomotion(float planarSpeed, bool wantRun) {
  RetryBind();
  if (!CanAct() || _actionLock) return;
  if (planarSpeed < moveSpeedThreshold) {
    if (_holdCombatPose) return;
    PlayState(ResolveLocalHostile() ? JudgeBreath(Hands(), true) : "ANI_BREATH", false);
  } else {
    _holdCombatPose = false;
    _wantTargetStance = false;
    PlayState(wantRun && HasState("ANI_RUN") ? "ANI_RUN" : Pick({"ANI_WALK", "ANI_RUN", "ANI_BREATH"}), false);
  }
  if (_throttle <= 1) TickFootsteps();
}

bool QelPlayerAnimDriver::IsLocomotion(std::string_view state) {
  return state == "ANI_WALK" || state == "ANI_RUN" || state == "ANI_WALK_BACKWARD" || state.ends_with("_BREATH");
}

void QelPlayerAnimDriver::TickFootsteps() {
  if (!_binder) return;
  const bool running = _current == "ANI_RUN";
  if (!running && _current != "ANI_WALK" && _current != "ANI_WALK_BACKWARD") {
    _stepMarks = 0;
    return;
  }
  const float time = _binder->CurrentNormalizedTime();
  const int marks = running ? FootfallsPassed(kRunFootfalls, time) : FootfallsPassed(kWalkFootfalls, time);
  const int before = std::exchange(_stepMarks, marks);
  if (!(marks & ~before)) return;
  const auto mark = node().Below<QelChrBodyMark>();
  const std::string_view avatarId = mark ? std::string_view(mark->AvatarId) : "";
  QelAudioMgr::Play(QelFootsteps::Next(avatarId, running, _stepCursor), node().WorldPos());
}

void QelPlayerAnimDriver::PlayTargetStance() {
  if (!_isLocal || !CanAct()) return;
  _wantTargetStance = LocalHostileTarget();
  if (_actionLock) return;
  const QelWeaponHands hands = Hands();
  const std::string_view state = JudgeBreath(hands, _wantTargetStance);
  if (state != _current) {
    LogInfo("[Anim] TargetStance rh={} lh={} hostile={} → {}", hands.RhClass, hands.LhClass,
            _wantTargetStance ? "True" : "False", state);
  }
  PlayState(state, false);
}

void QelPlayerAnimDriver::ClearCombatHold() {
  if (!std::exchange(_holdCombatPose, false) || _actionLock || _sitting) return;
  PlayState(JudgeBreath(Hands(), ResolveLocalHostile()), false);
}

void QelPlayerAnimDriver::PlayWeaponBreath(bool force) {
  const QelWeaponHands hands = Hands();
  std::string_view state = JudgeBreath(hands, ResolveLocalHostile());
  if (!HasState(state)) {
    if (hands.IsCrossbow)
      state = Pick({"ANI_CROSS_BOW_BREATH", "ANI_BOW_BREATH", "ANI_BREATH"});
    else if (hands.IsBow)
      state = Pick({"ANI_BOW_BREATH", "ANI_BREATH"});
    else if (hands.IsLauncher)
      state = Pick({"ANI_LAUNCHER_BREATH", "ANI_BREATH"});
    else
      state = "ANI_BREATH";
  }
  PlayState(state, force);
}

// ---- The action lock

void QelPlayerAnimDriver::BeginActionLock() {
  _actionLock = true;
  AttackLockStartedAt = Clock::Game();
  MoveCancelable = false;
}

void QelPlayerAnimDriver::BeginAction() {
  StopActionCo();
  BeginActionLock();
}

void QelPlayerAnimDriver::StopActionCo() {
  std::exchange(_actionCo, {}).Stop();
  _actionLock = false;
  MoveCancelable = false;
  if (_animator && _animator->speed < 0.05f) _animator->speed = 1;
}

void QelPlayerAnimDriver::ReleaseActionLock() {
  StopActionCo();
  _holdCombatPose = false;
  SetAnimatorSpeed(1);
}

// ---- The clip that plays

int QelPlayerAnimDriver::LastPlaySerial() const { return _binder ? _binder->PlaySerial : 0; }

float QelPlayerAnimDriver::CurrentClipTime() const { return _binder ? _binder->CurrentClipTime() : 0; }

bool QelPlayerAnimDriver::StrikeFired(int serial, int index) const {
  return _binder && _binder->PlaySerial == serial && _binder->StrikeFired(index);
}

bool QelPlayerAnimDriver::ClipEnded(int serial) const {
  return _binder && _binder->PlaySerial == serial && _binder->EndedFired();
}

std::optional<QelClipMeta> QelPlayerAnimDriver::TryGetClipMeta(std::string_view state) const {
  return _binder ? _binder->TryGetMeta(state) : std::nullopt;
}

float QelPlayerAnimDriver::ExactClipLength(std::string_view state, float fallback) const {
  return QelChrClipBinder::ClipLength(_animator, state, fallback);
}

float QelPlayerAnimDriver::EstimateClipLength(std::string_view state, float fallback) const {
  if (state.empty()) return fallback;
  if (const float exact = ExactClipLength(state, 0); exact > kUsableLength) return exact;
  for (const auto& clip : QelChrClipBinder::ClipsOf(_animator)) {
    const bool alike = clip && (BeginsFold(clip->name, state) || BeginsFold(state, clip->name));
    if (alike && clip->length > kUsableLength) return clip->length;
  }
  return fallback;
}

float QelPlayerAnimDriver::ResolvePlayedClipLength(std::string_view state, float fallback) const {
  float length = 0;
  for (int input : {0, 1})
    if (_animator && _animator->mixer.Get(input)) length = std::max(length, _animator->mixer.Get(input)->length);
  if (length < 0.2f) length = EstimateClipLength(state, fallback);
  return length > kUsableLength ? length : fallback;
}

// ---- Bodies of other players

void QelPlayerAnimDriver::BindRemoteHands(const QelWeaponHands& hands) {
  _isLocal = false;
  _remoteHands = hands;
  _wantTargetStance = false;
}

void QelPlayerAnimDriver::ApplyRemoteStance(bool seated) {
  if (!CanPlay()) return;
  ClearDeathPose();
  ReleaseActionLock();
  _sitting = seated;
  ForcePlay(seated ? SitBreathState() : "ANI_BREATH");
}

void QelPlayerAnimDriver::HoldRemoteCombat(float seconds) {
  if (!_isLocal) _remoteCombatUntil = Clock::Game() + std::max(seconds, 0.f);
}

void QelPlayerAnimDriver::SetThrottle(int everyNFrames) {
  const int wanted = _isLocal ? 1 : std::max(everyNFrames, 1);
  if (!_animator || wanted == _throttle) return;
  _throttle = wanted;
  _lastThrottleFrame = -1;
  static unsigned throttled = 0;  // spreads the bodies over the frames
  if (_throttle > 1) _throttlePhase = int(throttled++ % unsigned(_throttle));
  _animator->SetEnabled(true);
  _animator->culling = Culling::Always;
  if (_binder) _binder->SetManualTime(!_isLocal);
}

// Walking and standing stay smooth at any distance. Actions of distant bodies advance in coarser steps.
void QelPlayerAnimDriver::TickThrottle(int frameCount, float deltaTime) {
  if (!_ready) return RetryBind();
  int frames = 1;
  if (_throttle > 1) {
    if (!IsLocomotion(_current)) {
      if (frameCount % _throttle != _throttlePhase) return;
      frames = _lastThrottleFrame < 0 ? _throttle : std::min(frameCount - _lastThrottleFrame, 2 * _throttle);
    }
    _lastThrottleFrame = frameCount;
  }
  if (_binder && !_isLocal) _binder->Evaluate(deltaTime * float(frames));
  TickFootsteps();
}

void QelPlayerAnimDriver::SetCulled(bool culled) {
  if (_throttle <= 1 && _animator) _animator->SetEnabled(!culled);
}

void QelPlayerAnimDriver::ResetRemote() {
  ReleaseActionLock();
  ClearDeathPose();
  _wantTargetStance = false;
  _sitting = false;
  _remoteCombatUntil = 0;
  _remoteHands.reset();
  _lastThrottleFrame = -1;
  if (!_animator) return;
  _throttle = 1;
  _animator->SetEnabled(true);
  if (_binder) _binder->SetManualTime(true);
  if (_ready) PlayState("ANI_BREATH", true);
}
