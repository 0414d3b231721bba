// A wait with an end: `bool done = co_await UntilFor([this] { return _answered; }, 10);` is false when the seconds ran
// out. No frame counts for more than the game's clock allows, so a time in the background doesn't end it.
#pragma once
#include "engine/base/clock.h"
#include "engine/scene/step.h"

template <class F>
class UntilFor {
 public:
  static_assert(std::is_trivially_destructible_v<F>,
                "capture only `this`, numbers and Ref here, or put the test on the line before");
  UntilFor(F test, double seconds) : _test(test), _end(engine::Clock::Game() + seconds) {}

  bool await_ready() { return _done = _test(); }
  void await_suspend(engine::Step::Handle h) {
    auto& routine = *h.promise().routine;
    routine.test = [](void* self) { return static_cast<UntilFor*>(self)->Over(); };
    routine.testData = this;
    engine::detail::WaitFor(routine, engine::detail::Wait::Test);
  }
  bool await_resume() const { return _done; }

 private:
  bool Over() { return (_done = _test()) || engine::Clock::Game() >= _end; }
  F _test;
  double _end;
  bool _done = false;
};
