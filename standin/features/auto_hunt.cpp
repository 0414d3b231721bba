// The automatic hunt: its hours, its switch and its options. The client does the hunting.
#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/zone_rows.h"
#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_database.h"
#include "net/records/genie_wire.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

// Keeps for each hero a clock of hunting seconds and a block of options, both in its Hunter state,
// and answers the client's requests about them. The first arrival fills the clock, spirits add to
// it and CountDown drains it each tick. SetTime turns the seconds into hero.GenieHours, the number
// that OnStart checks and that Tell puts into its messages, so the clock has to be set before the
// player is told.
constexpr double kHour = 3600;
constexpr uint16_t kWelcomeHours = 12, kHoursOfASpirit = 2;
constexpr uint8_t kLowestLevel = 10;
constexpr uint32_t kSpirit = 810305000;
// Only the first has a number and the others count on from it: LowLevel is 236, WrongZone 237,
// NoSpirit 238. Putting a new one in between would shift the texts of those after it.
enum Refusal : int32_t { NoTime = 235, LowLevel, WrongZone, NoSpirit };  // their texts

// Attacks from the first tap on, so that nobody has to open the options before.
QelGenieWire FirstOptions() {
  QelGenieWire options;
  options.AttackMode = true;
  options.AttackType = 1;
  return options;
}

struct Hunter {
  std::optional<double> secondsLeft;  // none before its first visit
  QelGenieWire options = FirstOptions();
};

void Tell(World& world, const Hero& hero, QelGenieOpcode::Info what) {
  world.Tell(hero, QelPacket(Opcode::Zever, QelGenieOpcode::InfoRequest, what, hero.GenieHours));
}

void Refuse(World& world, const Hero& hero, Refusal why) {
  constexpr uint8_t kFromTables = 10, kNoValues = 0;
  world.Tell(hero, QelPacket(Opcode::Notice, kFromTables, why, kNoValues));
}

// True when the whole hours have changed.
bool SetTime(Hero& hero, double seconds) {
  // An overdrawn clock stays at zero, so time added later counts in full.
  hero.State<Hunter>().secondsLeft = seconds = std::max(seconds, 0.0);
  // Rounded up, so that 0 means that really nothing is left: 3601 seconds are 2 hours, 3600 and 1
  // second are both 1 hour. The cap comes before the cast, because converting a double that is too
  // large for uint16_t is undefined.
  const auto hours = uint16_t(std::min<double>(std::ceil(seconds / kHour), UINT16_MAX));
  return std::exchange(hero.GenieHours, hours) != hours;
}

// The checks run in this order and the first that fails names the reason, so a hero of level 5
// without hours hears about the hours. A zone that the table doesn't know forbids nothing.
void OnStart(World& world, Hero& hero, QelByteBuffer&) {
  const TABLE_ZONES* zone = QelGameDatabaseLoader::Db()->m_ZonesArray.Find(hero.zone);
  if (hero.GenieHours == 0) return Refuse(world, hero, NoTime);
  if (hero.Level < kLowestLevel) return Refuse(world, hero, LowLevel);
  if (zone && !zone->bUseGenie) return Refuse(world, hero, WrongZone);
  Tell(world, hero, QelGenieOpcode::Start);
  SetHunting(world, hero, true);
}

void OnStop(World& world, Hero& hero, QelByteBuffer&) {
  Tell(world, hero, QelGenieOpcode::Stop);
  SetHunting(world, hero, false);
}

// The spirit is taken first, and without one the clock stays as it was. The new hours add to the
// rest: 1800 seconds left become 9000, which shows as 3 hours.
void OnUseSpirit(World& world, Hero& hero, QelByteBuffer&) {
  if (!TakeFromBag(world, hero, kSpirit, 1)) return Refuse(world, hero, NoSpirit);
  SetTime(hero, hero.State<Hunter>().secondsLeft.value_or(0) + kHoursOfASpirit * kHour);
  Tell(world, hero, QelGenieOpcode::UseSpirit);
}

QelPacket OptionsOf(Hero& hero) {
  return QelPacket(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::LoadOptions,
                   hero.State<Hunter>().options);
}

// The block replaces the old one as a whole, and the client gets no answer.
void OnSave(Server&, Connection& client, QelByteBuffer& in) {
  HeroOf(client).State<Hunter>().options = in.Get<QelGenieWire>();
}

void OnLoad(Server& server, Connection& client, QelByteBuffer&) {
  client.Send(OptionsOf(HeroOf(client)), server.faults);
}

// The other nation numbers the same skills anew; another job has none of them.
void KeepSkillsOfJob(World& world, Hero& hero, uint16_t) {
  constexpr uint32_t kSkillsOfNation = 100'000;
  const auto keep = [&hero](uint32_t& skill) {
    // Ids from this bound on belong to no class and stay as they are.
    if (skill >= QelSkillDatabase::UsableItemSkillIdMin) return;
    // The last five digits survive and the nation's base replaces what stands before them. If the
    // base is 200, 105001 becomes 200 * 1000 + 5001 = 205001.
    const uint32_t own = QelSkillClassGate::NationBase(hero.ClassId) * 1000u + skill % kSkillsOfNation;
    // The job is judged by the old id, before it is overwritten; 0 empties the place.
    skill = QelSkillClassGate::SharesJob(skill, hero.ClassId) ? own : 0;
  };
  QelGenieWire& options = hero.State<Hunter>().options;
  std::ranges::for_each(options.AttackSkill, keep);
  std::ranges::for_each(options.RecoverySkill, keep);
  std::ranges::for_each(options.AssistSkill, keep);
  world.Tell(hero, OptionsOf(hero));
}

void Welcome(World& world, Hero& hero) {
  // Asks whether there is a clock, not whether it has time left: one that ran down to 0.0 still
  // counts, so the welcome hours come only once.
  if (hero.State<Hunter>().secondsLeft) return;
  SetTime(hero, kWelcomeHours * kHour);
  Tell(world, hero, QelGenieOpcode::RemainingTime);
}

// While nobody hunts, too: so does the client.
void CountDown(World& world) {
  for (Hero* hero : world.Heroes()) {
    const auto left = hero->State<Hunter>().secondsLeft;
    // SetTime runs here every tick, but the player hears of it only when the whole hours change.
    // At zero they no longer change, so the end is told and the hunt stopped once.
    if (!left || !SetTime(*hero, *left - World::kTickSeconds)) continue;
    Tell(world, *hero, QelGenieOpcode::RemainingTime);
    if (hero->GenieHours == 0) SetHunting(world, *hero, false);
  }
}

// Only the hunt ends; the clock and the options stay in the Hunter state.
void Forget(World&, Hero& hero) { hero.hunts = false; }

// ---- Commands

void Hours(World& world, Hero& hero, Words words) {
  SetTime(hero, Number<double>(words[1]) * kHour);
  Tell(world, hero, QelGenieOpcode::RemainingTime);
}

void WarriorsOptions(World& world, Hero& hero, Words) {
  constexpr uint32_t kCleave = 1, kWarShout = 2, kStoneSkin = 3, kHamstring = 4;
  constexpr uint32_t kHpPotion = 140010000, kMpPotion = 140020000;
  // Class 105 gives 105000, so its skills here are 105001 to 105004.
  const uint32_t ofClass = hero.ClassId * 1000u;
  // Cleared first, so whatever isn't set below falls back to the defaults of the record, not to
  // FirstOptions.
  QelGenieWire& options = hero.State<Hunter>().options = {};
  options.AttackMode = options.AssistMode = true;
  options.AttackType = 1;
  options.AttackRange = 2;
  options.ActivityRange = 15;
  options.AttackSkill = {ofClass + kCleave, ofClass + kHamstring};
  options.AssistSkill = {ofClass + kWarShout, ofClass + kStoneSkin};
  // Goes place by place with VitalSkill below: the middle one is off and has no potion.
  options.VitalMode = {true, false, true};
  options.VitalSkill = {kHpPotion, 0, kMpPotion};
  world.Tell(hero, OptionsOf(hero));
}

const FeatureRegistration kAutoHunt({
    .routes =
        {
            {Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::UseSpirit, OnUseSpirit},
            {Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::LoadOptions, OnLoad},
            {Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::SaveOptions, OnSave},
            {Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::Start, OnStart},
            {Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::Stop, OnStop},
        },
    .commands =
        {
            {"hunt-hours", "N", "of automatic hunting that it has from now on", Hours},
            {"hunt-as-warrior", "", "its saved options become a warrior's skills and potions", WarriorsOptions},
        },
    .tick = CountDown,
    .arrived = Welcome,
    .left = Forget,
    .reclassed = KeepSkillsOfJob,
});

}  // namespace
