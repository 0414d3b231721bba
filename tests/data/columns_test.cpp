/*
 * Reads JSON tables row by row through Columns into fields of many kinds, and checks number
 * parsing from plain text. The values of a row are joined into one string, so a single comparison
 * shows each conversion.
 */
#include "data/columns.h"

#include <doctest/doctest.h>

#include "data/table_text.h"

TEST_CASE("Columns fill fields of every kind, and give nothing for a value of another kind") {
  std::string text = R"([
    {"u":-1,"i":3000000000,"byte":258,"f":0.1,"big":5000000000.9,"s":"x","flag":2,"truth":true,"n1":1,"n2":2,"t1":"a","t2":"b"},
    {"u":"7","i":null,"s":7,"flag":true,"truth":1,"t2":"c"}])";
  CustomJSONFile file(text, "T");
  Columns c(file);
  std::string rows;
  while (c.NextRow()) {
    // The fields start with values that no result below has, or with true, so a column that is
    // missing or of the wrong kind must visibly reset its field.
    uint32_t u = 9;
    int32_t i = 9;
    uint8_t byte = 9;
    double f = 9, d = 9;
    uint64_t big = 9;
    std::string s = "old";
    bool flag = true, truth = true;
    std::array<int16_t, 2> named{}, series{};
    std::array<std::string, 3> texts;
    c.U("u", u);
    // The second row's i is null and still ends as 0, not 9: Has counts a null as present.
    if (c.Has("i")) c.I("i", i);
    c.U("byte", byte);
    c.F("f", f);
    c.D("f", d);
    c.D("big", big);
    c.S("s", s);
    c.Flag("flag", flag);
    c.Bool("truth", truth);
    // Filled in the order of the names given, hence 21. Series counts from 1 instead and gives 12.
    c.I({"n2", "n1"}, named);
    c.Series("n", series);
    c.Series("t", texts);
    rows += fmt::format("{} {} {} {} {} {} '{}' {} {} ", u, i, byte, f == 0.1f, d == 0.1, big, s, flag, truth);
    rows += fmt::format("{}{} {}{} {}{}{} {}\n", named[0], named[1], series[0], series[1], texts[0], texts[1], texts[2],
                        c["t" + std::to_string(2)].GetString());
  }
  // Numbers that don't fit: -1 wraps to 4294967295, 3000000000 becomes the lowest int, and 258
  // keeps its low byte, 2. In the second row Flag refuses true and Bool refuses 1, so both end
  // false.
  CHECK(rows ==
        "4294967295 -2147483648 2 true true 5000000000 'x' true true 21 12 ab b\n"
        "0 0 0 false false 0 '' false false 00 00 c c\n");
}

TEST_CASE("Columns that only some rows are asked for stay with their fields") {
  std::string text = R"([{"a":1,"b":2,"c":3},{"a":4,"b":5,"c":6},{"c":9,"a":7,"b":8}])";
  CustomJSONFile file(text, "T");
  Columns c(file);
  std::string rows;
  for (int row = 0; c.NextRow(); ++row) {
    int a = 0, b = 0, last = 0;
    c.I("a", a);
    // Only the second row asks for b, and the third has its keys in another order. A lookup that
    // trusted the place of the last row's column would mix up a, b and c.
    if (row == 1) c.I("b", b);
    c.I("c", last);
    rows += fmt::format("{}{}{} ", a, b, last);
  }
  CHECK(rows == "103 456 709 ");
}

TEST_CASE("Numbers at the start of a text") {
  CHECK(TableText::atoi("  42abc") == 42);
  CHECK(TableText::atoi("-7") == -7);
  CHECK(TableText::atoi("+") == 0);
  CHECK(TableText::atoi("x1") == 0);
  CHECK(TableText::atoi("2147483647") == 2147483647);
  // Overflow gives INT32_MIN whatever the sign.
  CHECK(TableText::atoi("99999999999") == INT32_MIN);
  CHECK(TableText::atoi("-99999999999") == INT32_MIN);
  CHECK(TableText::ParseUnsignedPrefix("123;x") == 123);
  // UINT32_MAX stands for both overflow and no number. A leading space, which atoi skips, already
  // counts as no number.
  CHECK(TableText::ParseUnsignedPrefix("4294967296") == UINT32_MAX);
  CHECK(TableText::ParseUnsignedPrefix(" 5") == UINT32_MAX);
  CHECK(TableText::ParseUnsignedPrefix("") == UINT32_MAX);
}
