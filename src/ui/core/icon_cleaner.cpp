/*
 * Clears the light plate behind an item icon, then cuts off its padding or its margins.
 * FitItemIcon copies the pixels into a Bitmap, on which the later steps work. A cleared plate is
 * written back into the given texture, while a crop yields a new one of the same name. The plate
 * has to go first, since ContentArea can then tell the margins by their alpha.
 */
#include "ui/core/icon_cleaner.h"

namespace {

constexpr int kSmallestSide = 8;

struct Bitmap {
  int width, height;
  std::vector<Pixel> pixels;  // rows from the bottom up

  // Nothing is checked here, so x and y must lie inside the bitmap. With a width of 10, (3, 2) is
  // pixel 23.
  const Pixel& At(int x, int y) const { return pixels[size_t(y * width + x)]; }
};

struct Area {
  glm::ivec2 min, max;  // both inside it

  // Both ends count, so 2 to 5 makes 4.
  glm::ivec2 Size() const { return max - min + 1; }
};

int Darkest(Pixel pixel) { return std::min({pixel.r, pixel.g, pixel.b}); }
int Lightest(Pixel pixel) { return std::max({pixel.r, pixel.g, pixel.b}); }
int Sum(Pixel pixel) { return pixel.r + pixel.g + pixel.b; }

Pixel CornerKey(const Bitmap& icon) {
  // Summed as ints, since four bytes can reach 1020. The mean fits a byte again.
  glm::ivec4 sum(0);
  for (int y : {0, icon.height - 1}) {
    for (int x : {0, icon.width - 1}) {
      const Pixel corner = icon.At(x, y);
      sum += glm::ivec4(corner.r, corner.g, corner.b, corner.a);
    }
  }
  const glm::u8vec4 mean(sum / 4);
  return {.r = mean.r, .g = mean.g, .b = mean.b, .a = mean.a};
}

bool HasWhiteBorder(const Bitmap& icon) {
  int samples = 0;
  int white = 0;
  const auto count = [&](Pixel pixel) {
    ++samples;
    white += Darkest(pixel) >= 228 && pixel.a > 200;
  };
  for (int x = 0; x < icon.width; x += 2)
    for (int y : {0, icon.height - 1}) count(icon.At(x, y));
  for (int y = 0; y < icon.height; y += 2)
    for (int x : {0, icon.width - 1}) count(icon.At(x, y));
  // White means at least 45 in 100 samples. A 64 by 64 icon gives 128 samples, of which 58 must be
  // white.
  return white * 100 >= samples * 45;
}

bool PunchWhitePlate(Bitmap& icon) {
  const Pixel key = CornerKey(icon);
  // A plate is opaque, has a mean of at least 150 per channel and hardly any tint.
  const bool lightGrey = key.a > 200 && Sum(key) >= 450 && Lightest(key) - Darkest(key) < 48;
  if (!lightGrey && !HasWhiteBorder(icon)) return false;
  bool changed = false;
  for (Pixel& pixel : icon.pixels) {
    const int distance = std::max({std::abs(pixel.r - key.r), std::abs(pixel.g - key.g), std::abs(pixel.b - key.b)});
    // Only colour decides, not place. With a key of 200 in each channel, (170, 170, 170) is 30
    // away and is cleared, but (150, 200, 200) is 50 away and stays. A pixel whose channels all
    // reach 210 is cleared at any distance.
    if (pixel.a < 8 || (Darkest(pixel) < 210 && distance >= 42)) continue;
    pixel.a = 0;
    changed = true;
  }
  return changed;
}

// Whether the right and the bottom edge are nearly black.
bool PaddingEdge(const Bitmap& icon) {
  constexpr int kBand = 8;
  int samples = 0;
  int sum = 0;
  // `along` is a column for the bottom edge and a row for the right one, so the icon must be
  // square and at least kBand wide. The caller lets in only those with a side of kPaddedSide.
  for (int along = 0; along < icon.width; along += 4) {
    for (int depth = 0; depth < kBand; ++depth) {
      sum += Sum(icon.At(icon.width - 1 - depth, along)) + Sum(icon.At(along, depth));
      samples += 2;
    }
  }
  // Each sample adds up three channels, so 36 stands for a mean of 12 per channel.
  return sum < 36 * samples;
}

// With one pixel of margin. None for an empty icon.
std::optional<Area> ContentArea(const Bitmap& icon) {
  bool opaque = true;
  // Every 17th pixel is sampled. A single one below 250 means that the icon has real transparency,
  // and then alpha tells what is empty instead of blackness.
  for (size_t i = 0; i < icon.pixels.size(); i += 17) opaque &= icon.pixels[i].a >= 250;
  // Starts inside out, so that the first pixel with content sets both corners. If there is none,
  // max stays at -1.
  Area area{.min = {icon.width, icon.height}, .max = {-1, -1}};
  for (int y = 0; y < icon.height; ++y) {
    for (int x = 0; x < icon.width; ++x) {
      if (opaque ? Lightest(icon.At(x, y)) <= 12 : icon.At(x, y).a <= 8) continue;
      area = {.min = glm::min(area.min, {x, y}), .max = glm::max(area.max, {x, y})};
    }
  }
  if (area.max.x < 0) return std::nullopt;
  return Area{.min = glm::max(area.min - 1, 0), .max = glm::min(area.max + 1, {icon.width - 1, icon.height - 1})};
}

std::shared_ptr<Texture> CropBox(const Bitmap& icon, Area area, const std::string& name) {
  std::vector<Pixel> pixels;
  // The last column belongs to the area, hence the + 1 for the end of the range.
  for (int y = area.min.y; y <= area.max.y; ++y)
    pixels.insert(pixels.end(), &icon.At(area.min.x, y), &icon.At(area.max.x, y) + 1);
  auto cropped = Texture::Make(area.Size().x, area.Size().y, pixels);
  cropped->name = name;
  return cropped;
}

}  // namespace

std::shared_ptr<Texture> IconCleaner::FitItemIcon(std::shared_ptr<Texture> texture) {
  if (!texture || std::min(texture->Width(), texture->Height()) < kSmallestSide) return texture;
  const auto source = texture->Pixels();
  Bitmap icon{.width = texture->Width(), .height = texture->Height(), .pixels = {source.begin(), source.end()}};
  if (icon.pixels.size() != size_t(icon.width) * size_t(icon.height)) return texture;
  if (PunchWhitePlate(icon)) texture->SetPixels(icon.pixels);

  if (icon.width == kPaddedSide && icon.height == kPaddedSide && PaddingEdge(icon))
    return CropBox(icon, {.min = {0, kPaddedSide - kImageSide}, .max = {kImageSide - 1, kPaddedSide - 1}},
                   texture->name);

  const auto content = ContentArea(icon);
  if (!content) return texture;
  const glm::ivec2 size = content->Size();
  // One side at 92% or less is enough. In an icon 64 wide, content of 58 is cut out and 59 is not,
  // unless the height allows it. Content with a side below kSmallestSide leaves the texture
  // uncropped.
  const bool hasMargin = size.x * 100 <= icon.width * 92 || size.y * 100 <= icon.height * 92;
  return hasMargin && std::min(size.x, size.y) >= kSmallestSide ? CropBox(icon, *content, texture->name) : texture;
}
