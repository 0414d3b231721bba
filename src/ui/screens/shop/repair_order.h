#pragma once
#include "net/records/item_data.h"

// An item that is to be repaired, as it was when the player chose it.
struct RepairOrder {
  enum Position : uint8_t { Worn = 1, InBag };
  Position position = Worn;
  int slot = 0;
  QelItemData item;
};
