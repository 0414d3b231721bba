/*
 * Plays sounds through QelAudioMgr with a small table and a silent file, and looks at its sources
 * to see what was started. The Sounds fixture sets up tables and manager for each case and tears
 * the manager down again.
 */
#include "fx/audio_mgr.h"

#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "fx/footsteps.h"
#include "fx/sound_db.h"
#include "support/frame.h"
#include "support/game_tables.h"
#include "world/world_bootstrap.h"

namespace {

// Half a minute of silence.
std::string Silence() {
  constexpr uint32_t kRate = 1000, kBytes = kRate * 30 * 2;
  std::string wav;
  // Each number is appended in the machine's own byte order, with as many bytes as its type has.
  // The casts below therefore fix the widths in the header, and the machine must be little-endian
  // as WAV is.
  auto put = [&](auto... numbers) { (wav.append(reinterpret_cast<const char*>(&numbers), sizeof(numbers)), ...); };
  wav += "RIFF";
  put(36 + kBytes);
  wav += "WAVEfmt ";
  // One channel of 16 bits at 1000 samples a second: 2000 bytes a second, 60000 in all.
  put(uint32_t(16), uint16_t(1), uint16_t(1), kRate, kRate * 2, uint16_t(2), uint16_t(16));
  wav += "data";
  put(kBytes);
  return wav + std::string(kBytes, '\0');
}

// The tables are declared before the manager, so they are in place when it is made.
struct Sounds {
  GameTables tables{
      {{"SOUND",
        R"([{"SoundID":1,"FileName":"Snd\\Hit.OGG","SoundType":1},{"SoundID":2,"FileName":"Sound/hit","SoundType":0},)"
        R"({"SoundID":3,"FileName":"hit","SoundType":2},{"SoundID":4,"FileName":"","SoundType":1},)"
        R"({"SoundID":6,"FileName":"hit","SoundType":2}])"}},
      {QelSoundDb::Invalidate},
      {{"Sound/hit.wav", Silence()}}};
  QelAudioMgr& audio = QelAudioMgr::Ensure();
  ~Sounds() {
    Destroy(audio.node());
    // The destroyed manager is freed at once, and the next case starts with a new one.
    Lifecycle::FreeDestroyed();
  }
  int Playing() {
    int playing = 0;
    audio.node().Each<AudioSource>([&](AudioSource& source) { playing += source.Playing(); });
    return playing;
  }
  AudioSource& Source(int index) { return *audio.node().Child(fmt::format("SFX_{}", index))->Get<AudioSource>(); }
};

}  // namespace

TEST_CASE_FIXTURE(Sounds, "sounds fade with the distance to the player, and there are never too many of one kind") {
  Audio::Silence();
  QelWorldBootstrap::Ensure().LocalPlayer = Node::Create("player");
  // A volume of -1 stands for a sound that is too far away and must not start.
  const std::pair<float, float> cases[] = {{10, 0.75f}, {42, 0.375f}, {56.01f, -1}};
  int used = 0;
  for (auto [distance, volume] : cases) {
    CAPTURE(distance);
    CHECK(audio.PlayOnce(1, Vec3(distance, 0, 0)) == (volume >= 0));
    // A refused sound takes no source, so the sources in use are numbered without gaps.
    if (volume >= 0) CHECK(Source(++used).volume == doctest::Approx(volume));
  }
  CHECK((audio.PlayOnce(2, Vec3(99, 0, 0)) && !Source(3).positional));  // this one is heard everywhere
  // Sound 4 has no file name, and 5 and 0 have no row.
  CHECK((!audio.PlayOnce(4) && !audio.PlayOnce(5) && !audio.PlayOnce(0)));

  const int before = Playing();
  for (float height : {0.f, 1.f}) audio.PlayOnce(1, Vec3(0, height, 0));  // by a blow and by its effect
  CHECK(Playing() == before + 1);

  for (int i = 0; i < 10; ++i) {
    audio.PlayOnce(1, Vec3(0));
    Frame();
  }
  // Four of sound 1 and the one of sound 2. The file lasts 30 seconds, so none has ended by
  // itself.
  CHECK(Playing() == 4 + 1);
  audio.SfxEnabled = false;
  // The last argument lets a sound through although effects are switched off.
  CHECK((!audio.PlayOnce(2) && audio.PlayOnce(2, {}, true)));
  Destroy(QelWorldBootstrap::Instance()->node());
}

TEST_CASE_FIXTURE(Sounds, "music comes back when it is switched on again") {
  Audio::Silence();
  AudioSource& music = *audio.node().Child("BGM")->Get<AudioSource>();
  audio.SfxEnabled = false;
  // Sound 3 is music by its type, so the switch for effects doesn't hold it back.
  CHECK((audio.PlayOnce(3) && music.Playing()));
  Clock::Skip(5);
  Frame();
  // 3 and 6 name the same file; had the piece started afresh, Played would be near 0.
  for (int32_t samePiece : {3, 6}) CHECK((audio.PlayBgm(samePiece) && music.Played() > 1));  // it goes on
  audio.BgmEnabled = false;
  audio.RefreshMix();
  CHECK((!music.Playing() && !audio.PlayBgm(3)));
  audio.BgmEnabled = true;
  audio.RefreshMix();
  CHECK(music.Playing());
  // Stopping also forgets the wanted piece, so refreshing doesn't bring it back.
  audio.StopBgm();
  audio.RefreshMix();
  CHECK(!music.Playing());

  audio.BgmEnabled = false;
  // The call fails but the piece is remembered, and it starts once music is on again.
  CHECK(!audio.PlayBgm(3));  // wanted since, by a zone that is entered
  audio.BgmEnabled = true;
  audio.RefreshMix();
  CHECK(music.Playing());

  auto& other = Node::Create("camera").Add<AudioListener>();
  Frame();
  CHECK(!other.IsEnabled());
  Destroy(other.node());
}

TEST_CASE("paths of sounds and the steps of a body") {
  CHECK(QelSoundDb::ToResourcePath(" Snd\\UI\\Click.OGG ") == "Sound/ui/click");
  // Only a leading Snd becomes Sound; further down it is just put in small letters.
  CHECK(QelSoundDb::ToResourcePath("Sound/Snd/a") == "Sound/snd/a");
  uint32_t cursor = 0;
  // The cursor is kept by the caller and moves on with each step, so the sounds take turns.
  for (int expected : {250, 251, 250}) CHECK(QelFootsteps::Next("EL_BA_01", false, cursor) == expected);
  cursor = 0;
  for (int expected : {252, 253, 254, 252}) CHECK(QelFootsteps::Next("EL_BA_01", true, cursor) == expected);
  CHECK(QelFootsteps::WalkBase("") == 260);
}
