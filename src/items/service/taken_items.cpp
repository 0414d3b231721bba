/*
 * Keeps a list of consumables that left the bag ahead of the server's answer, oldest first. Take
 * records the slot as it was and lowers the visible stack; Accept drops the record, while GiveBack
 * and the running-out of time return the pieces. Slot exchanges must be reported so that the
 * records follow their items.
 */
#include "items/service/taken_items.h"

#include "items/service/item_service.h"
#include "model/items/stack_rules.h"
#include "model/units/player_state.h"
#include "net/records/game_scope.h"
#include "net/records/in_flight.h"

namespace TakenItems {
namespace {

constexpr double kPatienceSeconds = 5;  // a server that ignores the request has not taken the item either

struct Taken {
  uint32_t skillId = 0;
  int bagIndex = 0;
  int pieces = 0;
  QelItemData item;  // as it was before
  double secondsLeft = kPatienceSeconds;
  double at = Clock::Real();

  bool Ignored() const { return secondsLeft <= 0 && !AnswerMayCome(at, secondsLeft); }
};
std::vector<Taken> taken;

void PutBack(const Taken& lost) {
  QelItemData* slot = SlotRef{SlotRef::Bag, lost.bagIndex}.Slot();
  // Another item may have moved in meanwhile; it isn't overwritten, and the pieces are not
  // returned.
  if (!slot || (!slot->IsEmpty() && slot->ItemId != lost.item.ItemId)) return;
  *slot = StackRules::AddVisibleStack(*slot, lost.item, lost.pieces);
  QelPlayerState::Current().Changed();
}

// The server has refused because the whole stack had been sold or stored before, with these pieces.
bool WentWithStack(const Taken& refused) {
  // From a stack of 5 with one refused and one still waiting, 3 should be left, so an empty slot
  // means the stack went elsewhere. From a stack of 2, none should be left, and the empty slot
  // proves nothing. Settle has already removed the refused record, so the loop doesn't count it
  // twice.
  int others = StackRules::StackQty(refused.item) - refused.pieces;
  for (const Taken& later : taken)
    if (later.bagIndex == refused.bagIndex) others -= later.pieces;
  return others > 0 && !SlotRef{SlotRef::Bag, refused.bagIndex}.Item();
}

std::optional<Taken> Settle(uint32_t skillId) {
  const auto oldest = std::ranges::find(taken, skillId, &Taken::skillId);
  // Normal when the slot has been told or the time has run out before the answer.
  if (oldest == taken.end()) return std::nullopt;
  Taken settled = std::move(*oldest);
  taken.erase(oldest);
  return settled;
}

void Wait(double seconds) {
  for (Taken& each : taken) each.secondsLeft -= seconds;
  // Just the front is checked, so a younger record waits behind an older one that may still be
  // answered.
  while (!taken.empty() && taken.front().Ignored()) {
    const Taken ignored = std::move(taken.front());
    taken.erase(taken.begin());
    PutBack(ignored);
  }
}

const Token clock = OnRequestsWait.Listen(Wait);
const EndsWith connection{GameScope::Connection, BagTold};  // the next one brings the bag as it is

}  // namespace

void Take(int bagIndex, int pieces, uint32_t skillId) {
  QelItemData* slot = SlotRef{SlotRef::Bag, bagIndex}.Item();
  if (!slot) return;
  taken.push_back({.skillId = skillId, .bagIndex = bagIndex, .pieces = pieces, .item = *slot});
  *slot = StackRules::SetVisibleStack(*slot, StackRules::StackQty(*slot) - pieces);
  QelPlayerState::Current().Changed();
}

void Accept(uint32_t skillId) { Settle(skillId); }

void GiveBack(uint32_t skillId) {
  if (const auto refused = Settle(skillId); refused && !WentWithStack(*refused)) PutBack(*refused);
}

void BagSlotsExchanged(int one, int other) {
  for (Taken& each : taken) {
    // A single else-if chain, because two separate tests would swap a record back at once.
    if (each.bagIndex == one)
      each.bagIndex = other;
    else if (each.bagIndex == other)
      each.bagIndex = one;
  }
}

void BagSlotTold(int bagIndex) {
  std::erase_if(taken, [=](const Taken& each) { return each.bagIndex == bagIndex; });
}

void BagTold() { taken.clear(); }

}  // namespace TakenItems
