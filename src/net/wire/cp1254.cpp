/*
 * Converts between UTF-8 and Windows-1254, and mends text that was once decoded with the wrong
 * page. Encoding and decoding share one table for the bytes from 0x80 up, while ASCII passes
 * unchanged. DecodeWire first decides which encoding the bytes are in, then sends the result
 * through RepairUtf8Mojibake, as FixDatabaseText does with its text. A repair is kept only if no
 * U+FFFD is left in it; otherwise the caller gets the text from before that step.
 */
#include "net/wire/cp1254.h"

#include "engine/base/text.h"
#include "kit/engine.h"

namespace {

constexpr char32_t kBad = 0xFFFD;
// The UTF-8 form of kBad. The two must stay the same character, since Decode appends the one and
// HasBad looks for the other.
constexpr std::string_view kBadText = "\xEF\xBF\xBD";

using HighHalf = std::array<char16_t, 128>;  // the characters of the bytes 0x80 to 0xFF, 0 for none

// The Western European page. Its five free bytes stand for themselves, as in every encoder of it.
constexpr HighHalf kWestern = [] {
  HighHalf page = {0x20AC, 0x0081, 0x201A, 0x0192, 0x201E, 0x2026, 0x2020, 0x2021, 0x02C6, 0x2030, 0x0160,
                   0x2039, 0x0152, 0x008D, 0x017D, 0x008F, 0x0090, 0x2018, 0x2019, 0x201C, 0x201D, 0x2022,
                   0x2013, 0x2014, 0x02DC, 0x2122, 0x0161, 0x203A, 0x0153, 0x009D, 0x017E, 0x0178};
  // From 0xA0 on, each byte is its own code point: index 32 gives 0xA0, index 127 gives 0xFF.
  for (size_t i = 32; i < page.size(); ++i) page[i] = static_cast<char16_t>(0x80 + i);
  return page;
}();

constexpr HighHalf kTurkish = [] {
  HighHalf page = kWestern;
  // The five free bytes of the Western page, and the two that hold Ž and ž there. 0 marks them,
  // which Decode turns into U+FFFD.
  for (int free : {0x81, 0x8D, 0x8E, 0x8F, 0x90, 0x9D, 0x9E}) page[free - 0x80] = 0;
  // From 0xA0 on, the two pages differ in just these six letters: Ğ, İ, Ş, ğ, ı and ş.
  page[0xD0 - 0x80] = 0x11E;
  page[0xDD - 0x80] = 0x130;
  page[0xDE - 0x80] = 0x15E;
  page[0xF0 - 0x80] = 0x11F;
  page[0xFD - 0x80] = 0x131;
  page[0xFE - 0x80] = 0x15F;
  return page;
}();

// How many continuation bytes a lead byte asks for; -1 when it leads nothing.
int Followers(uint8_t lead) {
  if (lead < 0x80) return 0;
  // 0x80 to 0xBF are continuation bytes, 0xC0 and 0xC1 could only begin overlong forms, and from
  // 0xF5 on the character would lie beyond U+10FFFF.
  if (lead < 0xC2 || lead > 0xF4) return -1;
  return lead < 0xE0 ? 1 : lead < 0xF0 ? 2 : 3;
}

std::string EncodeWith(const HighHalf& page, std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size());
  while (!text.empty()) {
    const char32_t c = TakeChar(text);
    const auto found = std::find(page.begin(), page.end(), c);
    // ASCII must be tested first: a NUL would otherwise match a free entry of the page, which
    // holds 0 too. Ş (U+015E) stands at index 0x5E of the Turkish page and so becomes the byte
    // 0xDE.
    bytes += c < 0x80 ? char(c) : found == page.end() ? '?' : char(0x80 + (found - page.begin()));
  }
  return bytes;
}

bool HasBad(std::string_view text) { return text.find(kBadText) != text.npos; }

}  // namespace

namespace QelCp1254 {

std::string Encode(std::string_view text) { return HasNonAscii(text) ? EncodeWith(kTurkish, text) : std::string(text); }

std::string Decode(std::string_view bytes) {
  std::string text;
  text.reserve(bytes.size());
  for (const uint8_t byte : bytes) {
    const char32_t c = byte < 0x80 ? byte : kTurkish[byte - 0x80];
    // A NUL byte is a real character 0, so only a 0 from the table means that the byte is free.
    AppendChar(text, c == 0 && byte != 0 ? kBad : c);
  }
  return text;
}

std::string DecodeWire(std::string_view bytes) {
  if (!HasNonAscii(bytes)) return std::string(bytes);
  // UTF-8 is tried first because Windows-1254 text seldom happens to have the right continuation
  // bytes after each high byte, whereas Decode accepts any bytes at all.
  return RepairUtf8Mojibake(IsValidUtf8(bytes) ? Repaired(std::string(bytes)) : Decode(bytes));
}

bool IsValidUtf8(std::string_view bytes) {
  for (size_t at = 0; at < bytes.size();) {
    int followers = Followers(static_cast<uint8_t>(bytes[at++]));
    if (followers < 0) return false;
    while (followers-- > 0) {
      // Text that ends within a sequence fails too: a lone C3 asks for one more byte and finds the
      // end.
      if (at == bytes.size() || (bytes[at++] & 0xC0) != 0x80) return false;
    }
  }
  return true;
}

bool HasNonAscii(std::string_view bytes) {
  return std::any_of(bytes.begin(), bytes.end(), [](char byte) { return byte & 0x80; });
}

std::string RepairUtf8Mojibake(std::string text) {
  // The three characters that the lead bytes of the Turkish letters turn into.
  const bool suspicious = text.find("Ã") != text.npos || text.find("Ä") != text.npos || text.find("Å") != text.npos;
  if (!suspicious) return text;
  // Undoes the wrong decoding: "Ã§" becomes the bytes C3 A7 again, which read as UTF-8 are "ç".
  // The five free bytes stand for themselves in this page so that they survive the way back.
  std::string repaired = Repaired(EncodeWith(kWestern, text));
  // Keeps an honest "Ã" or "Ä": where the bytes don't make up proper UTF-8, the text stays as it
  // came.
  return HasBad(repaired) ? text : repaired;
}

std::string FixDatabaseText(std::string text) {
  text = RepairUtf8Mojibake(std::move(text));
  // Only text that still holds U+FFFD goes on to the second attempt.
  if (!HasBad(text)) return text;
  std::string bytes;
  for (std::string_view rest = text; !rest.empty();) bytes += char(TakeChar(rest));
  std::string fixed = Decode(bytes);
  return HasBad(fixed) ? text : fixed;
}

}  // namespace QelCp1254
