// QelAudioMgr: plays the game's sounds and music by their numbers.
//
//   QelAudioMgr::Play(QelSoundIds::WarpZone, gate.WorldPos());
//   QelAudioMgr::Ensure().PlayUi(QelSoundIds::UiInventoryOpen);
#pragma once
#include "engine/base/math.h"
#include "engine/media/audio.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelItemBasic;

class QelAudioMgr : public Component, public Singleton<QelAudioMgr> {
 public:
  static constexpr int kLateOrder = 9400;                        // after the camera, before the ears
  static constexpr float kRangeToHear = 28, kRangeToDrop = 56;   // metres from the player: at full volume, at all
  static constexpr int kMaxPool = 24, kMaxConcurrentWorld = 20;  // sounds at once; those with a place among them

  float MasterVolume = 1, SfxVolume = 0.75f, BgmVolume = 0.45f;
  bool SfxEnabled = true, BgmEnabled = true;
  void RefreshMix();     // after a change of these
  void ApplySettings();  // takes them from what the player has set

  // Without a place it sounds everywhere. False when there is no such sound, or the player hears none; `force` plays it
  // all the same.
  bool PlayOnce(int32_t soundId, std::optional<Vec3> at = {}, bool force = false, float volumeScale = 1);
  bool PlayUi(int32_t soundId) { return PlayOnce(soundId); }
  static void Play(int32_t soundId, std::optional<Vec3> at = {}) { Ensure().PlayOnce(soundId, at); }
  void PlayBlow(Vec3 at);
  void PlayArrow();
  void PlayRepair();
  void PlayChrSelectRotate();
  void PlayInventoryForItem(const std::optional<QelItemBasic>& item, bool isGold = false);

  // Music goes on until there is other music, over scenes too.
  bool PlayBgm(int32_t soundId);
  void StopBgm();
  void PlayLoginBgm();
  void PlayTownBgm();  // of the player's zone
  void PlayBattleBgm(uint8_t nation);
  static int32_t BgmIdForZone(int32_t zone);

  void EnsureSceneListener();  // the only ears are those at the main camera

  void Created();
  void LateUpdate();

 private:
  struct Voice {
    Ref<AudioSource> source;
    int32_t soundId = 0;  // the last one
  };
  Vec3 HearOrigin() const;
  void ResumeBgm();
  bool JustBegun(int32_t soundId, Vec3 place) const;
  AudioSource& NextSource(int32_t soundId);
  template <class F>
  void MakeRoom(int most, F counts);

  std::vector<Voice> _pool;
  size_t _cursor = 0;
  Ref<AudioSource> _bgm;
  int32_t _bgmId = 0;
  Ref<AudioListener> _ears;
};
