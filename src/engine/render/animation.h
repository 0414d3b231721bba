// Animation: clips, a mixer of two of them, and the components that play them. Poses are real node transforms, final
// after the animation step of each frame.
#pragma once
#include "engine/assets/asset.h"
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/event.h"

namespace engine {

struct ClipEvent {
  float time = 0;
  std::string name;
};

struct ClipTrack {
  enum class Kind : uint8_t { Position, Rotation, Scale } kind;
  bool steps = false;  // jumps from key to key
  std::string path;    // of the node below the animator; else the first of that name
  std::vector<float> times;
  std::vector<Vec4> values;
};

class Clip : public Asset {
 public:
  static constexpr std::string_view kEndings = ".glb";
  static std::shared_ptr<Clip> Load(const AssetSource&);
  static std::vector<std::shared_ptr<Clip>> LoadAll(const AssetSource&);
  std::shared_ptr<Clip> Copy() const { return std::make_shared<Clip>(*this); }
  float length = 0;
  bool loop = false;
  std::vector<ClipEvent> events;
  std::vector<ClipTrack> tracks;
};

// Two inputs, blended by weight. An input's time goes on past the clip's end; the pose stays there, or wraps with
// `repeat`.
class ClipMixer {
 public:
  // Its weight is 0 until set.
  void Set(int input, std::shared_ptr<Clip>, float time = 0, float speed = 1, bool repeat = false);
  void Clear(int input) { _inputs[size_t(input)] = {}; }
  const std::shared_ptr<Clip>& Get(int input) const { return _inputs[size_t(input)].clip; }
  float Time(int input) const { return _inputs[size_t(input)].time; }
  void SetTime(int input, float time) { _inputs[size_t(input)].time = time; }
  float Speed(int input) const { return _inputs[size_t(input)].speed; }
  void SetSpeed(int input, float speed) { _inputs[size_t(input)].speed = speed; }
  float Weight(int input) const { return _inputs[size_t(input)].weight; }
  void SetWeight(int input, float weight) { _inputs[size_t(input)].weight = weight; }
  float speed = 1;
  bool manual = false;  // only Evaluate moves its time

 private:
  friend class Animator;
  struct Input {
    std::shared_ptr<Clip> clip;
    float time = 0, speed = 1, weight = 0;
    bool repeat = false;
    float PoseTime() const;
  };
  std::array<Input, 2> _inputs;
};

enum class Culling : uint8_t { Always, PoseWhenSeen, StopUnseen };

// Moves the nodes below its object. Those that no clip moves keep their transform.
class Animator : public Component {
 public:
  ClipMixer mixer;
  float speed = 1;
  Culling culling = Culling::Always;
  Event<const ClipEvent&> clipEvent;  // of the heavier input, once a cycle
  void Evaluate(float seconds);       // poses now, also with 0 and when disabled
  void Rebind();                      // after nodes came, went or were renamed below it
  static void Fields(FieldList&);

 private:
  friend class AnimationStep;
  void Advance(float seconds, std::vector<ClipEvent>& passed);
  void Pose();
  bool SeenBelow();
  std::shared_ptr<class Skeleton> _skeleton;
  std::vector<Ref<class Renderer>> _renderers;
};

// Plays named clips on its object; one starts by itself when named.
class ClipPlayer : public Component {
 public:
  std::vector<std::shared_ptr<Clip>> clips;
  std::string playOnStart;
  bool loop = true;
  bool Play(std::string_view name);
  void Stop();
  bool Playing() const;
  void Started();
  void Update();
  static void Fields(FieldList&);

 private:
  void Pose();
  std::shared_ptr<Clip> _clip;
  std::shared_ptr<class Skeleton> _skeleton;
  float _time = 0;
};

}  // namespace engine
