#include "model/items/item_sets.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/craft_rows.h"
#include "model/items/item_database.h"

// An item's needed race from here on is the number of its set.
uint8_t QelItemSets::SetOf(uint32_t itemId) {
  constexpr uint8_t kFirstSet = 100;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.Ok() && item.Basic->ByNeedRace >= kFirstSet ? item.Basic->ByNeedRace : 0;
}

uint32_t QelItemSets::PiecesOf(uint8_t set, const Worn& worn) {
  uint32_t pieces = 0;
  for (const Slot& each : kSlots)
    if (SetOf(worn[each.slot].ItemId) == set) pieces |= each.bit;
  return pieces;
}

const SET_ITEM* QelItemSets::BonusOf(uint8_t set, uint32_t pieces) {
  constexpr uint32_t kKeysPerSet = 10000;
  const CGameDatabase* tables = set && pieces ? QelGameDatabaseLoader::Db() : nullptr;
  return tables ? tables->m_SetItemArray.Find(set * kKeysPerSet + pieces) : nullptr;
}

// The masks name warriors, rogues, magicians, priests and the fifth family. A class that has no family gets everything.
bool QelItemSets::CountsFor(const ClassMask& classes, uint16_t classId) {
  const size_t code = classId % 100;
  if (code < 1 || code > 15) return true;
  return classes[code <= 4 ? code - 1 : std::min<size_t>((code - 5) / 2, 4)];
}
