/*
 * Turns the raw bytes of a mark into a square of pixels and, if wanted, a sprite. Pixels rejects
 * impossible lengths, WithoutSize drops a leading width and height, and Square tells the pixel
 * format from the length alone. A failure travels on as a side of 0, then an empty vector, then a
 * null sprite.
 */
#include "net/records/clan_mark_decoder.h"

#include "engine/ui/graphic.h"

namespace {

using Bytes = std::span<const uint8_t>;

// Low byte first: 0x34, 0x12 gives 0x1234.
uint16_t Word(Bytes raw, size_t at) { return static_cast<uint16_t>(raw[at] | raw[at + 1] << 8); }

// Repeats the top bits at the bottom so the full range is reached: 31 gives 248 | 7 = 255, where a
// plain shift would stop at 248.
uint8_t Expand5(int value) { return static_cast<uint8_t>(value << 3 | value >> 2); }

// Blue, green, red, alpha. Some painters leave the alpha out, so a colour without one is opaque.
Pixel Bgra(Bytes p) {
  const bool colour = p[0] || p[1] || p[2];
  return {p[2], p[1], p[0], p[3] == 0 && colour ? uint8_t{255} : p[3]};
}

Pixel Packed1555(Bytes p) {
  const int value = Word(p, 0);
  return {Expand5(value >> 10 & 31), Expand5(value >> 5 & 31), Expand5(value & 31), value ? uint8_t{255} : uint8_t{0}};
}

// The side of a square with so many pixels; 0 when that is no size of a mark.
size_t SideOf(size_t pixels) {
  const auto side = static_cast<size_t>(std::sqrt(static_cast<double>(pixels)));
  // The product catches what the cast cut off: 300 pixels give 17, but 17 * 17 is 289, so 0.
  return side >= 8 && side <= 64 && side * side == pixels ? side : 0;
}

// Width and height may stand in front.
Bytes WithoutSize(Bytes raw) {
  // The subtraction needs at least 4 bytes; Pixels has already turned away anything under 8.
  const size_t side = Word(raw, 0), pixels = side * side, rest = raw.size() - 4;
  const bool sized = side == Word(raw, 2) && (side == 16 || side == 32) && (rest == pixels * 2 || rest == pixels * 4);
  return sized ? raw.subspan(4) : raw;
}

std::vector<Pixel> Square(Bytes raw) {
  // Four bytes a pixel are tried first, then two: 1024 bytes are 16 x 16 of four, 512 are 16 x 16
  // of two. No length fits both, as a square number doubled is never a square.
  const size_t wide = raw.size() % 4 == 0 ? SideOf(raw.size() / 4) : 0;
  const size_t bytes = wide ? 4 : 2, side = wide ? wide : SideOf(raw.size() / 2);
  std::vector<Pixel> pixels(side * side);
  for (size_t i = 0; i < pixels.size(); ++i) {
    const Bytes pixel = raw.subspan(i * bytes, bytes);
    // Flips the rows: with side 16, the first pixel lands at 240, the start of the last row.
    pixels[i % side + side * (side - 1 - i / side)] = wide ? Bgra(pixel) : Packed1555(pixel);
  }
  return pixels;
}

}  // namespace

std::vector<Pixel> QelClanMarkDecoder::Pixels(Bytes raw) {
  if (raw.size() < 8 || raw.size() % 2 != 0) return {};
  const Bytes image = WithoutSize(raw);
  auto pixels = Square(image);
  return pixels.empty() && image.size() != raw.size() ? Square(raw) : pixels;
}

std::shared_ptr<Sprite> QelClanMarkDecoder::ToSprite(Bytes raw) {
  const auto pixels = Pixels(raw);
  if (pixels.empty()) return nullptr;
  const int side = static_cast<int>(SideOf(pixels.size()));
  auto sprite = Sprite::Make(Texture::Make(side, side, pixels, Filter::Nearest));
  // As many pixels to a unit as the side has, so marks of different sizes come out one unit wide.
  sprite->pixelsPerUnit = static_cast<float>(side);
  return sprite;
}
