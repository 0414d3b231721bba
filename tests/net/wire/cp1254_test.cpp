/*
 * Converts text between wire bytes and UTF-8 in both directions, and repairs table texts that were
 * decoded wrongly before. Decoding is checked against a table of byte strings, encoding by single
 * examples and by a round trip over the byte values.
 */
#include "net/wire/cp1254.h"

#include <doctest/doctest.h>

using namespace std::string_view_literals;

TEST_CASE("text from the wire is Turkish or UTF-8, whichever it is") {
  struct Row {
    std::string_view bytes, text;
  };
  for (const auto& [bytes, text] : std::initializer_list<Row>{
           {"", ""},
           {"plain\0text"sv, "plain\0text"sv},
           {"\xC3\xA7", "ç"},
           {"\xE7", "ç"},
           {"\xF0", "ğ"},
           {"\x81", "\uFFFD"},
           {"\xC3(", "Ã("},               // no UTF-8, and nothing to repair
           {"\xC3\x83\xC2\xA7", "ç"},     // encoded twice
           {"\xED\xA0\x80!", "\uFFFD!"},  // half a pair
           {"\xE0\x80\x80", "\uFFFD"},    // longer than need be
           {"\xF0\x9F\x98\x80", "\U0001F600"},
           {"\xC5", "Å"},  // cut short
       }) {
    CHECK(QelCp1254::DecodeWire(bytes) == text);
  }
}

TEST_CASE("text for the wire has one byte for each character") {
  CHECK(QelCp1254::Encode("İğıŞş€") == "\xDD\xF0\xFD\xDE\xFE\x80");
  // Characters the code page lacks become one question mark each, however many UTF-8 bytes they
  // had.
  CHECK(QelCp1254::Encode("a中\U0001F600ñ") == "a??\xF1");
  std::string all;
  for (int i = 0; i < 256; ++i) all += static_cast<char>(i);
  // These seven values have no character in the code page, so they couldn't survive the round
  // trip.
  for (int free : {0x81, 0x8D, 0x8E, 0x8F, 0x90, 0x9D, 0x9E}) all[free] = 'x';
  CHECK(QelCp1254::Encode(QelCp1254::Decode(all)) == all);
}

TEST_CASE("texts of the tables lose their damage") {
  // The two UTF-8 bytes of ı, C4 B1, had become two characters here.
  CHECK(QelCp1254::FixDatabaseText("K\u00C4\u00B1l\u00C4\u00B1\u00C3\u00A7") == "Kılıç");
  CHECK(QelCp1254::FixDatabaseText("K\uFFFDl\uFFFD") == "Kılı");
  CHECK(QelCp1254::FixDatabaseText("Ärger") == "Ärger");
}
