// Plays one video into a texture. Events come on the main thread, none after Stop.
//
//   player.clip = pack->Find<VideoClip>("Intro");
//   player.target = RenderTexture::Make(1280, 720);
//   player.Prepared.Set(*this, [&] { player.Play(); });
//   player.Prepare();
#pragma once
#include "engine/assets/asset.h"
#include "engine/scene/component.h"
#include "engine/scene/event.h"

namespace engine {

class AudioSource;
class RenderTexture;

struct VideoClip : Asset {
  static constexpr std::string_view kEndings = ".mp4 .webm";
  static std::shared_ptr<VideoClip> Load(const AssetSource&);
  AssetSource source;
};

class VideoPlayer : public Component {
 public:
  std::shared_ptr<VideoClip> clip;  // or
  std::string url;                  // a file or an address
  bool loop = false;
  std::shared_ptr<RenderTexture> target;  // the frame is fitted to its width
  Ref<AudioSource> sound;
  Event<> Prepared, Ended;
  Event<int64_t> FrameReady;  // the target shows this one
  Event<const std::string&> Error;
  void Prepare();
  void Play();
  void Stop();
  void Update();
  void Destroyed();
  static void Fields(FieldList&);

 private:
  std::shared_ptr<struct VideoDecoder> _decoder;
  bool _prepared = false, _playing = false;
  double _time = 0;
};

}  // namespace engine
