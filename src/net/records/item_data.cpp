#include "net/records/item_data.h"

void QelItemData::Fields(QelRecordIo& io) {
  io(ItemId, Durability, Count, Flag, SpecialId);
  if (SpecialId != 0 && !SpecialBlock(io, ItemId, Special)) {
    // How long the block is depends on the class, so the rest of the message can't be read either.
    throw std::runtime_error(
        fmt::format("MyInfo special block class unknown item={} class={}", ItemId, ItemClassOf(ItemId)));
  }
  io(Expiration, Soul, ObtainType, Serial);
}
