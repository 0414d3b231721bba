#include "net/records/npc_trade_records.h"

void QelTradeNpcPacket::Fields(QelRecordIo& io) {
  if (!io.Has(2)) return;
  io.List<uint16_t>(Items, 10);
  for (InvPrice& price : Inventory)
    if (io.Has(19)) io(price);
}

void QelItemTradeResultPacket::Fields(QelRecordIo& io) {
  if (!io.Has(1)) return;
  uint8_t result = Success ? 1 : ErrorCode;
  io(result);
  Success = result == 1;
  if (!Success) {
    ErrorCode = result;
    if (result != 0) return;
    ErrorCode = 1;
    return io.Opt(ErrorCode);
  }
  if (!io.Has(9, HasInventoryGold)) return;
  io(NpcType, InventoryValue, TotalValue);
  for (uint32_t& price : BagPrices) {
    if (!io.Has(15)) return;
    io.Skip(11);
    io(price);
  }
}
