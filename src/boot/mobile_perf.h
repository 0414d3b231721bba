#pragma once

namespace engine {
class Camera;
class Node;
}  // namespace engine

// What this device can do, and what follows from it.
class QelMobilePerf {
 public:
  static inline float ViewDistanceScale = 1;  // of all distances up to which something is shown
  static inline bool VerboseLog = false;

  static void ApplyQuality();      // the level, the size of textures and the shadows that the player has set
  static void ApplyQualityCaps();  // after the player's settings: no more than the device can do
  static void ApplyCameraLens(engine::Camera& camera);  // how far it sees
  static void DisableHudAnimators(engine::Node& hudRoot);
};
