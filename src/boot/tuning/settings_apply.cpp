#include "boot/mobile_perf.h"
#include "boot/settings.h"
#include "boot/tuning/mobile_visuals.h"
#include "engine/base/text.h"
#include "engine/loop.h"
#include "engine/platform/device.h"
#include "engine/render/camera.h"
#include "engine/render/quality.h"
#include "engine/ui/canvas.h"
#include "fx/audio_mgr.h"
#include "ui/core/kit/code_window.h"
#include "world/avatar/remote/other_player.h"
#include "world/units/user_world.h"
#include "world/world_bootstrap.h"

namespace {

using S = QelSettings;

// Makes the HUD as large as the player wants it, as far as the upper bars have room beside each other, and the command
// bar below the chat. He may unfold or turn the phone.
class GuiSize : public Component {
 public:
  using Needs = Canvas;
  void Update() {
    constexpr Vec2 kReference{1024, 768}, kLeastRoom{1024, 540};
    const Vec2 screen = glm::max(Device::ScreenSize(), Vec2(1));
    const Vec2 usual = screen / kReference, largest = screen / kLeastRoom;
    const float room = std::min(largest.x, largest.y) / std::sqrt(usual.x * usual.y);
    node().Get<Canvas>()->reference = kReference / std::min(std::max(S::GuiScale, 0.5f), room);
  }
};

void Limit(float& value, float low, float high) { value = std::clamp(value, low, high); }

void BringIntoRange() {
  for (float* scale : {&S::GeniePanelScale, &S::ZurPanelScale, &S::MerchantUiScale}) Limit(*scale, 0.6f, 2);
  Limit(S::PazarSectionScale, 0.4f, 2);
  Limit(S::FogDistance, 30, 140);
}

void ApplyEngineQuality() {
  quality.SetLevel(S::GeneralQuality);
  quality.textureMipLimit = 3 - std::clamp(S::TextureQuality, 0, 3);
  quality.shadows = S::ShadowQuality <= 0   ? Quality::Shadows::Off
                    : S::ShadowQuality == 1 ? Quality::Shadows::Hard
                                            : Quality::Shadows::Soft;
  quality.shadowResolution = std::clamp(S::ShadowQuality, 0, 3);
  Loop::SetFrameRate(S::FrameRate());
  QelMobilePerf::ApplyQualityCaps();
  const float wished = std::clamp((S::ResolutionBias + 200) / 800, 0.f, 1.f);
  quality.renderScale = 0.55f + (1.15f - 0.55f) * wished;
}

// A smaller reference screen makes larger elements.
void ApplyGuiScale() {
  const auto canvas = hudCanvas ? hudCanvas->Above<Canvas>() : nullptr;
  if (canvas && canvas->fitScreen) canvas->node().Need<GuiSize>().Update();
}

void ApplyWorldView() {
  QelMobilePerf::ViewDistanceScale = S::LimitView ? 0.5f : 1;
  if (auto camera = Camera::Main()) QelMobilePerf::ApplyCameraLens(*camera);
  QelMobileVisuals::ApplyFog();
  if (auto* others = QelUserWorld::Instance()) others->RefreshViewOptions();
}

// Hiding shows at once. Those in view are also dressed again, since what was hidden when they came was never put on.
void ApplyCosmeticHides() {
  static std::array<bool, 4> applied{};
  const std::array hides{S::HideOthersWings, S::HideOthersPathos, S::HideOthersFairy, S::HideWeaponFX};
  const bool changed = std::exchange(applied, hides) != hides;
  if (Node* body = QelWorldBootstrap::OwnBody()) S::HideNamedCosmetics(*body, true);
  const auto* others = QelUserWorld::Instance();
  if (!others) return;
  for (const auto& player : others->Players()) {
    if (!player) continue;
    S::HideNamedCosmetics(player->node(), false);
    if (changed) player->RequestRedress();
  }
}

}  // namespace

int QelSettings::FrameRate() { return TargetFps > 15 ? int(RoundEven(std::min(TargetFps, 144.f))) : 15; }

void QelSettings::ApplyAll() {
  BringIntoRange();
  ApplyEngineQuality();
  QelAudioMgr::Ensure().ApplySettings();
  ApplyGuiScale();
  for (auto apply : windows) apply();
  ApplyWorldView();
  ApplyCosmeticHides();
  Changed();
}
