// Every line of the log, from all threads, and which of them a script did not want.
#pragma once
#include "engine/base/log.h"

namespace engine {

class ScriptLog {
 public:
  // Whether a line holds the text: any line, or one after the last that was found this way. An error that is found is
  // allowed.
  bool Holds(std::string_view text) const {
    std::lock_guard lock(_mutex);
    return std::ranges::any_of(_lines, [&](const Line& line) { return line.Holds(text); });
  }
  bool FindNext(std::string_view text) {
    std::lock_guard lock(_mutex);
    for (size_t i = _next; i < _lines.size(); ++i) {
      if (!_lines[i].Holds(text)) continue;
      _lines[i].error = false;
      _next = i + 1;
      return true;
    }
    return false;
  }

  // Each once: the errors that nothing allows, and all lines that something forbids.
  std::set<std::string> Unwanted() const {
    std::lock_guard lock(_mutex);
    std::set<std::string> unwanted;
    for (const Line& line : _lines) {
      const auto holds = [&](const std::string& text) { return line.Holds(text); };
      if ((line.error || std::ranges::any_of(forbidden, holds)) && std::ranges::none_of(allowed, holds))
        unwanted.insert(line.text);
    }
    return unwanted;
  }

  std::vector<std::string> allowed;
  std::vector<std::string> forbidden;

 private:
  struct Line {
    std::string text;  // ends in "\n", so that a search can ask for its end
    bool error = false;

    bool Holds(std::string_view part) const { return text.find(part) != text.npos; }
  };

  mutable std::mutex _mutex;
  std::vector<Line> _lines;
  size_t _next = 0;
  LogListener _listener{[this](LogLevel level, std::string_view text) {
    std::lock_guard lock(_mutex);
    _lines.push_back({std::string(text) + "\n", level == LogLevel::Error});
  }};
};

}  // namespace engine
