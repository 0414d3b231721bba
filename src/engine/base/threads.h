// Background threads, and the way back to the main thread.
#pragma once

#include <condition_variable>

namespace engine {

enum class Priority { Normal, Low };

/// A background thread that ends with its owner: destroying or replacing the worker asks it to stop and waits until it
/// has. `run` must return soon after `stop.stop_requested()`; wait with std::condition_variable_any::wait(lock, stop,
/// test), which ends on stop. An exception that leaves `run` is logged and ends the thread.
class Worker {
 public:
  Worker() = default;  // no thread yet: assign one later
  Worker(std::string name, std::function<void(std::stop_token stop)> run, Priority priority = Priority::Normal);

  void Stop();  // asks and waits; harmless without a thread

 private:
  std::jthread _thread;
};

/// The thread that runs the frames. Scene objects, assets and events belong to it alone.
namespace Main {

void Post(std::function<void()> job);  // from any thread; runs at the start of the next frame
bool IsThread();

void Claim();  // the program calls it first: the calling thread is the main thread
void Drain();  // the loop calls it once a frame. What a job posts waits for the next call

}  // namespace Main
}  // namespace engine
