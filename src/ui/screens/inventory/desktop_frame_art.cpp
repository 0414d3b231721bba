// The pictures that stand in for those of the skin. Each is a function from a pixel, counted from the lower left, to
// its colour.
#include "ui/core/kit/look.h"
#include "ui/screens/inventory/desktop_frame.h"

namespace QelDesktopInventory {
namespace {

constexpr Color kNothing{0, 0, 0, 0};
constexpr int kEdgeThickness = 8;
constexpr int kSlotSide = 48;

// Calls colorAt once for each pixel, row by row with x running fastest, and makes a texture of the
// results.
template <class F>
Art Painted(int width, int height, F colorAt, Filter filter = Filter::Bilinear, Wrap wrap = Wrap::Clamp) {
  std::vector<Pixel> pixels;
  pixels.reserve(size_t(width * height));
  for (int y = 0; y < height; ++y)
    for (int x = 0; x < width; ++x) pixels.push_back(ToPixel(colorAt(x, y)));
  return Texture::Make(width, height, pixels, filter, wrap);
}

// Both ends count, so Within(x, 3, 4) accepts two values. A range whose last is below its first
// accepts none.
constexpr bool Within(int value, int first, int last) { return value >= first && value <= last; }

Color EdgeAt(int along, int across) {
  constexpr Color kGold{0.76f, 0.6f, 0.28f};
  constexpr Color kBrown{0.28f, 0.2f, 0.1f};
  constexpr Color kCore{0.1f, 0.07f, 0.05f};
  // Distance from the nearer long edge, 0 to 3, which makes the band symmetrical. Depth 0 is gold
  // and 1 is brown; further in, two of every eight pixels along the band form a stud, brown at
  // depth 2 and gold at 3.
  const int depth = std::min(across, kEdgeThickness - 1 - across);
  if (depth < 2) return depth == 0 ? kGold : kBrown;
  if (!Within(along % 8, 3, 4)) return kCore;
  return depth == kEdgeThickness / 2 - 1 ? kGold : kBrown;
}

Color CornerAt(int x, int y) {
  // Only an 8 by 8 plate in the upper left of the 14 by 14 picture is drawn, as y counts upwards.
  if (x > 7 || y < 6) return kNothing;
  const bool outline = x == 0 || x == 7 || y == 6 || y == 13;
  const bool stud = Within(x, 4, 6) && Within(y, 8, 10);
  return outline || stud ? Color{0.82f, 0.66f, 0.32f} : Color{0.34f, 0.24f, 0.12f};
}

Art SlotFrame(Color fill, Color rim) {
  const Color dark{rim.r * 0.35f, rim.g * 0.35f, rim.b * 0.35f};
  return Painted(kSlotSide, kSlotSide, [&](int x, int y) {
    const int fromSide = std::min(x, kSlotSide - 1 - x);
    const int fromEnd = std::min(y, kSlotSide - 1 - y);
    const int depth = std::min(fromSide, fromEnd);
    // The corner blocks are decided first, because their pixels at depth 4 and 5 would otherwise
    // be taken for the fill. Elsewhere the border goes inwards as rim, dark, dark, rim, and the
    // fill starts at depth 4.
    if (fromSide < 6 && fromEnd < 6) return depth <= 3 ? rim : dark;
    if (depth >= 4) return fill;
    return Within(depth, 1, 2) ? dark : rim;
  });
}

Color TrashAt(int x, int y) {
  // 23.5 is the middle of pixels 0 to 47.
  const Vec2 offset = Vec2(x, y) - 23.5f;
  const float distance = glm::length(offset);
  const bool ring = distance > 16 && distance < 20;
  const bool cross = distance < 12 && (std::abs(offset.x - offset.y) < 2.2f || std::abs(offset.x + offset.y) < 2.2f);
  return ring || cross ? Color{0.75f, 0.12f, 0.14f} : kNothing;
}

Color RoundRectAt(int x, int y, glm::ivec2 size, int radius, Color fill, Color border) {
  if (!Within(x, 0, size.x - 1) || !Within(y, 0, size.y - 1)) return kNothing;
  // How far the pixel reaches into the margin of one radius, or 0 between the margins. With width
  // 60 and radius 8, x = 0 and x = 59 both give 8, while 8 to 51 give 0. Only near a corner are dx
  // and dy both positive, so only there does the circle cut pixels away.
  const int dx = std::max({radius - x, x - (size.x - radius) + 1, 0});
  const int dy = std::max({radius - y, y - (size.y - radius) + 1, 0});
  const int squared = dx * dx + dy * dy;
  if (squared > radius * radius) return kNothing;
  const bool outermost = x == 0 || y == 0 || x == size.x - 1 || y == size.y - 1;
  // With radius 8 the limit is 36: on a straight side the distances 8 and 7 are border and 6 is
  // fill, so the border is two pixels thick.
  return outermost || squared > (radius - 2) * (radius - 2) ? border : fill;
}

Color ArrowAt(int x, int y) {
  // The white triangle points right: it spans x 18 to 27 in row 24 and shrinks to x = 18 alone in
  // rows 15 and 33.
  if (Within(y, 15, 33) && Within(x, 18, std::max(27 - std::abs(y - 24), 18))) return kWhite;
  return RoundRectAt(x - 2, y - 2, {60, 44}, 8, {0.16f, 0.13f, 0.1f}, {0.78f, 0.62f, 0.28f});
}

Color ChestAt(int x, int y) {
  constexpr Color kBrass{0.9f, 0.74f, 0.28f};
  // The first match wins, so the parts are tested from the front backwards: the lock, the plate
  // around it, then the body.
  if (Within(x, 30, 33) && Within(y, 18, 23)) return kBrass;
  if (Within(x, 29, 34) && Within(y, 16, 25)) return {0.22f, 0.12f, 0.06f};
  if (Within(x, 12, 51) && Within(y, 10, 29)) return y >= 28 ? kBrass : Color{0.45f, 0.28f, 0.12f};
  const int slope = (46 - y) / 3;
  return Within(y, 30, 45) && Within(x, 14 + slope, 49 - slope) ? Color{0.62f, 0.4f, 0.16f} : kNothing;
}

Color ArrangeAt(int x, int y) {
  // Tested before the ring, since the tips partly lie on it and would vanish under its colour.
  // Each is one pixel wide and shifts by one column every three rows.
  const bool upperTip = Within(44 - y, 0, 9) && x == 44 + (44 - y) / 3;
  const bool lowerTip = Within(y - 18, 0, 9) && x == 18 - (y - 18) / 3;
  if (upperTip || lowerTip) return {0.95f, 0.82f, 0.45f};
  const float distance = glm::length(Vec2(x, y) - 31.5f);
  if (distance <= 16 || distance >= 22) return kNothing;
  return distance <= 20 ? Color{0.72f, 0.5f, 0.22f} : Color{0.28f, 0.16f, 0.08f};
}

Color CloseAt(int x, int y) {
  const bool stroke = Within(x, 8, 23) && (Within(y - x, 0, 1) || Within(y + x, 30, 31));
  return stroke ? look::kGold : kNothing;
}

template <int width, int height, Color (*colorAt)(int, int), Filter filter = Filter::Bilinear, Wrap wrap = Wrap::Clamp>
Art PaintedOnce() {
  // Each set of template arguments has its own static, so every painter used here is run at the
  // first request and its texture is shared from then on.
  static const Art art = Painted(width, height, colorAt, filter, wrap);
  return art;
}

// The same band turned upright by swapping the axes.
Color UprightEdgeAt(int x, int y) { return EdgeAt(y, x); }

}  // namespace

Art EquipFrame() {
  static const Art art = SlotFrame({0.22f, 0.08f, 0.28f}, {0.72f, 0.38f, 0.9f});
  return art;
}

Art BagFrame() {
  static const Art art = SlotFrame({0.1f, 0.08f, 0.05f}, {0.82f, 0.64f, 0.28f});
  return art;
}

Art TrashArt() { return PaintedOnce<48, 48, TrashAt>(); }
Art ArrowButton() { return PaintedOnce<64, 48, ArrowAt>(); }
Art ChestButton() { return PaintedOnce<64, 64, ChestAt>(); }
Art ArrangeButton() { return PaintedOnce<64, 64, ArrangeAt>(); }
Art CloseButton() { return PaintedOnce<32, 32, CloseAt>(); }
// The bars use more than one repeat, so the texture has to wrap. Its 16 pixels hold exactly two
// studs' periods of 8, which lets the copies join without a seam.
Art EdgeH() { return PaintedOnce<16, kEdgeThickness, EdgeAt, Filter::Nearest, Wrap::Repeat>(); }
Art EdgeV() { return PaintedOnce<kEdgeThickness, 16, UprightEdgeAt, Filter::Nearest, Wrap::Repeat>(); }
Art CornerTex() { return PaintedOnce<14, 14, CornerAt, Filter::Nearest>(); }

}  // namespace QelDesktopInventory
