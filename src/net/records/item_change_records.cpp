/*
 * Reads the new content of a slot and the answers to moving or sorting, where an id or a result
 * decides whether more follows.
 */
#include "net/records/item_change_records.h"

#include "net/records/inventory_layout.h"

std::optional<QelItemCountChangeEntry> QelItemCountChangeEntry::Read(
    QelByteBuffer& body, const std::function<bool(uint8_t, uint8_t)>& occupied) {
  auto entry = body.Get<QelItemCountChangeEntry>();
  if (entry.ItemId != 0 || occupied(entry.District, entry.Index)) return entry;
  // Fields stops after the id when it is 0, so the filler behind it must go before the next entry
  // is read.
  if (body.Has(15)) body.Skip(15);
  return std::nullopt;
}

void QelItemCountChangeEntry::Fields(QelRecordIo& io) {
  io(District, Index, ItemId);
  Item.ItemId = ItemId;
  if (ItemId == 0) return;
  io(Item.Count, NewItem, Item.Durability, Item.Flag, Item.SpecialId);
  if (Item.SpecialId != 0) SpecialBlock(io, ItemId, Item.Special);
  io(Item.Expiration, Item.Soul, Item.ObtainType, Item.Serial);
}

void QelItemMoveResult::Fields(QelRecordIo& io) {
  io.Opt(Op);
  if (Op == Move) {
    io(Result);
    // 33 values of four bytes and one flag make 133.
    if (Result == 0 || !io.Has(133, HasStats)) return;
    io(HpMaxInt, MpMaxInt, AttackInt, GuardInt, HitRate, EvasionRate, AntiDefence, ItemBonus, StatDelta, Resistance);
    io(MaxWeight, GetItemTargetId);
  } else if (Op == Arrange) {
    io(ArrangeOk);
    Result = ArrangeOk;
    if (!ArrangeOk) return;
    // The bag keeps its full size: places the message doesn't reach stay empty.
    Arranged.resize(QelInventoryLayout::HaveMax);
    for (QelItemData& item : Arranged)
      if (io.Has(QelItemData::FixedSize)) io(item);
  }
}
