/*
 * Plays generated films and sounds through the media components and checks that they run, end or
 * fail as they should. Film and Tone build the files in memory, and RunUntil drives the game's
 * clock by hand while decoder threads work in real time. Sound goes into a wave file that
 * Recording sets up, and Heard reads it back once Audio::Close has ended it.
 */
#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "engine/base/threads.h"
#include "engine/gpu/gpu.h"
#include "engine/gpu/texture.h"
#include "engine/media/audio.h"
#include "engine/media/media_stream.h"
#include "engine/media/video.h"
#include "engine/platform/files.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "support/temp_folder.h"

namespace {

// 25 frames a second, black above and white below.
std::string Film(int frames) {
  std::string film = "YUV4MPEG2 W16 H8 F25:1 Ip A1:1 C420\n";
  // A frame has 16 * 8 = 128 bytes of brightness, 64 for the dark upper half and 64 for the bright
  // lower one, then two colour planes of 8 * 4 = 32 bytes, all at the neutral 128.
  for (int i = 0; i < frames; ++i)
    film += "FRAME\n" + std::string(64, char(16)) + std::string(64, char(235)) + std::string(64, char(128));
  return film;
}

// A square wave of 16-bit samples: Tone(0.2) has 1600 of them, in 3200 bytes. With two channels
// the samples alternate and ten in a row are alike, so left and right carry the same sound.
std::string Tone(double seconds, uint32_t rate = 8000, uint16_t channels = 1) {
  auto size = uint32_t(rate * seconds) * channels * 2;
  std::string wave = "RIFF????WAVEfmt ";
  // Appends the numbers as they lie in memory, so their types set the width of each field: without
  // a cast to uint16_t all that follows would shift.
  auto put = [&](auto... numbers) { (wave.append(reinterpret_cast<const char*>(&numbers), sizeof(numbers)), ...); };
  put(16u, uint16_t(1), channels, rate, 2 * channels * rate, uint16_t(2 * channels), uint16_t(16));
  wave += "data";
  put(size);
  for (uint32_t i = 0; i < size / 2; ++i) put(int16_t(i % 20 < 10 ? 9000 : -9000));
  return wave;
}

// Passes on a view of the string, so the callers keep it in a variable and never hand in a
// temporary.
AssetSource SourceOf(const std::string& bytes) { return {nullptr, "test", std::as_bytes(std::span(bytes))}; }

// Frames of a hundredth of a second, which take half as long, until `done` or the time is up.
template <class F>
double RunUntil(F done, double limit = 5) {
  double now = 0;
  Clock::SetSource({[&now] { return now; }, {}});
  // The result is game time, not real time. A result at the limit means that `done` never came
  // true, which the looping sounds below count on.
  for (; !done() && now < limit; now += 0.01) {
    Clock::NextFrame();
    Lifecycle::RunUpdates();
    Lifecycle::RunLateUpdates();
    std::this_thread::sleep_for(std::chrono::milliseconds(5));  // the decoder has a thread of its own
  }
  // The source refers to the local `now`, so it has to go before this function returns.
  Clock::SetSource({});
  return now;
}

// The device is a file, which holds what is heard from the first sound to Audio::Close.
const std::string& Recording() {
  static const TempFolder folder;
  static const std::string file = folder / "heard.wav";
  const std::string settings = folder / "openal.conf";
  Files::Write(settings, fmt::format("[wave]\nfile = {}\n", file));
  // OpenAL Soft reads these variables when it starts up, so a case calls Recording before it plays
  // its first sound.
  setenv("ALSOFT_CONF", settings.c_str(), 1);
  setenv("ALSOFT_DRIVERS", "wave", 1);
  return file;
}

// How loud it is on the left and on the right.
std::array<double, 2> Heard() {
  std::vector<int16_t> samples;
  SoundStream stream({nullptr, {}, Recording()});
  while (stream.Next(samples)) {
  }
  std::array<double, 2> sums{};
  // Samples of the two channels alternate: even ones are left, odd ones right.
  for (size_t i = 0; i < samples.size(); ++i) sums[i % 2] += std::abs(samples[i]);
  return sums;
}

}  // namespace

TEST_CASE("a video shows its frames in time, then ends") {
  Gpu::OpenHeadless(64, 64);
  std::string film = Film(10), junk = "no film";
  Node& node = Node::Create("video");
  auto& player = node.Add<VideoPlayer>();
  player.clip = VideoClip::Load(SourceOf(film));
  player.target = RenderTexture::Make(16, 16);
  std::string events;
  // The film starts from within the handler, so no frame can come before "prepared".
  player.Prepared.Set(player, [&] {
    events += "prepared ";
    player.Play();
  });
  player.FrameReady.Set(player, [&](int64_t number) { events += std::to_string(number) + " "; });
  player.Ended.Set(player, [&] { events += "ended"; });
  player.Prepare();
  double took = RunUntil([&] { return events.ends_with("ended"); });
  // The exact text proves that no frame is skipped, repeated or out of order.
  CHECK(events == "prepared 0 1 2 3 4 5 6 7 8 9 ended");
  // At 25 frames a second, frame 9 is due at 9 * 0.04 = 0.36.
  CHECK(took >= 0.36);
  // Rows count from the bottom: 0 to 3 are rim, 4 to 7 the white half, 8 to 11 the black one and
  // 12 to 15 rim again.
  auto shown = player.target->Read();  // fitted to the width: black rims above and below
  CHECK(shown[16 * 1 + 8].g == 0);
  CHECK(shown[16 * 5 + 8].g > 240);
  CHECK(shown[16 * 10 + 8].g < 15);

  // Loading junk is no error yet; the failure arrives later as an event, so frames have to run
  // until it does.
  player.clip = VideoClip::Load(SourceOf(junk));
  std::string reason;
  player.Error.Set(player, [&](const std::string& text) { reason = text; });
  player.Prepare();
  RunUntil([&] { return !reason.empty(); });
  CHECK(!reason.empty());
  Destroy(node);
}

TEST_CASE("a film that claims to be of an absurd size is refused") {
  std::string film = Files::Read("tools/fuzz_targets/media.webm.seed").value_or("");
  const size_t start = film.find("\x9D\x01\x2A");  // of its first frame; then come width and height
  REQUIRE(start != film.npos);
  std::vector<uint32_t> frame;
  // Opens a new stream at each call, so the second call sees the changed bytes.
  const auto showsFrame = [&] {
    return VideoStream({nullptr, std::as_bytes(std::span(film)), ""}).Next(32, 18, frame).has_value();
  };
  CHECK(showsFrame());
  // 0x2FFF, low byte first, makes it 12287 each way. Four bytes replace four, so the container
  // around the frame stays intact and the size alone is to blame.
  film.replace(start + 3, 4, "\xFF\x2F\xFF\x2F");
  CHECK_THROWS(showsFrame());
}

TEST_CASE("a sound ends after its length, with a device and without") {
  Recording();
  std::string tone = Tone(0.2), music = Tone(4), junk = "no sound";
  Node& node = Node::Create("sound");
  auto& source = node.Add<AudioSource>();
  for (bool device : {true, false}) {
    if (!device) Audio::Silence();
    source.clip = SoundClip::Load(SourceOf(tone));
    CHECK(source.clip->Length() == doctest::Approx(0.2));
    source.loop = false;
    source.positional = device;
    const auto begun = std::chrono::steady_clock::now();
    source.Play();
    const double took = RunUntil([&] { return !source.Playing(); });
    if (device)  // whose clock isn't the game's: no long frame cuts a sound off
      CHECK(std::chrono::steady_clock::now() - begun >= std::chrono::milliseconds(200));
    else
      CHECK(took == doctest::Approx(0.2).epsilon(0.2));

    source.clip = SoundClip::Load(SourceOf(music));
    source.loop = true;
    source.Play();
    // The tone lasts 4 seconds, so only a loop is still playing at 4.5 on the game's clock.
    CHECK(RunUntil([&] { return !source.Playing(); }, 4.5) > 4.4);
    node.SetActive(false);
    CHECK_FALSE(source.Playing());
    node.SetActive(true);
    Audio::Close();
  }
  std::string crowded = tone;
  // The low byte of the channel count: 16 characters of text, 4 bytes of chunk size and 2 of
  // format come before it.
  crowded[22] = 32;  // channels
  // The list holds references, as copies would be gone after the loop while the clip is still set.
  for (const std::string& refused : {std::cref(junk), std::cref(crowded)}) {
    source.clip = SoundClip::Load(SourceOf(refused));
    source.Play();
    RunUntil([&] { return !source.Playing(); });
    CHECK(source.clip->GetState() == SoundClip::State::Failed);
  }
  Destroy(node);
}

TEST_CASE("a sound comes from its place, and music from everywhere") {
  Recording();
  auto& source = Node::Create("sound").Add<AudioSource>();
  source.node().SetWorldPos({-9, 0, 0});
  for (double seconds : {1., 4.})
    for (bool positional : {true, false}) {
      CAPTURE(seconds);
      CAPTURE(positional);
      const std::string stereo = Tone(seconds, 8000, 2);
      source.clip = SoundClip::Load(SourceOf(stereo));
      source.positional = positional;
      // Without this the recording of the round before could satisfy the size check below at once.
      Files::Delete(Recording());
      source.Play();
      constexpr int kBytes = 50'000;  // 0.3 seconds
      RunUntil([] { return Files::Size(Recording()) > kBytes; });
      source.Stop();
      // The file is complete only after the device is closed, so this comes before Heard.
      Audio::Close();
      const auto [left, right] = Heard();
      // Silence would pass the next check for music, as 0 > 4 * 0 is false too.
      CHECK(left > 0);
      CHECK((left > 4 * right) == positional);
    }
  Destroy(source.node());
}

TEST_CASE("music with an absurd rate blocks nothing") {
  Recording();
  // Three samples a second: a buffer of 1000 would last over five minutes, far too long for anyone
  // to wait until it has played.
  const std::string slow = Tone(600, 3);
  auto& source = Node::Create("sound").Add<AudioSource>();
  source.clip = SoundClip::Load(SourceOf(slow));
  source.Play();
  CHECK(RunUntil([&] { return !source.Playing(); }, 0.4) > 0.39);
  Destroy(source.node());  // waits for the thread that fills the buffers
  Audio::Close();
}
