/*
 * Looks into a hero's bag and changes it, and tells the player's client what changed. Room is
 * tried out on a copy of the hero before anything is given, and an award without room is tried
 * again later until it fits. Taking checks the total first, then empties stacks from the front.
 */
#include "standin/world/bag.h"

#include "model/items/item_database.h"
#include "net/records/item_change_records.h"
#include "net/wire/opcodes.h"
#include "standin/world/actions.h"

namespace {

constexpr uint8_t kWorn = 0, kBag = 1;

// Tries again after each wait, without limit, until the whole award fits. The award is copied into
// the task, as the caller's may be gone by then; the world and the hero are held by reference and
// must still exist.
void GiveOnceThereIsRoom(World& world, Hero& hero, const Pieces& award) {
  world.After(1, [&world, &hero, award] {
    if (!HasRoomFor(hero, {&award, 1})) return GiveOnceThereIsRoom(world, hero, award);
    Give(world, hero, award.itemId, award.count);
  });
}

void TellItem(World& world, const Hero& hero, uint8_t district, uint8_t index, const QelItemData& item) {
  const std::vector<QelItemCountChangeEntry> change{
      {.District = district, .Index = index, .ItemId = item.ItemId, .Item = item}};
  world.Tell(hero, QelPacket(Opcode::ItemCountChange, ListOf<uint8_t>(change)));
}

}  // namespace

int32_t CountInBag(const Hero& hero, uint32_t itemId) {
  int32_t count = 0;
  for (const QelItemData& item : hero.Inventory)
    if (item.ItemId == itemId) count += item.Count;
  return count;
}

// The hero is a copy, so Stow fills its bag only on trial, and each item finds the places taken by
// those before it. With one place free, two pieces that don't stack fail at the second.
bool HasRoomFor(Hero hero, std::span<const Pieces> items) {
  for (const auto& [itemId, count] : items) {
    if (itemId == kCoins) continue;
    if (count > kLargestStack) return false;
    const bool stacks = QelItemDatabase::Resolve(itemId).IsStackable();
    for (int32_t place = 0; place < (stacks ? 1 : count); ++place)
      if (!Stow(hero, itemId, stacks ? count : 1)) return false;
  }
  return true;
}

void Award(World& world, Hero& hero, const Pieces& award) {
  if (HasRoomFor(hero, {&award, 1})) return void(Give(world, hero, award.itemId, award.count));
  const std::string name = QelItemDatabase::Resolve(award.itemId).DisplayName();
  TellNotice(world, hero, "Your bag is full. Make room for: " + name);
  GiveOnceThereIsRoom(world, hero, award);
}

// Stacks of 5 and 3, asked for 6, end as 0 and 2.
bool TakeFromBag(World& world, Hero& hero, uint32_t itemId, int32_t count) {
  if (CountInBag(hero, itemId) < count) return false;
  std::vector<QelItemCountChangeEntry> changes;
  for (uint8_t place = 0; place < hero.Inventory.size() && count > 0; ++place) {
    QelItemData& item = hero.Inventory[place];
    if (item.ItemId != itemId) continue;
    const int32_t taken = std::min<int32_t>(item.Count, count);
    count -= taken;
    wire::Fit(item.Count, item.Count - taken);
    // An emptied place turns blank before it is recorded, so its entry carries the blank item.
    if (item.Count == 0) item = {};
    changes.push_back({kBag, place, item.ItemId, false, item});
  }
  world.Tell(hero, QelPacket(Opcode::ItemCountChange, ListOf<uint8_t>(changes)));
  TellWeight(world, hero);
  return true;
}

void TellPlace(World& world, Hero& hero, uint8_t place) {
  TellItem(world, hero, kBag, place, hero.Inventory.at(place));
  TellWeight(world, hero);
}

void TellWorn(World& world, Hero& hero, uint8_t slot) { TellItem(world, hero, kWorn, slot, hero.Equipped.at(slot)); }

void SetDurability(World& world, Hero& hero, uint8_t slot, int32_t left) {
  hero.Equipped.at(slot).Durability = left;
  world.Tell(hero, QelPacket(Opcode::DurabilityChange, slot, left));
}
