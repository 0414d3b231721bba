/*
 * Works out which races a character may take from its nation, race and job, where the job comes
 * from the last two digits of the class id. The numbers of faces and hairs come from the race
 * table, or are fixed ones when it has no row.
 */
#include "model/units/change_rules.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/character_rows.h"
#include "engine/base/format.h"
#include "kit/code_text.h"

namespace ChangeRules {
namespace {

enum Race : uint8_t { ArchTorvak = 1, Torvak, Wrinkle, Puri, Barbarian = 11, Man, Woman };
enum Job { Warrior = 1, Rogue, Mage, Priest };

constexpr CodeText kRaceNames[] = {
    {ArchTorvak, "Arch Torvak"}, {Torvak, "Torvak"},    {Wrinkle, "Wrinkle"},      {Puri, "Puri"},
    {Barbarian, "Barbarian"},    {Man, "Va Revad Man"}, {Woman, "Va Revad Woman"},
};

Races RacesOfFirstNation(int job) {
  switch (job) {
    case Warrior: return {ArchTorvak, Torvak};
    case Rogue: return {Torvak};
    case Mage: return {Wrinkle, Puri};
    case Priest: return {Torvak, Puri};
    default: return {};
  }
}

Races RacesOfSecondNation(int job) {
  if (job == Warrior) return {Barbarian, Man, Woman};
  return job >= Rogue && job <= Priest ? Races{Man, Woman} : Races{};
}

const TABLE_RACE_INFORMATION* RowOf(uint8_t race) {
  // Null without a database as well as without a row, so callers need only one check.
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  return db ? db->m_RaceInformationArray.Find(race) : nullptr;
}

}  // namespace

std::string RaceName(uint8_t race) { return std::string(TextFor(kRaceNames, race, fmt::format("Race {}", race))); }

int JobType(uint16_t classId) {
  const int job = classId % 100;
  // Class 105 gives (5 - 3) / 2 = 1, a warrior; class 112 gives (12 - 3) / 2 = 4, a priest.
  if (job >= 5 && job <= 12) return (job - 3) / 2;  // a novice and a master of each
  return job >= 13 && job <= 15 ? 13 : job;
}

Races GenderRaces(uint8_t race, uint16_t classId) {
  const int job = JobType(classId);
  switch (race) {
    case Torvak: return job == Priest ? Races{Puri} : Races{};
    case Wrinkle: return job == Mage ? Races{Puri} : Races{};
    case Puri: return job == Mage ? Races{Wrinkle} : job == Priest ? Races{Torvak} : Races{};
    case Barbarian: return job == Warrior ? Races{Man, Woman} : Races{};
    // Man and Woman may change into each other with any job; Barbarian is added for a warrior
    // only.
    case Man: return job == Warrior ? Races{Barbarian, Woman} : Races{Woman};
    case Woman: return job == Warrior ? Races{Barbarian, Man} : Races{Man};
    default: return {};
  }
}

Races RacesFor(uint8_t nation, uint16_t classId, uint8_t serverRace) {
  // With nation 0 the server's race decides: 1 to 10 picks the first nation's list, anything else
  // the second's.
  const bool first = nation == 1 || (nation == 0 && serverRace >= 1 && serverRace < Barbarian);
  Races races = first ? RacesOfFirstNation(JobType(classId)) : RacesOfSecondNation(JobType(classId));
  // Goes in front, and only when it is missing, so no race is listed twice.
  if (serverRace != 0 && std::ranges::count(races, serverRace) == 0) races.insert(races.begin(), serverRace);
  return races;
}

int FaceCount(uint8_t race) {
  constexpr int kWithoutTable = 4;
  return RowOf(race) ? std::max<int>(RowOf(race)->iFaceCount, 1) : kWithoutTable;
}

int HairCount(uint8_t race) {
  constexpr int kWithoutTable = 5;
  return RowOf(race) ? std::max<int>(RowOf(race)->iHairCount, 1) : kWithoutTable;
}

}  // namespace ChangeRules
