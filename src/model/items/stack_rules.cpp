/*
 * Reads and writes the number of pieces in a slot, which sits in either Count or Durability.
 * StackQty picks the field, StackLivesInDurability tells which one it was, and the setters write
 * back to that same field. The last two functions work out the texts and numbers that a slot
 * shows.
 */
#include "model/items/stack_rules.h"

#include "model/items/consumables.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"

namespace StackRules {
namespace {

constexpr uint8_t kClassCharges = 255, kClassUsable = 97;

bool MayCountInDurability(const QelItemResolved& item) {
  return item.IsStackable() || item.Basic->ByClass == kClassCharges || item.Basic->ByClass == kClassUsable ||
         item.MaxDurability() < 2 || QelConsumables::IsUsableConsumable(item);
}

}  // namespace

int StackQty(const QelItemData& item) {
  if (item.IsEmpty()) return 0;
  // A Count above 1 settles it without a lookup. Count 1 with Durability 30 gives 30 if the item
  // may count that way, else 1.
  if (item.Count > 1 || item.Durability <= 1) return item.Count;
  const QelItemResolved resolved = QelItemDatabase::Resolve(item.ItemId);
  return resolved.Ok() && MayCountInDurability(resolved) ? item.Durability : item.Count;
}

bool StackLivesInDurability(const QelItemData& item) {
  // The first two tests keep out chance matches: Count 3 with Durability 3 is a stack in Count.
  return item.Count <= 1 && item.Durability >= 2 && StackQty(item) == item.Durability;
}

QelItemData SetVisibleStack(QelItemData item, int quantity) {
  if (quantity < 1) return {};
  // Asked before either field changes, since the answer depends on both.
  if (StackLivesInDurability(item)) {
    item.Durability = quantity;
    item.Count = 1;
  } else {
    item.Count = quantity;
  }
  return item;
}

QelItemData AddVisibleStack(const QelItemData& dest, const QelItemData& source, int pieces) {
  if (dest.IsEmpty()) return SetVisibleStack(source, pieces);
  // Added in 64 bits and capped at INT32_MAX, because the sum could overflow an int.
  const int64_t sum = int64_t(std::max(StackQty(dest), 0)) + pieces;
  return SetVisibleStack(dest, int(std::min<int64_t>(sum, INT32_MAX)));
}

std::string ResolvePlusLabel(uint32_t itemId) {
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  if (!itemId || !item.Ok()) return "";
  const bool upgradable = QelItemSlotMap::IsArmorPart(item.Basic->ByAttachPoint) ||
                          QelItemSlotMap::IsJewelry(item.Basic->ByAttachPoint) ||
                          QelItemSlotMap::IsWeaponClass(item.Basic->ByClass);
  const int plus = upgradable ? item.ResolvePlus() : 0;
  return plus > 0 ? fmt::format("+{}", plus) : "";
}

int VisibleStack(const QelItemData& item, std::string_view plusLabel) {
  if (item.IsEmpty() || !QelItemDatabase::Resolve(item.ItemId).IsStackable()) return 0;
  if (plusLabel.empty()) return StackQty(item);
  // Beside a plus label only Count is used, so a durability doesn't appear as a number of pieces.
  return item.Count >= 2 ? item.Count : 0;
}

}  // namespace StackRules
