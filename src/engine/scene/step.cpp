/*
 * Drives coroutines and timers over many frames. Begin and BeginTimer take a slot from the pool
 * and append it to the running list; Run checks the entries once a frame, and Resume carries on
 * those whose wait is over. End frees the frame but leaves a null in the list, which Tidy removes
 * after the walk, so that indices hold while client code starts and stops routines in the middle
 * of one.
 */
#include "engine/scene/step.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/scene/node.h"

namespace engine {

using detail::Routine;
using detail::Wait;

namespace {

std::deque<Routine> pool;  // stable addresses; slot = index
std::vector<uint32_t> freeSlots;
std::vector<Routine*> running;  // in the order in which they were started; ended ones are null until the pass is over
bool anyEnded = false;

// A wait for a frame, a time or a test can't end in the frame in which it began: 0 seconds asked
// for in frame 10 are over in frame 11 at the earliest. A wait for another routine has no such
// rule and may end in the same frame.
bool Due(Routine& r, uint32_t frame) {
  switch (r.wait) {
    case Wait::Frame: return r.since != frame;
    case Wait::GameTime: return r.since != frame && Clock::Game() >= r.until;
    case Wait::RealTime: return r.since != frame && Clock::Real() >= r.until;
    case Wait::Test: return r.since != frame && r.test(r.testData);
    case Wait::Routine: return !r.other.Running();
    case Wait::Nothing: break;
  }
  return false;
}

std::string_view OwnerName(const Routine& r) {
  auto* owner = static_cast<Component*>(r.owner.get());
  return owner ? std::string_view(owner->Class().name) : "";
}

}  // namespace

void detail::WaitFor(Routine& r, Wait wait, double seconds) {
  r.wait = wait;
  r.since = uint32_t(Clock::Frame());
  if (wait == Wait::GameTime) r.until = Clock::Game() + seconds;
  if (wait == Wait::RealTime) r.until = Clock::Real() + seconds;
}

bool StepHandle::Running() const { return Steps::Running(*this); }
void StepHandle::Stop() { Steps::Stop(*this); }
StepHandle Start(Component& owner, Step routine) { return Steps::Begin(owner, std::move(routine)); }
void StopAll(Component& owner) { Steps::EndOf(owner, false); }
StepHandle After(Component& owner, double seconds, std::function<void()> call, Clocks clock) {
  return Steps::BeginTimer(owner, seconds, std::move(call), clock);
}

Routine* Steps::Find(StepHandle handle) {
  if (!handle._id || handle._slot >= pool.size()) return nullptr;
  Routine& r = pool[handle._slot];
  // The id tells apart the successive users of one slot: a handle with id 7 finds nothing once the
  // slot was cleared or given to id 8.
  return r.id == handle._id && !r.stopped ? &r : nullptr;
}

bool Steps::Running(StepHandle handle) { return Find(handle); }

Routine& Steps::New(Object& owner) {
  static uint32_t lastId = 0;
  uint32_t slot = uint32_t(pool.size());
  if (freeSlots.empty()) {
    pool.emplace_back();
  } else {
    slot = freeSlots.back();
    freeSlots.pop_back();
  }
  Routine& r = pool[slot];
  r.slot = slot;
  r.id = ++lastId;
  r.owner = owner;
  r.place = uint32_t(running.size());
  running.push_back(&r);
  static_cast<Component&>(owner)._hasSteps = true;
  return r;
}

StepHandle Steps::Begin(Object& owner, Step step) {
  auto& component = static_cast<Component&>(owner);
  if (!component.node().Active()) {
    LogWarning("[Step] {} is inactive: its routine does not start", component.Class().name);
    return {};
  }
  Routine& r = New(owner);
  // Filled before Resume, since a routine that ends at once has its slot cleared, and r.id is 0 by
  // then.
  StepHandle handle;
  handle._slot = r.slot;
  handle._id = r.id;
  // The frame passes from the Step to the pool; otherwise both Step's destructor and End would
  // destroy it.
  r.root = r.current = std::exchange(step._handle, nullptr);
  // The awaiters reach their routine through the promise, so this must be set before the first
  // resume.
  Step::Handle::from_address(r.root.address()).promise().routine = &r;
  Resume(r);
  return handle;
}

StepHandle Steps::BeginTimer(Object& owner, double seconds, std::function<void()> call, Clocks clock) {
  Routine& r = New(owner);
  r.keepsOn = true;
  r.timer = std::move(call);
  detail::WaitFor(r, clock == Clocks::Game ? Wait::GameTime : Wait::RealTime, seconds);
  StepHandle handle;
  handle._slot = r.slot;
  handle._id = r.id;
  return handle;
}

void Steps::Resume(Routine& r) {
  r.wait = Wait::Nothing;
  // While this is set, Stop and EndOf just mark the routine: a frame must not be destroyed while
  // it executes, so End waits until the call is back.
  r.inside = true;
  if (r.timer) {
    r.stopped = true;  // it calls once, and may start the same timer again
    try {
      r.timer();
    } catch (const std::exception& e) {
      LogError("[Step] timer: {}", e.what());
    }
  } else {
    r.current.resume();
  }
  r.inside = false;
  if (r.stopped || r.root.done()) End(r);
}

// Frees its frame and those of the routines it waited for. Never called from inside.
void Steps::End(Routine& r) {
  if (r.root) {
    auto root = Step::Handle::from_address(r.root.address());
    if (root.done() && root.promise().error) {
      try {
        std::rethrow_exception(root.promise().error);
      } catch (const std::exception& e) {
        LogError("[Step] {}: {}", OwnerName(r), e.what());
      }
    }
    auto frame = std::exchange(r.root, nullptr);
    r.stopped = true;  // destructors in the frame may ask
    frame.destroy();
  }
  running[r.place] = nullptr;
  anyEnded = true;
  uint32_t slot = r.slot;
  r = {};
  // Given back last: clearing r may run destructors that start a routine, and New must not hand
  // them this slot.
  freeSlots.push_back(slot);
}

void Steps::Stop(StepHandle handle) {
  Routine* r = Find(handle);
  if (!r) return;
  r->stopped = true;
  if (!r->inside) End(*r);
}

void Steps::EndOf(Object& owner, bool timersToo) {
  if (!static_cast<Component&>(owner)._hasSteps) return;
  for (size_t i = 0; i < running.size(); ++i) {
    Routine* r = running[i];
    if (!r || r->stopped || r->owner != &owner || (r->keepsOn && !timersToo)) continue;
    r->stopped = true;
    if (!r->inside) End(*r);
  }
}

void Steps::StopEverything() {
  for (size_t i = 0; i < running.size(); ++i)
    if (running[i] && !running[i]->inside) End(*running[i]);
  Tidy();
}

void Steps::Run() {
  uint32_t frame = uint32_t(Clock::Frame());
  for (size_t i = 0; i < running.size(); ++i) {
    if (!running[i]) continue;
    Routine& r = *running[i];
    bool due = false;
    r.inside = true;  // what it waits for is the client's code: that may end the routine, or fail
    try {
      due = r.owner && Due(r, frame);
      r.stopped |= !r.owner;
    } catch (const std::exception& e) {
      LogError("[Step] {}: {}", OwnerName(r), e.what());
      r.stopped = true;
    }
    r.inside = false;
    if (r.stopped)
      End(r);
    else if (due)
      Resume(r);
  }
  // Those who wait for a later one that has ended meanwhile go on in this frame too.
  while (std::exchange(anyEnded, false)) {
    // When A waits for B and B stands later in the list, A was passed over before B ended, and
    // resumes here. That may end A and free its own waiter, hence further rounds until one ends
    // nothing.
    for (size_t i = 0; i < running.size(); ++i)
      if (running[i] && running[i]->wait == Wait::Routine && !running[i]->other.Running()) Resume(*running[i]);
    Tidy();
  }
}

void Steps::Tidy() {
  std::erase(running, nullptr);
  // End clears the entry at running[place], so each place must match its index again.
  for (uint32_t i = 0; i < running.size(); ++i) running[i]->place = i;
}

}  // namespace engine
