// Pieces of armour that grant something when they are worn together:
//
//   const uint32_t pieces = QelItemSets::PiecesOf(set, player.Equipped);
//   const SET_ITEM* bonus = QelItemSets::BonusOf(set, pieces);
//   if (bonus && QelItemSets::CountsFor(bonus->HPBonusClass, player.ClassId)) hp += bonus->HPBonus;
#pragma once
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"

struct ClassMask;
struct SET_ITEM;

namespace QelItemSets {

struct Slot {
  std::string_view piece;
  QelInventoryLayout::EquipSlot slot;
  uint32_t bit;
};
inline constexpr Slot kSlots[] = {
    {"Helmet", QelInventoryLayout::Head, 2},    {"Pauldron", QelInventoryLayout::Upper, 16},
    {"Pads", QelInventoryLayout::Lower, 512},   {"Gloves", QelInventoryLayout::Gloves, 2048},
    {"Boots", QelInventoryLayout::Shoes, 4096},
};
inline constexpr uint32_t kAllPieces = 6674;

using Worn = std::array<QelItemData, QelInventoryLayout::SlotMax>;

uint8_t SetOf(uint32_t itemId);                         // 0 for an item of none
uint32_t PiecesOf(uint8_t set, const Worn& worn);       // the sum of their bits
const SET_ITEM* BonusOf(uint8_t set, uint32_t pieces);  // of exactly these; none when the tables know of nothing
bool CountsFor(const ClassMask& classes, uint16_t classId);

}  // namespace QelItemSets
