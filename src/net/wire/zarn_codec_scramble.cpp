#include "net/wire/zarn_codec.h"

void QelZarnCodec::Pacs(std::span<uint8_t> bytes, uint32_t key1, uint32_t key2, const std::array<uint8_t, 9>& table) {
  // The table, mixed with the second key, repeats every 9 bytes, the first key every 4. So word n of the pattern begins
  // n bytes before the table's end, and the tenth is the first again. Twice that is what the compiler can take in whole
  // vectors.
  uint64_t first;
  std::memcpy(&first, table.data(), sizeof first);
  first ^= key2 | uint64_t{key2} << 32;
  const uint64_t ninth = static_cast<uint8_t>(table[8] ^ key2);
  std::array<uint64_t, 18> words;
  words[0] = first;
  words[1] = first << 8 | ninth;
  for (int n = 2; n < 8; ++n) words[n] = first << 8 * n | ninth << 8 * (n - 1) | first >> (72 - 8 * n);
  words[8] = ninth << 56 | first >> 8;
  for (int n = 0; n < 9; ++n) words[n + 9] = words[n] ^= key1 | uint64_t{key1} << 32;
  const auto pattern =
      std::span<const uint8_t, sizeof words>(reinterpret_cast<const uint8_t*>(words.data()), sizeof words);

  for (; bytes.size() >= pattern.size(); bytes = bytes.subspan(pattern.size())) {
    for (size_t i = 0; i < pattern.size(); ++i) bytes[i] ^= pattern[i];
  }
  size_t i = 0;
  for (; i + 8 <= bytes.size(); i += 8) {
    for (size_t j = i; j < i + 8; ++j) bytes[j] ^= pattern[j];
  }
  for (; i < bytes.size(); ++i) bytes[i] ^= pattern[i];
}
