/*
 * Holds the choices for a new character and keeps them consistent while they change. Choosing a
 * race also chooses its first class, and choosing a class loads its starting stats and bonus
 * points, so each step resets what depends on it. Points then move between the bonus and the stats
 * one at a time. Objection has to be asked before Request, which packs the values without checking
 * them. Races and descriptions come from the tables here, starting stats from QelNewCharStats, and
 * the number of faces and hairs from the game database.
 */
#include "ui/screens/login/character_draft.h"

#include <numeric>

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/character_rows.h"
#include "engine/base/format.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "net/session/new_char_stats.h"

namespace {

using enum CharacterDraft::Job;
using Description = CharacterDraft::Description;

// Inclusive: a name of 21 units passes, one of 22 doesn't.
constexpr int kLongestName = 21;

// The first race is the one a new draft starts with, and the first of a race's jobs is its
// default, so neither list may be empty. Drafts and button handlers keep pointers to these
// entries, which therefore have to stay in place. The ids have to be below 11, as Objection tells
// the nations apart by that.
const CharacterDraft::Race kRizadRaces[] = {
    {.id = 1,
     .button = "btn_race_ka_at",
     .label = "Arch Torvak",
     .jobs = {Warrior},
     .description = {3211, "Arch Torvak is a physically strong race who are fit to become a warrior."}},
    {.id = 2,
     .button = "btn_race_ka_tu",
     .label = "Torvak",
     .jobs = {Rogue, Priest},
     .description = {3216,
                     "Torvaks have balanced Strength and Intelligence which makes them fit for any kind of job."}},
    {.id = 3,
     .button = "btn_race_ka_wt",
     .label = "Wrinkle Torvak",
     .jobs = {Mage},
     .description = {3218, "Wrinkle Torvaks have strong mental powers. Wrinkle Torvaks can only become a Magician."}},
    {.id = 4,
     .button = "btn_race_ka_pt",
     .label = "Puri Torvak",
     .jobs = {Mage, Priest},
     .description = {3214,
                     "Puri Torvak is a female Kavarian character possessing magic or cursing magic skills of purified "
                     "mental energy. She can transform into either magician or priest."}},
};

// Ids from 11 up mark the races of this nation for Objection.
const CharacterDraft::Race kVarevadRaces[] = {
    {.id = 11,
     .button = "btn_race_el_ba",
     .label = "Barbarian",
     .jobs = {Warrior},
     .description = {3203,
                     "Barbarians are warriors with strong physiques from the north. They can only become a warrior."}},
    {.id = 12,
     .button = "btn_race_el_rm",
     .label = "Va Revadian Male",
     .jobs = {Warrior, Rogue, Mage, Priest},
     .description =
         {3206, "Va Revadian males have balanced Strength and Intelligence which makes them fit for any kind of job."}},
    {.id = 13,
     .button = "btn_race_el_rf",
     .label = "Va Revadian Female",
     .jobs = {Warrior, Rogue, Mage, Priest},
     .description = {3204, "Va Revadian female characters possess strong Magic Power and high Intelligence."}},
};

// Indexed by Job, like the table below it, so the rows have to follow the order of the enum.
constexpr Description kRizadJobs[kJobs] = {
    {3217,
     "Warriors can become a Berserker that uses variety of weapons to inflict critical damage, or they can become a "
     "Guardian with high defense ability to protect ally's magicians and priests."},
    {3215,
     "Rogues can become an Assassin to sneak up to the enemy and inflict a critical damage, or they can become a "
     "Hunter that can attack enemies from far away with bows and spears."},
    {3212,
     "Magicians can become a Sorcerer which uses 4 basic elements to perform attack magic or they can become a "
     "Necromancer, the master of the dead."},
    {3213, "Priests can become a Shaman that heals its ally or become a Dark Priest that can use cursing skills."},
};

constexpr Description kVarevadJobs[kJobs] = {
    {3209,
     "Warriors can become a Blade that uses variety of weapons to inflict critical damage, or they can become a "
     "Protector with high defense ability to protect ally's magicians and priests."},
    {3208,
     "Rogues can become an Assassin to sneak up to the enemy and inflict a critical damage, or they can become a "
     "Ranger that can attack enemies from far away with bows and spears."},
    {3205,
     "Magicians can become a Mage which uses 4 basic elements to perform attack magic or they can become an "
     "Enchanter, the master of mind control."},
    {3207,
     "Priests can become a Cleric to heal friends or become a Druid to cast a curse on the enemy or increase ally's "
     "stats."},
};

// The defaults hold when the database isn't loaded or has no row for the race.
struct StyleCounts {
  int faces = 4;
  int hairs = 3;
};

StyleCounts StylesOf(uint8_t race) {
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  const TABLE_RACE_INFORMATION* row = db ? db->m_RaceInformationArray.Find(race) : nullptr;
  return row ? StyleCounts{row->iFaceCount, row->iHairCount} : StyleCounts{};
}

// Goes round at both ends: with 3 styles, -1 gives 2 and 3 gives 0. Any negative index gives the
// last one, which is enough for steps of one. Without styles it is 0.
int Wrapped(int index, int count) {
  if (count < 1) return 0;
  return index < 0 ? count - 1 : index % count;
}

bool StepStyle(int& index, int delta, int count) {
  // With a single style a step would lead back to it, so the caller is told that nothing changed.
  if (count < 2) return false;
  index = Wrapped(index + delta, count);
  return true;
}

}  // namespace

std::span<const CharacterDraft::Race> CharacterDraft::RacesOf(int nation) {
  // Any nation other than 1 gets the second table, so the result is never empty.
  if (nation == 1) return kRizadRaces;
  return kVarevadRaces;
}

CharacterDraft::CharacterDraft(int nation) : _nation(nation) { SelectRace(RacesOf(nation).front()); }

void CharacterDraft::SelectRace(const Race& race) {
  // Set before SelectJob, which looks up the allowed classes and the stats through it.
  _race = &race;
  SelectJob(race.jobs.front());
  const StyleCounts styles = StylesOf(race.id);
  // Face and hair are kept if the new race has them too, else they are wrapped into its range:
  // face 3 becomes 1 for a race with two faces.
  _face = Wrapped(_face, styles.faces);
  _hair = Wrapped(_hair, styles.hairs);
}

bool CharacterDraft::SelectJob(Job job) {
  if (!Allows(job)) return false;
  // Has to precede the lookup, because ClassId is worked out from it. The base stats are
  // remembered as the floor for AdjustStat, and the fresh bonus gives back all points spent
  // before.
  _job = job;
  const QelNewCharStats::Row row = QelNewCharStats::Get(_race->id, ClassId());
  _stats = _baseStats = {row.Str, row.Sta, row.Dex, row.Int, row.Cha};
  _bonus = row.Bonus;
  return true;
}

void CharacterDraft::AdjustStat(size_t stat, int delta) {
  // Only the sign of delta counts; a step is one point. The index isn't checked and has to be
  // below kStats.
  const bool raise = delta > 0;
  // Neither the bonus falls below zero nor a stat below its base. With a base of 60 and 10 points
  // left, a raise gives 61 and 9, lowering gives 60 and 10 again, and lowering once more does
  // nothing. The sum of stats and bonus stays the same.
  if (raise ? _bonus < 1 : _stats[stat] <= _baseStats[stat]) return;
  _stats[stat] += raise ? 1 : -1;
  _bonus -= raise ? 1 : -1;
}

bool CharacterDraft::StepFace(int delta) { return StepStyle(_face, delta, StylesOf(_race->id).faces); }

bool CharacterDraft::StepHair(int delta) { return StepStyle(_hair, delta, StylesOf(_race->id).hairs); }

bool CharacterDraft::Allows(Job job) const { return std::ranges::count(_race->jobs, job) > 0; }

// Relies on the order of Job: a mage is 103 for nation 1, a priest 204 for the other.
uint16_t CharacterDraft::ClassId() const { return uint16_t((_nation == 1 ? 101 : 201) + _job); }

std::string_view CharacterDraft::AvatarId() const { return QelNewCharStats::ResolveAvatarId(_race->id, ClassId()); }

Description CharacterDraft::JobDescription() const { return _nation == 1 ? kRizadJobs[_job] : kVarevadJobs[_job]; }

std::string CharacterDraft::Objection(std::string_view name) const {
  // The first objection found is the one returned, so the player hears of the name before the
  // points.
  if (Blank(name) || Units(name) > kLongestName) return "Enter a valid character name.";
  if (_bonus != 0) return fmt::format("Spend remaining bonus points ({}).", _bonus);
  const int total = std::accumulate(_stats.begin(), _stats.end(), 0);
  // With no bonus left this can still fail, namely if the starting row's stats and bonus don't add
  // up to the budget.
  if (total != QelNewCharStats::TotalBudget)
    return fmt::format("Stats must total {} (now {}).", QelNewCharStats::TotalBudget, total);
  // SelectRace takes any race, whatever the nation, so a mismatch is caught here: race 11 in a
  // draft for nation 1 is refused. The class needs no test, since SelectJob accepts allowed ones
  // only.
  if ((_race->id < 11) != (_nation == 1)) return "Invalid race/class combination.";
  return "";
}

QelNewCharRequest CharacterDraft::Request(int slot, std::string_view name) const {
  // The casts cut off anything above 255 without a word. The stats are taken by position, in the
  // order in which SelectJob filled them.
  return {.SlotIndex = uint8_t(slot),
          .Name = std::string(name),
          .Race = _race->id,
          .ClassId = ClassId(),
          .Face = uint8_t(_face),
          .Hair = uint8_t(_hair),
          .Str = uint8_t(_stats[0]),
          .Sta = uint8_t(_stats[1]),
          .Dex = uint8_t(_stats[2]),
          .Int = uint8_t(_stats[3]),
          .Cha = uint8_t(_stats[4])};
}
