/*
 * Checks the premium names and the remaining time: negative hours give no text, and from 24 on
 * days are split off, so 49 reads as 2 days and 1 hour.
 */
#include "ui/screens/status/premium_names.h"

#include <doctest/doctest.h>

TEST_CASE("premium names and times") {
  using namespace QelPremiumNames;
  CHECK((ForType(0) == "" && ForType(5) == "Gold Premium" && ForType(6) == "Premium" && ForType(200) == "Premium"));
  CHECK((FormatRemainingHours(-1) == "" && FormatRemainingHours(23) == "Premium  ·  23 hour(s) remaining"));
  CHECK(FormatRemainingHours(24) == "Premium  ·  1 day(s) remaining");
  CHECK(FormatRemainingHours(49) == "Premium  ·  2 day(s) 1 hour(s) remaining");
}
