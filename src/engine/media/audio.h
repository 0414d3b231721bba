// Sound. Without a device time still runs, so that "playing" ends when it would.
//
//   auto& source = node.Add<AudioSource>();
//   source.clip = pack->Find<SoundClip>("Sound/hit");
//   source.positional = true;
//   source.Play();
#pragma once
#include "engine/assets/asset.h"
#include "engine/scene/component.h"

namespace engine {

class SoundClip : public Asset {
 public:
  static constexpr std::string_view kEndings = ".ogg .wav .mp3";
  // Decoded beside the main thread: short ones as a whole, music while it plays.
  static std::shared_ptr<SoundClip> Load(const AssetSource&);
  static std::shared_ptr<SoundClip> Make(int rate, int channels, std::vector<int16_t> samples);
  enum class State { Unloaded, Loading, Loaded, Failed };
  State GetState();
  float Length();  // waits until it is known

 private:
  friend class AudioSource;
  void TakeDecoded();
  std::shared_ptr<class SoundDecoding> _decoding;
  State _state = State::Unloaded;
  float _length = 0;
  std::shared_ptr<struct SoundData> _data;
};

class AudioSource : public Component {
 public:
  static constexpr int kLateOrder = 9500;  // whoever moves or fades it has done so
  std::shared_ptr<SoundClip> clip;
  bool loop = false;
  float volume = 1, pitch = 1;       // may change while it plays
  bool positional = false;           // flat: the same everywhere
  float nearest = 1, farthest = 30;  // full up to here, silent from there
  void Play();  // from the start, and as soon as the clip is decoded. What played before sounds until then
  void Stop();
  bool Playing() const { return _playing; }
  float Played() const { return float(_played); }  // seconds
  void LateUpdate();
  void Disabled();
  void Destroyed();
  static void Fields(FieldList&);

 private:
  void Begin();
  void Take(std::shared_ptr<struct Voice>);
  void Place();
  bool Over() const;
  std::shared_ptr<SoundClip> _next;  // is to sound once it is decoded
  std::shared_ptr<Voice> _voice;     // none without a device
  bool _playing = false;
  double _played = 0, _end = 0;
};

// The player's ears.
class AudioListener : public Component {
 public:
  static constexpr int kLateOrder = 9500;
  void LateUpdate();
  static void Fields(FieldList&) {}
};

namespace Audio {
void SetVolume(float);  // of everything
float Volume();
void Silence();  // as if there were no device. The loop calls it off screen, and the next two
void Pause(bool);
void Close();
}  // namespace Audio

void RegisterMedia();  // makes the component classes of sound and video known to files

}  // namespace engine
