// Step routines: functions that go on over many frames.
//
//   Step QelBootView::CoGate() {
//     co_await NextFrame();
//     co_await Until([this] { return _done; });
//     co_await CoDownload();                  // another routine belongs to the one that waits for it
//   }
//   // Runs to its first wait at once; ends with its component, or when the object.
//   _gate = Start(*this, CoGate());
//                                             // becomes inactive
//
// Inside a co_await expression write no lambda with captures other than `this`, numbers and Ref, no `Type{...}` and no
// `?:`: GCC 12 destroys such temporaries twice. Put them on the line before. Parameters are taken by value.
#pragma once
#include "engine/scene/ref.h"

namespace engine {

class Component;

class StepHandle {
 public:
  bool Running() const;
  void Stop();  // legal from inside the running routine too: it ends at its next wait

 private:
  friend class Steps;
  uint32_t _slot = 0, _id = 0;
};

class [[nodiscard]] Step;  // a call without Start or co_await does nothing
StepHandle Start(Component& owner, Step routine);
void StopAll(Component& owner);

enum class Clocks : uint8_t { Game, Real };
// Calls once after a time. Goes on while the owner is disabled or inactive; falls away with it.
StepHandle After(Component& owner, double seconds, std::function<void()>, Clocks = Clocks::Game);

namespace detail {

enum class Wait : uint8_t { Nothing, Frame, GameTime, RealTime, Test, Routine };

// One started routine: what the loop looks at each frame lies together.
struct alignas(64) Routine {
  Wait wait = Wait::Nothing;
  bool stopped = false, inside = false, keepsOn = false;
  uint32_t since = 0;               // the frame in which the wait began
  std::coroutine_handle<> current;  // the innermost one, to be resumed
  double until = 0;
  bool (*test)(void*) = nullptr;
  void* testData = nullptr;
  StepHandle other;  // waited for
  uint32_t slot = 0, id = 0;
  uint32_t place = 0;  // in the order in which they were started
  Ref<Object> owner;
  std::coroutine_handle<> root;
  std::function<void()> timer;
};

void WaitFor(Routine&, Wait, double seconds = 0);

}  // namespace detail

class [[nodiscard]] Step {
 public:
  struct promise_type;
  using Handle = std::coroutine_handle<promise_type>;

  struct promise_type {
    detail::Routine* routine = nullptr;
    std::coroutine_handle<> parent;
    std::exception_ptr error;

    Step get_return_object() { return Step(Handle::from_promise(*this)); }
    std::suspend_always initial_suspend() noexcept { return {}; }
    void return_void() {}
    void unhandled_exception() { error = std::current_exception(); }

    struct End {
      bool await_ready() noexcept { return false; }
      std::coroutine_handle<> await_suspend(Handle ended) noexcept {
        auto& p = ended.promise();
        p.routine->current = p.parent;
        return p.parent ? p.parent : std::noop_coroutine();
      }
      void await_resume() noexcept {}
    };
    End final_suspend() noexcept { return {}; }
  };

  Step(Step&& other) noexcept : _handle(std::exchange(other._handle, nullptr)) {}
  Step& operator=(Step&&) = delete;
  ~Step() {
    if (_handle) _handle.destroy();
  }

  // co_await CoOther(): runs it inside this one.
  bool await_ready() const { return !_handle; }
  std::coroutine_handle<> await_suspend(Handle waiting) {
    auto& p = _handle.promise();
    p.parent = waiting;
    p.routine = waiting.promise().routine;
    p.routine->current = _handle;
    return _handle;
  }
  void await_resume() const {
    if (_handle && _handle.promise().error) std::rethrow_exception(_handle.promise().error);
  }

 private:
  friend class Steps;
  explicit Step(Handle handle) : _handle(handle) {}
  Handle _handle;
};

struct NextFrame {
  bool await_ready() const { return false; }
  void await_suspend(Step::Handle h) const { detail::WaitFor(*h.promise().routine, detail::Wait::Frame); }
  void await_resume() const {}
};

struct Seconds {  // of game time
  double seconds;
  bool await_ready() const { return false; }
  void await_suspend(Step::Handle h) const { detail::WaitFor(*h.promise().routine, detail::Wait::GameTime, seconds); }
  void await_resume() const {}
};

struct RealSeconds {
  double seconds;
  bool await_ready() const { return false; }
  void await_suspend(Step::Handle h) const { detail::WaitFor(*h.promise().routine, detail::Wait::RealTime, seconds); }
  void await_resume() const {}
};

template <class F>
struct Until {  // tested at once, then once a frame
  static_assert(std::is_trivially_destructible_v<F>,
                "capture only `this`, numbers and Ref here, or put the test on the line before");
  F test;
  bool await_ready() { return test(); }
  void await_suspend(Step::Handle h) {
    auto& r = *h.promise().routine;
    r.test = [](void* data) { return bool((*static_cast<F*>(data))()); };
    r.testData = &test;
    detail::WaitFor(r, detail::Wait::Test);
  }
  void await_resume() const {}
};
template <class F>
Until(F) -> Until<F>;

// co_await handle: until that routine has ended or was stopped. It goes on without us.
struct WaitForHandle {
  StepHandle other;
  bool await_ready() const { return !other.Running(); }
  void await_suspend(Step::Handle h) const {
    h.promise().routine->other = other;
    detail::WaitFor(*h.promise().routine, detail::Wait::Routine);
  }
  void await_resume() const {}
};
inline WaitForHandle operator co_await(StepHandle other) { return {other}; }

// The loop's side.
class Steps {
 public:
  static void Run();  // resumes what is due
  static StepHandle Begin(Object& owner, Step);
  static StepHandle BeginTimer(Object& owner, double seconds, std::function<void()>, Clocks);
  static void EndOf(Object& owner, bool timersToo);
  static bool Running(StepHandle);
  static void Stop(StepHandle);
  static void StopEverything();

 private:
  static void Resume(detail::Routine&);
  static void End(detail::Routine&);
  static void Tidy();
  static detail::Routine* Find(StepHandle);
  static detail::Routine& New(Object& owner);
};

namespace detail {
template <class A>
constexpr bool MayBeParameter() {
  using T = std::remove_cvref_t<A>;
  if constexpr (std::is_reference_v<A>) return std::derived_from<T, Object>;
  return !std::same_as<T, std::string_view>;
}
}  // namespace detail

}  // namespace engine

// A routine outlives the call that made it: what it is given must not point at the caller's variables.
template <class... A>
struct std::coroutine_traits<engine::Step, A...> {
  static_assert(
      (engine::detail::MayBeParameter<A>() && ...),
      "a step routine takes its parameters by value (objects and components may be references), and is no lambda");
  using promise_type = engine::Step::promise_type;
};
