/*
 * Reads numbers off the front of column texts through one shared digit loop, and writes texts as
 * scrambled hexadecimal digits.
 */
#include "data/table_text.h"

namespace TableText {

// The number that the leading digits spell, held at `limit`.
static uint64_t Digits(std::string_view text, uint64_t limit) {
  uint64_t number = 0;
  for (char c : text) {
    if (c < '0' || c > '9') break;
    // Capping at each digit keeps the product within 64 bits, however long the text is.
    number = std::min(limit, number * 10 + static_cast<uint64_t>(c - '0'));
  }
  return number;
}

int32_t atoi(std::string_view text) {
  text.remove_prefix(std::min(text.find_first_not_of(" \t\n\v\f\r"), text.size()));
  bool negative = text.starts_with('-');
  if (negative || text.starts_with('+')) text.remove_prefix(1);
  // Held at 2147483648, which casts to -2147483648 and is its own negative, so "3000000000" and
  // "-3000000000" give the same result.
  uint32_t number = static_cast<uint32_t>(Digits(text, 0x80000000));
  return static_cast<int32_t>(negative ? -number : number);
}

uint32_t ParseUnsignedPrefix(std::string_view text) {
  if (text.empty() || text[0] < '0' || text[0] > '9') return UINT32_MAX;
  return static_cast<uint32_t>(Digits(text, UINT32_MAX));
}

std::string EncryptStringToHex(std::string_view text) {
  static constexpr std::array<uint8_t, 7> kKey = {0x5A, 0xC3, 0x17, 0x8E, 0x29, 0xF4, 0x61};
  std::string hex;
  for (size_t i = 0; i < text.size(); ++i)
    hex += fmt::format("{:02X}", static_cast<uint8_t>(text[i]) ^ kKey[i % kKey.size()]);
  return hex;
}

}  // namespace TableText
