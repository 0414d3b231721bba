#include "net/wire/crc32.h"

namespace {

// Table n holds the effect of a byte that n further bytes follow, so that a whole block is looked up at once.
constexpr size_t kBlock = 16;
using Tables = std::array<std::array<uint32_t, 256>, kBlock>;

constexpr Tables kTables = [] {
  Tables tables{};
  for (uint32_t byte = 0; byte < 256; ++byte) {
    uint32_t crc = byte;
    for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xEDB88320 : 0);
    tables[0][byte] = crc;
  }
  for (size_t n = 1; n < kBlock; ++n) {
    for (size_t byte = 0; byte < 256; ++byte) {
      const uint32_t before = tables[n - 1][byte];
      tables[n][byte] = before >> 8 ^ tables[0][before & 0xFF];
    }
  }
  return tables;
}();

uint32_t Word(const uint8_t* bytes) {
  uint32_t word;
  std::memcpy(&word, bytes, sizeof word);
  return word;
}

uint32_t LookUp(uint32_t word, size_t followers) {
  return kTables[followers + 3][word & 0xFF] ^ kTables[followers + 2][word >> 8 & 0xFF] ^ kTables[followers + 1][word >> 16 & 0xFF] ^
         kTables[followers][word >> 24];
}

}  // namespace

namespace QelCrc32 {

uint32_t Compute(std::span<const uint8_t> bytes, uint32_t startVal) {
  uint32_t crc = startVal;
  const uint8_t* at = bytes.data();
  const uint8_t* const end = at + bytes.size();
  for (; end - at >= ptrdiff_t{kBlock}; at += kBlock) {
    crc = LookUp(Word(at) ^ crc, 12) ^ LookUp(Word(at + 4), 8) ^ LookUp(Word(at + 8), 4) ^ LookUp(Word(at + 12), 0);
  }
  for (; at != end; ++at) crc = crc >> 8 ^ kTables[0][(crc ^ *at) & 0xFF];
  return crc;
}

uint32_t ComputeIeee(std::span<const uint8_t> bytes) { return ~Compute(bytes, 0xFFFFFFFF); }

}  // namespace QelCrc32
