/*
 * Sets the lens, quality caps, sun, ambient light, fog and post effect for a world view. Apply
 * does it all for one camera and remembers the sun, which PolishMap and later settings changes
 * then use. Ambient light and fog go into the shared environment, so their methods need no
 * instance.
 */
#include "boot/tuning/mobile_visuals.h"

#include "boot/mobile_perf.h"
#include "boot/settings.h"
#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "world/map_visual_polish.h"

namespace {

constexpr float kLeastBakedIntensity = 0.85f;
constexpr float kNearestFogEnd = 30;
// A fog that ends at 100 starts at 45.
constexpr float kFogStartShare = 0.45f;

void ApplyPostEffect(Camera& camera) {
  auto& effect = camera.node().Need<PostEffect>();
  effect.SetEnabled(true);
  effect.sharpen = 1.05f;
  effect.sharpenClamp = 0.35f;
  effect.saturation = 0.92f;
  effect.contrast = 1.02f;
  effect.brightness = 1.02f;
  effect.dither = 0.012f;
  effect.antiAlias = 1.2f;
}

}  // namespace

QelMobileVisuals& QelMobileVisuals::Ensure() {
  return Instance() ? *Instance() : Node::Create("MobileVisuals").Add<QelMobileVisuals>();
}

void QelMobileVisuals::Created() {
  Scenes::Keep(node());
  QelSettings::Changed.Set(*this, &QelMobileVisuals::OnSettingsChanged);
}

// QelSettings::ApplyAll raises Changed as its last step, so the sun's shadows are decided again
// from the new settings. Before the first Apply there is no sun and only the caps are set.
void QelMobileVisuals::OnSettingsChanged() {
  if (!Running()) return;
  QelMobilePerf::ApplyQualityCaps();
  if (_sun) ApplyLighting(*_sun);
}

void QelMobileVisuals::Apply(Camera& camera, Ref<Light> sun) {
  _sun = sun;
  QelMobilePerf::ApplyCameraLens(camera);
  QelMobilePerf::ApplyQualityCaps();
  if (sun) ApplyLighting(*sun);
  ApplyAmbientSky();
  if (enablePostEffect) ApplyPostEffect(camera);
  LogInfo("[Visuals] Mobile 60 budget applied (lightmap-first, hard/off shadows)");
}

// Call Apply first, or the polish gets a null sun.
void QelMobileVisuals::PolishMap(Node& mapRoot) { QelMapVisualPolish::Apply(mapRoot, _sun, true); }

// A sun with baked light keeps its baked colour, is at least 0.85 strong and casts no live
// shadows. Intensity comes from the baked value, not from the last result, so repeated calls do
// not add up.
void QelMobileVisuals::ApplyLighting(Light& sun) {
  const bool baked = sun.bakedIntensity > 0;
  sun.color = baked ? sun.bakedColor : Color{1, 0.96f, 0.88f, 1};
  sun.intensity = baked ? std::max(sun.bakedIntensity, kLeastBakedIntensity) : 1.05f;
  sun.shadows = !baked && QelMobilePerf::SunShadowMode();
  sun.shadowStrength = 0.72f;
  sun.shadowBias = 0.04f;
  sun.shadowNormalBias = 0.35f;
}

void QelMobileVisuals::ApplyAmbientSky() {
  environment.skyLight = {0.55f, 0.68f, 0.85f, 1};
  environment.sideLight = {0.42f, 0.45f, 0.48f, 1};
  environment.groundLight = {0.22f, 0.20f, 0.18f, 1};
  environment.lightIntensity = 1.05f;
  ApplyFog();
}

void QelMobileVisuals::ApplyFog() {
  environment.fog = QelSettings::Fog;
  environment.fogColor = QelMobilePerf::Horizon;
  // The upper bound is raised to 30 as well, since std::clamp needs its bounds in order. With a
  // far clip of 100, a FogDistance of 140 gives 100.
  environment.fogEnd =
      std::clamp(QelSettings::FogDistance, kNearestFogEnd, std::max(QelMobilePerf::FarClip(), kNearestFogEnd));
  environment.fogStart = environment.fogEnd * kFogStartShare;
}

void QelMobileVisuals::Fields(FieldList& f) { f("enablePostEffect", &QelMobileVisuals::enablePostEffect); }
