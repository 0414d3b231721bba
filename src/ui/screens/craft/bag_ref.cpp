/*
 * Ties a picked item to its bag slot by item id and, for an unstackable item, by serial too, and
 * compares both with the live inventory at each use.
 */
#include "ui/screens/craft/bag_ref.h"

#include "model/items/item_database.h"
#include "model/units/player_state.h"
#include "ui/screens/inventory/countable_qty_popup.h"

const QelItemData& ItemAtBag(int slot) {
  static const QelItemData kNothing;
  return slot >= 0 && slot < kBagSlots ? QelPlayerState::Current().Inventory[size_t(slot)] : kNothing;
}

BagRef::BagRef(int slot) : _slot(slot), _itemId(ItemAtBag(slot).ItemId) {
  if (_itemId && !QelItemDatabase::Resolve(_itemId).IsStackable()) _serial = ItemAtBag(slot).Serial;
}

// With no _serial, value_or yields the slot's own serial, so that for a stack the id alone
// decides.
BagRef::operator bool() const {
  const QelItemData& item = ItemAtBag(_slot);
  return _itemId != 0 && item.ItemId == _itemId && _serial.value_or(item.Serial) == item.Serial;
}

bool BagRef::DropIfChanged() {
  if (*this || _itemId == 0) return false;
  *this = {};
  return true;
}

void AskQuantity(Component& window, std::string_view title, BagRef stack, int max, std::function<void(int)> onOk) {
  auto* popup = QelCountableQtyPopup::Instance();
  // Without a popup the whole `max` is taken, and a max of 0 answers 1.
  if (max <= 1 || !popup) return onOk(std::max(max, 1));
  popup->Show(title, max, [alive = Ref(window), stack, max, onOk = std::move(onOk)](int amount) {
    if (alive && stack) onOk(std::clamp(amount, 1, max));
  });
}
