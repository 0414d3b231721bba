#include "engine/ui/glyph_atlas.h"

#include "engine/ui/font.h"

namespace engine {

namespace {
constexpr int kLargest = 2048;
constexpr int kGap = 1;  // between letters, for those drawn larger or turned
constexpr int kWhiteSide = 4;
}  // namespace

GlyphAtlas& GlyphAtlas::Get() {
  static auto& atlas = *new GlyphAtlas;  // never freed: late destructors of the graphics device's owner come after it
  return atlas;
}

void GlyphAtlas::StartAnew(int size) {
  ++_version;
  _places.clear();
  _picture = Texture::Make(size, size, std::vector<Pixel>(size_t(size) * size_t(size), Pixel{0, 0, 0, 0}));
  std::vector<Pixel> white(kWhiteSide * kWhiteSide, Pixel{255, 255, 255, 255});
  _picture->SetPart(0, 0, kWhiteSide, kWhiteSide, white);
  _x = kWhiteSide + kGap;
  _y = 0;
  _row = kWhiteSide;
}

std::optional<glm::ivec2> GlyphAtlas::Room(int width, int height) {
  int size = _picture->Width();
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
  GlyphBitmap picture = font.Draw(glyph, float(key.pixels) / 64, float(key.rim) / 64);
  auto at = Room(picture.width, picture.height);
  if (!at) {
    StartAnew(std::min(_picture->Width() * 2, kLargest));
    at = Room(picture.width, picture.height);
  }
  Place place;
  if (at && !picture.pixels.empty()) {
    _picture->SetPart(at->x, at->y, picture.width, picture.height, picture.pixels);
    place = {int16_t(at->x),          int16_t(at->y),        int16_t(picture.width),
             int16_t(picture.height), int16_t(picture.left), int16_t(picture.bottom)};
  }
  return _places[key] = place;
}

}  // namespace engine
