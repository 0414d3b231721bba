// Which races and looks a character may choose when it changes its gender, nation or job.
//
//   for (const uint8_t race : ChangeRules::GenderRaces(player.Race, player.ClassId)) Offer(ChangeRules::RaceName(race));
#pragma once

namespace ChangeRules {

using Races = std::vector<uint8_t>;

std::string RaceName(uint8_t race);
int JobType(uint16_t classId);  // 1 warrior, 2 rogue, 3 mage, 4 priest

Races GenderRaces(uint8_t race, uint16_t classId);
Races RacesFor(uint8_t nation, uint16_t classId, uint8_t serverRace);  // the server's own choice is always among them

// At least 1.
int FaceCount(uint8_t race);
int HairCount(uint8_t race);

}  // namespace ChangeRules
