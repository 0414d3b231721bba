/*
 * Runs coroutines on a component step by step and checks how they wait, stop, fail and end. A
 * routine runs at once to its first wait and goes on when a frame is run; its letters in the
 * owner's string show how far it came. Timers are tried by moving the clock instead of waiting.
 * The last case reads the project's own sources and looks for co_await expressions that a compiler
 * handles wrongly.
 */
#include "engine/scene/step.h"

#include <doctest/doctest.h>

#include "engine/base/log.h"
#include "engine/platform/files.h"
#include "support/frame.h"

using namespace engine;

namespace {

struct Owner : Component {
  std::string heard;
  StepHandle own;
  bool ready = false;

  std::string Take() { return std::exchange(heard, ""); }
  // Adds a full stop when the locals of a routine are destroyed, so an end is heard whether the
  // routine finished or was stopped.
  struct Farewell {
    std::string& heard;
    ~Farewell() { heard += "."; }
  };

  Step Inner() {
    Farewell farewell{heard};
    heard += "i";
    co_await NextFrame();
    heard += "j";
  }
  Step Outer() {
    Farewell farewell{heard};
    heard += "o";
    co_await Inner();
    heard += "p";
    co_await Until([this] { return ready; });
    heard += "q";
  }
  Step StopsItself() {
    heard += "a";
    co_await NextFrame();
    own.Stop();
    // Stopping from inside only marks the routine as ended; the code after it still runs.
    heard += own.Running() ? "?" : "b";
    co_await Inner();
    heard += "c";
  }
  Step Leaves() {
    co_await NextFrame();
    Destroy(node());
    heard += "gone";
  }
  Step Waits(StepHandle other) {
    co_await other;
    heard += "w";
  }
  Step Fails() {
    co_await NextFrame();
    throw std::runtime_error("no luck");
  }
  Step FailsInside() {
    try {
      co_await Fails();
    } catch (const std::exception& e) {
      heard += e.what();
    }
  }
  Step After(double seconds) {
    co_await Seconds(seconds);
    heard += "t";
  }
};

struct World {
  Owner& owner = Node::Create("owner").Add<Owner>();
  ~World() { Lifecycle::DestroyEverything(); }
};

}  // namespace

TEST_CASE("routines go on frame by frame, and what they wait for belongs to them") {
  World world;
  Owner& owner = world.owner;
  StepHandle outer = Start(owner, owner.Outer()), waiting = Start(owner, owner.Waits(outer));
  CHECK(owner.Take() == "oi");
  Frame();
  // The inner routine ends with its full stop, and the outer one goes on in the same frame.
  CHECK(owner.Take() == "j.p");
  owner.ready = true;
  Frame();
  CHECK(owner.Take() == "q.w");  // whoever waits for it goes on in the same frame
  CHECK_FALSE(outer.Running());
  CHECK_FALSE(waiting.Running());

  outer = Start(owner, owner.Outer());
  outer.Stop();
  // Stopping the outer routine also ends the inner one it waits for, hence two full stops.
  CHECK(owner.Take() == "oi..");
  Start(owner, owner.Outer());
  owner.SetEnabled(false);
  CHECK(owner.Take() == "oi");  // a disabled owner's go on, an inactive one's end
  owner.node().SetActive(false);
  CHECK(owner.Take() == "..");
}

TEST_CASE("a routine may stop itself, or destroy its owner, and runs on to its next wait") {
  World world;
  Owner& owner = world.owner;
  owner.own = Start(owner, owner.StopsItself());
  Frame();
  // After the stop it still enters the inner routine, which says "i" and is ended at its first
  // wait. Neither "j" nor "c" is ever heard.
  CHECK(owner.Take() == "abi.");
  Frame();
  CHECK(owner.Take() == "");
  StepHandle leaving = Start(owner, owner.Leaves());
  // Only these parts of a frame are run, because the owner is destroyed on the way and its string
  // is read afterwards.
  Clock::NextFrame();
  Steps::Run();
  CHECK(owner.Take() == "gone");
  CHECK_FALSE(leaving.Running());
}

TEST_CASE("an error ends the routine with one line, unless the one that waits catches it") {
  World world;
  std::string logged;
  LogListener listener([&](LogLevel, std::string_view line) { logged += line; });
  Start(world.owner, world.owner.Fails());
  Start(world.owner, world.owner.FailsInside());
  Frame();
  // Both routines fail, but the caught error leaves no line. The logged one names the owner's
  // class.
  CHECK(logged == "[Step] Owner: no luck");
  CHECK(world.owner.Take() == "no luck");
}

TEST_CASE("time-outs and timers go by the clock; timers outlive the owner's activity") {
  World world;
  Owner& owner = world.owner;
  int rung = 0;
  After(owner, 5, [&] { ++rung; });
  StepHandle step = Start(owner, owner.After(2));
  Clock::Skip(1.9);
  Frame();
  CHECK(step.Running());
  // Together with the 1.9 before, 2.1 s have passed, more than the 2 asked for. The 3 below bring
  // it to 5.1, past the timer's 5.
  Clock::Skip(0.2);
  Frame();
  CHECK(owner.Take() == "t");
  owner.node().SetActive(false);
  Clock::Skip(3);
  Frame();
  Frame();
  CHECK(rung == 1);
  After(owner, 5, [&] { ++rung; });
  // A timer outlives its owner's activity but not the owner: 6 s later it still hasn't rung.
  Destroy(owner.node());
  Clock::Skip(6);
  Frame();
  CHECK(rung == 1);
}

namespace {

// GCC 12 destroys some temporaries of a co_await expression twice: lambdas that hold objects, Type{...}, the sides of
// ?:
bool Risky(std::string_view awaited) {
  if (awaited.starts_with("Until([") || awaited.starts_with("UntilFor(["))
    return false;  // they check the lambda by themselves
  int depth = 0;
  for (size_t i = 0; i < awaited.size() && depth >= 0 && awaited[i] != ';'; ++i) {
    const char c = awaited[i], before = i ? awaited[i - 1] : ' ';
    // Jumps to the closing quote, so that signs inside a string don't count.
    if (c == '"') i = awaited.find('"', i + 1);
    // A square bracket after a name or a closing bracket is an index; anywhere else it opens a
    // lambda.
    const bool index = std::isalnum(before) || before == '_' || before == ')' || before == ']';
    if (c == '{' || c == '?' || (c == '[' && !index)) return true;
    // In "NextFrame()) { return; }" the second closing bracket brings the depth to -1, so the
    // search ends before the brace.
    depth += c == '(' ? 1 : c == ')' ? -1 : 0;
  }
  return false;
}

}  // namespace

TEST_CASE("no source puts a risky temporary into a co_await expression") {
  CHECK(Risky("CoLoad([=] { Show(p); });"));
  CHECK(Risky("CoSend(Item{3});"));
  CHECK(Risky("Seconds(fast ? 1 : 2);"));
  CHECK_FALSE(Risky("NextFrame()) { return; }"));
  constexpr std::string_view kAwait = "co_await ";
  for (auto* ending : {".cpp", ".h"})
    for (auto& file : Files::List("src", ending)) {
      const std::string text = *Files::Read(file);
      for (size_t at = text.find(kAwait); at != text.npos; at = text.find(kAwait, at + 1)) {
        // If there is no line break before it, npos + 1 wraps round to 0, the start of the text.
        const size_t line = text.rfind('\n', at) + 1;
        // A hit behind two slashes on the same line is only a remark and is passed over.
        const bool remark = text.substr(line, at - line).find("//") != std::string::npos;
        CHECK_MESSAGE((remark || !Risky(std::string_view(text).substr(at + kAwait.size()))),
                      file << ": " << text.substr(line, text.find('\n', at) - line));
      }
    }
}
