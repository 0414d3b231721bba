/*
 * Walks through the text one character at a time, copies those that can be seen and puts a single
 * blank in place of each run of the others.
 */
#include "net/wire/one_line.h"

#include "engine/base/text.h"
#include "kit/engine.h"

namespace {

bool IsUnseen(char32_t c) {
  // Zero-width spaces and joiners, the marks that embed, override or isolate a writing direction,
  // and the invisible operators.
  const bool joinsOrTurns =
      (c >= 0x200B && c <= 0x200F) || (c >= 0x202A && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F);
  return IsSpace(c) || c < ' ' || c == 0x7F || c == 0xFEFF || joinsOrTurns;
}

}  // namespace

// "a\r\n\tb" becomes "a b". The ends aren't trimmed: a run there leaves one blank as well.
std::string OneLine(std::string_view text) {
  std::string line;
  line.reserve(text.size());
  while (!text.empty()) {
    const char32_t c = TakeChar(text);
    if (!IsUnseen(c))
      AppendChar(line, c);
    else if (!line.ends_with(' '))
      line += ' ';
  }
  return line;
}
