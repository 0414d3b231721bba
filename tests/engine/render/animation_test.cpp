/*
 * Checks the mixer, the animator and the clip player with straight slides, so that each expected
 * place can be worked out by hand. Puppet holds a root with two children that rest at x = 10 and x
 * = 20; Play puts a slide of the hand into input 0, and Evaluate moves time on and writes the pose
 * to the nodes. Every case ends by destroying all nodes, as they would otherwise stay for the next
 * one.
 */
#include "engine/render/animation.h"

#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "engine/render/render.h"
#include "engine/scene/lifecycle.h"
#include "engine/scene/node.h"

using namespace engine;

namespace {

// A clip of 2 s that moves `name` from x = 0 to x = `to`.
std::shared_ptr<Clip> Slide(const char* name, float to) {
  auto clip = std::make_shared<Clip>();
  clip->length = 2;
  clip->events = {{0, "start"}, {1.5f, "step"}};
  // The place runs evenly from key 0 to key 2: with `to` = 4, time 1 gives x = 2.
  clip->tracks = {{ClipTrack::Kind::Position, false, name, {0, 2}, {Vec4(0), Vec4(to, 0, 0, 0)}}};
  return clip;
}

struct Puppet {
  Node& root = Node::Create("Puppet");
  Node& hand = Node::Create("Hand", &root);
  Node& foot = Node::Create("Foot", &root);
  Animator& animator = root.Add<Animator>();
  ClipMixer& mixer = animator.mixer;
  // The names of the events in the order they came, each followed by a space.
  std::string heard;
  Puppet() {
    Clock::SetSource(
        {.seconds = [] { return 0.0; }});  // a frame without length: an earlier test may have left a long one
    Clock::NextFrame();
    Clock::SetSource({});
    hand.SetPos({10, 0, 0});
    foot.SetPos({20, 0, 0});
    animator.clipEvent.Add(animator, [this](const ClipEvent& e) { heard += e.name + " "; });
  }
  ~Puppet() { Lifecycle::DestroyEverything(); }
  void Play(bool repeat, float time = 0) {
    mixer.Set(0, Slide("Hand", 4), time, 1, repeat);
    mixer.SetWeight(0, 1);
  }
};

}  // namespace

TEST_CASE_FIXTURE(Puppet, "an input's time goes on past the clip's end; the pose stays there or goes round") {
  Play(false);
  animator.Evaluate(1);
  CHECK(hand.Pos().x == doctest::Approx(2));
  // Time is now 1 + 4 = 5, but a clip that doesn't repeat holds its end, x = 4.
  animator.Evaluate(4);
  CHECK(mixer.Time(0) == doctest::Approx(5));
  CHECK(hand.Pos().x == doctest::Approx(4));
  Play(true, 5);
  animator.Evaluate(0);
  // Repeating, 5 s is 1 s into the third round, so x = 2, while Time still tells 5.
  CHECK(hand.Pos().x == doctest::Approx(2));
  CHECK(mixer.Time(0) == doctest::Approx(5));
  CHECK(foot.Pos().x == doctest::Approx(20));  // no clip moves it
}

TEST_CASE_FIXTURE(Puppet, "two inputs blend; what only one of them moves blends against its rest") {
  Play(false, 2);
  mixer.Set(1, Slide("Foot", 8), 2);
  mixer.SetWeight(0, 0.5f);
  mixer.SetWeight(1, 0.5f);
  animator.Evaluate(0);
  CHECK(hand.Pos().x == doctest::Approx(7));   // 4 and 10
  CHECK(foot.Pos().x == doctest::Approx(14));  // 8 and 20
  // Both inputs move the hand now, so its rest no longer counts: half of 4 and half of 8 make 6.
  mixer.Set(1, Slide("Hand", 8), 2);
  mixer.SetWeight(1, 0.5f);
  animator.Evaluate(0);
  CHECK(hand.Pos().x == doctest::Approx(6));
}

TEST_CASE_FIXTURE(Puppet, "events fire once when time passes them, never for a jump or a step of nothing") {
  Play(true);
  animator.Evaluate(0);
  CHECK(heard == "");
  animator.Evaluate(1);
  CHECK(heard == "start ");
  // Jumps over the step at 1.5, which must stay unheard.
  mixer.SetTime(0, 1.6f);
  animator.Evaluate(0);
  CHECK(heard == "start ");
  animator.Evaluate(1.95f);  // to 3.55: over the end and past the step again
  CHECK(heard == "start start step ");
  mixer.Set(1, Slide("Hand", 8));
  mixer.SetWeight(1, 0.6f);
  mixer.SetWeight(0, 0.4f);  // now the other input is heard
  // Input 1 leaves time 0 and so gives its start. Input 0 goes from 3.55 to 3.65 and passes no
  // event.
  animator.Evaluate(0.1f);
  CHECK(heard == "start start step start ");
}

TEST_CASE_FIXTURE(Puppet, "who isn't seen is posed once, then rests or lets only its time run") {
  Play(false, 1);
  animator.culling = Culling::PoseWhenSeen;
  // Nothing has drawn the puppet, so it counts as unseen. The first pose is still made: time 1
  // gives x = 2.
  Scene3d::Animate();
  CHECK(hand.Pos().x == doctest::Approx(2));
  mixer.SetTime(0, 2);
  // The time is 2 now, which would be x = 4, but the hand rests until culling is Always.
  Scene3d::Animate();
  CHECK(hand.Pos().x == doctest::Approx(2));
  animator.culling = Culling::Always;
  Scene3d::Animate();
  CHECK(hand.Pos().x == doctest::Approx(4));
}

TEST_CASE("a clip player starts by itself, goes round or ends") {
  Node& door = Node::Create("Door");
  auto clip = Slide("Door", 4);
  clip->name = "open";
  auto& player = door.Add<ClipPlayer>();
  player.clips = {clip};
  player.loop = false;
  // No clip has this name, so Play refuses and starts nothing.
  CHECK_FALSE(player.Play("close"));
  CHECK(player.Play("open"));
  CHECK(door.Pos().x == doctest::Approx(0));
  // A step of 0.25 s moves the door by 0.5. It has to be playing at x = 0 and at x = 2, and to
  // have stopped once x reaches 4.
  for (const double end : {2, 4}) {
    CHECK(player.Playing());
    while (door.Pos().x < end) {
      Clock::NextFrame(0.25);
      player.Update();
    }
  }
  CHECK_FALSE(player.Playing());
  Lifecycle::DestroyEverything();
}
