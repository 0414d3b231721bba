#include "engine/base/background.h"

#include <fcntl.h>
#include <unistd.h>

namespace engine::Background {
namespace {

struct Work {
  std::mutex mutex;
  std::vector<pid_t> threads;
  int pending = 0;
};

Work& All() {
  static Work& work = *new Work;  // never freed: threads may end after main
  return work;
}

// A thread that was woken counts as running at once, long before it gets a processor.
bool Asleep(pid_t thread) {
  const int file = open(fmt::format("/proc/self/task/{}/stat", thread).c_str(), O_RDONLY | O_CLOEXEC);
  if (file < 0) return false;
  std::array<char, 64> text{};  // "id (name) state ..."
  const ssize_t size = read(file, text.data(), text.size());
  close(file);
  const std::string_view status(text.data(), std::max<ssize_t>(size, 0));
  const size_t nameEnd = status.rfind(')');
  return nameEnd != status.npos && status.substr(nameEnd).starts_with(") S");
}

bool Idle() {
  std::unique_lock lock(All().mutex);
  if (All().pending > 0) return false;
  const auto threads = All().threads;
  lock.unlock();  // a thread that waits for it would seem asleep
  return std::ranges::all_of(threads, Asleep);
}

}  // namespace

Pending::Pending() {
  std::lock_guard lock(All().mutex);
  ++All().pending;
}

Pending::~Pending() {
  std::lock_guard lock(All().mutex);
  --All().pending;
}

WatchedThread::WatchedThread() {
  std::lock_guard lock(All().mutex);
  All().threads.push_back(gettid());
}

WatchedThread::~WatchedThread() {
  std::lock_guard lock(All().mutex);
  std::erase(All().threads, gettid());
}

bool WaitUntilIdle(double seconds) {
  using namespace std::chrono;
  const auto until = steady_clock::now() + duration<double>(seconds);
  // Twice: a thread may wake one that was looked at already, and then fall asleep itself.
  while (!Idle() || !Idle()) {
    if (steady_clock::now() > until) return false;
    std::this_thread::sleep_for(microseconds(200));
  }
  return true;
}

}  // namespace engine::Background
