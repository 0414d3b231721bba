#pragma once
#include "engine/scene/component.h"

namespace engine {
class RenderTexture;
class TexImage;
class VideoPlayer;
}  // namespace engine

/// The intro video on the whole screen, with a button to skip it. Then comes the boot scene, also when there is no
/// video.
class QelSplashIntro : public engine::Component {
 public:
  static void AutoStart();  // at start-up: plays it in the scene "Splash"

  void Created();
  void GoBoot();

 private:
  engine::Node& BuildCanvas();
  void BuildVideo(engine::Node& canvas);
  void BuildSkip(engine::Node& canvas);
  void OnError(const std::string& message);

  engine::Ref<engine::VideoPlayer> _player;
  engine::Ref<engine::TexImage> _view;
  bool _left = false, _urlTried = false;
};
