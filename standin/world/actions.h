// What happens to a hero, by a request or by a command: each changes the state and tells those who should know.
#pragma once
#include "standin/world/world.h"

enum class QelAttackResult : uint8_t;

constexpr uint32_t kCoins = 900000000;  // their item id, wherever coins lie among items
constexpr int32_t kLoyaltyAKill = 50;   // for a blow that kills a player or a bot

// ---- Life and level.
void SetHp(World& world, Hero& hero, int32_t hp, const std::string& attacker = "");  // 0 kills
void SetMp(World& world, Hero& hero, int32_t mp);
void Revive(World& world, Hero& hero, Vec3 place);
void SetLevel(World& world, Hero& hero, uint8_t level);
void GainExp(World& world, Hero& hero, int32_t exp);
void TellRatings(World& world, Hero& hero);  // which is also the answer to a move of items

// ---- Fights. A blow always hits, and always as hard.
bool CanStrike(World& world, const Hero& hero, int16_t target);
// `announce` is told whether the blow kills, before anybody hears of its outcome. `bonus` adds to the attack.
void Strike(World& world, Hero& hero, int16_t target, const std::function<void(bool kills)>& announce,
            int32_t bonus = 0);
QelPacket BlowOf(int16_t attacker, int16_t target, QelAttackResult result);  // for those who see it
void SetHidden(World& world, Hero& hero, bool hidden);
void SetHunting(World& world, Hero& hero, bool hunts);
void TellTargetHp(World& world, const Hero& hero, int16_t target, bool echo, int32_t change = 0);

// ---- Belongings.
void SetGold(World& world, Hero& hero, int32_t gold);
std::optional<uint8_t> Stow(Hero& hero, uint32_t itemId, int32_t count);  // tells nobody; none: the bag is full
bool Give(World& world, Hero& hero, uint32_t itemId, int32_t count);      // false: not all of it had room
void Feed(World& world, Hero& hero, int32_t points);  // its familiar, if it wears one; negative ones make it hungry
void TellWeight(World& world, Hero& hero);
void TellPremium(World& world, const Hero& hero);
void TellCharacter(World& world, const Hero& hero);  // anew, by which its client forgets the premium, too
void TellNotice(World& world, const Hero& hero, const std::string& text);
