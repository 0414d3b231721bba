// The lines of the log since it was made, for tests in which other threads log too.
#pragma once
#include "engine/base/log.h"

class LockedLog {
 public:
  std::vector<std::string> Lines() const {
    const std::lock_guard lock(_mutex);
    return _lines;
  }
  std::string Text() const { return fmt::format("{}\n", fmt::join(Lines(), "\n")); }
  bool Holds(std::string_view text) const { return Text().find(text) != std::string::npos; }

  // Gives the lines, and begins anew.
  std::vector<std::string> Take() {
    const std::lock_guard lock(_mutex);
    return std::exchange(_lines, {});
  }
  void clear() { Take(); }
  bool empty() const { return Lines().empty(); }

 private:
  mutable std::mutex _mutex;
  std::vector<std::string> _lines;
  engine::LogListener _listener{[this](engine::LogLevel, std::string_view text) {
    const std::lock_guard lock(_mutex);
    _lines.emplace_back(text);
  }};
};
