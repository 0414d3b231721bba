// Text: one text on a canvas, measured and drawn in canvas units, whatever the screen.
#pragma once
#include "engine/ui/graphic.h"

namespace engine {

class Font : public Asset {
 public:
  static constexpr std::string_view kEndings = ".ttf";
  static std::shared_ptr<Font> Load(const AssetSource&);
  float Advance(char32_t, float size) const;
  float LineHeight(float size) const;

 private:
  friend class GlyphAtlas;
  struct Face;
  std::shared_ptr<Face> _face;
};

enum class Align : uint8_t { UpperLeft, Upper, UpperRight, Left, Center, Right, LowerLeft, Lower, LowerRight };
enum class FontStyle : uint8_t { Plain, Bold, Italic, BoldItalic };

class Text : public Graphic {
 public:
  using Base = Graphic;
  static constexpr float kNoLimit = 1e9f;

  std::shared_ptr<Font> font;  // none: the default font
  float size = 14;
  FontStyle style = FontStyle::Plain;
  Align align = Align::UpperLeft;
  bool byShape = false;  // centres the ink, not the line box
  bool wrap = true;      // at blanks; else it runs over
  bool cut = true;       // lines that do not fit are dropped, the first never; else it overflows
  bool rich = true;      // <color=#RRGGBB> <size=n> <b> <i> <u>; off for what other players wrote
  float lineSpacing = 1;
  bool managed = true;  // the client's font rules apply

  void Set(std::string_view);
  const std::string& Get() const { return _text; }
  Vec2 Preferred(float width = kNoLimit) const;
  Vec2 Measure(std::string_view, float width = kNoLimit) const;  // another text under the same settings

  // Runs before the first measure or draw, and again after a change of font, size, style or parent.
  static inline std::function<void(Text&)> restyle;
  static inline std::function<std::shared_ptr<Font>(FontStyle)> defaultFont;

  static void Fields(FieldList&);

 private:
  friend class UiPainter;
  friend class TextLayout;
  std::string _text;
  mutable std::shared_ptr<const struct TextRun> _run;  // laid out for the settings it remembers
};

std::string EscapeTags(std::string_view);  // shows "<b>" as it stands

}  // namespace engine
