#pragma once
#include "net/records/item_data.h"

// One cell of the warehouse.
struct QelWarehouseItem {
  uint32_t ItemId = 0;
  int16_t Duration = 0, Count = 0;
  uint8_t Flag = 0;
  uint32_t SerialOrUnique = 0;
  uint32_t Expiration = 0;
  QelItemData Data;  // all of it

  bool IsEmpty() const { return ItemId == 0; }
  static QelWarehouseItem From(const QelItemData& item);
};

struct QelWarehousePacket {
  static constexpr int MaxSlots = 192;  // 8 pages of 24
  enum Sub : uint8_t { Open = 1, AskToOpen = 16 };

  uint8_t Opcode = 0;
  uint8_t Result = 0;
  uint32_t InnCoins = 0;
  std::vector<QelWarehouseItem> Items;  // all cells, or none

  void Fields(QelRecordIo& io);
};
