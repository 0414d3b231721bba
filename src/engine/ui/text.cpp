/*
 * Measures, breaks and draws a text, redoing what has changed. Settle applies the font rules and
 * yields the look; Break compares it and the box with what Run remembers and makes new lines when
 * they differ; DrawLetters turns those into glyph pieces for the current pixel scale. A new text
 * drops the lines and answers, new lines or a new scale drop the drawings. Lines lie in units from
 * the box's upper left with y up, so going down is negative.
 */
#include "engine/ui/text.h"

#include "engine/base/text.h"
#include "engine/scene/node.h"
#include "engine/ui/glyph_atlas.h"
#include "engine/ui/painter.h"
#include "engine/ui/text_lines.h"

namespace engine {

namespace {
constexpr float kSlack = 0.01f;  // else a box made to a text's own height drops its last line
constexpr float kLargest = 160;  // pixels; larger letters are stretched
// EscapeTags puts it after the bracket; TextLines skips it as a mark, so it makes no letter.
constexpr std::string_view kNoRoom = "\u200B";
}  // namespace

// What is remembered between frames.
struct Text::Run {
  // The last answers of Preferred: layout asks for the free width, then for the height at the width it gave.
  struct Answer {
    TextLook look;
    float width = -1;
    Vec2 size{0};
  };
  std::array<Answer, 2> answers;

  // Broken into lines for this.
  TextLook look;
  Vec2 box{-1};
  float smallest = 0;
  Align align = Align::UpperLeft;
  // broken means that the lines below fit the current text; Set clears it.
  bool byShape = false, cut = false, broken = false;
  TextLines lines;
  size_t shown = 0;          // lines that fit
  std::vector<Vec2> starts;  // of their baselines, in units from the upper left

  // Drawn for this: the letters, and their rims for each width.
  struct Drawing {
    float rim;
    std::vector<UiLetter> letters;
    std::vector<UiLetterLine> lines;
  };
  std::vector<Drawing> drawings;
  // scale is what the drawings were made for, seenScale that of the last call.
  float scale = 0, seenScale = 0;
  uint32_t atlas = 0;

  // What the client's font rules saw last.
  const Font* font = nullptr;
  float size = -1;
  FontStyle style = FontStyle::Plain;
  const Node* parent = nullptr;

  void Place();
  Drawing& DrawingFor(float rim);
  void AddLine(Drawing&, size_t line);
};

Text::Text() : _run(std::make_unique<Run>()) {}
Text::~Text() = default;

void Text::Set(std::string_view text) {
  if (text == _text) return;
  _text = text;
  _run->broken = false;
  for (auto& answer : _run->answers) answer.width = -1;
}

// Applies the client's font rules when something they look at has changed.
TextLook Text::Settle() {
  Run& r = *_run;
  if (!font && Font::standard) font = Font::standard(FontStyle::Plain);
  if (managed && restyle &&
      (r.font != font.get() || r.size != size || r.style != style || r.parent != node().Parent())) {
    restyle(*this);
    // Noted after the rules have run, since they may set the font or size; noted before, their own
    // change would call them again next time.
    r.font = font.get();
    r.size = size;
    r.style = style;
    r.parent = node().Parent();
  }
  return {font.get(), size, lineSpacing, style, wrap, rich};
}

Vec2 Text::Preferred(float width) {
  TextLook look = Settle();
  auto& answers = _run->answers;
  for (auto& a : answers)
    if (a.width == width && a.look == look) return a.size;
  // The newer answer moves back and the older one is overwritten, so the free width and the height
  // at a given width both stay known.
  std::swap(answers[0], answers[1]);
  answers[0] = {look, width, Measure(_text, width)};
  return answers[0].size;
}

Vec2 Text::Measure(std::string_view text, float width) {
  // Shared by all texts to reuse its memory, so measuring belongs to one thread.
  static TextLines lines;
  lines.Set(text, Settle(), width);
  return lines.size;
}

Text::Run& Text::Break(const Rect& box) {
  Run& r = *_run;
  TextLook look = Settle();
  if (r.broken && r.look == look && r.box == box.size && r.smallest == smallest && r.align == align &&
      r.byShape == byShape && r.cut == cut)
    return r;
  // The look as asked for, before the shrinking below. With the smaller size stored, the
  // comparison above would fail on every call.
  r.look = look;
  r.box = box.size;
  r.smallest = smallest;
  r.align = align;
  r.byShape = byShape;
  r.cut = cut;
  r.broken = true;
  if (smallest > 0 && box.size.x > 0) {
    r.lines.Set(_text, look, kNoLimit);
    // Rounds down to half units, as rounding up could overrun the box: size 20 for a line of 130
    // in a box of 100 gives 15.38, so 15. A smallest above the size does not enlarge it.
    const float fitting = std::floor(look.size * std::min(box.size.x / std::max(r.lines.size.x, 1.f), 1.f) * 2) / 2;
    look.size = std::min(std::max(fitting, smallest), look.size);
  }
  r.lines.Set(_text, look, box.size.x);
  r.Place();
  r.drawings.clear();
  return r;
}

Rect Text::CaretAt(size_t letter) {
  Rect box = node().rect->Local();
  Run& r = Break(box);
  Vec2 corner(box.pos.x, box.Max().y);
  if (!r.shown) {  // an empty text
    // Where a first line would stand: a height of 16 centred in 40 ends 16 + 12 = 28 below the
    // top.
    float height = r.look.font ? r.look.font->LineHeight(size) : size, down = float(int(align) / 3) / 2;
    return {corner + Vec2(box.size.x * float(int(align) % 3) / 2, -height - (box.size.y - height) * down), {0, height}};
  }
  size_t n = std::min(r.lines.LineOf(letter), r.shown - 1);
  const TextLine& line = r.lines.lines[n];
  return {corner + r.starts[n] + Vec2(r.lines.letters[r.lines.LetterOf(letter)].x, line.ascent - line.height),
          {0, line.height}};
}

size_t Text::LetterAt(Vec2 local) {
  Rect box = node().rect->Local();
  Run& r = Break(box);
  if (!r.shown) return 0;
  Vec2 at = local - Vec2(box.pos.x, box.Max().y);
  // Goes down while the point is below the line's lower edge; points above or below the text get
  // the first or last line.
  size_t n = 0;
  while (n + 1 < r.shown && at.y < r.starts[n].y + r.lines.lines[n].ascent - r.lines.lines[n].height) ++n;
  return r.lines.PlaceAt(n, at.x - r.starts[n].x);
}

// Chooses the lines that fit and aligns them in the box.
void Text::Run::Place() {
  shown = lines.lines.size();
  // Lower edge of the first n lines. Lines of 16 end at 16, 32 and 48, so with cut a box of 40
  // keeps two.
  auto bottom = [&](size_t n) { return n ? lines.lines[n - 1].top + lines.lines[n - 1].height : 0; };
  while (cut && shown > 1 && bottom(shown) > box.y + kSlack) --shown;
  // Align counts row by row: Right is 5, so the column 5 % 3 = 2 gives 1 across and the row 5 / 3
  // = 1 gives 0.5 down.
  Vec2 share(float(int(align) % 3) / 2, float(int(align) / 3) / 2);
  starts.clear();
  for (size_t i = 0; i < shown; ++i) {
    const TextLine& line = lines.lines[i];
    starts.push_back({(box.x - line.width) * share.x, -line.top - line.ascent - (box.y - bottom(shown)) * share.y});
  }
  if (!byShape || !shown) return;
  Rect ink = lines.Ink(starts);
  // Moves all lines together until the ink lies where the line boxes would: ink 10 high centred in
  // 40 reaches from -25 to -15.
  Vec2 off = Vec2((box.x - ink.size.x) * share.x, -ink.size.y - (box.y - ink.size.y) * share.y) - ink.pos;
  for (Vec2& start : starts) start += off;
}

Text::Run::Drawing& Text::Run::DrawingFor(float rim) {
  for (auto& d : drawings)
    if (d.rim == rim) return d;
  // References from earlier calls end here or when the vector grows; use one before asking for the
  // next.
  if (drawings.size() > 4) drawings.clear();  // an outline that changes all the time
  Drawing& made = drawings.emplace_back(Drawing{rim, {}, {}});
  made.letters.reserve(lines.letters.size());
  for (size_t i = 0; i < shown; ++i) AddLine(made, i);
  return made;
}

void Text::Run::AddLine(Drawing& d, size_t n) {
  auto& atlas = GlyphAtlas::Get();
  const TextLine& line = lines.lines[n];
  auto first = uint32_t(d.letters.size());
  Vec2 min(0), max(0);
  auto add = [&](const UiLetter& l) {
    d.letters.push_back(l);
    // x counts quarter pixels; a pixel on both sides leaves room for the fraction.
    min = glm::min(min, Vec2(float(l.x) / 4 - 1, l.y));
    max = glm::max(max, Vec2(float(l.x) / 4 + l.width + 1, l.y + l.height));
  };
  for (uint32_t i = line.first; i < line.last; ++i) {
    const TextLetter& l = lines.letters[i];
    int pen = Round(l.x * scale) * 4 + Round((l.x * scale - Snap(l.x * scale)) * 4);
    // Comes before the check for blanks, so that the line runs on under them; each piece reaches a
    // pixel further to join the next. At 32 pixels it is 2 thick and its lower edge lies 5 below
    // the baseline.
    if (l.underlined && !d.rim) {
      int end = int((l.x + l.glyph->advance * l.size) * scale * 4 + 4), thick = std::max(1, Round(l.size * scale / 16));
      add({pen, int16_t(-thick - Round(l.size * scale / 12)), int16_t((end - pen) / 4), int16_t(thick), 0, 0, l.tint});
    }
    if (l.blank) continue;
    auto place = atlas.Find(*l.font, l.glyph->index, l.size * scale, d.rim);
    if (place.width)
      add({pen + place.left * 4, place.bottom, place.width, place.height, place.x, place.y,
           d.rim ? uint16_t(0) : l.tint});
  }
  d.lines.push_back({first, uint32_t(d.letters.size()), starts[n] * scale, {min, max - min}});
}

void Text::Draw(UiPainter& p) { DrawLetters(p, 0); }

void Text::DrawRim(UiPainter& p, const Outline& outline) {
  DrawLetters(p, std::max(std::abs(outline.offset.x), std::abs(outline.offset.y)));
}

void Text::DrawLetters(UiPainter& p, float rim) {
  if (_text.empty()) return;
  Run& r = Break(p.Place().local);
  if (!r.look.font) return;
  // While the scale changes from frame to frame the letters are stretched; once it rests they are drawn anew.
  float scale = std::min(glm::length(p.Place().toScreen.y), kLargest / std::max(r.lines.largest, 1.f));
  // With a largest letter of 40 units the scale above stops at 160 / 40 = 4.
  bool rests = scale == std::exchange(r.seenScale, scale);
  // With a new atlas version the stored glyph places no longer count, so the drawings go even
  // while the scale moves.
  if ((scale != r.scale && (rests || !r.scale)) || r.atlas != GlyphAtlas::Get().Version()) {
    r.scale = scale;
    r.atlas = GlyphAtlas::Get().Version();
    r.drawings.clear();
  }
  auto& drawing = r.DrawingFor(std::round(rim * r.scale * 8) / 8);
  // A rim has one colour, so it gets no tints.
  p.Letters(drawing.letters, drawing.lines, rim ? std::span<const Color>() : r.lines.tints, r.scale);
}

void Text::Fields(FieldList& f) {
  Graphic::Fields(f);
  f("text", &Text::_text)("font", &Text::font)("size", &Text::size)("smallest", &Text::smallest)("lineSpacing",
                                                                                                 &Text::lineSpacing);
  f("byShape", &Text::byShape)("wrap", &Text::wrap)("cut", &Text::cut)("rich", &Text::rich)("managed", &Text::managed);
  f.Enum("style", &Text::style, {"plain", "bold", "italic", "boldItalic"});
  // Place computes with the values, so the names keep the order of Align.
  f.Enum("align", &Text::align,
         {"upperLeft", "upper", "upperRight", "left", "center", "right", "lowerLeft", "lower", "lowerRight"});
}

// A mark without width parts the bracket from the tag's name.
std::string EscapeTags(std::string_view text) { return Replace(text, "<", "<" + std::string(kNoRoom)); }

}  // namespace engine
