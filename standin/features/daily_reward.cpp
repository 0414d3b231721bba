// Four weeks of login rewards. A newcomer begins on the first day. Who is grown is on the tenth, and has missed two.
#include "net/records/daily_reward_packet.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"

namespace {

using enum QelDailyRewardDay::State;

// Open and Claim come from the client. Changed goes the other way, when the calendar has moved on.
enum Request : uint8_t { Open = 1, Claim, Changed };
enum Result : uint8_t { Claimed = 1, LowLevel, TooPoor = 5, Failed = 8 };

constexpr uint8_t kDays = 28, kLowestLevel = 10, kInCoins = 3;
// A missed day can still be bought back if it lies no more than this many days behind.
constexpr uint8_t kDaysToRecover = 4;
constexpr uint32_t kRecoveryPrice = 5000;

struct Gift {
  uint32_t item;
  int32_t count;
};
constexpr Gift kGifts[] = {{140010000, 20}, {140020000, 20}, {140040000, 3}, {810305000, 1},
                           {140070000, 2},  {379221000, 1},  {140100001, 1}};
constexpr Gift kPremiumGifts[] = {{140080000, 2}, {379205000, 1}, {140050000, 3}, {700002000, 1}};

struct Calendar {
  uint8_t today = 0;  // until its hero is in the game for the first time
  std::set<uint8_t> received;

  // A received day stays received whatever the date; the others are judged by where they stand to
  // today.
  uint8_t StateOf(uint8_t day) const {
    if (received.contains(day)) return Received;
    return day < today ? Missed : day == today ? Claimable : Upcoming;
  }
  // Zero means that the day is not for sale. With today at 10, a missed day 8 lies 2 back and
  // costs 5000, while day 3 lies 7 back and yields 0.
  uint32_t PriceOf(uint8_t day) const {
    return StateOf(day) == Missed && today - day <= kDaysToRecover ? kRecoveryPrice : 0;
  }
};

// Days count from 1 and the gifts repeat: with 7 gifts, day 8 gives the first again, and with 4,
// day 5 does. Day 0 would wrap around, so callers must rule it out.
Gift GiftOf(std::span<const Gift> gifts, uint8_t day) { return gifts[(day - 1u) % gifts.size()]; }

void OnOpen(World& world, Hero& hero, QelByteBuffer&) {
  const Calendar& calendar = hero.State<Calendar>();
  QelPacket answer(Opcode::DailyReward, Open, uint16_t{kDays});
  for (uint8_t day = 1; day <= kDays; ++day) {
    answer.Body.Put(day, calendar.StateOf(day));
    for (const Gift gift : {GiftOf(kGifts, day), GiftOf(kPremiumGifts, day)})
      answer.Body.Put(gift.item, uint32_t{0}, gift.count, std::array<uint8_t, 6>{}, kInCoins, calendar.PriceOf(day));
  }
  world.Tell(hero, answer);
}

// The checks run from the day to the level to the gold, and nothing is given, paid or marked until
// all have passed. A price above 0 is what makes a missed day claimable.
void OnClaim(World& world, Hero& hero, QelByteBuffer& in) {
  const auto day = in.Get<uint8_t>();
  const auto answer = [&](auto... fields) { world.Tell(hero, QelPacket(Opcode::DailyReward, Claim, fields...)); };
  Calendar& calendar = hero.State<Calendar>();
  const uint32_t price = calendar.PriceOf(day);
  if (day < 1 || day > kDays || (calendar.StateOf(day) != Claimable && price == 0)) return answer(Failed);
  if (hero.Level < kLowestLevel) return answer(LowLevel, kLowestLevel);
  // Widening keeps the comparison signed; a 32-bit gold would otherwise be turned into an unsigned
  // number to match the price.
  if (int64_t{hero.Gold} < price) return answer(TooPoor, kInCoins, price);
  // Every account has premium.
  for (const Gift gift : {GiftOf(kGifts, day), GiftOf(kPremiumGifts, day)}) Award(world, hero, {gift.item, gift.count});
  if (price > 0) SetGold(world, hero, hero.Gold - int32_t(price));
  calendar.received.insert(day);
  answer(Claimed, day);
}

// A today of 0 marks a calendar not yet begun, so entering again changes nothing. From level 10
// on, days 3 and 8 are the ones missed.
void Begin(World&, Hero& hero) {
  Calendar& calendar = hero.State<Calendar>();
  if (calendar.today == 0) calendar = hero.Level < kLowestLevel ? Calendar{1} : Calendar{10, {1, 2, 4, 5, 6, 7, 9}};
}

// Changed carries no days; the client gets the new states by sending Open.
void NextDay(World& world, Hero& hero, Words) {
  ++hero.State<Calendar>().today;
  world.Tell(hero, QelPacket(Opcode::DailyReward, Changed));
}

const FeatureRegistration kDailyReward({
    .routes = {{Opcode::DailyReward, Open, OnOpen}, {Opcode::DailyReward, Claim, OnClaim}},
    .commands = {{"next-reward-day", "", "its calendar of rewards moves on", NextDay}},
    .entered = Begin,
});

}  // namespace
