// The program's log. Call it from any thread; it never throws.
//   LogWarning("[Pack] Skip " + name);
//   LogWarning("[Pack] Skip {}: {}", name, reason);      // "{}" is filled in only when arguments follow
#pragma once

namespace engine {

enum class LogLevel { Info, Warning, Error };

void LogInfo(std::string_view text);
void LogWarning(std::string_view text);
void LogError(std::string_view text);

/// Hears every line from now on, as long as it lives. Called on the thread that logs, one line at a time.
class LogListener {
 public:
  explicit LogListener(std::function<void(LogLevel, std::string_view text)> hear);
  ~LogListener();
  LogListener(const LogListener&) = delete;
  LogListener& operator=(const LogListener&) = delete;

 private:
  std::function<void(LogLevel, std::string_view)> _hear;
  friend void WriteLog(LogLevel, std::string_view);
};

void WriteLog(LogLevel level, std::string_view text);
void WriteLog(LogLevel level, fmt::string_view pattern, fmt::format_args args);

template <class A, class... B>
void LogInfo(fmt::format_string<A, B...> pattern, A&& a, B&&... b) {
  WriteLog(LogLevel::Info, pattern, fmt::make_format_args(a, b...));
}
template <class A, class... B>
void LogWarning(fmt::format_string<A, B...> pattern, A&& a, B&&... b) {
  WriteLog(LogLevel::Warning, pattern, fmt::make_format_args(a, b...));
}
template <class A, class... B>
void LogError(fmt::format_string<A, B...> pattern, A&& a, B&&... b) {
  WriteLog(LogLevel::Error, pattern, fmt::make_format_args(a, b...));
}

}  // namespace engine
