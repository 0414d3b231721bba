/*
 * Turns both kinds of warehouse cell into plain item records, preferring the cell's full data and
 * otherwise filling one from its loose fields, and moves amounts between two such records.
 */
#include "ui/screens/inventory/stored_stacks.h"

#include "model/items/stack_rules.h"
#include "net/records/vip_warehouse_packet.h"
#include "net/records/warehouse_packet.h"

using namespace StackRules;

QelItemData StoredStacks::AsItem(const QelWarehouseItem& cell) {
  if (cell.IsEmpty()) return {};
  if (!cell.Data.IsEmpty()) return cell.Data;
  return {.ItemId = cell.ItemId, .Durability = cell.Duration, .Count = cell.Count};
}

QelItemData StoredStacks::AsItem(const QelVipItem& cell) {
  if (cell.ItemId == 0) return {};
  if (!cell.Data.IsEmpty()) return cell.Data;
  return {.ItemId = cell.ItemId,
          .Durability = cell.Durability,
          .Count = cell.Count,
          .Flag = cell.Flag,
          .Expiration = cell.ExpirationTime};
}

// With 30 in `from` and a count of 20, 10 stay behind and `to` gains 20, cut to `cap` if the sum
// is higher.
void StoredStacks::Move(QelItemData& from, QelItemData& to, uint32_t itemId, int count, int cap) {
  const bool stillThere = from.ItemId == itemId;
  // Copied before `from` shrinks.
  const QelItemData moved = stillThere ? from : QelItemData{.ItemId = itemId, .Count = count};
  if (stillThere) from = SetVisibleStack(from, std::max(StackQty(from), 0) - count);
  if (!to.IsEmpty() && to.ItemId != itemId) return;
  to = AddVisibleStack(to, moved, count);
  if (StackQty(to) > cap) to = SetVisibleStack(to, cap);
}
