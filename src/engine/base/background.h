// Whether anything beside the main thread is at work, so that a script can hold its clock until all is done.
//
//   std::optional<Background::Pending> _pending{std::in_place};   // reset it when the answer is there
#pragma once

namespace engine::Background {

// Work that goes on although its thread sleeps, such as a download.
struct Pending {
  Pending();
  ~Pending();
  Pending(const Pending&) = delete;
  Pending& operator=(const Pending&) = delete;
};

// Lives on a worker's stack. The thread is at work whenever the system does not list it as asleep.
struct WatchedThread {
  WatchedThread();
  ~WatchedThread();
  WatchedThread(const WatchedThread&) = delete;
  WatchedThread& operator=(const WatchedThread&) = delete;
};

bool WaitUntilIdle(double seconds);  // by the wall clock; false: the time is up

}  // namespace engine::Background
