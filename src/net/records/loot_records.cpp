/*
 * Reads dropped loot, the content of an opened bundle and the answer to picking something up.
 * Bundles come in several layouts with nothing to tell them apart, so Read tries them on separate
 * copies of the body and keeps the one that shows the most items. For a pickup, the result decides
 * which fields follow.
 */
#include "net/records/loot_records.h"

void QelItemDropPacket::Fields(QelRecordIo& io) {
  io(NpcServerId, BundleId);
  io.Opt(Flag, Scale);
}

void QelBundleItem::Fields(QelRecordIo& io) {
  io.As<uint8_t>(SlotId);
  io(ItemId, Durability, CountInt, Flag, Expiration, Price);
}

int QelBundleOpenPacket::VisibleCount() const {
  return static_cast<int>(std::ranges::count(Items, false, &QelBundleItem::IsEmpty));
}

QelBundleOpenPacket QelBundleOpenPacket::Read(const QelByteBuffer& body) {
  const auto as = [&](auto layout) {
    QelBundleOpenPacket packet;
    QelByteBuffer rest = body.CloneForPeek();
    QelRecordIo io(rest, QelRecordIo::kRead);
    layout(packet, io);
    return packet;
  };
  QelBundleOpenPacket best = as([](auto& packet, auto& io) { packet.Current(io, true); });
  // The other layouts are tried only when this one reports success yet shows nothing. On a tie the
  // earlier one stays.
  if (best.Ok != 1 || best.VisibleCount() > 0) return best;
  for (const auto& other : {as([](auto&packet, auto&io) { packet.Current(io, false); }),
                            as([](auto&packet, auto&io) { packet.Older(io); })})
    if (other.VisibleCount() > best.VisibleCount()) best = other;
  // The older layout takes any Ok but 0, so a find is brought to the same 1.
  if (best.VisibleCount() > 0) best.Ok = 1;
  return best;
}

void QelBundleOpenPacket::Current(QelRecordIo& io, bool withType) {
  io.Opt(Ok);
  if (Ok != 1 || !io.Has(5)) return;
  io(BundleId);
  if (withType) io(BundleType);
  if (!io.Has(1)) return;
  std::vector<QelBundleItem> filled;
  std::ranges::copy_if(Items, std::back_inserter(filled), [](const QelBundleItem& item) { return !item.IsEmpty(); });
  io.List<uint8_t>(filled, 23);
  // The list may skip slots, so each item goes where its SlotId says; an id beyond the last slot
  // is dropped.
  for (const QelBundleItem& item : filled)
    if (item.SlotId < MaxSlots) Items[item.SlotId] = item;
}

void QelBundleOpenPacket::Older(QelRecordIo& io) {
  if (!io.Has(5)) return;
  io(BundleId, Ok);
  // Here items carry no slot number: their place in the message is the slot, at 4 bytes of id and
  // 2 of count.
  for (uint16_t slot = 0; Ok != 0 && slot < MaxSlots && io.Has(6); ++slot) {
    Items[slot].SlotId = slot;
    io(Items[slot].ItemId);
    io.As<int16_t>(Items[slot].CountInt);
  }
}

void QelItemGetPacket::Fields(QelRecordIo& io) {
  io(Result);
  switch (Result) {
    case 0:
    case 4:
    case 6:
    case 7: return;
    case 1:
    case 5: io(BundleId, BagPos, ItemId, Durability, CountInt, Flag, Expiration, ObtainType, Serial, GoldInt); break;
    case 2: io(BundleId, BagPos, ItemId, GoldInt); break;
    case 3: io(BundleId, ItemId, PartyName); break;
    default: io(BundleId); return;
  }
  // Only results 1, 2, 3 and 5 get here; the others have returned.
  io.Opt(DropPos);
}
