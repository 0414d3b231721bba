#include "engine/ui/glyph_atlas.h"

#include "engine/ui/font.h"

namespace engine {

namespace {
constexpr int kSide = 2048;  // a few windows fill a smaller atlas, and to grow it would stall a frame
constexpr int kGap = 1;      // between letters, for those drawn larger or turned
constexpr int kWhiteSide = 4;
}  // namespace

GlyphAtlas& GlyphAtlas::Get() {
  static auto& atlas = *new GlyphAtlas;  // never freed: late destructors of the graphics device's owner come after it
  return atlas;
}

GlyphAtlas::GlyphAtlas() : _texture(Texture::Make(kSide, kSide, {})) { StartAnew(); }

void GlyphAtlas::StartAnew() {
  ++_version;
  _places.clear();
  const std::vector<Pixel> clear(kSide, Pixel{0, 0, 0, 0});
  for (int y = 0; y < kSide; ++y) _texture->SetPart(0, y, kSide, 1, clear);
  std::vector<Pixel> white(kWhiteSide * kWhiteSide, Pixel{255, 255, 255, 255});
  _texture->SetPart(0, 0, kWhiteSide, kWhiteSide, white);
  _x = kWhiteSide + kGap;
  _y = 0;
  _row = kWhiteSide;
}

std::optional<glm::ivec2> GlyphAtlas::Room(int width, int height) {
  int size = _texture->Width();
  if (_x + width > size) {
    _x = 0;
    _y += _row + kGap;
    _row = 0;
  }
  if (_y + height > size || width > size) return std::nullopt;
  glm::ivec2 at(_x, _y);
  _x += width + kGap;
  _row = std::max(_row, height);
  return at;
}

GlyphAtlas::Place GlyphAtlas::Find(const Font& font, uint32_t glyph, float pixels, float rim) {
  Key key{font.Id(), glyph, uint16_t(pixels * 64), uint16_t(rim * 64)};
  if (auto found = _places.find(key); found != _places.end()) return found->second;
  GlyphBitmap bitmap = font.Draw(glyph, float(key.pixels) / 64, float(key.rim) / 64);
  auto at = Room(bitmap.width, bitmap.height);
  if (!at) {
    StartAnew();
    at = Room(bitmap.width, bitmap.height);
  }
  Place place;
  if (at && !bitmap.pixels.empty()) {
    _texture->SetPart(at->x, at->y, bitmap.width, bitmap.height, bitmap.pixels);
    place = {int16_t(at->x),         int16_t(at->y),       int16_t(bitmap.width),
             int16_t(bitmap.height), int16_t(bitmap.left), int16_t(bitmap.bottom)};
  }
  return _places[key] = place;
}

}  // namespace engine
