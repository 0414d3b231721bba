/*
 * Checks the shared text helpers: game markup becomes label markup, printf placeholders are
 * filled, item remarks are cut into coloured lines, and names are looked up by id. The first three
 * need no tables. The lookups read JSON rows held by a GameTables object, which must outlive the
 * checks, and QelPlayerState::Current() supplies the name behind <selfname>.
 */
#include "model/texts/zarn_tables.h"

#include <doctest/doctest.h>

#include "data/rows/item_rows.h"
#include "model/units/player_state.h"
#include "support/game_tables.h"

TEST_CASE("The markup of the tables becomes that of the labels") {
  // Three colour digits are doubled (F00 to FF0000), and of eight the last two, the alpha, are
  // dropped. Blanks, quotes and letter case don't matter. An unknown tag of several words loses
  // its brackets, while <x> and <color> without a value stay as they are.
  struct {
    std::string markup, rich;
  } cases[] = {
      {"<color=F00>a</color>", "<color=#FF0000>a</color>"},
      {"<font color=@red@>a</FONT>", "<color=#FF4040>a</color>"},
      {"<Color = '#FF000080' >a", "<color=#FF0000>a"},
      {"<b>a</b><color>", "<b>a</b><color>"},
      {"a<br>b< P >c", "a\nb\nc"},
      {"<selfname>, <selfname!>", "you, you"},
      {"<old friend> <font size=2>", "old friend font size=2"},
      {"<x> <> 1 << 2 < 3", "<x> <> 1 < 2 < 3"},
      {"<color=red " + std::string(70, ' ') + ">", "<color=red " + std::string(70, ' ') + ">"},
      {"<color=red " + std::string(69, ' ') + ">", "<color=#FF4040>"},
  };
  // The last two cases fix the longest tag: "color=red " has 10 characters, so 69 blanks make 79,
  // which is still read, and 70 make 80, which is left untouched.
  for (const auto& each : cases) {
    CAPTURE(each.markup);
    CHECK(QelZarnTables::ToRichText(each.markup) == each.rich);
  }
  QelPlayerState::Current().Name = "Ada";
  CHECK(QelZarnTables::ToRichText("<selfname>") == "Ada");
  // The current player is shared by the tests, so the name must be emptied again; without a name
  // <selfname> reads "you".
  QelPlayerState::Current().Name.clear();
  CHECK(QelZarnTables::UsesEngineRichText("a<B>"));
  // <br> becomes a line break in ToRichText, so it doesn't call for rich text.
  CHECK(!QelZarnTables::UsesEngineRichText("a<br>"));
}

TEST_CASE("Placeholders take the arguments in their order") {
  // Size prefixes such as l, I64 and I32 are accepted, but a width (%5d), %x and a lone % stay as
  // written. When the arguments run out the placeholder becomes empty: "%f %Id %u." gives "Ada 7
  // .".
  struct {
    std::string text, filled;
  } cases[] = {
      {"%s has %d", "Ada has 7"}, {"%lu%I64d%I32u", "Ada7"}, {"%i %% %s%%", "Ada % 7%"},
      {"%5d %x %", "%5d %x %"},   {"%f %Id %u.", "Ada 7 ."},
  };
  for (const auto& each : cases) CHECK(QelZarnTables::ReplacePrintf(each.text, {"Ada", "7"}) == each.filled);
}

TEST_CASE("Remarks in lines of one colour each") {
  // Writes each line as text:rgb/alpha, with the colours scaled to one digit from 0 to 9. The base
  // colour's blue of 1/255 rounds to 0, so 000 stands for the base.
  auto lines = [](std::string_view remark) {
    std::string text;
    for (const QelRemarkLine& line : QelZarnTables::CollectRemarkLines(remark, Rgb(0x000001)))
      text += fmt::format("{}:{:.0f}{:.0f}{:.0f}/{:.0f} ", line.Text, line.Color.r * 9, line.Color.g * 9,
                          line.Color.b * 9, line.Color.a * 255);
    return text;
  };
  // Stars, bars and line ends separate, the blank piece vanishes, and a tab turns into a space.
  CHECK(lines("a*b| |c\r\nd\te") == "a:000/255 b:000/255 c:000/255 d e:000/255 ");
  // A line gets a single colour. Here the tag covers one of three characters and the base colour
  // stays; in the next check it covers one of two, and red with alpha 0x80 = 128 wins. The surplus
  // closing tag there does no harm, and <selfname> adds nothing.
  CHECK(lines("x <color=FF000080>a</color>") == "x a:000/255 ");
  CHECK(lines("x<color=FF000080><b>a</b><br></color></color>b<selfname>") == "xa:900/128 b:000/255 ");
  CHECK(lines("") == "");
  CHECK(QelZarnTables::SplitItemRemarkParts(" a*|b ") == std::vector<std::string>{"a", "b"});
  CHECK(QelZarnTables::FormatItemRemarkPart(" a<br>b | ") == "a\nb");
}

TEST_CASE("Texts and names by id") {
  GameTables tables(
      {
          {"TEXTS",
           R"([{"TextID":1,"TextString":"<color=F00>%s"},{"TextID":2,"TextString":"same"},{"TextID":3,"TextString":"same"},{"TextID":4,"TextString":"a<br>b"}])"},
          {"ZONES", R"([{"ZoneID":21,"ZoneName":"Moon","LookID":5}])"},
          {"ZONE_LOOKS",
           R"([{"LookID":5,"TerrainFileName":"Maps\\Old\\Moon_2.dat"},{"LookID":6,"TerrainFileName":".Dat"},{"LookID":7}])"},
          {"SET_ITEM", R"([{"SetIndex":1,"SetName":"Set"},{"SetIndex":2}])"},
          {"ITEM_OP", R"([{"ItemID":3000,"SkillID":9},{"ItemID":3002}])"},
          {"COMMAND_LIST", R"([{"Index":0,"Name":"/help"}])"},
          {"LEVEL_UP", R"([{"Level":1,"Exp":100},{"Level":0,"Exp":5}])"},
      },
      {QelZarnTables::Invalidate});

  CHECK(QelZarnTables::Format(1) == "<color=#FF0000>%s");
  // Arguments go in after the markup is converted, so a <br> within one stays literal.
  CHECK(QelZarnTables::Format(1, {"<br>"}) == "<color=#FF0000><br>");
  CHECK(QelZarnTables::Format(0, {"a"}) == "");
  // Wording found in the table comes back converted, unknown wording unchanged.
  CHECK(QelZarnTables::Prefer("a<br>b") == "a\nb");
  CHECK(QelZarnTables::Prefer("c<br>d") == "c<br>d");
  CHECK(QelZarnTables::TryExactId("a<br>b") == 4);
  // Rows 2 and 3 share this text, so no single id can be given.
  CHECK(!QelZarnTables::TryExactId("same"));

  CHECK(QelZarnTables::GetZoneName(21) == "Moon");
  CHECK(QelZarnTables::GetZoneLookId(21) == 5);
  CHECK(QelZarnTables::GetZoneLookId(22) == 0);
  // Folder and extension are cut off and the rest is put in lower case. A name that is nothing but
  // an extension is kept, as row 6 shows.
  CHECK(QelZarnTables::TryGetZoneLookMap(5) == "moon_2");
  CHECK(QelZarnTables::TryGetZoneLookMap(6) == ".dat");
  CHECK(!QelZarnTables::TryGetZoneLookMap(7));
  CHECK(QelZarnTables::TryGetSetName(1) == "Set");
  CHECK(!QelZarnTables::TryGetSetName(2));
  // Row 3002 has no skill of its own; the 9 comes from row 3000.
  CHECK(QelZarnTables::TryGetItemOpSkill(3002) == 9);
  CHECK(!QelZarnTables::TryGetItemOp(4002));
  CHECK(QelZarnTables::GetCommand(0) == "/help");
  CHECK(QelZarnTables::GetLevelExp(1) == 100);
  // The row for level 0 is a trap: 256 cut down to eight bits would find it and return 5.
  CHECK(QelZarnTables::GetLevelExp(256) == 0);
}
