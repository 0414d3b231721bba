/*
 * Turns a text into letters and lines that can be measured, drawn and searched. Set calls Read,
 * which takes out tags and marks and gives each letter its font, size and byte place, then Break,
 * which sets their x and cuts them into lines. A line's end is a letter too, and Read closes with
 * one: Break stops at it, and the caret stands there after the text. LetterOf and PlaceAt need at
 * least one letter.
 */
#include "engine/ui/text_lines.h"

#include "engine/base/text.h"

namespace engine {

namespace {

constexpr float kSlack = 0.01f;  // else a text wraps in a box made to its own width
constexpr int kTabBlanks = 4;

struct Tag {
  // The first three index Pen::depth.
  enum Kind { Bold, Italic, Underline, Size, Tint, kKinds } kind;
  bool end = false;
  float size = 0;
  Color tint;
};

// Takes a known tag off the text; anything else, also a tag cut short, stays as it stands.
std::optional<Tag> TakeTag(std::string_view& text) {
  constexpr std::pair<std::string_view, Tag> kPlain[] = {
      {"<b>", {Tag::Bold}},           {"<i>", {Tag::Italic}},         {"<u>", {Tag::Underline}},
      {"</b>", {Tag::Bold, true}},    {"</i>", {Tag::Italic, true}},  {"</u>", {Tag::Underline, true}},
      {"</size>", {Tag::Size, true}}, {"</color>", {Tag::Tint, true}}};
  for (auto& [name, tag] : kPlain)
    if (text.starts_with(name)) {
      text.remove_prefix(name.size());
      return tag;
    }
  constexpr std::string_view kSize = "<size=", kTint = "<color=#";
  std::string_view name = text.starts_with(kSize) ? kSize : kTint;
  size_t close = text.starts_with(name) ? text.find('>') : text.npos;
  if (close == text.npos) return std::nullopt;
  std::string_view value = text.substr(name.size(), close - name.size());
  Tag tag{name == kSize ? Tag::Size : Tag::Tint};
  if (tag.kind == Tag::Size) {
    auto size = Parse<int>(value);
    if (!size || *size < 1 || *size > 500) return std::nullopt;
    tag.size = float(*size);
  } else {
    auto rgb = ParseHex(value);
    if (!rgb || (value.size() != 6 && value.size() != 8)) return std::nullopt;
    // Eight digits end in the opacity: FF000080 is red at 128 / 255, about half.
    tag.tint = value.size() == 6 ? Rgb(*rgb) : Rgb(*rgb >> 8, float(*rgb & 255) / 255);
  }
  // Taken off last, so a bad value leaves the tag as text.
  text.remove_prefix(close + 1);
  return tag;
}

// The state of writing between two tags.
struct Pen {
  const TextLook& look;
  TextLines& into;
  std::vector<float> sizes{};
  std::vector<uint16_t> tints{};
  std::array<int, 3> depth{};  // of bold, italic, underline
  const Font* font = nullptr;
  float size = look.size;
  // 0 is no tint, n the entry n - 1 of tints.
  uint16_t tint = 0;

  void Apply(const Tag& tag) {
    if (tag.kind == Tag::Size) {
      Push(sizes, tag.end, tag.size);
      size = sizes.empty() ? look.size : sizes.back();
      into.largest = std::max(into.largest, size);
    } else if (tag.kind == Tag::Tint) {
      // Once the 16 bits run out, further tags reuse the last colour.
      if (!tag.end && into.tints.size() < 0xFFFF) into.tints.push_back(tag.tint);
      Push(tints, tag.end, uint16_t(into.tints.size()));
      tint = tints.empty() ? 0 : tints.back();
    } else {
      int& d = depth[size_t(tag.kind)];
      // A surplus end tag must not cancel a later start.
      d = std::max(0, d + (tag.end ? -1 : 1));
      ChooseFont();
    }
  }
  template <class T>
  static void Push(std::vector<T>& stack, bool end, T value) {
    if (!end)
      stack.push_back(value);
    else if (!stack.empty())
      stack.pop_back();
  }
  void ChooseFont() {
    // Tags add to the look's style; an end tag can't take off a bold that the look has.
    auto style = FontStyle(uint8_t(look.style) | (depth[Tag::Bold] ? 1 : 0) | (depth[Tag::Italic] ? 2 : 0));
    // Letters hold bare pointers; the entries here stay until the next Set.
    into.fonts.push_back(look.font->With(style));
    font = into.fonts.back().get();
  }
};

// With the carriage return skipped, CR LF ends one line like LF.
bool IsMark(char32_t c) { return c == '\r' || c == 0x200B || c == 0xFEFF; }  // takes no room

}  // namespace

void TextLines::Set(std::string_view text, const TextLook& look, float width) {
  letters.clear();
  lines.clear();
  tints.clear();
  fonts.clear();
  size = Vec2(0);
  largest = look.size;
  // Leaves no line at all, not even an empty one; Text sees that as nothing shown.
  if (text.empty() || !look.font) return;
  Read(text, look);
  Break(look, width);
}

void TextLines::Read(std::string_view text, const TextLook& look) {
  Pen pen{look, *this};
  pen.ChooseFont();
  const char* begin = text.data();
  letters.reserve(text.size() + 1);
  auto add = [&](uint32_t from, char32_t c, bool blank,
                 bool end) {  // written in place: the busiest lines of all measuring
    TextLetter& l = letters.emplace_back();
    l.glyph = &pen.font->Find(c);
    l.font = pen.font;
    l.size = pen.size;
    l.from = from;
    l.tint = pen.tint;
    l.blank = blank;
    l.end = end;
    l.underlined = pen.depth[Tag::Underline] > 0;
  };
  while (!text.empty()) {
    if (look.rich && text[0] == '<')
      if (auto tag = TakeTag(text)) {
        pen.Apply(*tag);
        continue;
      }
    auto from = uint32_t(text.data() - begin);
    char32_t c = uint8_t(text[0]);
    if (c < 0x80)
      text.remove_prefix(1);
    else
      c = TakeChar(text);
    if (IsMark(c)) continue;
    bool end = c == '\n', blank = c == ' ' || c == '\t';
    // A tab becomes four blanks with the same byte place; a line break becomes a blank marked as
    // end.
    for (int i = c == '\t' ? kTabBlanks : 1; i > 0; --i) add(from, end || blank ? U' ' : c, blank, end);
  }
  // A text that ends in a line break thus gets an empty last line.
  add(uint32_t(text.data() - begin), U' ', false, true);
}

// Lines break at blanks, which hang over the edge; a word longer than the line breaks inside.
void TextLines::Break(const TextLook& look, float width) {
  float limit = look.wrap ? width + kSlack : INFINITY;
  for (uint32_t first = 0; first < letters.size();) {
    // x counts blanks, inked ends at the last letter that is not blank, brokenWidth is inked as it
    // was at the last blank.
    float x = 0, inked = 0, brokenWidth = 0;
    uint32_t i = first, afterBlank = first;
    bool tooLong = false;
    for (; !letters[i].end; ++i) {
      TextLetter& l = letters[i];
      float advance = l.glyph->advance * l.size;
      if (l.blank) {
        afterBlank = i + 1;
        brokenWidth = inked;
      } else if (x + advance > limit && i > first) {
        // The first letter of a line is taken even when it is too wide, so each pass moves on.
        tooLong = true;
        break;
      }
      l.x = x;
      x += advance;
      if (!l.blank) inked = x;
    }
    if (!tooLong) letters[i].x = x;
    TextLine line{first, i, x, 0, 0, 0};
    // Goes back to behind the last blank: when "two" of "one two" is too long, the line keeps four
    // letters but the width of "one". The next pass sets the x of "two" anew.
    if (tooLong && afterBlank > first) {
      line.last = afterBlank;
      line.width = brokenWidth;
    }
    const TextLetter* seen = nullptr;
    // An empty line takes its height from its end letter.
    for (uint32_t k = first; k < std::max(line.last, first + 1); ++k) {
      const TextLetter& l = letters[k];
      if (seen && l.font == seen->font && l.size == seen->size) continue;
      seen = &l;
      line.height = std::max(line.height, l.font->LineHeight(l.size));
      line.ascent = std::max(line.ascent, l.font->Ascent(l.size));
    }
    // Line spacing acts above every line but the first: heights of 16 at 1.5 give tops 0 and 24.
    line.top = lines.empty() ? 0 : size.y + line.height * (look.lineSpacing - 1);
    size = {std::max(size.x, line.width), line.top + line.height};
    lines.push_back(line);
    first = tooLong ? line.last : i + 1;
  }
}

size_t TextLines::LetterOf(size_t place) const {
  // Letters are in the order of their bytes, so this finds the first at or after the place: inside
  // a tag the letter behind it, past the text the end letter.
  auto at = std::ranges::lower_bound(letters, place, {}, &TextLetter::from);
  return at == letters.end() ? letters.size() - 1 : size_t(at - letters.begin());
}

size_t TextLines::LineOf(size_t place) const {
  size_t letter = letters.empty() ? 0 : LetterOf(place), line = 0;
  while (line + 1 < lines.size() && lines[line + 1].first <= letter) ++line;
  return line;
}

size_t TextLines::PlaceAt(size_t line, float x) const {
  // Stops at the line's own last letter, so a point far to the right does not reach the next line.
  // A letter from 0 to 10 is chosen at 4, the one after it at 6.
  uint32_t i = lines[line].first,
           last = line + 1 < lines.size() ? lines[line + 1].first - 1 : uint32_t(letters.size()) - 1;
  while (i < last && letters[i].x + letters[i].glyph->advance * letters[i].size / 2 < x) ++i;
  return letters[i].from;
}

Rect TextLines::Ink(std::span<const Vec2> starts) const {
  // Bounds turned inside out: the first ink replaces both, and without ink min stays above max,
  // which gives an empty Rect.
  Vec2 min(INFINITY), max(-INFINITY);
  for (size_t n = 0; n < starts.size(); ++n)
    for (uint32_t i = lines[n].first; i < lines[n].last; ++i) {
      const TextLetter& l = letters[i];
      if (l.glyph->ink.size.x <= 0) continue;
      Vec2 pen = starts[n] + Vec2(l.x, 0);
      min = glm::min(min, pen + l.glyph->ink.pos * l.size);
      max = glm::max(max, pen + l.glyph->ink.Max() * l.size);
    }
  return min.x > max.x ? Rect() : Rect{min, max - min};
}

}  // namespace engine
