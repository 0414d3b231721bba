/*
 * Plays the intro clip over the whole screen and loads the boot scene when the clip ends, fails,
 * is skipped or does not exist. Created builds the canvas, the video and the skip button, and
 * leaves at once if BuildVideo made no player. After that the player's events drive it: Prepared
 * starts the playback, FrameReady shows the picture, Ended leaves, and Error may bring one more
 * try. All ways out meet in GoBoot.
 */
#include "boot/splash_intro.h"

#include "engine/assets/assets.h"
#include "engine/base/log.h"
#include "engine/gpu/texture.h"
#include "engine/media/audio.h"
#include "engine/media/video.h"
#include "engine/platform/files.h"
#include "engine/render/camera.h"
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"
#include "engine/ui/canvas.h"
#include "engine/ui/controls.h"
#include "engine/ui/text.h"
#include "kit/engine.h"

namespace {

constexpr const char *kBootScene = "Boot", *kClipPath = "PatcherUI/Vorneth/VORNETH_Launcher/splash",
                     *kPosterPath = "PatcherUI/Vorneth/VORNETH_Launcher/splash_poster";

// The video as a loose file of the package; empty when there is none. What an address leads to shows only when it is
// played.
std::string SplashUrl() {
  const std::string& folder = Files::StreamingFolder();
  std::string file = Files::Join(folder, "splash.mp4");
  // The whole "or" is the condition. A folder given as an address is not tested, so OnError has to
  // deal with a file that is not there.
  return folder.find("://") != folder.npos || Files::Exists(file) ? file : "";
}

// Behind the video everything is black.
void BlackOut() {
  Ref<Camera> camera = Camera::Main();
  if (!camera) camera = First<Camera>();
  if (!camera) {
    Node& made = Node::Create("SplashCamera");
    made.mainCamera = true;
    camera = made.Add<Camera>();
  }
  camera->clear = Camera::Clear::Color;
  camera->background = kBlack;
  // No layer is drawn, so the camera does nothing but clear the screen to black.
  camera->layers = 0;
}

}  // namespace

void QelSplashIntro::AutoStart() {
  // A scene that already contains the component does not get a second one.
  if (Scenes::Active().Name() == "Splash" && !First<QelSplashIntro>())
    Node::Create("SplashIntro").Add<QelSplashIntro>();
}

void QelSplashIntro::Created() {
  Node& canvas = BuildCanvas();
  BuildVideo(canvas);
  auto skip = Node::FindActive("SkipIntro");
  // A skip button that the scene brings along is preferred; BuildSkip makes one only when none is
  // found.
  if (auto button = skip ? skip->Above<Button>() : nullptr)
    button->onClick.Add(*this, &QelSplashIntro::GoBoot);
  else
    BuildSkip(canvas);
  if (_player) return;
  LogWarning("[Splash] Intro clip missing: Resources/{}", kClipPath);
  GoBoot();
}

Node& QelSplashIntro::BuildCanvas() {
  Node& node = Node::Create("SplashCanvas");
  auto& canvas = node.Add<Canvas>();
  canvas.order = 100;
  canvas.fitScreen = true;
  return node;
}

void QelSplashIntro::BuildVideo(Node& canvas) {
  BlackOut();
  auto& view = Node::Create("Video", &canvas).Add<TexImage>();
  view.node().rect->Stretch();
  view.hit = false;
  view.texture = BuiltIn().Find<Texture>(kPosterPath);
  // Without a poster the empty view would show as a plain white area until the first frame.
  if (!view.texture) view.color = kBlack;
  _view = view;

  auto clip = BuiltIn().Find<VideoClip>(kClipPath);
  std::string url = SplashUrl();
  if (!clip && url.empty()) return;
  Node& node = Node::Create("VideoPlayer");
  auto& player = node.Add<VideoPlayer>();
  player.clip = std::move(clip);
  player.url = std::move(url);
  player.target = RenderTexture::Make(1280, 720);
  player.sound = node.Add<AudioSource>();
  player.Prepared.Set(*this, [this] {
    if (_player) _player->Play();
  });
  player.FrameReady.Set(*this, [this] {
    if (!_view || !_player) return;
    _view->texture = _player->target;
    // Takes back the black of a missing poster, which would tint the video black as well.
    _view->color = kWhite;
  });
  player.Ended.Set(*this, &QelSplashIntro::GoBoot);
  player.Error.Set(*this, &QelSplashIntro::OnError);
  // Set before Prepare, as the handlers above do nothing without it. Prepare comes last, so that
  // no event can arrive before its handler is in place.
  _player = player;
  player.Prepare();
}

void QelSplashIntro::BuildSkip(Node& canvas) {
  Node& skip = Node::Create("SkipIntro", &canvas);
  skip.Add<Image>().color = kBlack.WithAlpha(0.01f);  // all but invisible, so that the whole area takes the tap
  skip.Add<Button>().onClick.Set(*this, &QelSplashIntro::GoBoot);
  skip.rect->PinTo({1, 0}).SetPos({-40, 28}).SetSize({220, 52});
  auto& label = Node::Create("Label", &skip).Add<Text>();
  label.node().rect->Stretch();
  label.managed = false;
  label.size = 28;
  label.style = FontStyle::Bold;
  label.align = Align::Right;
  label.color = {1, 0.92f, 0.55f};
  label.rich = true;
  label.hit = false;
  label.Set("<u>Skip Intro</u>");
}

// A clip that doesn't play is replaced by the loose file, once.
void QelSplashIntro::OnError(const std::string& message) {
  LogWarning("[Splash] {}", message);
  std::string url = SplashUrl();
  // The flag allows one retry only; a loose file that is broken too would otherwise fail and
  // restart without end.
  if (_urlTried || url.empty() || !_player) return GoBoot();
  _urlTried = true;
  _player->Stop();
  // The clip is taken away so that the player has only the address left to play.
  _player->clip = nullptr;
  _player->url = url;
  _player->Prepare();
}

void QelSplashIntro::GoBoot() {
  // A tap on the button and the end of the clip can both arrive. Only the first stops the player
  // and loads the scene.
  if (std::exchange(_left, true)) return;
  if (_player) _player->Stop();
  Scenes::Load(kBootScene);
}
