/*
 * Draws the shared shapes of the HUD pixel by pixel when the packs don't have them. Each public
 * function hands Cached a pack name and a lambda; Cached loads or draws once and then gives the
 * callers of that function the same sprite. The round shapes go through DrawRound, which turns
 * pixels into offsets from the middle, and then through Draw, which makes the texture. Round edges
 * are softened by putting a pixel's share of coverage into its alpha.
 */
#include "ui/screens/hotkeys/hud_art.h"

#include "engine/gpu/texture.h"
#include "ui/mobile/ornate_hud.h"

namespace {

using Art = std::shared_ptr<Sprite>;

constexpr Vec3 kGold{0.85f, 0.7f, 0.32f}, kRed{0.58f, 0.12f, 0.1f};
// One value fills all four parts, so kLight is opaque white.
constexpr Vec4 kLight{1}, kDark{0.08f, 0.07f, 0.06f, 0.92f};
// The ring runs from radius - 16 to radius - 2, so its width must stay the inset less that margin
// of 2.
constexpr float kRingInset = 16, kRingWidth = 14;

float Clamp01(float value) { return std::clamp(value, 0.f, 1.f); }

// How much of a pixel at that distance from the middle lies inside, or outside, a circle.
float Inside(float radius, float distance) { return Clamp01(radius - distance + 0.5f); }
// Both change over one pixel: with a radius of 61.5, Inside gives 1 at 61, 0.5 at 61.5 and 0 at
// 62.
float Outside(float radius, float distance) { return Clamp01(distance - radius + 0.5f); }

template <class ColorAt>
Art Draw(int width, int height, ColorAt colorAt) {
  std::vector<Pixel> pixels;
  pixels.reserve(size_t(width * height));
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) {
      // Colours must stay within 0 to 1, as the casts to bytes below don't clamp.
      const Vec4 bytes = glm::round(colorAt(x, y) * 255.f);
      pixels.push_back({uint8_t(bytes.r), uint8_t(bytes.g), uint8_t(bytes.b), uint8_t(bytes.a)});
    }
  return Sprite::Make(Texture::Make(width, height, pixels));
}

// colorAt(the pixel's offset from the middle, the radius of the whole).
template <class ColorAt>
Art DrawRound(int size, ColorAt colorAt) {
  const float radius = float(size - 1) / 2;
  return Draw(size, size, [&](int x, int y) { return colorAt(Vec2(x, y) + 0.5f - radius, radius); });
}

Art MakeCircle(int size, Vec4 color) {
  return DrawRound(size, [&](Vec2 offset, float radius) {
    return Vec4(Vec3(color), color.a * Inside(radius - 2, glm::length(offset)));
  });
}

// Lighter towards its outer edge and towards the lower left.
Art MakeRing(int size) {
  return DrawRound(size, [](Vec2 offset, float radius) {
    const float distance = glm::length(offset);
    const float across = (distance - (radius - kRingInset)) / kRingWidth;
    // At size 128 the pixel (63, 63) has an offset of 0, and without the lower bound this would be
    // 0 / 0.
    const float facing = glm::dot(offset, Vec2(-0.4f, -0.5f)) / std::max(distance, 0.001f);
    const float shade = Clamp01(across * 0.35f + 0.65f + facing * 0.15f);
    return Vec4(kGold * shade, Inside(radius - 2, distance) * Outside(radius - kRingInset, distance));
  });
}

Art MakeAttack(int size) {
  return DrawRound(size, [](Vec2 offset, float radius) {
    const float distance = glm::length(offset);
    const float rim = Inside(radius - 4, distance) * Outside(radius - kRingInset, distance);
    const float disc = Inside(radius - 8, distance);
    // The disc reaches 8 pixels under the rim, so no gap shows between them; there the gold wins,
    // being brighter than the red in each part.
    return Vec4(rim > 0.05f ? glm::max(kRed * disc, kGold * rim) : kRed * disc, std::max(disc, rim));
  });
}

Art MakePlate(int width, int height) {
  constexpr Vec4 kBorder{0.82f, 0.68f, 0.35f, 1}, kInner{0.12f, 0.1f, 0.08f, 0.9f};
  return Draw(width, height, [&](int x, int y) {
    // The distance to the nearest edge is 0 or 1 in the outer two pixels, which become the border.
    return std::min({x, y, width - 1 - x, height - 1 - y}) <= 1 ? kBorder : kInner;
  });
}

// Every lambda has a type of its own, and so a sprite of its own here.
template <class Make>
Art Cached(std::string_view packName, Make make) {
  // There is one for each type of Make. Two function pointers of the same type, passed instead of
  // lambdas, would share a sprite.
  static Art sprite;
  if (!sprite && !packName.empty()) sprite = QelOrnateHud::Load(packName);
  if (!sprite) sprite = make();
  return sprite;
}

}  // namespace

Art QelHudArt::Frame() {
  return Cached("hk_frame", [] { return MakeRing(128); });
}
Art QelHudArt::Well() {
  return Cached("hk_well", [] { return MakeCircle(128, kDark); });
}
Art QelHudArt::Mask() {
  return Cached("hk_mask", [] { return MakeCircle(128, kLight); });
}
Art QelHudArt::Disc() {
  return Cached("", [] { return MakeCircle(128, kLight); });
}
Art QelHudArt::Attack() {
  return Cached("hk_attack", [] { return MakeAttack(160); });
}
Art QelHudArt::Diamond() {
  return Cached("hk_diamond", [] { return MakeCircle(64, kLight); });
}
Art QelHudArt::Plate() {
  return Cached("hk_plate", [] { return MakePlate(280, 48); });
}
Art QelHudArt::Pill() {
  return Cached("hk_pill", [] { return MakePlate(120, 36); });
}
Art QelHudArt::White() {
  return Cached("", [] { return Draw(4, 4, [](int, int) { return kLight; }); });
}
Art QelHudArt::Surround() {
  return Cached("", [] {
    return DrawRound(128,
                     [](Vec2 offset, float radius) { return Vec4(Vec3(1), Outside(radius, glm::length(offset))); });
  });
}
