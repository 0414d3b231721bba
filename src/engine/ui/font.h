// Font: one cut of a font family, from a file. Lengths are units of the size asked for; they depend on no screen.
#pragma once
#include "engine/assets/asset.h"
#include "engine/base/math.h"
#include "engine/gpu/texture.h"

namespace engine {

enum class FontStyle : uint8_t { Plain, Bold, Italic, BoldItalic };

// A letter at size 1, from its baseline.
struct Glyph {
  uint32_t index = 0;  // in the font
  float advance = 0;
  Rect ink;
};

// A letter drawn at a size in pixels, at four places within a pixel: each colour channel holds it a quarter further
// right.
struct GlyphBitmap {
  int left = 0, bottom = 0, width = 0, height = 0;  // from the pen on the baseline
  std::vector<Pixel> pixels;                        // bottom row first
};

class Font : public Asset, public std::enable_shared_from_this<Font> {
 public:
  static constexpr std::string_view kEndings = ".ttf";
  static std::shared_ptr<Font> Load(const AssetSource&);
  // For texts without a font, and for cuts not loaded yet.
  static inline std::function<std::shared_ptr<Font>(FontStyle)> standard;
  ~Font() override;

  const Glyph& Find(char32_t letter) const;
  float Advance(char32_t letter, float size) const { return Find(letter).advance * size; }
  float LineHeight(float size) const { return (_ascent + _descent) * size; }
  float Ascent(float size) const { return _ascent * size; }

  FontStyle Style() const { return _style; }
  // The bolder or slanted cut of its family, as far as loaded; else itself.
  std::shared_ptr<const Font> With(FontStyle) const;
  // With a rim, only the letter's outline, so wide, around it.
  GlyphBitmap Draw(uint32_t glyph, float pixels, float rim) const;

 private:
  Font() = default;
  struct Face;
  std::unique_ptr<Face> _face;
  float _ascent = 0, _descent = 0;
  FontStyle _style = FontStyle::Plain;
  mutable std::array<Glyph, 0x180> _common;  // up to the Turkish letters
  mutable std::unordered_map<char32_t, Glyph> _others;
};

}  // namespace engine
