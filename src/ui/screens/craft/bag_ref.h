// BagRef: an item that the player has picked from the bag. It stays in the bag; when something else takes its slot,
// the reference is empty, so that nothing is ever spent that the player hasn't seen in the window.
//
//   _source = BagRef(slot);
//   if (_source) game->SendItemCrash(_source.ItemId(), _source.Slot(), _npc);
#pragma once
#include "net/records/inventory_layout.h"
#include "net/records/item_data.h"

inline constexpr int kBagSlots = QelInventoryLayout::HaveMax;
inline constexpr int kBagColumns = 7;

const QelItemData& ItemAtBag(int slot);  // the empty record outside the bag

class BagRef {
 public:
  BagRef() = default;
  explicit BagRef(int slot);

  explicit operator bool() const;
  bool operator==(const BagRef&) const = default;
  const QelItemData& Item() const { return ItemAtBag(Slot()); }
  uint32_t ItemId() const { return Item().ItemId; }
  int Slot() const { return *this ? _slot : -1; }
  bool Is(int slot) const { return slot >= 0 && Slot() == slot; }

  // Lets go for good of an item that has left its slot. True when one had.
  bool DropIfChanged();

 private:
  int _slot = -1;
  uint32_t _itemId = 0;
  std::optional<uint64_t> _serial;  // none for a stack, whose pieces are all alike
};

namespace engine {
class Component;
}

// Asks how many of a stack, and tells `onOk` while the window lives and the stack is still in its slot.
void AskQuantity(engine::Component& window, std::string_view title, BagRef stack, int max,
                 std::function<void(int)> onOk);
