#include "model/items/belongings_text.h"

#include "model/items/item_database.h"
#include "model/items/stack_rules.h"

// The durability is that of gear only: for what stacks the field may hold the amount, or nothing.
std::string SlotsText(std::string_view name, std::span<const QelItemData> slots) {
  std::string text;
  for (size_t i = 0; i < slots.size(); ++i) {
    const QelItemData& item = slots[i];
    if (item.IsEmpty()) continue;
    text += fmt::format(" {}{}={}x{}", name, i, item.ItemId, StackRules::StackQty(item));
    const QelItemResolved row = QelItemDatabase::Resolve(item.ItemId);
    if (!row.IsStackable() && row.MaxDurability() > 1) text += fmt::format("/{}", item.Durability);
  }
  return text;
}
