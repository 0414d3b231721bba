/*
 * Turns the price list of a shop into quotes by item and wear, and scales the fitting quote to the
 * wear an item has when its cost is asked.
 */
#include "ui/screens/shop/repair_quotes.h"

#include "model/items/item_database.h"
#include "model/items/item_repair_cost.h"
#include "model/units/player_state.h"
#include "net/records/npc_trade_records.h"

namespace {

// Durability below 0 counts as 0, and durability above the maximum gives no wear rather than a
// negative one.
int64_t WearOf(const QelItemData& item) {
  const int64_t whole = QelItemDatabase::Resolve(item.ItemId).MaxDurability();
  return std::max<int64_t>(whole - std::max(item.Durability, 0), 0);
}

}  // namespace

void RepairQuotes::Keep(const QelTradeNpcPacket& shop) {
  const auto& player = QelPlayerState::Current();
  const size_t worn = player.Equipped.size();
  _quotes.clear();
  for (size_t i = 0; i < shop.Inventory.size(); ++i) {
    // The list holds the worn items first and then the bag: with 14 worn slots, entry 16 is bag
    // slot 2.
    const QelItemData& item = i < worn ? player.Equipped[i] : player.Inventory[i - worn];
    const uint32_t price = shop.Inventory[i].RepairPrice;
    if (item.IsEmpty() || price == 0) continue;
    // Items without wear are left out, as CostOf divides by the wear.
    if (const int64_t wear = WearOf(item)) _quotes.push_back({.itemId = item.ItemId, .wear = wear, .price = price});
  }
}

uint32_t RepairQuotes::CostOf(const QelItemData& item) const {
  const int64_t wear = WearOf(item);
  const Quote* best = nullptr;
  // The first quote for the item serves until one with exactly the same wear turns up. A price of
  // 1000 for a wear of 50 becomes 1200 at a wear of 60.
  for (const Quote& quote : _quotes)
    if (quote.itemId == item.ItemId && (!best || quote.wear == wear)) best = &quote;
  if (!best) return QelItemRepairCost::Calculate(QelItemDatabase::Resolve(item.ItemId), item.Durability);
  // The cost grows with the wear, which goes on while the window is open.
  return uint32_t(std::min<int64_t>(best->price * wear / best->wear, UINT32_MAX));
}
