/*
 * Turns a premium's type and its remaining hours into the words shown to players.
 */
#include "ui/screens/status/premium_names.h"

#include "kit/code_text.h"

std::string_view QelPremiumNames::ForType(uint8_t type) {
  static constexpr CodeText kNames[] = {
      {1, "Normal Premium"}, {2, "Clan Premium"},     {3, "Bronze Premium"},  {4, "Silver Premium"},
      {5, "Gold Premium"},   {7, "Platinum Premium"}, {8, "Royal Premium"},   {10, "DC Premium"},
      {11, "EXP Premium"},   {12, "War Premium"},     {13, "Switch Premium"},
  };
  // Zero is caught first, or it would be looked up like a type that the table lacks, such as 6 or
  // 9.
  return type == 0 ? "" : TextFor(kNames, type, "Premium");
}

std::string QelPremiumNames::FormatRemainingHours(int16_t hours) {
  // 50 hours read as 2 days 2 hours, 48 as 2 days and 5 as hours alone.
  if (hours < 1) return "";
  const int days = hours / 24, rest = hours % 24;
  if (days == 0) return fmt::format("Premium  ·  {} hour(s) remaining", rest);
  if (rest == 0) return fmt::format("Premium  ·  {} day(s) remaining", days);
  return fmt::format("Premium  ·  {} day(s) {} hour(s) remaining", days, rest);
}
