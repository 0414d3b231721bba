/*
 * Checks which races a character may change to, by class and present race, and which ones a roster
 * shows.
 */
#include "model/units/change_rules.h"

#include <doctest/doctest.h>

using ChangeRules::Races;

TEST_CASE("a change of gender offers the races that have the same job") {
  // The present race is never among those offered, and an empty list means there is no choice.
  const struct {
    uint8_t race;
    uint16_t classId;
    Races offered;
  } cases[] = {
      {1, 105, {}},  {2, 107, {}},    {2, 112, {4}},       {3, 103, {4}},       {4, 110, {3}},   {4, 104, {2}},
      {11, 213, {}}, {12, 208, {13}}, {12, 206, {11, 13}}, {13, 201, {11, 12}}, {13, 215, {12}},
  };
  for (const auto& [race, classId, offered] : cases) CHECK(ChangeRules::GenderRaces(race, classId) == offered);
}

TEST_CASE("a roster offers the races of its nation, after one that only the server knows") {
  // Race 5 isn't one of the class's own, so it goes first. A known race such as 4 isn't repeated,
  // and 0 adds nothing.
  CHECK(ChangeRules::RacesFor(1, 101, 5) == Races{5, 1, 2});
  CHECK(ChangeRules::RacesFor(0, 109, 4) == Races{3, 4});
  CHECK(ChangeRules::RacesFor(0, 205, 0) == Races{11, 12, 13});
  CHECK(ChangeRules::RacesFor(2, 214, 14) == Races{14});
}
