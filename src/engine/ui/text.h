// Text: one text on a canvas, measured and drawn in canvas units, whatever the screen.
//
//   auto& name = node.Add<Text>();
//   name.size = 18;
//   name.rich = true;
//   name.Set("<b>Anvil</b> of the east");
//   node.rect->SetLength(Axis::Y, name.Preferred(260).y);     // right away, also while hidden
#pragma once
#include "engine/ui/font.h"
#include "engine/ui/graphic.h"

namespace engine {

enum class Align : uint8_t { UpperLeft, Upper, UpperRight, Left, Center, Right, LowerLeft, Lower, LowerRight };

class Text : public Graphic {
 public:
  using Base = Graphic;
  static constexpr float kNoLimit = 1e9f;
  Text();
  ~Text() override;

  std::shared_ptr<Font> font;  // none: Font::standard
  float size = 14;
  float smallest = 0;  // above 0: a line that is too long for the element is drawn smaller, down to this
  FontStyle style = FontStyle::Plain;
  Align align = Align::UpperLeft;
  bool byShape = false;  // aligns the ink, not the line box
  bool wrap = true;      // at blanks; else it runs over
  bool cut = true;       // lines that do not fit are dropped, the first never; else it overflows
  bool rich = false;     // <color=#RRGGBB> <size=n> <b> <i> <u>; never for what other players wrote
  float lineSpacing = 1;
  bool managed = true;  // the client's font rules apply

  void Set(std::string_view);
  const std::string& Get() const { return _text; }
  Vec2 Preferred(float width = kNoLimit);
  Vec2 Measure(std::string_view, float width = kNoLimit);  // another text under the same settings

  // Where a letter begins, and which one is nearest to a point: in the element's units, letters by their byte in the
  // text.
  Rect CaretAt(size_t letter);
  size_t LetterAt(Vec2 local);

  // Runs before the first measure or draw, and again after a change of font, size, style or parent.
  static inline std::function<void(Text&)> restyle;

  static void Fields(FieldList&);

 private:
  friend class InputField;
  struct Run;
  void Draw(UiPainter&) override;
  void DrawRim(UiPainter&, const Outline&) override;
  void DrawLetters(UiPainter&, float rim);
  struct TextLook Settle();
  Run& Break(const Rect& box);  // into lines, when something has changed

  std::string _text;
  std::unique_ptr<Run> _run;
};

std::string EscapeTags(std::string_view);  // shows "<b>" as it stands

}  // namespace engine
