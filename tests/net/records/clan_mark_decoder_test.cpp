/*
 * Gives QelClanMarkDecoder::Pixels marks of chosen sizes and colours. The byte count picks the
 * side and the bytes per pixel, and a size that fits no mark gives no pixels.
 */
#include "net/records/clan_mark_decoder.h"

#include <doctest/doctest.h>

using Bytes = std::vector<uint8_t>;

TEST_CASE("marks of clans are told apart by their size alone") {
  auto side = [](const Bytes& raw) { return std::sqrt(double(QelClanMarkDecoder::Pixels(raw).size())); };
  Bytes sized(2052);
  // 2052 is 32 * 32 * 2 and four bytes more.
  sized[0] = sized[2] = 32;
  CHECK(side(Bytes(1024)) == 16);  // four bytes a pixel
  CHECK(side(Bytes(512)) == 16);   // two
  CHECK(side(Bytes(2048)) == 32);
  CHECK(side(sized) == 32);
  for (size_t none : {0, 7, 9, 7 * 7 * 4, 65 * 65 * 4, 1000}) CHECK(side(Bytes(none)) == 0);
}

TEST_CASE("a mark's colours, its first row on top") {
  Bytes wide(8 * 8 * 4);
  wide[0] = 1;    // blue without alpha
  wide[7] = 128;  // black, half there
  auto pixels = QelClanMarkDecoder::Pixels(wide);
  // Rows are stored bottom first, so the first pixel lands at index 56. A colour with alpha 0
  // becomes opaque, while four zero bytes stay transparent.
  CHECK(pixels[7 * 8] == Pixel{0, 0, 1, 255});
  CHECK(pixels[7 * 8 + 1] == Pixel{0, 0, 0, 128});
  CHECK(pixels[0] == Pixel{0, 0, 0, 0});

  Bytes packed(8 * 8 * 2);
  packed[1] = 0x80;  // the alpha bit alone
  packed[2] = 0x1F;  // blue
  pixels = QelClanMarkDecoder::Pixels(packed);
  CHECK(pixels[7 * 8] == Pixel{0, 0, 0, 255});
  // 0x001F lacks the alpha bit and is opaque all the same; its five bits of blue stretch to 255.
  CHECK(pixels[7 * 8 + 1] == Pixel{0, 0, 255, 255});
  CHECK(pixels[7 * 8 + 2] == Pixel{0, 0, 0, 0});
}
