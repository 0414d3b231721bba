// QelChrClipBinder: plays a body's clips by the names of their states and blends from one to the next.
//
//   if (QelChrClipBinder::Has(_animator, "ANI_RUN")) QelChrClipBinder::Play(_animator, "ANI_RUN", 0.2f);
//   binder.Strike.Add(*this, [this](int serial, int index) { Hit(serial); });     // the blow lands in this frame
//
// The operations that take an animator serve every unit: without one, or without clips, there is nothing to play.
#pragma once
#include "engine/base/text.h"
#include "engine/render/animation.h"
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "world/avatar/body/anim_timing.h"

class QelChrAnimMeta;

class QelChrClipBinder : public Component {
 public:
  using Needs = Animator;
  using Clips = std::vector<std::shared_ptr<Clip>>;

  static QelChrClipBinder* Of(Ref<Animator>);
  static bool Ready(Ref<Animator> a) { return Of(a); }
  static bool Has(Ref<Animator>, std::string_view state);
  static void Play(Ref<Animator>, std::string_view state, float fade = 0, float normalizedTime = 0, float speed = 1,
                   bool holdDuringBlend = false);
  static const Clips& ClipsOf(Ref<Animator>);
  static float ClipLength(Ref<Animator>, std::string_view state, float fallback);
  static float NormalizedTime(Ref<Animator>);  // above 1 once a clip stands at its end
  static bool IsName(Ref<Animator>, std::string_view state);
  static void Hold(Ref<Animator>, float normalizedTime);

  void Bind(std::string_view animSet);                      // the set's clips
  void BindNodeClips(std::string_view animSet, Clips own);  // a body's own, found by the numbers before their names too
  void BindSelectClips(Clips own);                          // those of the character hall: PreSelect, Selected, Dummy
  void Unbind();

  // The state that plays already starts again at once. While a blend holds, both poses stand still and the new clip
  // waits.
  void PlayState(std::string_view state, float fade = 0, float normalizedTime = 0, float speed = 1,
                 bool holdDuringBlend = false);
  int PlaySerial = 0;      // tells plays apart
  Event<int, int> Strike;  // serial, 0 or 1: the clip's first or second strike, each once a play
  Event<int> ClipEnded;    // serial
  void SetClipSpeed(float speed);
  void HoldFrame(float normalizedTime);  // and stays there, as the dead do

  void SetManualTime(bool manual);  // then only Evaluate moves the body
  void Evaluate(float deltaTime);

  std::shared_ptr<Clip> Find(std::string_view state) const;
  bool HasState(std::string_view state) const { return bool(Find(state)); }
  std::optional<QelClipMeta> TryGetMeta(std::string_view state) const;
  const std::string& Current() const { return _current; }
  const Clips& AllClips() const { return _all; }
  const QelClipMeta& CurrentMeta() const { return _curMeta; }
  float CurrentPlaybackSpeed() const { return _pendingSpeed > 0.01f ? _pendingSpeed : 1; }
  float CurrentClipTime() const { return _animator->mixer.Time(_active); }
  float CurrentNormalizedTime() const;
  bool StrikeFired(int index) const { return index == 0 ? _strike0Fired : _strike1Fired; }
  bool EndedFired() const { return _endedFired; }

  void Enabled();
  void Disabled();
  void LateUpdate();

 private:
  using ByIndex = std::map<int, std::shared_ptr<Clip>>;
  void Begin(Clips);
  void Alias(const ByIndex&, int index, std::string_view name);
  bool WantsLoop(std::string_view state, const Clip&) const;
  void Weigh();
  void AdvanceFade();
  void WrapActiveLoop();

  Ref<Animator> _animator = node().Get<Animator>();
  bool _bound = false;
  TextMap<std::shared_ptr<Clip>> _map;
  Clips _all;
  const QelChrAnimMeta* _metaSet = nullptr;

  int _active = 0;                // input of the mixer
  float _fade = 1, _fadeDur = 0;  // its share, and how long it takes to grow; 0 = it doesn't
  bool _holding = false;
  std::string _current;
  std::shared_ptr<Clip> _currentClip;
  QelClipMeta _curMeta;
  float _pendingSpeed = 1;
  float _tPrev = 0;  // clip time up to which strikes were looked for
  bool _strike0Fired = false, _strike1Fired = false, _endedFired = false;
};
