// How a text breaks into lines: measuring and drawing both ask here, so they agree.
#pragma once
#include "engine/ui/font.h"

namespace engine {

struct TextLook {
  const Font* font = nullptr;
  float size = 14, lineSpacing = 1;
  FontStyle style = FontStyle::Plain;
  bool wrap = true, rich = true;
  bool operator==(const TextLook&) const = default;
};

struct TextLetter {
  const Glyph* glyph;
  const Font* font;
  float size, x = 0;            // x: of the pen, from the line's start
  uint32_t from;                // byte in the text
  uint16_t tint;                // 0 the text's own colour, else TextLines::tints[tint - 1]
  bool blank, end, underlined;  // end: of a paragraph
};

struct TextLine {
  uint32_t first, last;              // letters: the end is one past the last
  float width, top, height, ascent;  // top: from the text's, downwards
};

struct TextLines {
  std::vector<TextLetter> letters;
  std::vector<TextLine> lines;
  std::vector<Color> tints;
  std::vector<std::shared_ptr<const Font>> fonts;  // keeps what the letters point at
  Vec2 size{0};
  float largest = 0;  // letter

  void Set(std::string_view text, const TextLook&, float width);
  // Places are bytes in the text: between two letters, or behind the last one.
  size_t LetterOf(size_t place) const;  // that begins there
  size_t LineOf(size_t place) const;
  size_t PlaceAt(size_t line, float x) const;    // the nearest one
  Rect Ink(std::span<const Vec2> starts) const;  // around the first lines, whose baselines start there

 private:
  void Read(std::string_view text, const TextLook&);
  void Break(const TextLook&, float width);
};

}  // namespace engine
