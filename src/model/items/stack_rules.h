// How many pieces a slot holds. Most items keep that in their count; potions and the like keep it in their durability.
//
//   bag[slot] = StackRules::SetVisibleStack(bag[slot], StackRules::StackQty(bag[slot]) - moved);
#pragma once
#include "net/records/item_data.h"

namespace StackRules {

int StackQty(const QelItemData&);
bool StackLivesInDurability(const QelItemData&);
QelItemData SetVisibleStack(QelItemData item, int quantity);  // the empty record below 1
// `dest` with more pieces; when it is empty, that many of `source`.
QelItemData AddVisibleStack(const QelItemData& dest, const QelItemData& source, int pieces);

// What a slot shows in its corners.
std::string ResolvePlusLabel(uint32_t itemId);                     // "+7", or empty
int VisibleStack(const QelItemData&, std::string_view plusLabel);  // 0 for what doesn't stack

}  // namespace StackRules
