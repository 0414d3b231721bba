/*
 * Holds drawing to what the device can bear and reports what it costs. The limits depend on
 * LowMemoryDevice, which the distances in the header ask too. The measuring half keeps one current
 * section for the whole program, and counts visible renderers or formats the counters that others
 * write.
 */
#include "boot/mobile_perf.h"

#include "engine/base/format.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/render/animation.h"
#include "engine/render/camera.h"
#include "engine/render/particle_system.h"
#include "engine/render/quality.h"
#include "engine/scene/node.h"

namespace {

constexpr double kLongSectionMs = 40;
constexpr int kTransparentQueue = 3000;

bool loggedLowMemory = false;
std::string sectionName = "boot";
double sectionAt = 0;

struct Census {
  int meshes = 0;
  int skins = 0;
  int transparent = 0;
  int particles = 0;
  int shadowCasters = 0;
  std::set<const Material*> materials;

  void Count(const Renderer& renderer) {
    // Renderers that are off or not seen add nothing, not even their materials.
    if (!renderer.Running() || !renderer.Seen()) return;
    meshes += renderer.Class().Is(ClassOf<MeshRenderer>());
    skins += renderer.Class().Is(ClassOf<SkinnedRenderer>());
    shadowCasters += renderer.castShadows;
    // A renderer counts once, however many of its materials are transparent. Slots may be empty.
    transparent += std::ranges::any_of(renderer.shared, [](auto& m) { return m && m->queue >= kTransparentQueue; });
    for (auto& material : renderer.shared)
      if (material) materials.insert(material.get());
  }
};

}  // namespace

bool QelMobilePerf::LowMemoryDevice() {
  // A reported size below 1 MB is taken as unknown, and such a device isn't treated as low on
  // memory. Exactly 3072 MB still is.
  return Device::Mobile() && Device::MemoryMb() >= 1 && Device::MemoryMb() <= LowMemoryMb;
}

void QelMobilePerf::ApplyCameraLens(Camera& camera) {
  camera.nearClip = NearClip();
  camera.farClip = FarClip();
  camera.multisample = false;
}

// Takes the lower of the present value and the cap, so a player's more modest choice stays. It
// therefore has to run again after settings are applied. A bias of 1 becomes 0.45 on a low-memory
// device and 0.6 elsewhere; one of 0.3 stays.
void QelMobilePerf::ApplyQualityCaps() {
  if (LowMemoryDevice()) {
    quality.shadows = Quality::Shadows::Off;
    quality.shadowDistance = 0;
    quality.lodBias = std::min(quality.lodBias, 0.45f);
    if (!std::exchange(loggedLowMemory, true)) LogInfo("[Perf] Low-memory device RAM={}MB", Device::MemoryMb());
  } else {
    quality.shadowDistance = std::min(quality.shadowDistance, MobileShadowDistance);
    // Relies on the order of the enum's values: whatever ranks above Hard is brought down to it.
    quality.shadows = std::min(quality.shadows, Quality::Shadows::Hard);
  }
  quality.lodBias = std::min(quality.lodBias, 0.6f);
}

// Reads the setting as it stands, so the answer is right only after ApplyQualityCaps has run.
bool QelMobilePerf::SunShadowMode() { return quality.shadows != Quality::Shadows::Off; }

void QelMobilePerf::TuneSkinnedMeshes(Node& root) {
  root.Each<SkinnedRenderer>([](SkinnedRenderer& renderer) {
    renderer.castShadows = false;
    renderer.receiveShadows = false;
  });
}

void QelMobilePerf::DisableHudAnimators(Node& hudRoot) {
  hudRoot.Each<Animator>([](Animator& animator) { animator.SetEnabled(false); });
}

void QelMobilePerf::LogVisible(std::span<Node* const> roots) {
  Census census;
  for (Node* root : roots) {
    if (!root) continue;
    // Playing systems count whether or not they are on the screen, unlike the renderers below.
    root->Each<ParticleSystem>([&](ParticleSystem& system) { census.particles += system.IsPlaying(); });
    root->Each<Renderer>([&](Renderer& renderer) { census.Count(renderer); });
  }
  LogInfo("[Perf] visible mesh={} skin={} transparent={} particles={} uniqueMat={} shadow={}", census.meshes,
          census.skins, census.transparent, census.particles, census.materials.size(), census.shadowCasters);
}

void QelMobilePerf::Section(std::string_view name) {
  const double now = Clock::Real();
  // The time belongs to the section that ends here, so it is logged before the name changes.
  // Section("map") at 10.00 s and Section("ui") at 10.05 s log 50 ms in 'map'. The first call has
  // no start to measure from and logs nothing.
  if (double ms = (now - sectionAt) * 1000; sectionAt > 0 && ms >= kLongSectionMs)
    LogInfo("[Perf] {:.0f} ms in '{}'", ms, sectionName);
  sectionName = name.empty() ? "world" : name;
  sectionAt = now;
}

// The reference is to the shared name, so its text changes with the next Section.
const std::string& QelMobilePerf::SectionName() { return sectionName; }

std::string QelMobilePerf::StatsLine() {
  return fmt::format("UPC states={} visuals={} (N{}/M{}/F{}) pool={} jobs={} last={}/{:.1f}ms", StatPlayerStates,
                     StatPlayerVisuals, StatTierNear, StatTierMid, StatTierFar, StatPooled, StatJobQueue,
                     StatJobsThisFrame, StatLastJobMs);
}
