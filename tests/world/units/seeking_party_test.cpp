/*
 * Pins the level range that a party search announces for a given level.
 */
#include "world/units/seeking_party.h"

#include <doctest/doctest.h>

TEST_CASE("which levels a party is sought for") {
  // The range is eight levels each way, cut off at 0 and 83: level 80 gives 72 to 83, not 88.
  const std::pair<int, std::string> cases[] = {{5, "0 ~ 13"}, {40, "32 ~ 48"}, {80, "72 ~ 83"}};
  for (const auto& [level, levels] : cases)
    CHECK(QelSeekingParty::FormatInfo(level) == "Seeking Party : Level " + levels);
}
