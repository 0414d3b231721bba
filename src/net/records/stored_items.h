#pragma once
#include "net/records/item_data.h"

// The filled slots of a storage, as its reply lists them.
struct QelStoredItem {
  uint8_t Slot = 0;
  QelItemData Item;
  void Fields(QelRecordIo& io) { io(Slot, Item); }
};

// All `count` cells of a storage. A cell is made from an item's record and keeps it as Data.
template <class Cell>
void StoredItems(QelRecordIo& io, std::vector<Cell>& cells, size_t count) {
  std::vector<QelStoredItem> filled;
  for (size_t i = 0; i < cells.size(); ++i)
    if (!cells[i].Data.IsEmpty()) filled.push_back({static_cast<uint8_t>(i), cells[i].Data});
  if (io.Has(2)) io.List<uint16_t>(filled, 1 + QelItemData::FixedSize);
  cells.assign(count, {});
  for (const QelStoredItem& stored : filled)
    if (stored.Slot < count) cells[stored.Slot] = Cell::From(stored.Item);
}
