/*
 * Carries the replies of the VIP warehouse, where opcode and result decide what follows. Opening
 * replaces the items; using a key updates only the key's state.
 */
#include "net/records/vip_warehouse_packet.h"

#include "net/records/stored_items.h"

QelVipItem QelVipItem::From(const QelItemData& item) {
  return {.ItemId = item.ItemId,
          .Durability = wire::Nearest<uint16_t>(item.Durability),
          .Count = wire::Nearest<int16_t>(item.Count),
          .Flag = static_cast<uint8_t>(item.Flag),
          .ExpirationTime = item.Expiration,
          .Data = item};
}

void QelVipWarehousePacket::Fields(QelRecordIo& io) {
  io(Opcode);
  io.Opt(Result);
  if (Opcode == Open && Ok() && io.Has(7)) {
    io(PasswordSet, Expiration);
    // Doesn't travel itself: an expiration of 0 means there is no key.
    HasKey = Expiration != 0;
    StoredItems(io, Items, SlotMax);
  } else if (Opcode == UseKey && Ok() && io.Has(5)) {
    io.Skip(1);
    io(Expiration);
    HasKey = true;
  } else if (Opcode == CheckPassword && Result == 2) {
    io.Opt(PasswordFailCount);
  }
}
