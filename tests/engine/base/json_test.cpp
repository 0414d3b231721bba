/*
 * Reads JSON into records by the field lists they declare, then writes the records back to text
 * for comparison. One comparison thus covers all fields, including those that had to keep their
 * defaults.
 */
#include "engine/base/json.h"

#include <doctest/doctest.h>

using namespace engine;

namespace {

struct Widget {
  std::string id;
  // Defaults other than zero show whether a missing field was left alone or cleared.
  float x = 0.5f;
  Vec2 size{1, 2};
  static void Fields(FieldList& f) { f("id", &Widget::id)("x", &Widget::x)("size", &Widget::size); }
};

struct Layout {
  enum class Kind : uint8_t { Plain, Round };
  int slots = 4;
  uint8_t small = 7;
  uint64_t large = 0;
  bool on = false;
  Kind kind = Kind::Plain;
  Color tint;
  std::vector<Widget> widgets;
  std::vector<std::vector<float>> rows;
  static void Fields(FieldList& f) {
    f("slots", &Layout::slots)("small", &Layout::small)("large", &Layout::large)("on", &Layout::on);
    f.Enum("kind", &Layout::kind, {"plain", "round"})("tint", &Layout::tint);
    f("widgets", &Layout::widgets)("rows", &Layout::rows);
  }
};

}  // namespace

TEST_CASE("records are read by exact names; what is missing or of a wrong kind keeps its default") {
  // The result is used unchecked, so this is only for texts that are not empty; an empty one gives
  // no record.
  auto read = [](std::string_view text) { return Json::Write(*Json::Read<Layout>(text)); };
  const std::string plain = Json::Write(Layout());
  // Even a list or a number reads as an untouched record. "Slots" fails by its capital letter, 256
  // by the 8 bits of `small`, and 1 because it is no truth value.
  for (auto same : {"{}", "[1]", "7",
                    R"({"Slots":9,"x":[{}],"slots":"9","small":256,"on":1,"kind":"oval","widgets":{},"tint":"red"})"})
    CHECK(read(same) == plain);
  // -2.9 is cut to -2, and the largest 64-bit number comes through exactly. A size may be a list
  // or an object, and a part not given keeps its default: [3] leaves y at 2. The last two digits
  // of the colour, 80, are 128 of 255, or 0.5019608.
  CHECK(
      read(
          "\xEF\xBB\xBF"
          R"({"rows":[[1,2.5],[]],"tint":"#FF000080","large":18446744073709551615,"slots":-2.9,"kind":"round","on":true,)"
          R"("widgets":[{"size":[3],"id":"\ud83d\ude00\n\"ş"},{"x":1,"size":{"y":5}}]})") ==
      R"({"slots":-2,"small":7,"large":18446744073709551615,"on":true,"kind":"round","tint":{"r":1,"g":0,"b":0,"a":0.5019608},)"
      R"("widgets":[{"id":"😀\u000a\"ş","x":0.5,"size":{"x":3,"y":2}},{"id":"","x":1,"size":{"x":1,"y":5}}],"rows":[[1,2.5],[]]})");
  CHECK(Json::Read<std::vector<int>>("[1,2]") == std::vector{1, 2});
  CHECK(Json::Read<std::vector<std::string>>("[\"a\xFF\"]")->front() == "a\uFFFD");
  CHECK_FALSE(Json::Read<Layout>(""));
  for (auto broken : {"{", "{\"slots\":}", "nonsense", "{} {}"}) CHECK_THROWS_AS(Json::Read<Layout>(broken), JsonError);
  // Nesting this deep must end in an error before the stack runs out.
  CHECK_THROWS_AS(Json::Read<Layout>(std::string(100000, '[')), JsonError);
}
