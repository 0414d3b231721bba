/*
 * Applies the server's item messages to the player's slots: counts, wear, repairs, loot and
 * upgrades. Slots are looked up through SlotRef, which gives null for a place outside the
 * container, so a bad index from the wire changes no slot. Loot and count changes in the bag also
 * go to TakenItems, because the server's word on a slot settles the consumables still waiting
 * there. The handlers then raise the player's Changed event, and those that can alter worn gear
 * dress the character again.
 */
#include "items/service/item_service.h"
#include "items/service/taken_items.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/bag_ops.h"
#include "model/items/item_database.h"
#include "model/items/item_label.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "net/records/item_change_records.h"
#include "net/records/item_upgrade_packet.h"
#include "net/records/loot_records.h"

namespace {

// The numbers are those of the packet's Result byte, counted from 0, so the order must stay:
// kCoins is 2 and kBagFull is 7.
enum LootResult : uint8_t {
  kNothing,
  kTaken,
  kCoins,
  kTakenByMember,
  kNotYours,
  kShared,
  kTooHeavy,
  kBagFull,
};

QelPlayerState& Player() { return QelPlayerState::Current(); }

// For anything but gear the field would be read as an amount.
int32_t DurabilityOf(const QelItemGetPacket& taken) {
  const QelItemResolved item = QelItemDatabase::Resolve(taken.ItemId);
  const bool wearsOut = item.Ok() && !item.IsStackable() && item.MaxDurability() > 1;
  // Gear that wears out gets at least 1, so a reported 0 becomes 1. The rest gets a plain 1.
  return wearsOut ? std::max(taken.Durability, 1) : 1;
}

void TakeItem(const QelItemGetPacket& taken) {
  QelItemData* slot = SlotRef{SlotRef::Bag, taken.BagPos}.Slot();
  if (!slot) return;
  // The packet gives the slot's new total, not an addition: 5 pieces and a Count() of 8 end at 8.
  // The same item keeps its other fields, while a different one replaces the whole record.
  if (slot->ItemId == taken.ItemId)
    slot->Count = taken.Count();
  else
    *slot = {.ItemId = taken.ItemId, .Durability = DurabilityOf(taken), .Count = std::max<int32_t>(taken.Count(), 1)};
  // Without this, a piece used from this slot could later be given back on top of the total just
  // written.
  TakenItems::BagSlotTold(taken.BagPos);
  Player().ApplyGold(taken.Gold());
  Player().Changed();
  QelItemService::PlayInvSound(taken.ItemId);
  const QelItemResolved item = QelItemDatabase::Resolve(taken.ItemId);
  QelMsgBus::Loot(item.Ok() ? "Picked up " + item.DisplayName() : fmt::format("Picked up item {}", taken.ItemId));
}

void TakeCoins(uint32_t total) {
  // The packet carries the new balance, so the gain is the difference, taken before ApplyGold:
  // 1250 after 1000 is a gain of 250. Signed 64 bits let a lower balance come out negative instead
  // of wrapping.
  const int64_t gained = int64_t(total) - int64_t(Player().Gold);
  Player().ApplyGold(total);
  // A balance that hasn't grown is still applied, but without text or sound.
  if (gained < 1) return;
  QelMsgBus::Loot(QelPartyState::Current().IsInParty() ? "Party coins: +" + Grouped(gained)
                                                       : fmt::format("Picked up {} Coins.", Grouped(gained)));
  QelItemService::PlayInvSound(kCoinsItemId);
}

void BecomeUpgraded(QelItemData& slot, uint32_t itemId) {
  slot.ItemId = itemId;
  slot.Count = std::max(slot.Count, 1);
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  // An unresolved item keeps its old durability, as there is no maximum to fill it to.
  if (const auto most = int16_t(item.MaxDurability()); item.Ok() && most > 0) slot.Durability = most;
}

}  // namespace

void QelItemService::ApplyCountChange(const QelItemCountChangeEntry& change) {
  // Indexed by the message's District. Both 2 and 3 lead to the costume, and anything from 5 on
  // finds no slot.
  constexpr SlotRef::Container kDistricts[] = {SlotRef::Equipped, SlotRef::Bag, SlotRef::Costume, SlotRef::Costume,
                                               SlotRef::MagicBag};
  QelItemData* slot =
      change.District < std::size(kDistricts) ? SlotRef{kDistricts[change.District], change.Index}.Slot() : nullptr;
  // Item id 0 empties the slot. Otherwise the whole record is replaced, not just the count.
  if (slot) *slot = change.ItemId ? change.Item : QelItemData();
  if (slot && kDistricts[change.District] == SlotRef::Bag) TakenItems::BagSlotTold(change.Index);
  Player().Changed();
  RefreshAppearance();
}

void QelItemService::ApplyDurability(uint8_t slot, int32_t durability) {
  QelItemData* item = SlotRef{SlotRef::Equipped, slot}.Item();
  if (!item) return;
  // Held within signed 16 bits, so 40000 is kept as 32767.
  item->Durability = std::clamp<int32_t>(durability, INT16_MIN, INT16_MAX);
  Player().Changed();
}

void QelItemService::ApplyRepairedDurability(uint8_t pos, uint8_t slot, uint32_t itemId) {
  constexpr uint8_t kWorn = 1, kInBag = 2;
  if (pos != kWorn && pos != kInBag) return;
  QelItemData* item = SlotRef{pos == kWorn ? SlotRef::Equipped : SlotRef::Bag, slot}.Item();
  const QelItemResolved resolved = QelItemDatabase::Resolve(itemId);
  // The message names the item, so a slot that holds something else by now isn't touched. It
  // carries no amount: a repair fills up to the maximum.
  if (!item || item->ItemId != itemId || !resolved.Ok() || resolved.MaxDurability() < 2) return;
  item->Durability = int16_t(resolved.MaxDurability());
  Player().Changed();
}

void QelItemService::ApplyLootGet(const QelItemGetPacket& taken) {
  switch (taken.Result) {
    case kNothing:
    case kNotYours: return;
    case kCoins: return TakeCoins(taken.Gold());
    case kTakenByMember:
      return QelMsgBus::Loot(fmt::format("{} got {}", taken.PartyName.empty() ? "Someone" : taken.PartyName,
                                         ItemLabel(taken.ItemId).name));
    case kTooHeavy:
      return QelMsgBus::LootFail(
          "You cannot trade or pick up items because you have either exceeded the possible quantity or the weight.");
    case kBagFull: return QelMsgBus::LootFail("You cannot pick up the item because your item inventory is full.");
  }
  // Coins are told by their item id before the result is looked at. For other items, a result
  // number not listed above does nothing.
  if (taken.ItemId == kCoinsItemId)
    TakeCoins(taken.Gold());
  else if (taken.Result == kTaken || taken.Result == kShared)
    TakeItem(taken);
}

void QelItemService::ApplyUpgradeResult(const QelItemUpgradePacket& answer) {
  constexpr uint8_t kPreview = 2, kSucceeded = 1;
  // A preview changes nothing, and of the results just 0 and 1 go on. The check for an empty list
  // has to come before front().
  if (answer.UpgradeType == kPreview || answer.Result > kSucceeded || answer.Items.empty()) return;
  const auto& origin = answer.Items.front();
  if (QelItemData* slot = SlotRef{SlotRef::Bag, origin.BagPos}.Slot()) {
    // The first entry is the item being upgraded. It lives on under the id sent back when the
    // upgrade succeeded or was recovered; otherwise its slot is emptied.
    if ((answer.Result == kSucceeded || answer.HasLogosRecover) && origin.ItemId)
      BecomeUpgraded(*slot, origin.ItemId);
    else
      *slot = {};
  }
  for (const auto& material : std::span(answer.Items).subspan(1)) {
    QelItemData* slot = SlotRef{SlotRef::Bag, material.BagPos}.Item();
    // One piece is spent for each entry, and just where the named material still lies in that
    // slot.
    if (slot && slot->ItemId == material.ItemId) BagOps::TakeFrom(*slot, 1);
  }
  Player().Changed();
  RefreshAppearance();
}
