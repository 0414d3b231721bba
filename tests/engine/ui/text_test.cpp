/*
 * Holds the measuring of text against what is really drawn, by taking screenshots and looking for
 * bright pixels. Further cases cover wrapping, cutting to whole lines, tags, the hook that may
 * restyle a text before it is measured, and glyphs drawn from a font whose bytes were changed.
 */
#include "engine/ui/text.h"

#include <doctest/doctest.h>

#include "support/ui_stage.h"

using namespace engine;

namespace {

// The box around everything bright.
Rect InkOf(Stage& stage) {
  auto pixels = stage.Screenshot();
  int width = int(Device::ScreenSize().x);
  // The box starts inside out, so that the first bright pixel sets both ends. Without a bright
  // pixel it stays infinite, and the checks on its size fail.
  Vec2 min(INFINITY), max(-INFINITY);
  for (size_t i = 0; i < pixels.size(); ++i)
    if (pixels[i].g > 40) {
      Vec2 at(int(i) % width, int(i) / width);
      min = glm::min(min, at);
      // A pixel covers a whole unit: a single one at (3, 5) gives a box from (3, 5) to (4, 6).
      max = glm::max(max, at + 1.f);
    }
  return {min, max - min};
}

}  // namespace

TEST_CASE("what is measured is what is drawn") {
  struct Row {
    const char* text;
    float size, scale;
    Align align;
  };
  constexpr Row kRows[] = {
      {"HAMBURG", 14, 1, Align::UpperLeft},        {"HAMBURG", 14, 1.4f, Align::Center},
      {"HAMBURG", 23, 0.7f, Align::LowerRight},    {"H<size=40>H</size>\nHH", 14, 1, Align::Right},
      {"<b>HAMBURG</b>H", 31, 1.25f, Align::Left}, {"HHHHH HHHHH HHHHH HHHHH HHHHH", 20, 1, Align::Upper},
  };
  Stage stage({400, 300});
  auto& text = stage.Add<Text>({40, 30}, {200, 120});
  for (auto& row : kRows) {
    INFO(row.text, " ", row.size, " x ", row.scale);
    text.size = row.size;
    text.align = row.align;
    text.Set(row.text);
    text.node().rect->SetScale(Vec2(row.scale));
    // Preferred answers in the text's own units, so the scale is applied here to get pixels.
    Vec2 measured = text.Preferred(200) * row.scale, box = Vec2(200, 120) * row.scale;
    for (bool byShape : {false, true}) {
      text.byShape = byShape;
      Rect ink = InkOf(stage);
      // Letters stand a little inside their advance, and capitals leave room for descenders.
      CHECK(ink.size.x <= measured.x + 1);
      CHECK(ink.size.x >= measured.x - 0.25f * row.size * row.scale - 1);
      CHECK(ink.size.y <= measured.y + 1);
      // Align counts row by row from the upper left, while y goes up. Center is 4: 4 % 3 / 2 = 0.5
      // and 1 - 1 / 2 = 0.5. LowerRight is 8 and gives (1, 0).
      Vec2 share(float(int(row.align) % 3) / 2, 1 - float(int(row.align) / 3) / 2);
      Vec2 expected = Vec2(40, 30) + (box - (byShape ? ink.size : measured)) * share;
      // With byShape the ink itself is aligned, so its place is known closely. Otherwise the
      // measured box is aligned, and the ink must only lie within it.
      if (byShape)
        CHECK(glm::distance(ink.pos, expected) < 1.6f);
      else
        CHECK((ink.pos.x > expected.x - 1 && ink.Max().x < expected.x + measured.x + 1 && ink.pos.y > expected.y - 1 &&
               ink.Max().y < expected.y + measured.y + 1));
    }
  }
}

TEST_CASE("wrapping and cutting") {
  Stage stage;
  auto& text = stage.Add<Text>({0, 500}, {100, 100});
  text.Set("some words");
  float width = text.Preferred().x, line = text.Preferred().y;
  CHECK(line == doctest::Approx(16.3).epsilon(0.001));
  CHECK(text.Preferred(width).y == line);  // fits in a box of its own width
  CHECK(text.Preferred(width - 1).y == 2 * line);
  CHECK(text.Preferred(width - 1).x == text.Measure("words").x);  // blanks at the end of a line don't count
  // A word that is wider than the box is broken between letters.
  CHECK(text.Measure("unbreakable", text.Measure("unbr").x).y == 3 * line);
  CHECK(text.Measure("").y == 0);
  CHECK(text.Measure("a\n\n").y == doctest::Approx(3 * line));

  text.Set("I\nI\nI");
  // The ink of three lines is two line heights and one letter. The letter fills only part of its
  // line, and the 0.3 makes up for the rest before rounding.
  auto shown = [&](float height) {
    text.node().rect->SetSize({100, height});
    return std::lround(InkOf(stage).size.y / line + 0.3f);
  };
  CHECK(shown(3 * line) == 3);
  CHECK(shown(3 * line - 1) == 2);
  // The first line is shown even in a box that is too low for it.
  CHECK(shown(1) == 1);
  text.cut = false;
  CHECK(shown(1) == 3);
}

TEST_CASE("tags") {
  Stage stage;
  auto& text = stage.Add<Text>({0, 0}, {100, 100});
  auto rich = [&](std::string_view s) {
    text.rich = true;
    return text.Measure(s).x;
  };
  auto plain = [&](std::string_view s) {
    text.rich = false;
    return text.Measure(s).x;
  };
  CHECK(rich("<color=#80FF80>a<i></i></color>") == plain("a"));
  CHECK(rich("<b>a") > plain("a"));           // a start without an end runs on
  CHECK(rich("</b></size>a") == plain("a"));  // an end without a start is dropped
  // At the usual size of 14, an "a" of size 28 counts twice: 2 + 1 + 2 = 5. The inner end tag must
  // lead back to 28, not to 14.
  CHECK(rich("<size=28>a<size=14>a</size>a</size>") == doctest::Approx(plain("aaaaa")));
  // Broken or unknown tags stay in the text as letters. Inside this loop the name text means the
  // string, while rich and plain still use the Text above.
  for (const char* text : {"<colour=#80FF80>a", "<color=#80FF8>a", "a<b", "a<color=#80FF", "<size=x>a", "1 < 2 > 3"}) {
    INFO(text);
    CHECK(rich(text) == plain(text));
  }
  CHECK(rich(EscapeTags("<b>a</b>")) == plain("<b>a</b>"));
}

TEST_CASE("the client's font rules run before anything is measured") {
  Stage stage;
  int runs = 0;
  Text::restyle = [&](Text& t) {
    ++runs;
    t.size = std::max(t.size, 14.f);
  };
  auto& text = stage.Add<Text>({0, 0}, {100, 100});
  text.size = 8;
  CHECK(text.Measure("a").x == TestFont(FontStyle::Plain)->Advance('a', 14));
  text.Measure("b");
  // Measuring again without a change doesn't run the rules again; the new size below does.
  CHECK(runs == 1);
  text.size = 9;
  CHECK(text.Measure("a").x == TestFont(FontStyle::Plain)->Advance('a', 14));
  text.managed = false;
  text.size = 9;
  CHECK(text.Measure("a").x == TestFont(FontStyle::Plain)->Advance('a', 9));
  // The hook is static and refers to the local counter, so it must not outlive this case.
  Text::restyle = nullptr;
}

TEST_CASE("an image that comes to the screen leaves the letters alone") {
  Stage stage({200, 60});
  stage.Add<Text>({5, 5}, {90, 40}).Set("Letters");
  stage.Screenshot();
  stage.Add<TexImage>({100, 0}, {50, 50}).texture =
      Texture::Make(64, 64, std::vector<Pixel>(4096, Pixel{9, 9, 200, 255}));
  // This is the first frame with the new image. Letters that were damaged by its arrival would
  // differ from the next frame.
  auto first = stage.Screenshot();
  CHECK(first == stage.Screenshot());
}

TEST_CASE("a damaged font's giant letters aren't drawn") {
  std::string bytes = *Files::Read("/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf");
  const auto letter = [&](float pixels) {
    // The font is loaded anew on each call, so a later change to the bytes takes effect.
    const auto font = Font::Load({nullptr, "", std::as_bytes(std::span(bytes))});
    return font->Draw(font->Find('A').index, pixels, 0).width;
  };
  CHECK(letter(20) > 10);

  // The table "head" says how many units a letter is high: 2048, and now 16.
  const size_t table = bytes.find("head") + 8;
  // The table's offset is stored with its high byte first. The topmost of its four bytes is left
  // out, which is enough for a file below 16 MB.
  const size_t at = size_t(uint8_t(bytes[table + 1])) << 16 | size_t(uint8_t(bytes[table + 2])) << 8 |
                    size_t(uint8_t(bytes[table + 3]));
  // With 16 units instead of 2048 the letter becomes 128 times as large, and Draw must answer with
  // an empty picture.
  bytes[at + 18] = 0;
  bytes[at + 19] = 16;
  CHECK(letter(20) == 0);
}
