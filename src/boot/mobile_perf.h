// How much this device is asked to draw and to animate.
//
//   if (distance > QelMobilePerf::NameplateCull()) Hide();
//   QelMobilePerf::Section("map");        // logs how long the section before took, if that was long
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

namespace engine {
class Camera;
class Node;
}  // namespace engine

class QelMobilePerf {
 public:
  static constexpr float MobileNearClip = 0.15f;
  static constexpr float MobileFarClip = 110;
  static constexpr float NameplateCullMobile = 45;
  static constexpr float AnimCullMobile = 32;
  static constexpr float MobileShadowDistance = 20;
  static constexpr int LowMemoryMb = 3072;
  static constexpr float TierHysteresis = 3;  // metres that keep a player at a tier's border from flipping
  static constexpr bool UseMobileBudget = true;
  static constexpr Color Horizon{0.72f, 0.73f, 0.70f, 1};

  static inline float ViewDistanceScale = 1;  // of all distances up to which something is shown
  static inline bool VerboseLog = false;

  static bool LowMemoryDevice();
  static float NearClip() { return MobileNearClip; }
  static float FarClip() { return (LowMemoryDevice() ? 80 : MobileFarClip) * ViewDistanceScale; }
  static float NameplateCull() { return (LowMemoryDevice() ? 32 : NameplateCullMobile) * ViewDistanceScale; }
  static float AnimCull() { return LowMemoryDevice() ? 22 : AnimCullMobile; }
  static float TierNear() { return (LowMemoryDevice() ? 18.f : 25.f) * ViewDistanceScale; }
  static float TierMid() { return (LowMemoryDevice() ? 28.f : 40.f) * ViewDistanceScale; }
  static float TierFar() { return (LowMemoryDevice() ? 48.f : 70.f) * ViewDistanceScale; }
  static int MaxVisualPlayers() { return LowMemoryDevice() ? 24 : 60; }
  static int MaxNearPlayers() { return LowMemoryDevice() ? 8 : 20; }
  static float VisualJobBudgetMs() { return LowMemoryDevice() ? 1.5f : 2.5f; }

  static void ApplyCameraLens(Camera& camera);
  static void ApplyQualityCaps();  // after the player's settings: no more than the device can do
  static bool SunShadowMode();     // whether the sun casts shadows
  static void TuneSkinnedMeshes(Node& root);
  static void DisableHudAnimators(Node& hudRoot);
  static void TickWorldLod();  // animates the NPCs that are near or on the screen
  static void EnsureWatch();   // starts the watcher of slow frames

  static void LogVisible(std::span<Node* const> roots);
  static void Section(std::string_view name);
  static const std::string& SectionName();
  static std::string StatsLine();

  // Written by the world of remote players.
  static inline int StatPlayerStates = 0;
  static inline int StatPlayerVisuals = 0;
  static inline int StatTierNear = 0;
  static inline int StatTierMid = 0;
  static inline int StatTierFar = 0;
  static inline int StatPooled = 0;
  static inline int StatJobQueue = 0;
  static inline int StatJobsThisFrame = 0;
  static inline float StatLastJobMs = 0;
};
