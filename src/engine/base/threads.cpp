/*
 * Runs named background threads and carries jobs back to the main thread. Post adds to one locked
 * list from any thread, and Drain takes the whole list and runs it in order; an exception ends
 * only the job or thread that threw it.
 */
#include "engine/base/threads.h"

#include <pthread.h>
#include <sys/resource.h>
#include <unistd.h>

#include "engine/base/background.h"
#include "engine/base/log.h"

namespace engine {
namespace {

void RunGuarded(std::string_view name, const std::function<void()>& run) {
  try {
    run();
  } catch (const std::exception& error) {
    LogError("{}: {}", name, error.what());
  } catch (...) {
    LogError("{}: unknown error", name);
  }
}

struct Jobs {
  std::mutex mutex;
  std::vector<std::function<void()>> waiting;
};

Jobs& Posted() {
  static Jobs& jobs = *new Jobs;  // never freed: a thread may post until the process ends
  return jobs;
}

std::atomic<std::thread::id> mainThread = std::this_thread::get_id();

}  // namespace

Worker::Worker(std::string name, std::function<void(std::stop_token)> run, Priority priority)
    : _thread([name = std::move(name), run = std::move(run), priority,
               starting = std::make_unique<Background::Pending>()](std::stop_token stop) mutable {
        const Background::WatchedThread watched;
        // Created on the starting thread and let go only once `watched` exists, so the two overlap
        // without a gap.
        starting.reset();
        pthread_setname_np(pthread_self(), name.substr(0, 15).c_str());  // the system takes no longer names
        if (priority == Priority::Low)
          setpriority(PRIO_PROCESS, id_t(gettid()), 10);  // on Linux this means the thread alone
        RunGuarded(name, [&] { run(stop); });
      }) {}

// Assigning an empty jthread requests the stop and joins the old thread.
void Worker::Stop() { _thread = {}; }

void Main::Post(std::function<void()> job) {
  std::lock_guard lock(Posted().mutex);
  Posted().waiting.push_back(std::move(job));
}

bool Main::IsThread() { return std::this_thread::get_id() == mainThread; }

void Main::Claim() { mainThread = std::this_thread::get_id(); }

void Main::Drain() {
  std::vector<std::function<void()>> due;
  {
    std::lock_guard lock(Posted().mutex);
    // Swapped out so that jobs run without the lock; a job that posts would otherwise deadlock.
    due.swap(Posted().waiting);
  }
  for (const auto& job : due) RunGuarded("Posted job", job);
}

}  // namespace engine
