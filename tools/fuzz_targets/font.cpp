// Any bytes as a font: refused with a reason, or measured and drawn.
#include "engine/ui/font.h"

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  using namespace engine;
  std::shared_ptr<Font> font;
  try {
    font = Font::Load({.path = "fuzz.ttf", .bytes = std::as_bytes(std::span(bytes, size))});
  } catch (const std::runtime_error&) {
    return 0;
  }
  std::set<uint32_t> glyphs;  // damaged fonts have one for all letters
  for (const char32_t letter : {U'A', U'g', U' ', U'\u0131', U'\uFFFD'}) glyphs.insert(font->Find(letter).index);
  for (const uint32_t glyph : glyphs) {
    for (const float pixels : {0.f, 11.f, 60.f})
      for (const float rim : {0.f, 2.f}) {
        const GlyphBitmap drawn = font->Draw(glyph, pixels, rim);
        if (drawn.pixels.size() != size_t(drawn.width) * size_t(drawn.height)) __builtin_trap();
      }
  }
  font->With(FontStyle::Bold);
  return 0;
}
