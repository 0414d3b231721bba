#include "engine/base/log.h"

#include <SDL_log.h>

namespace engine {
namespace {

struct Listeners {
  std::recursive_mutex mutex;  // a listener may log
  std::vector<LogListener*> list;
};

Listeners& All() {
  static Listeners& listeners = *new Listeners;  // never freed: threads and late destructors still log
  return listeners;
}

thread_local bool inListener = false;

}  // namespace

LogListener::LogListener(std::function<void(LogLevel, std::string_view)> hear) : _hear(std::move(hear)) {
  std::lock_guard lock(All().mutex);
  All().list.push_back(this);
}

LogListener::~LogListener() {
  std::lock_guard lock(All().mutex);
  std::erase(All().list, this);
}

void WriteLog(LogLevel level, std::string_view text) {
  constexpr SDL_LogPriority kPriority[] = {SDL_LOG_PRIORITY_INFO, SDL_LOG_PRIORITY_WARN, SDL_LOG_PRIORITY_ERROR};
  SDL_LogMessage(SDL_LOG_CATEGORY_APPLICATION, kPriority[int(level)], "%.*s", int(text.size()), text.data());
  if (inListener) return;  // its own lines are written but not heard, else it would answer itself for ever
  inListener = true;
  try {
    std::lock_guard lock(All().mutex);
    const auto list = All().list;
    for (LogListener* listener : list)
      if (std::ranges::count(All().list, listener)) listener->_hear(level, text);
  } catch (...) {  // logging never fails towards its caller
  }
  inListener = false;
}

void WriteLog(LogLevel level, fmt::string_view pattern, fmt::format_args args) {
  std::string text;
  try {
    text = fmt::vformat(pattern, args);
  } catch (const std::exception& error) {
    text.assign(pattern.data(), pattern.size());
  }
  WriteLog(level, text);
}

void LogInfo(std::string_view text) { WriteLog(LogLevel::Info, text); }
void LogWarning(std::string_view text) { WriteLog(LogLevel::Warning, text); }
void LogError(std::string_view text) { WriteLog(LogLevel::Error, text); }

}  // namespace engine
