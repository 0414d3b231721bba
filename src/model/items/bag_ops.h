// Changes to a row of slots, for windows that apply an accepted trade to the bag themselves. They differ in what they
// take for stackable, so they say it.
//
//   if (auto slot = BagOps::FirstSlotFor(player.Inventory, itemId, item.IsStackable()))
//     BagOps::AddTo(player.Inventory[*slot], bought, count);
#pragma once
#include "net/records/item_data.h"

namespace BagOps {

// The first stack of that item when it stacks, else the first empty slot. The preferred one, if it can take the item,
// comes before both.
inline std::optional<size_t> FirstSlotFor(std::span<const QelItemData> slots, uint32_t itemId, bool stackable,
                                          size_t preferred = SIZE_MAX) {
  const auto takes = [&](const QelItemData& slot) { return slot.IsEmpty() || (stackable && slot.ItemId == itemId); };
  if (preferred < slots.size() && takes(slots[preferred])) return preferred;
  auto slot = stackable ? std::ranges::find(slots, itemId, &QelItemData::ItemId) : slots.end();
  if (slot == slots.end()) slot = std::ranges::find_if(slots, &QelItemData::IsEmpty);
  return slot == slots.end() ? std::nullopt : std::optional(size_t(slot - slots.begin()));
}

// Replaces what lies in the slot.
inline void Put(QelItemData& slot, QelItemData item, int count) {
  item.Count = count;
  slot = std::move(item);
}

// Onto a stack of the same item, else in place of what lies there.
inline void AddTo(QelItemData& slot, const QelItemData& item, int count, int cap = INT32_MAX) {
  const bool same = slot.ItemId == item.ItemId;
  Put(slot, same ? slot : item, int(std::min<int64_t>(int64_t(same ? slot.Count : 0) + count, cap)));
}

// What had left `slot` for a while comes back: there, or onto its stack, or where something new would go. None when it
// has no room.
inline std::optional<size_t> PutBack(std::span<QelItemData> slots, size_t slot, const QelItemData& item,
                                     bool stackable) {
  const auto place = FirstSlotFor(slots, item.ItemId, stackable, slot);
  if (place) AddTo(slots[*place], item, item.Count);
  return place;
}

// The slot is empty when nothing is left.
inline void TakeFrom(QelItemData& slot, int count) {
  if (slot.Count > count)
    slot.Count -= count;
  else
    slot = {};
}

}  // namespace BagOps
