/*
 * Checks the short texts that the clan page and the character book make from plain numbers,
 * without building either screen.
 */
#include <doctest/doctest.h>

#include "ui/screens/social/tovriks_page_screen.h"
#include "ui/screens/status/book/book_character_page.h"

TEST_CASE("the clan page names a class by its family, and an unknown one by its number") {
  // The last two digits choose the family: 1 to 4 are the basic classes, and pairs follow from 5,
  // so 106 is a Warrior and 208 a Rogue. Numbers outside come back as digits.
  const std::pair<uint16_t, std::string> cases[] = {
      {1, "Warrior"},  {3, "Mage"}, {104, "Priest"}, {106, "Warrior"}, {208, "Rogue"}, {109, "Mage"},
      {212, "Priest"}, {0, "0"},    {5, "5"},        {100, "100"},     {113, "113"},   {301, "301"},
  };
  for (const auto& [classId, label] : cases) CHECK(QelTovriksPageScreen::ClassLabel(classId) == label);
}

TEST_CASE("the book shows what items add to a stat, and no name for an unknown race") {
  CHECK(BookCharacterPage::StatText(60, 0) == "60");
  CHECK(BookCharacterPage::StatText(60, 12) == "60 (+12)");
  CHECK(BookCharacterPage::RaceName(12) == "Va Revad Male");
  CHECK(BookCharacterPage::RaceName(7) == "-");
}
