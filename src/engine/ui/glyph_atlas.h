// GlyphAtlas: one texture that holds every letter as it was drawn, for the interface and for labels in the world. Its
// first pixels are white, so that plain boxes and texts are drawn together.
#pragma once
#include "engine/gpu/texture.h"

namespace engine {

class Font;

class GlyphAtlas {
 public:
  static GlyphAtlas& Get();

  struct Place {  // in pixels; the letter lies so far from the pen on the baseline
    int16_t x = 0, y = 0, width = 0, height = 0, left = 0, bottom = 0;
  };
  Place Find(const Font&, uint32_t glyph, float pixels, float rim = 0);

  const Texture& GetTexture() const { return *_texture; }
  float Texel() const { return 1.0f / float(_texture->Width()); }
  static constexpr float kWhite = 2;             // in pixels from the corner, both ways
  uint32_t Version() const { return _version; }  // changes when places found before have become void

 private:
  struct Key {
    uint32_t font, glyph;
    uint16_t pixels, rim;  // in 64ths
    bool operator==(const Key&) const = default;
  };
  struct Hash {
    size_t operator()(const Key& k) const {
      return (uint64_t(k.font) << 32 | k.glyph) * 0x9E3779B97F4A7C15u ^
             (uint64_t(k.pixels) << 16 | k.rim) * 0xC2B2AE3D27D4EB4Fu;
    }
  };
  GlyphAtlas();
  void StartAnew();
  std::optional<glm::ivec2> Room(int width, int height);

  std::shared_ptr<Texture> _texture;
  std::unordered_map<Key, Place, Hash> _places;
  int _x = 0, _y = 0, _row = 0;  // letters stand in rows
  uint32_t _version = 0;
};

}  // namespace engine
