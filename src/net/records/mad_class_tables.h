#pragma once
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"

// How the characters of the class-pick event are dressed.
namespace QelMadClassTables {

struct Preview {
  std::array<QelItemData, QelInventoryLayout::SlotMax> Equipped;
  std::array<QelItemData, QelInventoryLayout::CospMax> Cospre;
};

// The tables' items for the character, and over them up to ten that the server sent with it.
Preview FillPreview(uint32_t charId, std::span<const uint32_t> packetItems = {});

}  // namespace QelMadClassTables
