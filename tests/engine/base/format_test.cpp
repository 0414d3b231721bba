/*
 * Checks how single values are written by a format text and how patterns with numbered places are
 * filled. ToText handles one value, optionally with a culture's signs and date order; Fill and
 * Format put several into a pattern, with the same formats after the colon.
 */
#include "engine/base/format.h"

#include <doctest/doctest.h>

using namespace engine;

TEST_CASE("One value by its format") {
  struct Row {
    Arg value;
    std::string format, expected;
  };
  // Halves round away from zero, and by the decimal digits: 2.675 gives 2.68 although its binary
  // value lies slightly below. Rounding may carry, as from 99.96 to 100.0, and -0.04 loses its
  // minus with its last digit. Hexadecimal follows the width of the type, so -1 is FF in 8 bits
  // and FFFFFFFF in 32. The sign doesn't count towards the digits of D2. The smallest 64-bit
  // number has no positive counterpart, so it can't simply be negated first.
  for (const auto& [value, format, expected] :
       std::initializer_list<Row>{{1234567, "N0", "1,234,567"},
                                  {-1234, "N0", "-1,234"},
                                  {999, "N0", "999"},
                                  {1234.5, "N2", "1,234.50"},
                                  {7, "00", "07"},
                                  {7, "D4", "0007"},
                                  {-7, "D2", "-07"},
                                  {0x1F, "X2", "1F"},
                                  {std::int8_t(-1), "X2", "FF"},
                                  {-1, "X2", "FFFFFFFF"},
                                  {0.125, "0.00", "0.13"},
                                  {2.675, "F2", "2.68"},
                                  {0.5, "F0", "1"},
                                  {-0.04, "0.0", "0.0"},
                                  {99.96f, "F1", "100.0"},
                                  {0.05, "0.#", "0.1"},
                                  {3.0, "0.#", "3"},
                                  {3.14159, "0.###", "3.142"},
                                  {12, "0.0", "12.0"},
                                  {0, "0", "0"},
                                  {0.1f, "", "0.1"},
                                  {1e-7, "F3", "0.000"},
                                  {1e21, "F0", "1" + std::string(21, '0')},
                                  {true, "", "True"},
                                  {std::numeric_limits<std::int64_t>::min(), "N0", "-9,223,372,036,854,775,808"},
                                  {std::nan(""), "0.0", "NaN"},
                                  {"text", "N0", "text"},
                                  {DateTime{2024, 3, 9, 7, 5, 1}, "yyyy-MM-dd HH:mm", "2024-03-09 07:05"},
                                  {DateTime{2024, 3, 9, 7, 5, 1}, "g", "03/09/2024 07:05"}}) {
    CAPTURE(format);
    CHECK(ToText(value, format) == expected);
  }
  const Culture turkish{'.', ',', "d.MM.yyyy"};
  // The culture's first sign groups the thousands, its second one starts the decimals.
  CHECK(ToText(1234.5, "N1", turkish) == "1.234,5");
  CHECK(ToText(DateTime{2024, 3, 9, 7, 5}, "g", turkish) == "9.03.2024 07:05");
}

TEST_CASE("Patterns: filled completely or not at all") {
  // Doubled braces stand for one brace, so {{{2}}} is the third value in braces. An empty Arg
  // leaves nothing behind.
  CHECK(Fill("{1:00}:{0} {{{2}}} {3}", 5, 7, "x", Arg()) == "07:5 {x} ");
  const Arg args[] = {"a", 1};
  CHECK(Format("{0}{1}{0}", args) == "a1a");
  // There are two arguments, so {2} is out of range. One bad place spoils the whole pattern, and
  // no partly filled text comes back.
  for (std::string_view bad : {"{2}", "{", "}", "{0", "{}", "{a}", "{-1}", "{1:Q}", "{1:0.0.0}", "{1:F0000}", "{0}}"}) {
    CAPTURE(std::string(bad));
    CHECK(!Format(bad, args));
  }
}
