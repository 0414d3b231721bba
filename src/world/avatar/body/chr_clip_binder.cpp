/*
 * Gives clips their state names and plays them on two inputs of the animator's mixer, one growing
 * in weight while the other shrinks. One of the Bind calls fills the name map, after which
 * PlayState picks a clip, chooses the input and resets the marks for strikes and the end.
 * LateUpdate then moves the blend on, compares the clip's time with that of the frame before and
 * raises Strike and ClipEnded with the serial of the play. The static operations reach a binder
 * through Of and do nothing, or return a neutral value, when it gives none.
 */
#include "world/avatar/body/chr_clip_binder.h"

#include "boot/pack.h"
#include "engine/base/clock.h"
#include "world/avatar/body/ani_states.h"
#include "world/avatar/body/chr_anim_meta.h"

namespace {

// The number before a clip's name: 12 of "12_attack". Below 0: it has none.
int LeadingIndex(std::string_view name) {
  // A name of digits alone has no other character to find, so the end becomes its size.
  // "12_attack" gives 12; "12", "12attack" and "_attack" give -1, as does a number that Parse
  // can't read.
  const size_t end = std::min(name.find_first_not_of("0123456789"), name.size());
  if (end == 0 || end == name.size() || name[end] != '_') return -1;
  return Parse<int>(name.substr(0, end)).value_or(-1);
}

// Of clips with one number the first counts.
std::map<int, std::shared_ptr<Clip>> ByLeadingIndex(const QelChrClipBinder::Clips& clips) {
  std::map<int, std::shared_ptr<Clip>> byIndex;
  for (const auto& clip : clips)
    if (const int index = clip ? LeadingIndex(clip->name) : -1; index >= 0) byIndex.emplace(index, clip);
  return byIndex;
}

}  // namespace

// ---- For any animator

QelChrClipBinder* QelChrClipBinder::Of(Ref<Animator> animator) {
  // A binder that was never bound, was unbound or isn't running counts as absent.
  const auto binder = animator ? animator->node().Get<QelChrClipBinder>() : nullptr;
  return binder && binder->Running() && binder->_bound ? binder.get() : nullptr;
}

bool QelChrClipBinder::Has(Ref<Animator> animator, std::string_view state) {
  const auto* binder = Of(animator);
  return binder && binder->HasState(state);
}

void QelChrClipBinder::Play(Ref<Animator> animator, std::string_view state, float fade, float normalizedTime,
                            float speed, bool hold) {
  if (auto* binder = Of(animator)) binder->PlayState(state, fade, normalizedTime, speed, hold);
}

const QelChrClipBinder::Clips& QelChrClipBinder::ClipsOf(Ref<Animator> animator) {
  static const Clips kNone;
  const auto* binder = Of(animator);
  return binder ? binder->_all : kNone;
}

float QelChrClipBinder::ClipLength(Ref<Animator> animator, std::string_view state, float fallback) {
  const auto* binder = Of(animator);
  const auto clip = binder ? binder->Find(state) : nullptr;
  // A clip of 0.01 s or less counts as having no length, so callers get their fallback.
  return clip && clip->length > 0.01f ? clip->length : fallback;
}

float QelChrClipBinder::NormalizedTime(Ref<Animator> animator) {
  const auto* binder = Of(animator);
  return binder ? binder->CurrentNormalizedTime() : 0;
}

bool QelChrClipBinder::IsName(Ref<Animator> animator, std::string_view state) {
  const auto* binder = Of(animator);
  return binder && binder->_current == state;
}

void QelChrClipBinder::Hold(Ref<Animator> animator, float normalizedTime) {
  if (auto* binder = Of(animator)) binder->HoldFrame(normalizedTime);
}

// ---- Clips and their names. A name keeps the clip that it got first.

void QelChrClipBinder::Begin(Clips clips) {
  // Replaces the names and the clips but not what is playing: the mixer and _currentClip go on
  // until the next play or Unbind. The metadata is dropped too, so a caller that has a set must
  // assign _metaSet afterwards.
  _bound = true;
  _map.clear();
  _all = std::move(clips);
  _metaSet = nullptr;
  for (const auto& clip : _all)
    if (clip && !clip->name.empty()) _map.emplace(clip->name, clip);
  SetEnabled(true);
}

void QelChrClipBinder::Alias(const ByIndex& byIndex, int index, std::string_view name) {
  const auto clip = byIndex.find(index);
  // An existing name isn't replaced, so the order of the Alias calls is their order of precedence.
  if (clip != byIndex.end() && !name.empty()) _map.emplace(name, clip->second);
}

void QelChrClipBinder::Bind(std::string_view animSet) {
  Begin(animSet.empty() ? Clips() : QelPack::LoadAll<Clip>(fmt::format("Chr/Anims/{}/clips", animSet)));
  _metaSet = &QelChrAnimMeta::Load(animSet);
}

void QelChrClipBinder::BindNodeClips(std::string_view animSet, Clips own) {
  Begin(std::move(own));
  _metaSet = &QelChrAnimMeta::Load(animSet);
  // Must read _all, since own was moved away by Begin. Names are then given in falling precedence:
  // the clips' own, the manifest's, those of QelEAni, and the fixed ones below. A clip "2_run_a"
  // can thus also answer to "2_run" and "ANI_RUN", unless another clip has taken those names.
  const ByIndex byIndex = ByLeadingIndex(_all);

  for (const auto& [name, index] : _metaSet->Indexes()) Alias(byIndex, index, name);
  for (const auto& [index, clip] : byIndex) Alias(byIndex, index, QelEAni::ToStateName(index));
  static constexpr std::pair<int, std::string_view> kMoves[] = {{0, "0_basic"},  {0, "ANI_BREATH"}, {1, "1_walk"},
                                                                {1, "ANI_WALK"}, {2, "2_run"},      {2, "ANI_RUN"}};
  for (const auto& [index, name] : kMoves) Alias(byIndex, index, name);
  static constexpr std::pair<int, std::string_view> kWings[] = {
      {145, "ANI_WING_SITDOWN"}, {146, "ANI_WING_SITDOWN_BREATH"}, {147, "ANI_WING_STANDUP"}};
  for (const auto& [index, name] : kWings)
    if (const auto clip = byIndex.find(index); clip != byIndex.end() && clip->second->length > 0.05f)
      Alias(byIndex, index, name);
}

void QelChrClipBinder::BindSelectClips(Clips own) {
  for (int input : {0, 1}) _animator->mixer.Clear(input);
  Begin(std::move(own));
  const ByIndex byIndex = ByLeadingIndex(_all);
  // Clips numbered 0, 1 and 2 get these names in turn, unless a clip is already called so.
  for (int index = 0; std::string_view name : {"PreSelect", "Selected", "Dummy"}) Alias(byIndex, index++, name);

  if (const auto selected = _map.find("Selected"); selected != _map.end()) {
    // The loaded clip is shared, so the loop flag is changed on a copy. Only the name "Selected"
    // leads to the copy; _all and the clip's other names keep the original.
    selected->second = selected->second->Copy();
    selected->second->loop = false;  // the character stays up
  }
}

void QelChrClipBinder::Unbind() {
  for (int input : {0, 1}) _animator->mixer.Clear(input);
  Begin({});
  // Has to follow Begin, which marks the binder as bound and enables it.
  _bound = _holding = false;
  _curMeta = {};
  _current.clear();
  _currentClip.reset();
  SetEnabled(false);
}

std::shared_ptr<Clip> QelChrClipBinder::Find(std::string_view state) const {
  const auto clip = _map.find(state);
  return clip == _map.end() ? nullptr : clip->second;
}

std::optional<QelClipMeta> QelChrClipBinder::TryGetMeta(std::string_view state) const {
  const auto clip = Find(state);
  if (!clip) return std::nullopt;
  const auto known = _metaSet ? _metaSet->TryGet(state) : std::nullopt;
  // Strikes and blend come from the manifest, but the length is that of the real clip, and either
  // side can ask for a loop. A state that has a clip always gets a result, which PlayState relies
  // on.
  return known ? known->WithClip(clip->length, known->Loop || clip->loop) : QelClipMeta::ForClip(*clip);
}

bool QelChrClipBinder::WantsLoop(std::string_view state, const Clip& clip) const {
  if (state == "Dummy" || state == "PreSelect") return true;
  // Comes before the metadata, so the dead don't loop even if the manifest or the clip says so.
  if (state.starts_with("ANI_DEAD")) return false;
  const auto meta = TryGetMeta(state);
  if (meta ? meta->Loop : clip.loop) return true;
  if (state == "Selected") return false;
  static constexpr std::string_view kAlways[] = {"ANI_WALK", "ANI_RUN", "ANI_WALK_BACKWARD", "ANI_GUARD"};
  // Reached when neither manifest nor clip asks for a loop: that doesn't stop these states from
  // looping.
  return std::ranges::find(kAlways, state) != std::end(kAlways) || state.ends_with("_BREATH") ||
         state.find("_BREATH_") != state.npos;
}

// ---- Playing

void QelChrClipBinder::PlayState(std::string_view state, float fade, float normalizedTime, float speed,
                                 bool holdDuringBlend) {
  const auto clip = Find(state);
  if (!clip) return;
  auto& mixer = _animator->mixer;
  // A blend needs a fade above 0.001 s and a different state already playing. Anything else starts
  // at full weight on input 0.
  const bool loop = WantsLoop(state, *clip), blends = fade > 0.001f && !_current.empty() && _current != state;
  const float from = glm::clamp(normalizedTime, 0.f, 1.f);
  _pendingSpeed = speed > 0 ? speed : 1;
  _holding = blends && holdDuringBlend;
  // Has to come before _active changes, as it stops the clip that is about to fade out.
  if (_holding) mixer.SetSpeed(_active, 0);
  // From input 0 a blend goes to input 1 and the next one back to 0. A play during a blend
  // therefore takes over the input of the clip that was fading out.
  _active = blends ? 1 - _active : 0;
  mixer.Set(_active, clip, from * clip->length, _holding ? 0 : _pendingSpeed, loop);
  if (!blends) mixer.Clear(1);
  _fade = blends ? 0 : 1;
  _fadeDur = blends ? fade : 0;
  Weigh();

  _curMeta = *TryGetMeta(state);
  _curMeta.Loop = loop;
  _current = state;
  _currentClip = clip;
  _tPrev = from * clip->length;
  // A strike that lies before the starting point counts as done. Started at 0.5 of a 2 s clip,
  // _tPrev is 1.0: a strike at 0.8 s stays silent and one at 1.2 s is still to come.
  _strike0Fired = !_curMeta.HasStrike0() || _tPrev >= _curMeta.Strike0;
  _strike1Fired = !_curMeta.HasStrike1() || _tPrev >= _curMeta.Strike1;
  // Loops don't end, and a clip started at its end doesn't report one.
  _endedFired = from >= 0.999f || loop;
  ++PlaySerial;
}

void QelChrClipBinder::Weigh() {
  _animator->mixer.SetWeight(_active, _fade);
  _animator->mixer.SetWeight(1 - _active, 1 - _fade);
}

void QelChrClipBinder::SetClipSpeed(float speed) {
  _pendingSpeed = speed > 0.01f ? speed : 1;
  // While a blend holds, the speed only waits in _pendingSpeed; AdvanceFade sets it once the blend
  // is over.
  if (!_holding) _animator->mixer.SetSpeed(_active, _pendingSpeed);
}

void QelChrClipBinder::HoldFrame(float normalizedTime) {
  if (!_currentClip || _currentClip->length <= 0.0001f) return;
  _tPrev = glm::clamp(normalizedTime, 0.f, 0.999f) * _currentClip->length;
  _animator->mixer.SetSpeed(_active, 0);
  _animator->mixer.SetTime(_active, _tPrev);
  _holding = _curMeta.Loop = false;  // else the end of a blend would set it going again
  // Keeps the held pose from raising ClipEnded; with Loop off, WrapActiveLoop leaves its time
  // alone as well.
  _endedFired = true;
  // Shows the pose at once, even if the mixer's time is driven by hand.
  _animator->Evaluate(0);
}

float QelChrClipBinder::CurrentNormalizedTime() const {
  return _currentClip && _currentClip->length > 0.01f ? CurrentClipTime() / _currentClip->length : 0;
}

void QelChrClipBinder::SetManualTime(bool manual) { _animator->mixer.manual = manual; }

void QelChrClipBinder::Evaluate(float deltaTime) {
  if (_animator->mixer.manual && Running()) _animator->Evaluate(deltaTime);
}

void QelChrClipBinder::Enabled() { _animator->mixer.speed = 1; }
void QelChrClipBinder::Disabled() {
  if (_animator) _animator->mixer.speed = 0;
}

// ---- Each frame, after the bodies have moved

void QelChrClipBinder::LateUpdate() {
  // Comes before the clip is looked at, as the end of a blend releases a held clip.
  AdvanceFade();
  if (!_currentClip) return;
  const float now = CurrentClipTime(), before = std::exchange(_tPrev, now);
  // A listener may start another play and raise PlaySerial; the copy keeps the remaining events of
  // this frame tied to the play they came from.
  const int serial = PlaySerial;
  const bool strike0 = !_strike0Fired && QelAnimTiming::Crossed(_curMeta.Strike0, before, now);
  const bool strike1 = !_strike1Fired && QelAnimTiming::Crossed(_curMeta.Strike1, before, now);
  // Half a millisecond of slack lets a clip that stops just short of its length count as ended.
  const bool ended = !_endedFired && _curMeta.Length > 0 && now >= _curMeta.Length - 0.0005f;
  // The marks are set before any event goes out, so listeners see them through StrikeFired and
  // EndedFired, and a play started by a listener can reset them without being overwritten here.
  _strike0Fired |= strike0;
  _strike1Fired |= strike1;
  _endedFired |= ended;
  WrapActiveLoop();

  // Last of all: a listener may play something else, or destroy the body.
  if (strike0) Strike(serial, 0);
  if (strike1) Strike(serial, 1);
  if (ended) ClipEnded(serial);
}

void QelChrClipBinder::AdvanceFade() {
  if (_fadeDur <= 0) return;
  // With a fade of 0.2 s, a frame of 0.05 s adds a quarter, so the blend is done after four such
  // frames.
  _fade = std::min(_fade + float(Clock::Delta()) / _fadeDur, 1.f);
  Weigh();
  if (_fade < 1) return;
  _fadeDur = 0;
  _animator->mixer.Clear(1 - _active);
  if (std::exchange(_holding, false)) _animator->mixer.SetSpeed(_active, _pendingSpeed);
}

void QelChrClipBinder::WrapActiveLoop() {
  if (!_curMeta.Loop || !_currentClip || _currentClip->length <= 0.0001f) return;
  const float time = CurrentClipTime(), length = _currentClip->length;
  if (time < length) return;
  // Carries the overshoot into the next round: at 1.25 s of a 1.2 s clip it goes on from 0.05 s.
  // _tPrev moves along so that the next frame compares from there. The strike marks aren't reset,
  // so a loop strikes only in the round that first reaches the strike.
  _tPrev = std::fmod(time, length);
  _animator->mixer.SetTime(_active, _tPrev);
}
