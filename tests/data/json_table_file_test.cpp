/*
 * Feeds the JSON table reader with texts, many of them malformed, and compares what it makes of
 * them. Rows turns a text into one line: the rows read so far, followed by the error message if
 * the reader throws, so a case shows both how far the reader came and why it stopped. The last
 * test asks for nested values directly.
 */
#include "data/json_table_file.h"

#include <doctest/doctest.h>

#include "data/columns.h"

namespace {

// The rows as "a=1 b=text ;a=2 ;", up to the reader's error.
std::string Rows(const std::string& text) {
  std::string rows;
  try {
    CustomJSONFile file(text, "T");
    while (file.NextRow()) {
      for (const char* name : {"a", "b", "ç"}) {
        const JSONValue& value = file[name];
        // Indexed by the value's type, so the order must match that enumeration. The empty names
        // are for numbers and strings, whose contents are added below.
        static constexpr std::string_view kKinds[] = {"null", "bool", "", "", "[array]", "{object}"};
        // A column that the row lacks is skipped, while one given as null is present and shown.
        if (!value.present) continue;
        rows += std::string(name) + "=" + std::string(kKinds[static_cast<int>(value.type)]);
        if (value.IsNumber()) rows += fmt::format("{}", value.number);
        rows += value.GetString() + " ";
      }
      rows += ";";
    }
  } catch (const JSONFormatError& error) {
    rows += error.what();
  }
  return rows;
}

}  // namespace

TEST_CASE("The table reader takes untidy texts and names what it can't understand") {
  // The number after '@' is a byte offset from zero: in [{"a":1},,{}] the second comma is byte 9.
  // Rows before the error still count, since they are handed out one at a time. Inside an object
  // repeated commas are accepted, but not between two rows. An element that is no object, such as
  // 7, gives an empty row.
  struct {
    std::string text, rows;
  } cases[] = {
      {"", ""},
      {" // nothing\n /* at all", ""},
      {"{\"a\":1}", ""},
      {"[]", ""},
      {"\xEF\xBB\xBF[{\"a\":1}]", "a=1 ;"},
      {"[{\"a\":1,\"b\":\"x\"},{\"b\":\"y\"}]", "a=1 b=x ;b=y ;"},
      {"[,{\"a\":1}{\"a\":2},]rest", "a=1 ;a=2 ;"},
      {"[ {,,\"a\" /*/ not closed */ : 1 \"b\":2,} // one\n , {\"b\":null}", "a=1 b=2 ;b=null ;"},
      {"[{\"a\":1},,{}]", "a=1 ;JSON 'T' @9: beklenmeyen karakter ','"},
      {"[7,\"x\",[1],true,{\"a\":1}]", ";;;;a=1 ;"},
      {"[{\"a\":1,\"a\":2}]", "a=2 ;"},
      {"[{\"\\u0061\":1,\"ç\":2}]", "a=1 ç=2 ;"},
      {"[{\"a\":[1,,{\"x\":[}],\"b\":1}]", "JSON 'T' @16: beklenmeyen karakter '}'"},
      {"[{\"a\":[1,,{\"x\":[2 3]}],\"b\":{}}]", "a=[array] b={object} ;"},
      {"[{\"a\":[[{\"x\":1", "a=[array] ;"},
      {"[{\"a\":007,\"b\":-12}]", "a=7 b=-12 ;"},
      {"[{\"a\":1.5e3,\"b\":1.}]", "a=1500 b=1 ;"},
      {"[{\"a\":1234567890123456789,\"b\":1e999}]", "a=1.2345678901234568e+18 b=inf ;"},
      {"[{\"a\":-1e999,\"b\":1e-999}]", "a=-inf b=0 ;"},
      {"[{\"a\":\"x\\\"\\\\\\/\\n\\q\",\"b\":\"\\u0041\\u00\"}]", "a=x\"\\/\nq b=Au00 ;"},
      {"[{\"a\":\"\\ud83d\\ude00\\ud83d\",\"b\":\"\xFF\"}]", "a=\U0001F600\uFFFD b=\uFFFD ;"},
      {"[{\"a\":\"open", "a=open ;"},
      {"[{\"a\":\"open\\", "a=open\\ ;"},
      {"[{\"a\":", "a=null ;"},
      {"[{\"a\":1e}]", "JSON 'T' @8: geçersiz sayı '1e'"},
      {"[{\"a\":1.2.3}]", "JSON 'T' @11: geçersiz sayı '1.2.3'"},
      {"[{\"a\":-x}]", "JSON 'T' @7: geçersiz sayı '-'"},
      {"[{\"a\":.5}]", "JSON 'T' @6: beklenmeyen karakter '.'"},
      {"[{\"a\":\xE7}]", "JSON 'T' @6: beklenmeyen karakter 'ç'"},
      {"[{\"a\":tru}]", "JSON 'T' @6: 'true' bekleniyor"},
      {"[{\"a\":nil}]", "JSON 'T' @6: 'null' bekleniyor"},
      {"[{a:1}]", "JSON 'T' @2: anahtar bekleniyor"},
      {"[{\"a\" 1}]", "JSON 'T' @6: ':' bekleniyor"},
      {"[{\"a\":[{x}]}]", "JSON 'T' @8: anahtar bekleniyor"},
      {" \xEF\xBB\xBF[]", ""},
      {"[\xEF\xBB\xBF{}]", "JSON 'T' @1: beklenmeyen karakter 'ï'"},
  };
  for (const auto& each : cases) {
    CAPTURE(each.text);
    CHECK(Rows(each.text) == each.rows);
  }
}

// The first row sets the pattern and the second departs from it: another number length, a key "bb"
// that begins like "b", a repeated key, another order, or a long name that differs just in its
// final '!'.
TEST_CASE("A row that begins like the one before may go on in any way") {
  struct {
    std::string row, read;
  } cases[] = {
      {R"({"a":12345678,"b":123456789,})", "a=12345678 b=123456789 ;"},
      {R"({"a":-1,"b": /**/ "x"})", "a=-1 b=x ;"},
      {R"({"a":1.5,"bb":2})", "a=1.5 ;"},
      {R"({"a":3,"a":4,"a":5})", "a=5 ;"},
      {R"({"b":3,"a":4})", "a=4 b=3 ;"},
      {R"({"a":3,"b":4,"a name of more than sixteen bytes":5,"ç":6})", "a=3 b=4 ç=6 ;"},
      {R"({"a":3,"b":x})", "JSON 'T' @64: beklenmeyen karakter 'x'"},
  };
  for (const auto& each : cases) {
    CAPTURE(each.row);
    const std::string first = R"([{"a":1,"b":2,"a name of more than sixteen bytes!":0})";
    // The first row takes 53 bytes, so the 'x' at byte 11 of the last case is reported as 64. No
    // comma parts the rows and the array stays open, both of which the reader accepts.
    CHECK(Rows(first + each.row + std::string(60, ' ')) == "a=1 b=2 ;" + each.read);
  }
}

TEST_CASE("What a row's arrays and objects hold can be asked for, also when the text ends in them") {
  const std::string text = R"([{"a":[1.5,,"x" true,{"k":[2],"k":null,"n":[3,4]},[5)";
  CustomJSONFile file(text, "T");
  // The checks below index into the elements of "a", so they need the row to be there.
  REQUIRE(file.NextRow());
  const auto shown = [](const JSONValue& array) {
    std::string all;
    for (const JSONValue& element : array.GetArray()) all += element.ToString() + " ";
    return all;
  };
  REQUIRE(shown(file["a"]) == "1.5 x true {object} [array] ");
  // Element 3 is the object, because the doubled comma after 1.5 adds no element.
  auto object = file["a"].GetArray()[3].GetObject();
  // The key "k" comes twice, and the null that comes last replaces the array.
  CHECK(object["k"].ToString() == "null");
  CHECK(shown(object["n"]) == "3 4 ");
  CHECK(shown(file["a"].GetArray()[4]) == "5 ");
  // Asking an array for its object members gives an empty result, not an error.
  CHECK(file["a"].GetObject().empty());
}
