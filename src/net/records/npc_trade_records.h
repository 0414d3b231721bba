// The shop of a unit: what it sells, what it pays, and what came of a trade.
#pragma once
#include "net/records/inventory_layout.h"
#include "net/wire/byte_buffer.h"

struct QelTradeNpcPacket {
  static constexpr int InvPriceCount = QelInventoryLayout::Total;

  struct Entry {  // on sale
    uint8_t Page = 0, Pos = 0;
    uint32_t ItemId = 0, BuyPrice = 0;
    void Fields(QelRecordIo& io) { io(Page, Pos, ItemId, BuyPrice); }
  };
  struct InvPrice {  // of an item that the character wears or carries
    uint16_t Flag = 0;
    uint8_t ObtainType = 0;
    uint64_t Serial = 0;
    uint32_t SellPrice = 0, RepairPrice = 0;
    void Fields(QelRecordIo& io) { io(Flag, ObtainType, Serial, SellPrice, RepairPrice); }
  };

  uint32_t SellingGroup = 0;  // never sent, nor is the next
  bool IsRepair = false;
  std::vector<Entry> Items;
  std::array<InvPrice, InvPriceCount> Inventory;  // worn items, then the bag

  void Fields(QelRecordIo& io);
};

// The answer to buying or selling.
struct QelItemTradeResultPacket {
  bool Success = false;
  uint8_t ErrorCode = 0;
  bool HasInventoryGold = false;  // the rest came too
  uint8_t NpcType = 0;
  int32_t InventoryValue = 0, TotalValue = 0;
  std::array<uint32_t, QelInventoryLayout::HaveMax> BagPrices{};  // what the shop pays now

  uint32_t InventoryGold() const { return std::max(InventoryValue, 0); }
  uint32_t Price() const { return std::max(TotalValue, 0); }
  void Fields(QelRecordIo& io);
};
