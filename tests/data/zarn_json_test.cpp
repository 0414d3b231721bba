/*
 * Checks a lenient JSON reader from single values up to whole row files, and the column lookups
 * built on such files. Shown turns a parsed value into a short text, so that one comparison covers
 * both kind and content. The file cases put a package in place with SetBuiltIn first, and what was
 * read from it is remembered beyond that package until something replaces or invalidates it.
 */
#include "data/zarn_json.h"

#include <doctest/doctest.h>

#include "data/json_table_file.h"
#include "data/zarn_extra_columns.h"
#include "support/pack_maker.h"

namespace {

// A value with its kind: n none, b truth, i whole, d number, then texts in quotes.
std::string Shown(const ZarnValue& value) {
  // Rows and lists call this again for their items and put a blank after each, so [1,2] is shown
  // as "[i1 i2 ]".
  std::string shown;
  if (auto row = value.As<ZarnRow>()) {
    for (const auto& [key, each] : *row) shown += key + ":" + Shown(each) + " ";
    return "{" + shown + "}";
  }
  if (auto list = value.As<ZarnList>()) {
    for (const auto& each : *list) shown += Shown(each) + " ";
    return "[" + shown + "]";
  }
  if (auto text = value.As<std::string>()) return "'" + *text + "'";
  if (auto truth = value.As<bool>()) return *truth ? "b1" : "b0";
  if (auto whole = value.As<int64_t>()) return fmt::format("i{}", *whole);
  if (auto number = value.As<double>()) return fmt::format("d{}", *number);
  return "n";
}

}  // namespace

TEST_CASE("Any text gives a value") {
  struct {
    std::string text, value;
  } cases[] = {
      {"", "n"},
      {"\u00A0 12,x", "i12"},
      {"[12.5 -3,1e3,true,null,nil,\"a\\u0041\\uzz12\\\"\"]", "[d12.5 i-3 '1e3' b1 n 'nil' 'aAuzz12\"' ]"},
      {"TRUE", "n"},
      {"{\"a\":1 \"b\":{},\"a\":2,}", "{a:i2 b:{} }"},
      {"{\"a\":[1,", "{a:[i1 ] }"},
      {"{\"a", "{a:n }"},
      {"[1,*?,2,,3]", "[i1 n i2 n i3 ]"},
      {"[\"open\\", "['open\\' ]"},
  };
  for (const auto& each : cases) {
    CAPTURE(each.text);
    CHECK(Shown(QelZarnJson::Deserialize(each.text)) == each.value);
  }
  // A million open brackets must not exhaust the stack; coming back at all is the check.
  QelZarnJson::Deserialize(std::string(1000000, '['));
  QelZarnJson::Deserialize("[" + std::string(1000000, '{'));
}

TEST_CASE("Row values convert, or give the default") {
  auto rows =
      QelZarnJson::RowsFromText(R"([{"a":2.5,"b":3.5,"c":" 42 ","d":5000000000,"e":-1,"f":true,"g":null,"h":[]},7])");
  REQUIRE(rows);
  // The 7 is no row and is dropped.
  REQUIRE(rows->size() == 1);
  std::string ints, texts;
  for (const char* key : {"a", "b", "c", "d", "e", "f", "g", "h", "none"}) {
    ints += fmt::format("{} ", QelZarnJson::I(rows->front(), key, 9));
    texts += QelZarnJson::S(rows->front(), key) + ";";
  }
  // Halves go to the even neighbour, 2.5 to 2 and 3.5 to 4. 5000000000 is too large for 32 bits
  // and gives the default 9, as do null, the list and the missing key.
  CHECK(ints == "2 4 42 9 -1 1 9 9 9 ");
  // Texts keep their blanks, and null, a list or a missing key gives an empty text.
  CHECK(texts == "2.5;3.5; 42 ;5000000000;-1;True;;;;");
  CHECK(QelZarnJson::U(rows->front(), "e", 9) == 9);
  CHECK(!QelZarnJson::RowsFromText("{}"));
}

TEST_CASE("Row files are read once") {
  SetBuiltIn(OpenPack({{"Data/Zarn/LIST.json", "[{}]"}, {"Data/Zarn/OTHER.json", "{}"}}));
  CHECK(QelZarnJson::Rows("LIST").size() == 1);
  // The same address twice means that the rows were kept and not read again.
  CHECK(&QelZarnJson::Rows("LIST") == &QelZarnJson::Rows("LIST"));
  CHECK(QelZarnJson::Rows("OTHER").empty());
  CHECK(!QelZarnJson::HasRows("OTHER"));
  QelZarnJson::Remember("OTHER", {{}, {}});
  CHECK(QelZarnJson::Rows("OTHER").size() == 2);
  CHECK(QelZarnJson::Rows("MISSING").empty());
}

TEST_CASE("Extra columns stay until the tables change") {
  // Columns kept by an earlier case would otherwise answer here.
  QelZarnExtraColumns::Invalidate();
  SetBuiltIn(OpenPack({{"Data/Zarn/CAPES.json", R"([{"ID":1,"Name":"a"},{"Name":"b"},{"ID":1,"Name":"c"}])"}}));
  // For the repeated id 1 the last row wins, and the row without an id goes under 0.
  CHECK(QelZarnExtraColumns::ReadStrings("CAPES", "ID", "Name") == QelZarnExtraColumns::Strings{{1, "c"}, {0, "b"}});
  CHECK(QelZarnExtraColumns::ReadNumbers("MISSING", "ID", "Name").empty());
  SetBuiltIn(OpenPack({{"Data/Zarn/CAPES.json", "[{x}]"}}));
  // The file is broken by now, but the two remembered entries still answer.
  CHECK(QelZarnExtraColumns::ReadStrings("CAPES", "ID", "Name").size() == 2);
  QelZarnExtraColumns::Invalidate();
  CHECK_THROWS_AS(QelZarnExtraColumns::ReadStrings("CAPES", "ID", "Name"), JSONFormatError);
}
