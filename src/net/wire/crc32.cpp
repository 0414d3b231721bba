#include "net/wire/crc32.h"

namespace {

// Long data is read as several interleaved rows of words, each with a register of its own: none waits for another.
constexpr size_t kRows = 5;
constexpr size_t kBlock = kRows * sizeof(uint32_t);

using Table = std::array<uint32_t, 256>;

// Entry n holds what a byte leaves in the register when n further bytes follow.
constexpr std::array<Table, kBlock> kAfter = [] {
  std::array<Table, kBlock> tables{};
  for (uint32_t byte = 0; byte < 256; ++byte) {
    uint32_t crc = byte;
    for (int bit = 0; bit < 8; ++bit) crc = crc >> 1 ^ (crc & 1 ? 0xEDB88320 : 0);
    tables[0][byte] = crc;
  }
  for (size_t n = 1; n < kBlock; ++n) {
    for (size_t byte = 0; byte < 256; ++byte)
      tables[n][byte] = tables[n - 1][byte] >> 8 ^ tables[0][tables[n - 1][byte] & 0xFF];
  }
  return tables;
}();

// Moves the register past the word that was mixed into it and `n` further bytes.
template <size_t n>
uint32_t Past(uint32_t crc) {
  return kAfter[n + 3][crc & 0xFF] ^ kAfter[n + 2][crc >> 8 & 0xFF] ^ kAfter[n + 1][crc >> 16 & 0xFF] ^
         kAfter[n][crc >> 24];
}

uint32_t Word(const uint8_t* bytes) {
  uint32_t word;
  std::memcpy(&word, bytes, sizeof word);
  return word;
}

}  // namespace

namespace QelCrc32 {

uint32_t Compute(std::span<const uint8_t> bytes, uint32_t startVal) {
  const uint8_t* at = bytes.data();
  const uint8_t* const end = at + bytes.size();
  uint32_t crc = startVal;
  if (bytes.size() >= kBlock) {
    std::array<uint32_t, kRows> rows = {crc};
    for (; end - at >= ptrdiff_t{2 * kBlock}; at += kBlock) {
      [&]<size_t... i>(std::index_sequence<i...>) {  // written out, so that the rows stay in registers
        ((rows[i] = Past<kBlock - 4>(rows[i] ^ Word(at + 4 * i))), ...);
      }
      (std::make_index_sequence<kRows>());
    }
    crc = 0;
    for (size_t i = 0; i < kRows; ++i, at += 4) crc = Past<0>(crc ^ rows[i] ^ Word(at));
  }
  for (; at != end; ++at) crc = crc >> 8 ^ kAfter[0][(crc ^ *at) & 0xFF];
  return crc;
}

uint32_t ComputeIeee(std::span<const uint8_t> bytes) { return ~Compute(bytes, 0xFFFFFFFF); }

}  // namespace QelCrc32
