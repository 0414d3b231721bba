/*
 * Finds the group of copies that a zone belongs to, and from it the label and the number of open
 * camps.
 */
#include "model/zones/military_camp.h"

#include "model/units/player_state.h"

const QelMilitaryCamp::Group* QelMilitaryCamp::TryGetGroup(int zone) {
  // Static, so the returned pointer stays valid. The order of the zones numbers the camps.
  static const Group kGroups[] = {
      {"Vavuruda", {1, 5, 6}, &QelPlayerState::RizadMilitary},
      {"Va Revad", {2, 7, 8}, &QelPlayerState::HumanMilitary},
      {"Voridi", {11, 13, 14}, &QelPlayerState::RizadVoridiMilitary},
      {"Voridi", {12, 15, 16}, &QelPlayerState::HumanVoridiMilitary},
      {"Rezaded", {21, 22, 23, 24, 25}, &QelPlayerState::RezadedMilitary},
  };
  for (const Group& group : kGroups)
    if (std::ranges::count(group.zones, zone)) return &group;
  return nullptr;
}

std::string QelMilitaryCamp::LabelForZone(int zone) {
  const Group* group = TryGetGroup(zone);
  if (!group) return "";
  // Zone 22 is at index 1 of its list, which gives "Rezaded 2".
  return fmt::format("{} {}", group->name, std::ranges::find(group->zones, zone) - group->zones.begin() + 1);
}

uint8_t QelMilitaryCamp::AvailableCount(const QelPlayerState& player, int zone) {
  const Group* group = TryGetGroup(zone);
  return group ? player.*group->available : 0;
}
