// Blows, challenges to a duel, rest, and coming back to life.
#include "net/records/own_character_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

namespace Duel = QelChallengeOpcode;

// The hand loses one point for a blow that was struck and stops at 0: 1 becomes 0, and from then
// on nothing is written.
void WearWeapon(World& world, Hero& hero) {
  constexpr uint8_t kHand = QelInventoryLayout::HandRight;
  const int32_t left = hero.Equipped[kHand].Durability;
  if (left > 0) SetDurability(world, hero, kHand, left - 1);
}

// A refused blow is told to the attacker alone and ends there. One that is struck goes to the
// whole zone, wears the weapon, and then ends the attacker's hiding.
void OnAttack(World& world, Hero& hero, QelByteBuffer& in) {
  const auto target = in.Get<int16_t>();
  const auto blow = [&](QelAttackResult result) { return BlowOf(hero.SocketId, target, result); };
  if (!CanStrike(world, hero, target)) return world.Tell(hero, blow(QelAttackResult::Fail));
  // The callback learns whether the blow kills, which decides between TargetDead and Success.
  Strike(world, hero, target, [&](bool kills) {
    world.TellZone(hero.zone, blow(kills ? QelAttackResult::TargetDead : QelAttackResult::Success));
  });
  WearWeapon(world, hero);
  SetHidden(world, hero, false);
}

void OnTargetHp(World& world, Hero& hero, QelByteBuffer& in) {
  const auto target = in.Get<int16_t>();
  TellTargetHp(world, hero, target, in.Get<bool>());
}

// The dead rise where they lie if the byte says LifeStone, otherwise at the home of their zone.
// The living are moved only while they hunt; the byte then counts for nothing, and they go home.
void OnRevive(World& world, Hero& hero, QelByteBuffer& in) {
  const bool onTheSpot = in.Get<uint8_t>() == QelRegeneType::LifeStone;
  if (hero.Dead()) return Revive(world, hero, onTheSpot ? hero.At() : world.ZoneOf(hero).Home());
  if (!hero.hunts) return;
  // The automatic hunt asks this way for its return to town.
  SetHunting(world, hero, false);
  Revive(world, hero, world.ZoneOf(hero).Home());
}

// ---- Rest: who sits gets back a share of all hit points and mana every other second.

struct Rest {
  // World time at which the next share is due.
  double nextAt = 0;
};

void TickRest(World& world) {
  constexpr double kSeconds = 2;
  constexpr int32_t kShares = 20;
  for (Hero* hero : world.Heroes()) {
    if (!hero->connection) continue;
    double& nextAt = hero->State<Rest>().nextAt;
    // Standing or being dead pushes the deadline ahead in each tick, so the first share comes two
    // seconds after the last tick spent that way.
    if (!hero->sits || hero->Dead()) nextAt = world.Now() + kSeconds;
    if (world.Now() < nextAt) continue;
    // Counting from the deadline and not from the present keeps late ticks from stretching the
    // rhythm: due at 10 and served at 10.3, the next share is due at 12.
    nextAt += kSeconds;
    // The division drops the remainder, and the added 1 lets even a maximum below 20 recover. A
    // maximum of 1990 gives 99 + 1 = 100 points.
    if (hero->Hp < hero->HpMax) SetHp(world, *hero, hero->Hp + hero->HpMax / kShares + 1);
    if (hero->Mp < hero->MpMax) SetMp(world, *hero, hero->Mp + hero->MpMax / kShares + 1);
  }
}

// Bots have no time for a duel.
void OnChallenge(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr double kBotThinks = 1;  // seconds
  const std::string name = in.Get<std::string>();
  const Hero* bot = world.FindBot(name);
  if (!bot) return world.Tell(hero, QelPacket(Opcode::Challenge, Duel::GenericError, name));
  world.Tell(hero, QelPacket(Opcode::Challenge, Duel::PvpRequestSent, bot->Name));
  // The player may be gone a second later, so the callback keeps the id and looks the hero up
  // again.
  world.After(kBotThinks, [&world, id = hero.SocketId, name = bot->Name] {
    if (const Hero* player = world.FindHero(id))
      world.Tell(*player, QelPacket(Opcode::Challenge, Duel::PvpReject, name));
  });
}

// ---- Commands

void Hp(World& world, Hero& hero, Words words) {
  // Coming back to life goes through Revive, so this command refuses the dead instead of just
  // giving them hit points.
  if (hero.Dead()) throw std::runtime_error("it is dead; try revive");
  SetHp(world, hero, Number(words[1]));
}

void Mp(World& world, Hero& hero, Words words) { SetMp(world, hero, Number(words[1])); }

void Kill(World& world, Hero& hero, Words) { SetHp(world, hero, 0); }

// Nothing here asks whether the hero is dead; a living one goes through Revive as well, at the
// place where it stands.
void Wake(World& world, Hero& hero, Words) { Revive(world, hero, hero.At()); }

void Effect(World& world, Hero& hero, Words words) {
  world.TellZone(hero.zone, QelPacket(Opcode::Effect, hero.SocketId, Number<uint32_t>(words[1])));
}

const FeatureRegistration kCombat({
    .routes =
        {
            {Opcode::Attack, OnAttack},
            {Opcode::TargetHp, OnTargetHp},
            {Opcode::Regene, OnRevive},
            {Opcode::Challenge, Duel::PvpRequest, OnChallenge},
        },
    .commands =
        {
            {"hp", "N", "what it has from now on", Hp},
            {"mp", "N", "what it has from now on", Mp},
            {"kill", "", "it dies", Kill},
            {"revive", "", "it lives again where it is", Wake},
            {"effect", "SKILL", "shows the skill's effect on it", Effect},
        },
    .tick = TickRest,
});

}  // namespace
