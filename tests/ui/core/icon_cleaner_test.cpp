/*
 * Draws square icons with a block of one colour on a plain ground and checks what the cleaner cuts
 * away and what it leaves.
 */
#include "ui/core/icon_cleaner.h"

#include <doctest/doctest.h>

namespace {

constexpr Pixel kBlade{.r = 180, .g = 40, .b = 40};

// A square of the blade's colour, `from` pixels from the upper left corner.
std::shared_ptr<Texture> Icon(int side, Pixel ground, int from, int size) {
  std::vector pixels(size_t(side * side), ground);
  // Rows are stored from the bottom up: in an icon of 64, y = 16 from the top is row 47.
  for (int y = from; y < from + size; ++y) std::fill_n(pixels.begin() + (side - 1 - y) * side + from, size, kBlade);
  return Texture::Make(side, side, pixels);
}

}  // namespace

TEST_CASE("an item's icon loses its plate, padding and margin") {
  using IconCleaner::FitItemIcon;
  const auto plate = FitItemIcon(Icon(64, {.r = 250, .g = 250, .b = 250}, 16, 32));
  // The block's 32 pixels and one more on each side.
  CHECK(plate->Width() == 34);
  CHECK(plate->Pixels().front().a == 0);

  const auto padded = FitItemIcon(Icon(IconCleaner::kPaddedSide, {}, 0, IconCleaner::kImageSide));
  CHECK(padded->Width() == IconCleaner::kImageSide);
  CHECK(std::ranges::count(padded->Pixels(), kBlade) == std::ssize(padded->Pixels()));

  // A full icon and an empty one come back as the same object, not a copy.
  for (const auto& kept : {Icon(64, {}, 0, 64), Icon(64, {.a = 0}, 0, 0)}) CHECK(FitItemIcon(kept) == kept);
}
