/*
 * Shows or hides the creature behind the login form by looking up nodes by name in the scenes.
 * Showing first starts the idle clip on the newer model, if there is one. Then the node IntroOrc
 * is switched or, where it is lacking, the backdrop and lens of the node Kamera. Nothing is kept
 * between calls, so each call finds what the scenes hold at that moment.
 */
#include "ui/screens/login/login_intro_orc.h"

#include "engine/assets/assets.h"
#include "engine/base/text.h"
#include "engine/render/animation.h"
#include "engine/render/camera.h"
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"
#include "fx/audio_mgr.h"
#include "kit/engine.h"

namespace {

constexpr std::string_view kIdle = "idle1";

Ref<Node> FindByName(std::string_view name) {
  for (const Scene& scene : Scenes::All())
    for (Node* root : scene.Roots())
      if (auto found = root->Find(name)) return found;
  return nullptr;
}

std::shared_ptr<Clip> LoadIdleClip() {
  auto clips = BuiltIn().All<Clip>("PatcherUI/Vorneth/GUI/NewIntroOrc/ork@idle1");
  // Dropped first, or the fallback to the first clip below could pick one of them.
  std::erase_if(clips, [](auto& clip) { return clip->name.starts_with("__preview__"); });
  const auto idle = std::ranges::find_if(clips, [](auto& clip) { return ContainsFold(clip->name, kIdle); });
  if (idle != clips.end()) return *idle;
  return clips.empty() ? nullptr : clips.front();
}

// Its own idle clip, else the one that comes with the application.
std::string IdleOf(ClipPlayer& player) {
  if (ContainsFold(player.playOnStart, kIdle)) return player.playOnStart;
  const auto clip = LoadIdleClip();
  if (!clip) return "";
  // Compared by name, so repeated calls do not pile up copies in the player's list.
  if (std::ranges::find(player.clips, clip->name, [](auto& known) { return known->name; }) == player.clips.end())
    player.clips.push_back(clip);
  return clip->name;
}

}  // namespace

void QelLoginIntroOrc::SetVisible(bool visible) {
  if (visible) PlayNewOrcIdle();
  if (auto orc = FindByName("IntroOrc")) {
    orc->SetActive(visible);
  } else {
    auto camera = FindByName("Kamera");
    if (!camera) return;
    if (auto backdrop = camera->Child("Quad")) backdrop->SetActive(visible);
    if (auto lens = camera->Get<Camera>()) lens->SetEnabled(visible);
  }
  // The camera that was filming may just have gone dark, so the scene's listener is seen to
  // afterwards.
  if (!visible) QelAudioMgr::Ensure().EnsureSceneListener();
}

void QelLoginIntroOrc::PlayNewOrcIdle() {
  auto orc = FindByName("IntroOrcNew");
  if (!orc) return;
  // The Animator would pose the same model as the ClipPlayer that takes over here.
  if (auto animator = orc->Below<Animator>()) animator->SetEnabled(false);
  auto found = orc->Below<ClipPlayer>();
  ClipPlayer& player = found ? *found : orc->Add<ClipPlayer>();
  const std::string idle = IdleOf(player);
  if (idle.empty()) return;
  player.playOnStart = idle;
  player.loop = true;
  player.SetEnabled(true);
  player.Play(idle);
}
