// A character's level, points and premium time.
#include <numeric>

#include "model/skills/skill_class_gate.h"
#include "net/records/own_character_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

enum PointResult : uint8_t { Spent = 1, NoSuchKind, NoneLeft, AtMost, MastersOnly = 6 };
enum : uint8_t { One = 1, All };
using Stats = decltype(Hero::Stat);

PointResult Raise(Hero& hero, const Stats& by) {
  constexpr int kMost = 255;
  const int sum = std::accumulate(by.begin(), by.end(), 0);
  if (std::ranges::min(by) < 0) return NoSuchKind;
  if (sum > hero.BonusPoints) return NoneLeft;
  for (size_t i = 0; i < by.size(); ++i)
    if (hero.Stat[i] + by[i] > kMost) return AtMost;
  std::ranges::transform(hero.Stat, by, hero.Stat.begin(), std::plus());
  std::ranges::transform(hero.spent, by, hero.spent.begin(), std::plus());
  hero.BonusPoints -= sum;
  return Spent;
}

QelPointChangePacket SpendStatPoints(Hero& hero, QelByteBuffer& in) {
  if (in.Get<uint8_t>() == All)
    return {.SetType = All, .Result = Raise(hero, in.Get<Stats>()), .HasAll = true, .AllStats = hero.Stat};
  const auto stat = in.Get<uint8_t>();
  Stats by{};
  if (stat >= by.size()) return {One, NoSuchKind};
  in.Fields(by[stat]);
  return {
      .SetType = One, .Result = Raise(hero, by), .Type = static_cast<uint8_t>(stat + 1), .NewStat = hero.Stat[stat]};
}

// The client has spent the point already: a refusal tells it what the category really holds.
QelSkillPtChangePacket SpendSkillPoint(Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kMaster = 8;
  in.Skip(1);
  const auto category = in.Get<uint8_t>();
  if (category == 0 || category >= hero.Skills.size()) return {One, NoSuchKind};
  uint8_t &free = hero.Skills[0], &held = hero.Skills[category];
  if (category == kMaster && QelSkillClassGate::GetStage(hero.ClassId) == QelSkillClassGate::Stage::Beginner)
    return {One, MastersOnly, category, true, held};
  if (free == 0 || held >= hero.Level) return {One, free == 0 ? NoneLeft : AtMost, category, true, held};
  --free;
  ++held;
  return {One, Spent};
}

void OnStatPoints(World& world, Hero& hero, QelByteBuffer& in) {
  const QelPointChangePacket answer = SpendStatPoints(hero, in);
  world.Tell(hero, QelPacket(Opcode::ClassChange, QelClassChangeOpcode::PointChange, answer));
  if (answer.Ok()) TellRatings(world, hero);
}

void OnSkillPoint(World& world, Hero& hero, QelByteBuffer& in) {
  world.Tell(hero, QelPacket(Opcode::ClassChange, QelClassChangeOpcode::SkillPointChange, SpendSkillPoint(hero, in)));
}

void OnSkillReset(World& world, Hero& hero, QelByteBuffer&) {
  const int spent = std::accumulate(hero.Skills.begin() + 1, hero.Skills.end(), 0);
  hero.Skills = {wire::Nearest<uint8_t>(hero.Skills[0] + spent)};
  const auto result = spent > 0 ? QelClassChangeResult::Success : QelClassChangeResult::NotYet;
  world.Tell(hero,
             QelPacket(Opcode::ClassChange, QelClassChangeOpcode::AllSkillPtChange, result, hero.Gold, hero.Skills));
}

// It is free, and fails when there is nothing to give back.
void OnStatReset(World& world, Hero& hero, QelByteBuffer&) {
  const Stats spent = std::exchange(hero.spent, {});
  const int sum = std::accumulate(spent.begin(), spent.end(), 0);
  std::ranges::transform(hero.Stat, spent, hero.Stat.begin(), std::minus());
  hero.BonusPoints += sum;
  QelPacket answer(Opcode::ClassChange, QelClassChangeOpcode::AllPointChange, sum > 0, hero.Gold);
  if (sum > 0) answer.Body.Put(hero.Stat, hero.BonusPoints);
  world.Tell(hero, answer);
  if (sum > 0) TellRatings(world, hero);
}

// Nobody offers promotions or rebirth.
template <uint8_t sub>
void Refuse(World& world, Hero& hero, QelByteBuffer&) {
  world.Tell(hero, QelPacket(Opcode::ClassChange, sub, QelClassChangeResult::Failure));
}

// ---- Commands

void Level(World& world, Hero& hero, Words words) {
  const auto level = Number<uint8_t>(words[1]);
  hero.Exp = 0;
  SetLevel(world, hero, level);
}

// The four trees are the last four categories. The client learns of them with the whole character.
void AllSkills(World& world, Hero& hero, Words words) {
  if (words[1] != "all") throw Wrong(words[1]);
  std::fill(hero.Skills.end() - 4, hero.Skills.end(), hero.Level);
  TellCharacter(world, hero);
}

void FreeSkillPoints(World& world, Hero& hero, Words words) {
  hero.Skills = {Number<uint8_t>(words[1])};
  TellCharacter(world, hero);
}

void Premium(World& world, Hero& hero, Words words) {
  hero.premiumHours = Number(words[1]);
  TellPremium(world, hero);
}

const FeatureRegistration kGrowth({
    .routes =
        {
            {Opcode::ClassChange, QelClassChangeOpcode::PointChange, OnStatPoints},
            {Opcode::ClassChange, QelClassChangeOpcode::SkillPointChange, OnSkillPoint},
            {Opcode::ClassChange, QelClassChangeOpcode::Req, Refuse<QelClassChangeOpcode::Req>},
            {Opcode::ClassChange, QelClassChangeOpcode::AllSkillPtChange, OnSkillReset},
            {Opcode::ClassChange, QelClassChangeOpcode::AllPointChange, OnStatReset},
            {Opcode::ClassChange, QelClassChangeOpcode::RebStatReset, Refuse<QelClassChangeOpcode::RebStatReset>},
        },
    .commands =
        {
            {"level", "N", "with the points for each that it gains", Level},
            {"skill", "all", "fills its four trees", AllSkills},
            {"skill-points", "N", "it has so many to spend, and none in its trees", FreeSkillPoints},
            {"premium", "HOURS", "what it has from now on", Premium},
        },
});

}  // namespace
