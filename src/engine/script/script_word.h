// The words of a script's line. Quotation marks hold blanks together, and within them \n begins a new line.
//
//   for (std::string_view line = "say \"Fresh fish!\""; const auto word = TakeWord(line);) words.push_back(*word);
#pragma once

namespace engine {

// Ends the script. Thrown by a value, it means that there is none yet, and the script goes on waiting.
struct ScriptError : std::runtime_error {
  using std::runtime_error::runtime_error;
};

struct ScriptWord {
  std::string text;
  bool quoted = false;

  float Number() const;  // throws
  std::string Written() const;
};
using ScriptWords = std::span<const ScriptWord>;

std::optional<ScriptWord> TakeWord(std::string_view& line);  // off its front; none when only blanks are left

}  // namespace engine
