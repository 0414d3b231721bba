/*
 * Cuts a script's line into words, TakeWord shortening the caller's view each time, and turns a
 * word into a number or back into script text.
 */
#include "engine/script/script_word.h"

#include "engine/base/text.h"

namespace engine {

float ScriptWord::Number() const {
  const auto number = Parse<float>(text);
  if (!number) throw ScriptError(fmt::format("\"{}\" is no number", text));
  return *number;
}

std::string ScriptWord::Written() const {
  // Backslashes are doubled first, or those put in for quotes and line breaks would be doubled
  // too.
  return quoted ? '"' + Replace(Replace(Replace(text, "\\", "\\\\"), "\"", "\\\""), "\n", "\\n") + '"' : text;
}

std::optional<ScriptWord> TakeWord(std::string_view& line) {
  constexpr std::string_view kBlanks = " \t\r";
  line.remove_prefix(std::min(line.find_first_not_of(kBlanks), line.size()));
  if (line.empty()) return std::nullopt;
  ScriptWord word{.quoted = line.front() == '"'};
  bool inQuotes = false;
  size_t i = 0;
  // Quotes may also open midway: a"b c"d is the one word ab cd, which doesn't count as quoted.
  for (; i < line.size() && (inQuotes || kBlanks.find(line[i]) == kBlanks.npos); ++i) {
    if (line[i] == '"') {
      inQuotes = !inQuotes;
    } else if (inQuotes && line[i] == '\\' && i + 1 < line.size()) {
      ++i;
      word.text += line[i] == 'n' ? '\n' : line[i];
    } else {
      word.text += line[i];
    }
  }
  if (inQuotes) throw ScriptError("a quotation mark is missing");
  line.remove_prefix(i);
  return word;
}

}  // namespace engine
