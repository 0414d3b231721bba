// BagPick: an item as the player saw it when choosing it. Its slot may hold something else by the time a dialog is
// answered.
//
//   const BagPick pick = BagPick::Of(slot);
//   ...
//   if (const int count = pick.Available(amount)) Sell(pick.itemId, pick.slot, count);
#pragma once
#include "model/units/player_state.h"

struct BagPick {
  int slot = -1;
  uint32_t itemId = 0;  // 0: the slot was empty, or outside the bag
  uint64_t serial = 0;
  int count = 0;  // at least 1 of any item

  static BagPick Of(int slot) {
    const auto& bag = QelPlayerState::Current().Inventory;
    if (slot < 0 || slot >= std::ssize(bag) || bag[slot].IsEmpty()) return {};
    return {
        .slot = slot, .itemId = bag[slot].ItemId, .serial = bag[slot].Serial, .count = std::max(bag[slot].Count, 1)};
  }
  explicit operator bool() const { return itemId != 0; }

  // How many of the wanted pieces lie there now; 0 when the item has left its slot.
  int Available(int wanted) const {
    const BagPick now = Of(slot);
    return now && now.itemId == itemId && now.serial == serial ? std::clamp(wanted, 1, now.count) : 0;
  }
  bool IsThere() const { return Available(1) > 0; }
};
