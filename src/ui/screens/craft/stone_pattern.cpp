/*
 * Computes a square stone texture pixel by pixel, without an image file. StonePattern has Paint
 * run StoneAt for each pixel, row by row, and keeps the result for later calls.
 */
#include "ui/screens/craft/stone_pattern.h"

namespace {

constexpr int kSide = 96;

float Clamp01(float value) { return std::clamp(value, 0.f, 1.f); }

Pixel StoneAt(int column, int row) {
  const float x = (float(column) + 0.5f) / kSide * 2 - 1;
  const float y = (float(row) + 0.5f) / kSide * 2 - 1;
  const float radius = std::hypot(x, y);
  const float outwards = std::max(std::abs(x), std::abs(y));
  // The angle counts twice, so its jump of a full turn adds 4 pi to the sine and leaves no seam.
  const float wave = std::abs(std::sin(16 * radius + 2 * std::atan2(y, x)));
  const float ridge = wave * wave * (3 - 2 * wave);
  const float grain = float((43 * row + 17 * column) % 16) / 15;
  // The outermost pixel centres lie at about 0.99, beyond 0.98, so that ring is fully transparent.
  const float edge = Clamp01((0.98f - outwards) * 12);
  const float rim = Clamp01((outwards - 0.78f) * 8);
  const float relief = 0.5f * std::lerp(0.55f, 0.98f, ridge);
  const float light = Clamp01(relief + 0.22f + 0.06f * (1 - radius) + 0.06f * grain - 0.22f * rim) * edge;
  return {uint8_t(168 * light), uint8_t(156 * light), uint8_t(138 * light), uint8_t(255 * edge)};
}

std::shared_ptr<Texture> Paint() {
  std::vector<Pixel> pixels;
  for (int row = 0; row < kSide; ++row)
    for (int column = 0; column < kSide; ++column) pixels.push_back(StoneAt(column, row));
  return Texture::Make(kSide, kSide, pixels);
}

}  // namespace

std::shared_ptr<Texture> StonePattern() {
  // Painted on the first call; later callers share the same texture.
  static const std::shared_ptr<Texture> pattern = Paint();
  return pattern;
}
