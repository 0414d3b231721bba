/*
 * Moves the time of animation clips forward and writes their poses through a Skeleton. An Animator
 * blends the weighted clips of its mixer and reports the clips' events; a ClipPlayer plays one
 * clip by name. Scene3d::Animate runs the animators by way of AnimationStep, which spares those
 * out of sight, while a ClipPlayer moves on in its own Update.
 */
#include "engine/render/animation.h"

#include "engine/assets/fields.h"
#include "engine/base/clock.h"
#include "engine/render/render.h"
#include "engine/render/renderer.h"
#include "engine/render/skeleton.h"

namespace engine {

namespace {

// fmod keeps the sign, so -0.25 in a clip of length 1 becomes 0.75. The length must not be 0.
float Wrapped(float time, float length) {
  float rest = std::fmod(time, length);
  return rest < 0 ? rest + length : rest;
}

// Events at the first moment count, those at the last belong to the next step.
void CollectPassed(const Clip& clip, float from, float to, bool repeat, std::vector<ClipEvent>& passed) {
  if (clip.events.empty() || to <= from) return;
  // `end` may lie beyond the clip. With a length of 2 and a step from 1.9 to 2.1, an event at 0.05
  // counts, as 2.05 is below 2.1. In one step an event is reported once at most, and none when
  // time stands still or runs backwards.
  float start = repeat && clip.length > 0 ? Wrapped(from, clip.length) : from, end = start + (to - from);
  for (const ClipEvent& event : clip.events) {
    bool now = event.time >= start && event.time < end;
    bool nextRound = repeat && event.time < start && event.time + clip.length < end;
    if (now || nextRound) passed.push_back(event);
  }
}

}  // namespace

void ClipMixer::Set(int input, std::shared_ptr<Clip> clip, float time, float speed, bool repeat) {
  _inputs[size_t(input)] = {std::move(clip), time, speed, 0, repeat};
}

// The input's own time runs on without wrapping. At 2.5 in a clip of length 2, a repeating input
// shows 0.5 and another holds the end at 2.
float ClipMixer::Input::PoseTime() const {
  return repeat && clip->length > 0 ? Wrapped(time, clip->length) : glm::clamp(time, 0.f, clip->length);
}

void Animator::Advance(float seconds, std::vector<ClipEvent>& passed) {
  auto& inputs = mixer._inputs;
  // Only the heavier clip reports events, so a blend of two doesn't report both sets; at equal
  // weights it is the first.
  const auto* heavier = &inputs[inputs[1].weight > inputs[0].weight ? 1 : 0];
  for (auto& input : inputs) {
    if (!input.clip) continue;
    float before = std::exchange(input.time, input.time + seconds * speed * mixer.speed * input.speed);
    if (&input == heavier) CollectPassed(*input.clip, before, input.time, input.repeat, passed);
  }
}

void Animator::Pose() {
  // Made with the first pose, so its existence also tells AnimationStep that the animator has been
  // posed.
  if (!_skeleton) _skeleton = std::make_shared<Skeleton>(node());
  for (auto& input : mixer._inputs)
    if (input.clip && input.weight > 0) _skeleton->Add(input.clip, input.PoseTime(), input.weight);
  _skeleton->Write();
}

void Animator::Evaluate(float seconds) {
  // Events are gathered first and reported after the pose is written, so listeners find the nodes
  // in the new pose.
  std::vector<ClipEvent> passed;
  Advance(seconds, passed);
  Pose();
  Ref<Animator> self = *this;  // a listener may destroy it
  for (const ClipEvent& event : passed)
    if (self) clipEvent(event);
}

void Animator::Rebind() {
  if (_skeleton) _skeleton->Forget();
  _renderers.clear();
}

bool Animator::SeenBelow() {
  // The list is kept between calls and gathered anew only when it is empty or a renderer in it is
  // gone. Renderers added later may go unnoticed until Rebind clears it.
  if (_renderers.empty() || std::ranges::any_of(_renderers, [](auto& r) { return !r; })) {
    _renderers.clear();
    node().Each<Renderer>([&](Renderer& r) { _renderers.push_back(r); });
  }
  return std::ranges::any_of(_renderers, [](auto& r) { return r->Seen(); });
}

void Animator::Fields(FieldList& f) {
  f("speed", &Animator::speed);
  f.Enum("culling", &Animator::culling, {"always", "poseWhenSeen", "stopUnseen"});
}

class AnimationStep {
 public:
  static void Run(float seconds) {
    All<Animator>([&](Animator& a) {
      if (!a.Running() || a.mixer.manual) return;
      bool posed = bool(a._skeleton);  // nobody should be seen in the pose of the file, not even for one frame
      if (a.culling == Culling::Always || !posed || a.SeenBelow()) return a.Evaluate(seconds);
      std::vector<ClipEvent> unheard;
      // Out of sight the clips' time still runs on in this mode, but no pose is written and the
      // events are dropped. In the remaining mode time stands still.
      if (a.culling == Culling::PoseWhenSeen) a.Advance(seconds, unheard);
    });
  }
};

void Scene3d::Animate() { AnimationStep::Run(float(Clock::Delta())); }

// Takes the first clip of that name and shows its beginning at once. An unknown name returns false
// and leaves the current clip playing.
bool ClipPlayer::Play(std::string_view name) {
  auto found = std::ranges::find_if(clips, [&](auto& clip) { return clip && clip->name == name; });
  if (found == clips.end()) return false;
  _clip = *found;
  _time = 0;
  _skeleton = std::make_shared<Skeleton>(node());
  Pose();
  return true;
}

void ClipPlayer::Pose() {
  _skeleton->Add(_clip, std::min(_time, _clip->length), 1);
  _skeleton->Write();
}

// Writes nothing, so the nodes stay in their last pose.
void ClipPlayer::Stop() { _clip.reset(); }
bool ClipPlayer::Playing() const { return bool(_clip); }

void ClipPlayer::Started() {
  // A clip that was started earlier by Play isn't replaced.
  if (!playOnStart.empty() && !_clip) Play(playOnStart);
}

void ClipPlayer::Update() {
  if (!_clip) return;
  _time += float(Clock::Delta());
  // Settled before posing, so that the end is still shown: at 1.01 in a clip of length 1, Pose
  // shows 1 and then the clip stops. Looping, it goes on at 0.01.
  bool over = !loop && _time >= _clip->length;
  if (loop && _clip->length > 0) _time = Wrapped(_time, _clip->length);
  Pose();
  if (over) Stop();
}

void ClipPlayer::Fields(FieldList& f) {
  f("clips", &ClipPlayer::clips)("playOnStart", &ClipPlayer::playOnStart)("loop", &ClipPlayer::loop);
}

}  // namespace engine
