/*
 * Starts plays on a clip binder and checks which strikes and ends its listeners hear, where the
 * clip stands and how the mixer weighs its two inputs. Hero builds a body with a manifest and
 * named clips, collects the events as text and moves time on in small frames. The first test runs
 * a table of plays with their expected outcome, and the later ones cover lookup, listeners that
 * interfere, held frames and manual time. The last test checks timing formulas and needs no body.
 */
#include "world/avatar/body/chr_clip_binder.h"

#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "engine/render/render.h"
#include "engine/scene/lifecycle.h"
#include "support/pack_maker.h"

namespace {

// 100 frames a second in the clips' timeline: the cut strikes at 0.4 and 0.8 s.
constexpr const char* kManifest = R"({"id": "fencer", "clips": [
  {"name": "ANI_CUT", "index": 33, "start": 100, "end": 200, "fps": 100, "strike0": 140, "strike1": 180},
  {"name": "ANI_DEAD_ROLL", "index": 10, "start": 0, "end": 120, "fps": 100, "loop": true},
  {"name": "ANI_CUT", "index": 1, "start": 0, "end": 10, "fps": 10}]})";

std::shared_ptr<Clip> MakeClip(const char* name, float length, bool loop = false) {
  auto clip = std::make_shared<Clip>();
  clip->name = name;
  clip->length = length;
  clip->loop = loop;
  return clip;
}

struct Hero {
  Node& body = Node::Create("Hero");
  Animator& animator = body.Add<Animator>();
  QelChrClipBinder& binder = body.Add<QelChrClipBinder>();
  std::string heard;

  Hero() {
    SetBuiltIn(OpenPack({{"Chr/Anims/fencer/manifest.json", kManifest}}));
    binder.BindNodeClips("fencer", {MakeClip("0_basic", 1), MakeClip("00_basic", 3), MakeClip("33_cut", 1),
                                    MakeClip("10_fall", 1.2f), MakeClip("12", 1), MakeClip("145_wings", 0.01f)});
    binder.Strike.Add(binder, [this](int serial, int index) { heard += fmt::format("{}:strike{} ", serial, index); });
    binder.ClipEnded.Add(binder, [this](int serial) { heard += fmt::format("{}:end ", serial); });
  }
  ~Hero() {
    Lifecycle::DestroyEverything();
    SetBuiltIn(nullptr);
  }
  void Run(float seconds, float step = 0.05f) {
    // Rounding keeps a frame that float division could lose by coming out just under a whole
    // number. A time of 0 runs no frames, and 1 s in steps of 0.45 s runs two.
    for (int frames = int(std::lround(seconds / step)); frames > 0; --frames) {
      Clock::NextFrame(step);
      Scene3d::Animate();
      Lifecycle::RunLateUpdates();
    }
  }
};

struct Play {
  const char* state;
  float fade = 0, from = 0, speed = 1;
  bool hold = false;
  float seconds = 0;  // that pass afterwards
};

struct Situation {
  const char* what;
  std::vector<Play> plays;
  std::string heard;
  float time;                    // of the clip that plays
  std::array<float, 2> weights;  // of the mixer's inputs
};

}  // namespace

TEST_CASE("plays, blends, strikes and ends") {
  // A blend's weight is the time run divided by the fade: 0.1 s into 0.4 s gives the new clip
  // 0.25. With hold, the new clip's time waits for the fade: 0.18 s are over in the fourth frame
  // of 0.05 s, the two frames left run at speed 2, and the clip stands at 0.2 s. A third play
  // during a blend leaves the second clip at input 1 with full weight and starts at input 0 with
  // none.
  const Situation situations[] = {
      {"strikes and the end come once, in order",
       {{"ANI_CUT", 0, 0, 1, false, 1.5f}},
       "1:strike0 1:strike1 1:end ",
       1.5f,
       {1, 0}},
      {"a quick play strikes sooner", {{"ANI_CUT", 0, 0, 2, false, 0.25f}}, "1:strike0 ", 0.5f, {1, 0}},
      {"strikes that a play begins after don't come", {{"ANI_CUT", 0, 0.5f, 1, false, 0.2f}}, "", 0.7f, {1, 0}},
      {"nor does the end of a play that begins at it", {{"ANI_CUT", 0, 0.999f, 1, false, 0.2f}}, "", 1.199f, {1, 0}},
      {"what breathes goes round without an end", {{"ANI_BREATH", 0, 0, 1, false, 2.5f}}, "", 0.5f, {1, 0}},
      {"the dead don't, whatever the manifest says", {{"ANI_DEAD_ROLL", 0, 0, 1, false, 1.3f}}, "1:end ", 1.3f, {1, 0}},
      {"a blend", {{"ANI_BREATH"}, {"ANI_CUT", 0.4f, 0, 1, false, 0.1f}}, "", 0.1f, {0.75f, 0.25f}},
      {"a blend that is over", {{"ANI_BREATH"}, {"ANI_CUT", 0.2f, 0, 1, false, 0.3f}}, "", 0.3f, {0, 1}},
      {"too short to blend", {{"ANI_BREATH"}, {"ANI_CUT", 0.001f, 0, 1, false, 0.1f}}, "", 0.1f, {1, 0}},
      {"the same again starts at once",
       {{"ANI_CUT", 0, 0, 1, false, 0.5f}, {"ANI_CUT", 0.2f}},
       "1:strike0 ",
       0,
       {1, 0}},
      {"a third one comes in where the first fades out",
       {{"ANI_BREATH"}, {"ANI_CUT", 0.4f, 0, 1, false, 0.1f}, {"ANI_DEAD_ROLL", 0.4f}},
       "",
       0,
       {0, 1}},
      {"a blend that holds lets the new clip wait",
       {{"ANI_BREATH"}, {"ANI_CUT", 0.2f, 0, 2, true, 0.1f}},
       "",
       0,
       {0.5f, 0.5f}},
      {"and then go at its speed", {{"ANI_BREATH"}, {"ANI_CUT", 0.18f, 0, 2, true, 0.3f}}, "", 0.2f, {0, 1}},
      {"an unknown state changes nothing",
       {{"ANI_CUT", 0, 0, 1, false, 0.2f}, {"ANI_FLY", 0.2f, 0, 1, false, 0.3f}},
       "1:strike0 ",
       0.5f,
       {1, 0}},
  };
  for (const Situation& s : situations) {
    CAPTURE(s.what);
    Hero hero;
    for (const Play& play : s.plays) {
      hero.binder.PlayState(play.state, play.fade, play.from, play.speed, play.hold);
      hero.Run(play.seconds);
    }
    CHECK(hero.heard == s.heard);
    CHECK(hero.binder.CurrentClipTime() == doctest::Approx(s.time).epsilon(0.001));
    for (int input : {0, 1})
      CHECK(hero.animator.mixer.Weight(input) == doctest::Approx(s.weights[size_t(input)]).epsilon(0.001));
  }
}

TEST_CASE_FIXTURE(Hero, "clips are found by their own names, the manifest's, their numbers and as movements") {
  // The manifest has two entries named ANI_CUT, and no clip numbered 1 is bound for the second, so
  // 33_cut is the answer. ANI_BREATH isn't in the manifest and is still found.
  const std::pair<const char*, const char*> names[] = {{"0_basic", "0_basic"},
                                                       {"00_basic", "00_basic"},
                                                       {"ANI_BREATH", "0_basic"},
                                                       {"ANI_CUT", "33_cut"},
                                                       {"ANI_SWORD_ATTACK_A0", "33_cut"},
                                                       {"ANI_DEAD_ROLL", "10_fall"},
                                                       {"ANI_SITDOWN_BREATH", ""},
                                                       {"ANI_WING_SITDOWN", ""},
                                                       {"ANI_WALK", ""},
                                                       {"", ""}};
  for (const auto& [state, clip] : names) {
    CAPTURE(state);
    const auto found = binder.Find(state);
    CHECK((found ? found->name : "") == clip);
  }
  binder.BindSelectClips(
      {MakeClip("0_look", 1), MakeClip("1_rise", 1, true), MakeClip("2_wait", 1), MakeClip("3_pose", 1)});
  CHECK(binder.Find("Dummy")->name == "2_wait");
  binder.PlayState("Selected");
  Run(1.2f);
  CHECK(heard == "1:end ");  // it stays up, though its clip would go round
}

TEST_CASE_FIXTURE(Hero, "a listener may start the next blow, or destroy the body") {
  // Set takes the place of the listener that Hero added, which is why the text expected below
  // lacks the word "strike".
  binder.Strike.Set(binder, [this](int serial, int index) {
    heard += fmt::format("{}:{} ", serial, index);
    if (serial == 1) binder.PlayState("ANI_CUT", 0, 0.3f);
    if (serial == 2) Destroy(body);
  });
  binder.PlayState("ANI_CUT");
  // This makes two frames of 0.45 s. The first passes the strike at 0.4 s, and the listener starts
  // play 2 at 0.3. The second brings that to 0.75, past 0.4 but short of 0.8, and the listener
  // destroys the body while the binder is still reporting.
  Run(1, 0.45f);
  CHECK(heard == "1:0 2:0 ");
}

TEST_CASE_FIXTURE(Hero, "a frame that is held stays, though a blend was waiting to go on") {
  binder.PlayState("ANI_BREATH");
  binder.PlayState("ANI_DEAD_ROLL", 0.2f, 0, 1, true);
  // The held blend of 0.2 s would be over long before the 2 s below and would set the clip going.
  // Holding at 1 stops just short of the end, at 0.999, so no end is heard either.
  binder.HoldFrame(1);
  Run(2);
  CHECK(binder.CurrentNormalizedTime() == doctest::Approx(0.999f));
  CHECK(heard == "");
}

TEST_CASE_FIXTURE(Hero, "by hand, only steps that are asked for count") {
  binder.SetManualTime(true);
  binder.PlayState("ANI_CUT");
  Run(1);
  CHECK(heard == "");
  // A step of 0.5 s lands between the strikes at 0.4 and 0.8 s, so one is heard. The frame after
  // it runs the late updates and is too short to reach the second.
  binder.Evaluate(0.5f);
  Run(0.05f);
  CHECK(heard == "1:strike0 ");
}

TEST_CASE("without clips there is nothing to play") {
  Hero hero;
  hero.binder.Unbind();
  QelChrClipBinder::Play(hero.animator, "ANI_CUT");
  CHECK_FALSE(QelChrClipBinder::Has(hero.animator, "ANI_CUT"));
  // With no animator to ask, the length that the caller passes as the last argument comes back.
  CHECK(QelChrClipBinder::ClipLength(nullptr, "ANI_CUT", 0.7f) == 0.7f);
}

TEST_CASE("frames and casts in seconds") {
  using namespace QelAnimTiming;
  // Part frames count as whole ones: 10.4 to 40.2 is taken as 31 frames, and a strike 14.6 frames
  // in as 15, which is 0.5 s. A strike before the start gives 0. The wall time is the first value
  // plus the second divided by the speed, 0.25 + 0.5 / 2 = 0.5, and a speed of 0 counts as 1.
  const std::pair<float, float> cases[] = {{ClipLength(10.4f, 40.2f, 30), 31 / 30.f},
                                           {ClipLength(0, 10, 0), 0},
                                           {StrikeSeconds(25, 10.4f, 30), 0.5f},
                                           {StrikeSeconds(5, 10, 30), 0},
                                           {CastSpeed(1.2f, 0.6f), 2},
                                           {CastSpeed(1.2f, 0.05f), 1},
                                           {CastFactor(2, 0.5f), 0.75f},
                                           {CooldownTotal(-1, 2, 0.5f), 1},
                                           {CooldownTotal(3, 0, 0.5f), 3},
                                           {StrikeWallTime(0.25f, 0.5f, 2), 0.5f},
                                           {StrikeWallTime(0.25f, 0.5f, 0), 0.75f}};
  for (const auto& [is, should] : cases) CHECK(is == doctest::Approx(should));
}
