// Where a bag item goes that is tapped in the inventory while a shop, the warehouse or a trade is open.
//
//   if (QelNpcInventoryBridge::TryHandleBagClick(bagIndex, item)) return;      // a window has taken it
#pragma once

struct QelItemData;

namespace QelNpcInventoryBridge {

bool TryHandleBagClick(int bagIndex, const QelItemData& item);

}  // namespace QelNpcInventoryBridge
