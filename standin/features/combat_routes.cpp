// Blows, skills, coming back to life, and spending points.
#include <numeric>

#include "model/skills/skill_database.h"
#include "net/records/magic_packet.h"
#include "net/records/own_character_records.h"
#include "net/wire/sub_opcodes.h"
#include "standin/server/routes.h"
#include "standin/world/actions.h"

namespace {

// The reference makes the decrement change the item itself, and the prefix form sends the lowered
// value: 5 is stored and sent as 4. At 0 nothing is sent.
void WearWeapon(World& world, Hero& hero) {
  constexpr uint8_t kHand = QelInventoryLayout::HandRight;
  int32_t& left = hero.Equipped[kHand].Durability;
  if (left > 0) world.Tell(hero, QelPacket(Opcode::DurabilityChange, kHand, --left));
}

// Only a blow that CanStrike allows reaches the zone and wears the weapon; a refusal goes back to
// the attacker alone.
void OnAttack(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kMelee = 1;
  const auto target = in.Get<int16_t>();
  const auto blow = [&](QelAttackResult result) {
    return QelPacket(Opcode::Attack, QelAttackPacket{kMelee, result, hero.SocketId, target});
  };
  if (!CanStrike(world, hero, target)) return world.Tell(hero, blow(QelAttackResult::Fail));
  Strike(world, hero, target, [&](bool kills) {
    world.TellZone(hero.zone, blow(kills ? QelAttackResult::TargetDead : QelAttackResult::Success));
  });
  WearWeapon(world, hero);
}

void OnTargetHp(World& world, Hero& hero, QelByteBuffer& in) {
  const auto target = in.Get<int16_t>();
  TellTargetHp(world, hero, target, in.Get<bool>());
}

// The living get no answer. For the dead, the byte chooses between the spot where they lie and the
// home of their zone.
void OnRevive(World& world, Hero& hero, QelByteBuffer& in) {
  const bool onTheSpot = in.Get<uint8_t>() == QelRegeneType::LifeStone;
  if (hero.Dead()) Revive(world, hero, onTheSpot ? hero.At() : world.ZoneOf(hero).Home());
}

// ---- Skills

constexpr size_t kOutcome = 3;  // the data word that holds a buff's seconds, or why a skill failed

// The sub-opcode is written ahead of the record, in the order in which OnMagic reads the two.
QelPacket Echo(const QelMagicPacket& magic) { return QelPacket(Opcode::Magic, magic.Sub, magic); }

// The record is taken by value, so the changes for the refusal stay in this copy. Nobody but the
// caster hears of it.
void Refuse(World& world, const Hero& hero, QelMagicPacket magic) {
  magic.Sub = QelMagicOpcode::Fail;
  magic.Data[kOutcome] = QelSkillFailMsg::NoEffect;
  world.Tell(hero, Echo(magic));
}

// It costs its mana, and hurts a foe as a blow does. What else it would do is left to the client's imagination.
void TakeEffect(World& world, Hero& hero, const QelSkillRow& skill, QelMagicPacket magic) {
  // A skill without a duration leaves this word as the client sent it.
  if (skill.iDuration > 0) wire::Fit(magic.Data[kOutcome], skill.iDuration);
  world.TellZone(hero.zone, Echo(magic));
  // OnMagic has already compared the mana with this cost, so the difference cannot fall below 0:
  // 120 less 120 leaves 0.
  if (skill.iExhaustMSP > 0) SetMp(world, hero, hero.Mp - skill.iExhaustMSP);
  // A target that cannot be struck still costs the mana. The callback is empty because the zone
  // has already been told by the echo above.
  if (CanStrike(world, hero, magic.TargetId)) Strike(world, hero, magic.TargetId, [](bool) {});
}

// Cancel and Fail are passed on before the skill is checked, so they need neither a known skill
// nor mana. What lies between Casting and Effecting is checked at each step, but the mana is taken
// at Effecting alone.
void OnMagic(World& world, Hero& hero, QelByteBuffer& in) {
  const auto sub = in.Get<uint8_t>();
  auto magic = in.Get<QelMagicPacket>();
  // Whatever caster the record named, the hero's own id takes its place, and Sub is set from the
  // byte read ahead of the record.
  std::tie(magic.Sub, magic.CasterId) = std::tie(sub, hero.SocketId);
  const QelSkillRow* skill = QelSkillDatabase::Find(magic.SkillId);
  const int32_t caster = hero.SocketId;
  if (sub == QelMagicOpcode::Cancel)
    return world.TellZone(hero.zone, QelPacket(Opcode::Magic, sub, magic.SkillId, caster));
  if (sub == QelMagicOpcode::Fail)
    return world.TellOthers(hero, Echo(magic));  // its caster would take it for a refusal
  if (sub < QelMagicOpcode::Casting || sub > QelMagicOpcode::Effecting) return;
  // The test for a missing skill has to come first, since the mana test reads its row.
  if (!skill || hero.Dead() || hero.Mp < skill->iExhaustMSP) return Refuse(world, hero, magic);
  if (sub == QelMagicOpcode::Effecting) return TakeEffect(world, hero, *skill, magic);
  world.TellZone(hero.zone, Echo(magic));
}

// ---- Points

enum PointResult : uint8_t { Spent = 1, NoSuchKind, NoneLeft, AtMost };
// The numbers are those on the wire: One is 1 and All is 2, in the request as in the answer.
enum : uint8_t { One = 1, All };
using Stats = decltype(Hero::Stat);

// All checks come before the first change, so a refusal leaves both the stats and the free points
// as they were.
PointResult Raise(Hero& hero, const Stats& by) {
  constexpr int kMost = 255;
  const int sum = std::accumulate(by.begin(), by.end(), 0);
  // Without this, a rise of 5 and one of -5 would add up to 0 and pass the next check at no cost.
  if (std::ranges::min(by) < 0) return NoSuchKind;
  if (sum > hero.BonusPoints) return NoneLeft;
  // The sum is compared as an int, so it cannot wrap: 250 + 5 is allowed, and 250 + 6 = 256 is
  // refused.
  for (size_t i = 0; i < by.size(); ++i)
    if (hero.Stat[i] + by[i] > kMost) return AtMost;
  std::ranges::transform(hero.Stat, by, hero.Stat.begin(), std::plus());
  hero.BonusPoints -= sum;
  return Spent;
}

// Fields in braces are evaluated from left to right. Result therefore raises the stats before
// AllStats or NewStat reads them, and the answer shows the values after the change.
QelPointChangePacket SpendStatPoints(Hero& hero, QelByteBuffer& in) {
  if (in.Get<uint8_t>() == All)
    return {.SetType = All, .Result = Raise(hero, in.Get<Stats>()), .HasAll = true, .AllStats = hero.Stat};
  const auto stat = in.Get<uint8_t>();
  Stats by{};
  // The number indexes two arrays below, so it has to be checked before either is touched.
  if (stat >= by.size()) return {One, NoSuchKind};
  in.Fields(by[stat]);
  // The request counts stats from 0 and the answer from 1: stat 2 is answered as 3.
  return {
      .SetType = One, .Result = Raise(hero, by), .Type = static_cast<uint8_t>(stat + 1), .NewStat = hero.Stat[stat]};
}

// The client has spent the point already: a refusal tells it what the category really holds.
QelSkillPtChangePacket SpendSkillPoint(Hero& hero, QelByteBuffer& in) {
  in.Skip(1);
  const auto category = in.Get<uint8_t>();
  // Place 0 holds the free points and is no category to spend on.
  if (category == 0 || category >= hero.Skills.size()) return {One, NoSuchKind};
  uint8_t &free = hero.Skills[0], &held = hero.Skills[category];
  // A category may hold at most as many points as the hero has levels: at level 60, the 61st is
  // refused. Having no free point is reported ahead of that limit.
  if (free == 0 || held >= hero.Level) return {One, free == 0 ? NoneLeft : AtMost, category, true, held};
  --free;
  ++held;
  return {One, Spent};
}

// The answer repeats the sub-opcode of the request. Any sub-opcode other than the two kinds of
// spending ends in Failure.
void OnPoints(World& world, Hero& hero, QelByteBuffer& in) {
  const auto sub = in.Get<uint8_t>();
  const auto answer = [&](const auto& result) { world.Tell(hero, QelPacket(Opcode::ClassChange, sub, result)); };
  if (sub == QelClassChangeOpcode::PointChange) return answer(SpendStatPoints(hero, in));
  if (sub == QelClassChangeOpcode::SkillPointChange) return answer(SpendSkillPoint(hero, in));
  answer(QelClassChangeResult::Failure);  // nobody offers resets or promotions
}

// These routes name an opcode alone, so OnMagic and OnPoints read their sub-opcode themselves.
constexpr PlayRoute kRoutes[] = {
    {Opcode::Attack, OnAttack}, {Opcode::TargetHp, OnTargetHp},  {Opcode::Regene, OnRevive},
    {Opcode::Magic, OnMagic},   {Opcode::ClassChange, OnPoints},
};

}  // namespace

// The array lives as long as the program, so the span stays valid after the call.
std::span<const PlayRoute> CombatRoutes() { return kRoutes; }
