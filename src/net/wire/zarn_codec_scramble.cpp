#include "net/wire/zarn_codec.h"
#ifdef __x86_64__
#include <immintrin.h>
#endif

namespace {

using Table = std::array<uint8_t, 9>;

#ifdef __x86_64__
constexpr size_t kLine = 64;

// For processors that take a whole cache line at once. The pattern of a line is picked out of the mixed table, and
// every ninth line has the same. The bytes must fill more than one.
[[gnu::target("avx512bw,bmi2")]] void ByLines(std::span<uint8_t> bytes, uint32_t key1, uint32_t key2,
                                              const Table& table) {
  alignas(kLine) static constexpr auto kPicks = [] {
    std::array<uint8_t, 18 * kLine> picks{};
    for (size_t i = 0; i < picks.size(); ++i) picks[i] = i % 9;
    return picks;
  }();
  const auto address = reinterpret_cast<uintptr_t>(bytes.data());
  const size_t before = address % kLine, end = before + bytes.size();
  auto* lines = reinterpret_cast<__m512i*>(address - before);
  const auto* picks =
      reinterpret_cast<const __m512i*>(kPicks.data()) + (63 - before) % 9;  // the line with a 0 at `before`
  const __m128i nine = _mm_insert_epi8(_mm_loadu_si64(table.data()), table[8], 8);
  const __m512i mixed = _mm512_maskz_broadcast_i32x4(0xFFFF, nine) ^ _mm512_set1_epi32(int(key2));
  const __m512i key = _mm512_set1_epi32(int(std::rotl(key1, int(8 * before))));
  const auto scramble = [&](size_t n, __mmask64 which) __attribute__((target("avx512bw"))) {
    _mm512_mask_storeu_epi8(lines + n, which,
                            _mm512_maskz_loadu_epi8(which, lines + n) ^ _mm512_shuffle_epi8(mixed, picks[n]) ^ key);
  };

  scramble(0, ~0ull << before);
  size_t whole = end / kLine - 1;
  for (; whole >= 9; whole -= 9, lines += 9) {
#pragma GCC unroll 9
    for (size_t n = 1; n <= 9; ++n) scramble(n, ~0ull);
  }
  for (size_t n = 1; n <= whole; ++n) scramble(n, ~0ull);
  if (end % kLine) scramble(whole + 1, ~(~0ull << end % kLine));
}
#endif

}  // namespace

[[gnu::noinline]] void QelZarnCodec::PacsByWords(std::span<uint8_t> bytes, uint32_t key1, uint32_t key2,
                                                 const Table& table) {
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

void QelZarnCodec::Pacs(std::span<uint8_t> bytes, uint32_t key1, uint32_t key2, const Table& table) {
#ifdef __x86_64__
  if (bytes.size() > 2 * kLine && __builtin_cpu_supports("avx512bw")) return ByLines(bytes, key1, key2, table);
#endif
  PacsByWords(bytes, key1, key2, table);
}
