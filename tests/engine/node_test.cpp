/*
 * Writes down the callbacks of components as text and follows a routine from frame to frame. Each
 * Speaker callback adds its word and a sign to the shared `heard`, which Take returns and empties,
 * so every check sees only what came since the last one. Frame stands in for the main loop.
 */
#include "engine/node.h"

#include <doctest/doctest.h>

#include "engine/clock.h"
#include "engine/event.h"
#include "engine/lifecycle.h"
#include "engine/step.h"

using namespace engine;

namespace {

std::string heard;

struct Speaker : Component {
  std::string word = "a";
  void Created() { heard += word + "+"; }
  void Enabled() { heard += word + "e"; }
  void Started() { heard += word + "s"; }
  void Update() { heard += word + "u"; }
  void LateUpdate() { heard += word + "l"; }
  void Disabled() { heard += word + "d"; }
  void Destroyed() { heard += word + "-"; }
};

struct Louder : Speaker {
  using Base = Speaker;
  // Doesn't replace the Update of Speaker: both run, the base's first, which gives "bu!".
  void Update() { heard += "!"; }
};

std::string Take() { return std::exchange(heard, ""); }

void Frame() {
  Clock::NextFrame();
  Lifecycle::RunStarted();
  Lifecycle::RunUpdates();
  Steps::Run();
  // Once more, for components that came up during the updates or steps, so that they start before
  // their first LateUpdate.
  Lifecycle::RunStarted();
  Lifecycle::RunLateUpdates();
  Lifecycle::FreeDestroyed();
}

}  // namespace

TEST_CASE("callbacks come in their order") {
  Node& root = Node::Create("root");
  root.Add<Speaker>();
  CHECK(Take() == "a+ae");
  Frame();
  CHECK(Take() == "asaual");
  root.SetActive(false);
  root.Add<Louder>().word = "b";
  Frame();
  // The new component gives no sound: on an inactive node even Created waits.
  CHECK(Take() == "ad");
  root.SetActive(true);
  Frame();
  CHECK(Take() == "aeb+bebsaubu!albl");
  Ref<Louder> louder = root.Get<Louder>();
  CHECK(root.Below<Speaker>() == root.Get<Speaker>());
  Destroy(root);
  CHECK(Take() == "adbda-b-");
  // The reference is empty at once, before FreeDestroyed has run.
  CHECK_FALSE(louder);
  CHECK_THROWS_AS(louder->SetEnabled(false), MissingRef);
  Frame();
  CHECK(Take() == "");
}

TEST_CASE("a routine goes on frame by frame") {
  struct Owner : Component {
    int at = 0;
    Step Inner() {
      at = 2;
      co_await NextFrame();
      at = 3;
    }
    Step Run() {
      at = 1;
      co_await NextFrame();
      co_await Inner();
      at = 4;
      co_await Until([this] { return at == 5; });
      at = 6;
    }
  };
  Node& node = Node::Create("n");
  auto& owner = node.Add<Owner>();
  StepHandle handle = Start(owner, owner.Run());
  CHECK(owner.at == 1);
  Frame();
  CHECK(owner.at == 2);
  Frame();
  // Inner ends and Run goes on to its next wait within the same frame, so 3 is never seen from
  // here.
  CHECK(owner.at == 4);
  owner.at = 5;
  CHECK(handle.Running());
  Frame();
  CHECK(owner.at == 6);
  CHECK_FALSE(handle.Running());
  Destroy(node);
  Frame();
}
