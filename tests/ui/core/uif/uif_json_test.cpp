/*
 * Checks the reader that turns layout text into a QelUifFile. It has three answers: a file, no
 * value for text that is not an object, and a std::runtime_error with a position for a broken
 * object. Root and ErrorOf shorten the way to the first and the last. Much odd input is accepted,
 * so the cases also fix what is converted or passed over.
 */
#include "ui/core/uif/uif_json.h"

#include <doctest/doctest.h>

namespace {

// Neither the file nor its root is tested, so the members must form a valid object.
QelUifNode Root(std::string members) { return *QelUifJson::ParseFile("{\"root\":{" + members + "}}")->root; }

std::string ErrorOf(const std::string& text) {
  try {
    QelUifJson::ParseFile(text);
    return "";
  } catch (const std::runtime_error& error) {
    return error.what();
  }
}

}  // namespace

TEST_CASE("a layout's elements with all they hold") {
  auto file = QelUifJson::ParseFile(R"( {"source":"sample","formatVersion":3,"unknown":[1,{"a":null}],"root":{
      "type":"Base","id":"box","region":{"left":-12,"top":8,"right":40,"bottom":30,"height":9},"children":[
        7,{"type":"image","reserved":2,"texture":"a\\b.png","uv":[0,0.25,1,5e-1]},null,
        {"type":"string","text":"\u0041\n\"x\"","fontHeight":12,"fontFlags":1,"color":4294967295,"style":8388608}]}} and more)");
  REQUIRE((file && file->root));
  CHECK((file->source == "sample" && file->formatVersion == 3));
  const QelUifNode& root = *file->root;
  // The width is 40 - -12 = 52. The height is the given 9, which goes before 30 - 8 = 22.
  CHECK((root.type == "Base" && root.id == "box" && root.region->Size() == Vec2(52, 9)));
  // The 7 and the null among the children are passed over. Unknown members and the words after the
  // closing brace do no harm either.
  REQUIRE(root.children.size() == 2);
  CHECK((root.children[0].uv == std::vector<float>{0, 0.25f, 1, 0.5f} && root.children[0].texture == "a\\b.png"));
  CHECK((root.children[0].reserved == 2 && !root.children[0].region));
  CHECK((root.children[1].text == "A\n\"x\"" && root.children[1].color == 0xFFFFFFFF &&
         root.children[1].style == 0x800000));
}

TEST_CASE("values of other kinds are converted") {
  struct Row {
    const char* style;
    int32_t value;
  };
  // Halves go to the even neighbour: 2.5 gives 2 and 3.5 gives 4. Of two equal names the later
  // counts, and a comma before the closing brace is allowed.
  for (Row row : {Row{"2.5", 2},
                  {"3.5", 4},
                  {"\"7\"", 7},
                  {"true", 1},
                  {"null", 0},
                  {"1,\"style\":2,", 2},
                  {"-2147483648", INT32_MIN}}) {
    INFO(row.style);
    CHECK(Root(std::string("\"style\":") + row.style).style == row.value);
  }
  CHECK(Root("\"id\":5").id == "5");
  // Members of the wrong kind are ignored and do not throw.
  CHECK(Root("\"children\":{},\"uv\":3,\"region\":[]").children.empty());
}

TEST_CASE("what is no layout, and what is broken") {
  // Text that does not start an object gives no value, even when it is an unfinished string.
  for (const char* text : {"", " \n\xE2\x80\x83", "[1,2]", "\"text\"", "\"open", "3"})
    CHECK(!QelUifJson::ParseFile(text));
  CHECK(!QelUifJson::ParseFile("{}")->root);

  // Positions count characters from 0, not bytes: "ş" takes two bytes, but the 2 after it is at 8.
  // For a number that does not fit, the position is the one behind it, here 17 + 10 = 27.
  const std::pair<std::string, const char*> kBroken[] = {
      {"{\"a\" 1}", "Expected ':' at 5"},
      {"{\"a\":1 2}", "Expected ',' or '}' at 7"},
      {"{\"ş\":[1 2", "Expected ',' or ']' at 8"},
      {"{a:1}", "Expected string at 1"},
      {"{\"a\":nil}", "Invalid literal at 5"},
      {"{\"a\":[,1]}", "Invalid number at 6"},
      {"{\"a\":\"\\u00g1\"}", "Invalid escape at 6"},
      {"{\"formatVersion\":3000000000}", "Expected a whole number at 27"},
      {"{\"root\":{\"animFrame\":{}}}", "Expected a number at 23"},
      {"{\"root\":", "Expected ',' or '}' at 8"},
  };
  for (auto& [text, error] : kBroken) CHECK(ErrorOf(text) == error);

  // The brackets are never closed, so the depth limit has to stop the reader before it gets to the
  // end or runs out of stack.
  std::string nested = "{\"root\":";
  for (int i = 0; i < 100'000; ++i) nested += "{\"children\":[";
  CHECK(ErrorOf(nested).starts_with("Nested too deep"));
}
