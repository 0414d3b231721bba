#include "standin/world/bag.h"

#include "net/records/item_change_records.h"
#include "standin/world/actions.h"

int32_t CountInBag(const Hero& hero, uint32_t itemId) {
  int32_t count = 0;
  for (const QelItemData& item : hero.Inventory)
    if (item.ItemId == itemId) count += item.Count;
  return count;
}

bool TakeFromBag(World& world, Hero& hero, uint32_t itemId, int32_t count) {
  constexpr uint8_t kBag = 1;
  if (CountInBag(hero, itemId) < count) return false;
  std::vector<QelItemCountChangeEntry> changes;
  for (uint8_t place = 0; place < hero.Inventory.size() && count > 0; ++place) {
    QelItemData& item = hero.Inventory[place];
    if (item.ItemId != itemId) continue;
    const int32_t taken = std::min<int32_t>(item.Count, count);
    count -= taken;
    wire::Fit(item.Count, item.Count - taken);
    if (item.Count == 0) item = {};
    changes.push_back({kBag, place, item.ItemId, false, item});
  }
  world.Tell(hero, QelPacket(Opcode::ItemCountChange, ListOf<uint8_t>(changes)));
  TellWeight(world, hero);
  return true;
}
