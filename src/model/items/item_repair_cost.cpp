/*
 * Prices a repair as the cost of a full one times the share of durability lost; the item overload
 * checks CanRepair first, then passes the buy price on.
 */
#include "model/items/item_repair_cost.h"

#include "data/rows/item_rows.h"
#include "kit/engine.h"
#include "model/items/item_database.h"

namespace QelItemRepairCost {

bool CanRepair(const QelItemResolved& item) {
  return item.Ok() && item.MaxDurability() > 1 && item.Basic->ByClass != 255 &&
         item.Basic->ISaleType != SellTypeNoRepairs;
}

uint32_t Calculate(const QelItemResolved& item, int32_t currentDurability) {
  return CanRepair(item) ? Calculate(QelItemDatabase::GetBuyPrice(item.ItemId), item.MaxDurability(), currentDurability)
                         : 0;
}

uint32_t Calculate(int32_t buyPrice, int32_t maxDurability, int32_t currentDurability) {
  const int32_t missing = maxDurability - std::max(currentDurability, 0);
  if (maxDurability <= 1 || missing <= 0) return 0;
  const int32_t price = std::max(buyPrice, 0);
  // A price of 10000 gives 1000 + 0.999; with 50 of 100 durability missing that is 500.4995, cut
  // to 500.
  const double whole = std::pow(price, 0.75) + static_cast<float>(price - 10) / 10000.0f;
  return static_cast<uint32_t>(std::max(whole * missing / maxDurability, 0.0));
}

}  // namespace QelItemRepairCost
