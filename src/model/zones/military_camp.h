// Crowded zones exist several times over. Each copy is a camp of its group.
//
//   QelMilitaryCamp::LabelForZone(6)     // "Vavuruda 3"
#pragma once

struct QelPlayerState;

namespace QelMilitaryCamp {

struct Group {
  std::string_view name;
  std::vector<int> zones;
  uint8_t QelPlayerState::*available;
};

const Group* TryGetGroup(int zone);                       // none for a zone without camps
std::string LabelForZone(int zone);                       // empty for such a zone
uint8_t AvailableCount(const QelPlayerState&, int zone);  // how many of the group's camps are open

}  // namespace QelMilitaryCamp
