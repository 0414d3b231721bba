// TakenItems: consumables that have left the bag before the server has agreed, when their skills were sent.
//
//   TakenItems::Take(bagIndex, 1, skillId);
//   TakenItems::Accept(skillId);            // it stays so
//   TakenItems::GiveBack(skillId);          // into the slot, wherever that has been moved to
//
// Answers come in the order of the requests, so each belongs to the oldest of its kind.
#pragma once

namespace TakenItems {

void Take(int bagIndex, int pieces, uint32_t skillId);
void Accept(uint32_t skillId);
void GiveBack(uint32_t skillId);

void BagSlotsExchanged(int one, int other);  // -1: the other slot isn't in the bag
void BagSlotTold(int bagIndex);  // the server has said what lies there, which settles all that was open about it
void BagTold();

}  // namespace TakenItems
