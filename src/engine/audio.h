// Sound. Without a device time still runs, so that "playing" ends when it would.
#pragma once
#include "engine/asset.h"
#include "engine/component.h"

namespace engine {

class SoundClip : public Asset {
 public:
  static constexpr std::string_view kEndings = ".ogg .wav";
  static std::shared_ptr<SoundClip> Load(const AssetSource&);  // short ones are decoded at once, music streams
  enum class State { Unloaded, Loading, Loaded, Failed };
  State GetState() const { return _state; }
  float Length() const { return _length; }

 private:
  friend class AudioDevice;
  State _state = State::Unloaded;
  float _length = 0;
  std::shared_ptr<struct SoundData> _data;
};

class AudioSource : public Component {
 public:
  std::shared_ptr<SoundClip> clip;
  bool loop = false;
  float volume = 1, pitch = 1;
  bool positional = false;           // flat: the same everywhere
  float nearest = 1, farthest = 30;  // full up to here, silent from there
  void Play();                       // from the start
  void Stop();
  bool Playing() const;
  float Played() const;  // seconds
  void Destroyed(), Disabled();
  static void Fields(FieldList&);

 private:
  friend class AudioDevice;
  int _voice = 0;
  double _started = 0;
};

class AudioListener : public Component {
 public:
  static void Fields(FieldList&);
};

namespace Audio {
void SetVolume(float);  // of everything
float Volume();
}  // namespace Audio

}  // namespace engine
