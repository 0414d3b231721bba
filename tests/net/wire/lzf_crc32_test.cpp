/*
 * Unpacks LZF data and computes CRC-32 sums, checking both against known results. The broken LZF
 * inputs must all give an empty result instead of a partial text.
 */
#include <doctest/doctest.h>

#include "net/wire/crc32.h"
#include "net/wire/lzf.h"

using Bytes = std::vector<uint8_t>;

TEST_CASE("LZF: runs, references, and data that doesn't add up") {
  // "abc", then 3 back and 9 long, then 1 back and 300 - 12 long in two steps.
  const Bytes packed = {2, 'a', 'b', 'c', 0xE0, 0, 2, 0xE0, 255, 0, 0xE0, 15, 0};
  // The steps add up as 3 + 9 = 12, then 7 + 255 + 2 = 264 makes 276, and 7 + 15 + 2 = 24 makes
  // 300.
  const auto text = QelLzf::Decompress(packed, 300);
  REQUIRE(text);
  CHECK(std::string(text->begin(), text->begin() + 13) == "abcabcabcabcc");
  CHECK(std::all_of(text->begin() + 11, text->end(), [](uint8_t byte) { return byte == 'c'; }));

  struct Row {
    const char* what;
    Bytes input;
    // The output must have exactly this size; a byte more or less is refused.
    size_t size;
  };
  const Row rows[] = {
      {"nothing", {}, 1},
      {"no output", {0, 'a'}, 0},
      {"one byte too few", {0, 'a'}, 2},
      {"one byte too many", {1, 'a', 'b'}, 1},
      {"the run is longer than the input", {5, 'a'}, 6},
      {"the reference is cut", {0, 'a', 0x20}, 4},
      {"the long reference is cut", {0, 'a', 0xE0, 1}, 11},
      {"back before the start", {0, 'a', 0x20, 1}, 4},
      {"a reference past the end", {0, 'a', 0x40, 0}, 4},
      {"a size that no input this short can have", {0, 'a'}, size_t{1} << 40},
  };
  for (const Row& row : rows) {
    CAPTURE(row.what);
    CHECK(!QelLzf::Decompress(row.input, row.size));
  }
}

TEST_CASE("CRC-32 of short and long data, in one piece and in parts") {
  const std::string_view digits = "123456789";
  const Bytes bytes(digits.begin(), digits.end());
  CHECK(QelCrc32::ComputeIeee(bytes) == 0xCBF43926);
  const Bytes zeros(1000);
  CHECK(QelCrc32::ComputeIeee(zeros) == 0x060B1780);
  // Compute takes and returns the running value, so parts can be chained. The caller supplies the
  // starting 0xFFFFFFFF and inverts the end result, which ComputeIeee does by itself.
  const auto first = QelCrc32::Compute(std::span(zeros).first(333), 0xFFFFFFFF);
  CHECK(~QelCrc32::Compute(std::span(zeros).subspan(333), first) == 0x060B1780);
}
