// What both warehouses do with the stacks in their cells.
//
//   _items[i] = StoredStacks::AsItem(packet.Items[i]);
//   StoredStacks::Move(player.Inventory[3], _items[i], itemId, 20);      // once the server has accepted it
#pragma once
#include "net/records/item_data.h"

struct QelVipItem;
struct QelWarehouseItem;

namespace StoredStacks {

QelItemData AsItem(const QelWarehouseItem&);
QelItemData AsItem(const QelVipItem&);

// Each side changes only if it can: `from` while it holds that item, `to` unless it holds another one.
void Move(QelItemData& from, QelItemData& to, uint32_t itemId, int count, int cap = INT32_MAX);

}  // namespace StoredStacks
