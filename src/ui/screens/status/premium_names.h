#pragma once

// What players read about paid memberships.
namespace QelPremiumNames {

std::string_view ForType(uint8_t type);           // empty without one
std::string FormatRemainingHours(int16_t hours);  // empty when none are left

}  // namespace QelPremiumNames
