#include "net/records/warehouse_packet.h"

#include "net/records/stored_items.h"

QelWarehouseItem QelWarehouseItem::From(const QelItemData& item) {
  return {.ItemId = item.ItemId,
          .Duration = wire::Nearest<int16_t>(item.Durability),
          .Count = wire::Nearest<int16_t>(item.Count),
          .Flag = static_cast<uint8_t>(item.Flag),
          .SerialOrUnique = static_cast<uint32_t>(item.Serial),
          .Expiration = item.Expiration,
          .Data = item};
}

void QelWarehousePacket::Fields(QelRecordIo& io) {
  io.Opt(Opcode);
  if (Opcode == AskToOpen) return;
  io.Opt(Result);
  if (Opcode != Open || Result != 1) return;
  if (io.Has(4)) io.As<int32_t>(InnCoins);
  StoredItems(io, Items, MaxSlots);
}
