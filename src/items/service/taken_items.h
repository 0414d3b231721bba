// TakenItems: what has left the bag before the server has agreed: a consumable whose skill was sent, an item that was
// thrown away.
//
//   TakenItems::Take(bagIndex, 1, skillId);
//   TakenItems::Accept(skillId);            // it stays so
//   TakenItems::GiveBack(skillId);          // into the slot, wherever that has been moved to
//
// Answers come in the order of the requests, so each belongs to the oldest of its kind.
#pragma once

namespace TakenItems {

inline constexpr uint32_t kDestroyed = 0;  // in place of a skill

void Take(int bagIndex, int pieces, uint32_t skillId);
void Accept(uint32_t skillId);
void GiveBack(uint32_t skillId);

void BagSlotsExchanged(int one, int other);  // -1: the other slot isn't in the bag
void BagSlotTold(int bagIndex);  // the server has said what lies there, which settles all that was open about it
void BagTold();

}  // namespace TakenItems
