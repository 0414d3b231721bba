/*
 * Checks the text helpers: comparing without case, cutting by length, repairing broken UTF-8 and
 * reading numbers. Strings are UTF-8 throughout, but lengths are counted in 16-bit units, while
 * positions found are in bytes.
 */
#include "engine/base/text.h"

#include <doctest/doctest.h>

using namespace engine;

TEST_CASE("Ignoring case follows the characters, not the device's language") {
  struct Row {
    std::string a, b;
    bool equal;
  };
  // I, i and ı count as one letter, İ as another. Ÿ and ÿ are a pair although their codes lie far
  // apart, while ÷ and × differ by the usual 32 of a letter pair and are none.
  for (const auto& [a, b, equal] : std::initializer_list<Row>{{"KIRMIZI", "kırmızı", true},
                                                              {"kirmizi", "kırmızı", true},
                                                              {"İzmir", "izmir", false},
                                                              {"İzmır", "İZMIR", true},
                                                              {"ŞÇĞÜÖŸŽ", "şçğüöÿž", true},
                                                              {"a÷", "a×", false},
                                                              {"ab", "abc", false}}) {
    CAPTURE(a);
    CHECK(EqualFold(a, b) == equal);
    // A map finds a key by its hash first, so key and hash have to agree with EqualFold.
    CHECK((FoldKey(a) == FoldKey(b)) == equal);
    CHECK((FoldHash()(a) == FoldHash()(b)) == equal);
  }
  // Unlike the comparison, Lower does turn İ into i.
  CHECK(Lower("IİŞ") == "iiş");
  CHECK(ContainsFold("Büyük Demırcı", "DEMIRCI"));
  // ı and ğ take two bytes each and the hyphen one, so "End" starts at byte 5.
  CHECK(FindFold("ığ-End", "end") == 5);
  CHECK(EndsFold("model.GLB", ".glb"));
  CHECK(!BeginsFold("a", "ab"));
  CHECK(CompareFold("apple", "Banana") < 0);
  FoldMap<int> map{{"Kılıç", 1}};
  CHECK(map.contains(std::string_view("KILIÇ")));
}

TEST_CASE("Lengths and cuts count 16-bit units and keep characters whole") {
  CHECK(Units("aş😀") == 4);
  // The emoji takes two units, and the third one would split it, so it is left out whole.
  CHECK(Left("aş😀b", 3) == "aş");
  CHECK(Left("aş😀b", 4) == "aş😀");
  CHECK(Left("ab", 9) == "ab");
}

TEST_CASE("Broken text is repaired, halves are joined") {
  // The literal is split because the b would otherwise be read as a hex digit. A character that
  // breaks off gives one mark, not one per byte.
  CHECK(Repaired("a\xFF"
                 "b\xE2\x82") == "a\uFFFDb\uFFFD");
  CHECK(Repaired("çok \uFFFD iyi") == "çok \uFFFD iyi");
  std::string text;
  // The first two halves form the emoji; the second DE00 and the last D83D have no partner and
  // become marks.
  for (char16_t unit : {0xD83D, 0xDE00, 0xDE00, 0x131, 0xD83D}) AppendUnit(text, unit);
  CHECK(Repaired(text) == "😀\uFFFDı\uFFFD");
}

TEST_CASE("Numbers are read whole or not at all") {
  CHECK(Parse<int>("\u00A0 +7 ") == 7);
  CHECK(Parse<int>("-2147483648") == std::numeric_limits<int>::min());
  CHECK(Parse<double>(" -1.5e3") == -1500);
  // 2147483648 is one more than an int can hold.
  for (std::string bad : {"", " ", "7a", "2147483648", "+-5", "1 2", "0x10"}) {
    CAPTURE(bad);
    CHECK(!Parse<int>(bad));
  }
  CHECK(!Parse<unsigned>("-1"));
  CHECK(!Parse<float>("nan"));
  CHECK(!Parse<float>("1e99"));
  CHECK(ParseHex("ff00AAff") == 0xFF00AAFFu);
  CHECK(RoundEven(2.5) == 2);
  CHECK(ToInt(-3.9) == -3);
  // Whatever doesn't fit, NaN included, gives the smallest int.
  CHECK(ToInt(3e9) == std::numeric_limits<int>::min());
  CHECK(ToInt(std::nan("")) == std::numeric_limits<int>::min());
}

TEST_CASE("Pieces") {
  CHECK(Trim("\u3000 a b\t\u2003") == "a b");
  CHECK(TrimEnd("http://x//", "/") == "http://x");
  CHECK(Blank(" \u00A0"));
  CHECK(Split("a,,b", ",") == std::vector<std::string>{"a", "", "b"});
  // What was put in is not searched again, or the X in "yX" would be replaced without end.
  CHECK(Replace("aXXb", "X", "yX") == "ayXyXb");
}
