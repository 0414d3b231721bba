/*
 * Turns a value into text on request: plain ones are copied as they stand, while others go through
 * DecodeJsonText, which replaces the escapes one after the other and repairs the result at the
 * end.
 */
#include "data/json_value.h"

#include "engine/base/text.h"
#include "kit/engine.h"

std::string JSONValue::GetString(std::string_view otherwise) const {
  if (type != JSONValueType::JSON_STRING) return std::string(otherwise);
  return plain ? std::string(text, size) : DecodeJsonText({text, size});
}

std::string JSONValue::ToString() const {
  switch (type) {
    case JSONValueType::JSON_BOOL: return truth ? "true" : "false";
    case JSONValueType::JSON_NUMBER: return fmt::format("{}", number);
    case JSONValueType::JSON_ARRAY: return "[array]";
    case JSONValueType::JSON_OBJECT: return "{object}";
    default: return GetString("null");
  }
}

// The character that a backslash and what follows mean; takes it off.
static void AppendEscape(std::string& out, std::string_view& after) {
  // The two strings belong together by position: n is at 2 in the first, the line break at 2 in
  // the second.
  static constexpr std::string_view kLetters = "bfnrt", kMeanings = "\b\f\n\r\t";
  std::string_view digits = after.substr(1, 4);
  if (size_t letter = kLetters.find(after[0]); letter != kLetters.npos) {
    out += kMeanings[letter];
  } else if (auto unit = after[0] == 'u' && digits.size() == 4 && digits.find('+') == digits.npos ? ParseHex(digits)
                                                                                                  : std::nullopt) {
    AppendUnit(out, static_cast<char16_t>(*unit));
    after.remove_prefix(4);
  } else {
    // Any other character stands for itself, as in \" or \\, and so does a u without four hex
    // digits.
    out += after[0];
  }
  after.remove_prefix(1);
}

std::string DecodeJsonText(std::string_view text) {
  std::string out;
  out.reserve(text.size());
  // A backslash in the last place is kept as text, so AppendEscape has at least one character. For
  // an empty text size() - 1 wraps to the value of npos, and the loop doesn't start.
  for (size_t escape; (escape = text.find('\\')) < text.size() - 1;) {
    out += text.substr(0, escape);
    text.remove_prefix(escape + 1);
    AppendEscape(out, text);
  }
  return Repaired(out += text);
}
