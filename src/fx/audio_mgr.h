#pragma once
#include "engine/math.h"
#include "kit/singleton.h"

// Plays the game's sounds and music by their numbers.
class QelAudioMgr : public engine::Component, public Singleton<QelAudioMgr> {
 public:
  // Without a place it sounds everywhere. False when there is no such sound, or the player hears none.
  bool PlayOnce(int32_t soundId, std::optional<engine::Vec3> at = {}, bool force = false, float volumeScale = 1);
  void PlayLoginBgm();
  void EnsureSceneListener();  // the scene has exactly one pair of ears
};
