// Moving and throwing away items, chests, and the familiar.
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "net/records/item_change_records.h"
#include "standin/server/routes.h"
#include "standin/world/actions.h"

namespace {

using namespace QelInventoryLayout;

enum class Holder { Worn, Bag, Costumes, MagicBags, Familiar };

// A place for an item, numbered as on the wire.
struct Place {
  Holder holder;
  uint8_t index;

  QelItemData* In(Hero& hero) const {
    const auto at = [](auto& items, size_t i) { return i < items.size() ? &items[i] : nullptr; };
    switch (holder) {
      case Holder::Worn: return at(hero.Equipped, index);
      case Holder::Bag: return at(hero.Inventory, index);
      case Holder::Costumes: return index < CospMax ? &hero.Cospre[CospOrder[index]] : nullptr;
      case Holder::MagicBags: return at(hero.MagicBags, index);
      case Holder::Familiar: return at(hero.petItems, index);
    }
    return nullptr;
  }
  bool Takes(const QelItemData& item) const {
    if (item.IsEmpty() || (holder != Holder::Worn && holder != Holder::Costumes)) return true;
    const auto row = QelItemDatabase::Resolve(item.ItemId);
    if (!row.Ok()) return false;
    return holder == Holder::Worn
               ? QelItemSlotMap::CanPlaceInEquipSlot(row.Basic->ByAttachPoint, index)
               : QelItemSlotMap::CanPlaceInCospSlot(QelItemSlotMap::InferVisualAttach(row), CospOrder[index]);
  }
};

struct Direction {
  uint8_t code;
  Holder from, to;
};
constexpr Direction kDirections[] = {
    {1, Holder::Bag, Holder::Worn},
    {2, Holder::Worn, Holder::Bag},
    {3, Holder::Bag, Holder::Bag},
    {4, Holder::Worn, Holder::Worn},
    {7, Holder::Bag, Holder::Costumes},
    {8, Holder::Costumes, Holder::Bag},
    {9, Holder::Bag, Holder::MagicBags},
    {10, Holder::MagicBags, Holder::Bag},
    {11, Holder::MagicBags, Holder::MagicBags},
    {12, Holder::Bag, Holder::Familiar},
    {13, Holder::Familiar, Holder::Bag},
};

constexpr std::array<uint8_t, 2> kFamiliar = {1, 5};  // how all messages about it begin

void TellFamiliar(World& world, const Hero& hero) {
  constexpr uint8_t kInfo = 1;
  constexpr std::array<uint8_t, 6> kIds{};
  constexpr std::array<uint8_t, 54> kHealth{};
  const std::string name = QelItemDatabase::Resolve(hero.Equipped[Shoulder].ItemId).DisplayName();
  world.Tell(hero, QelPacket(Opcode::Pet, kFamiliar, kInfo, kIds, name, kHealth, hero.petItems));
}

void Show(World& world, Hero& hero, Place place) {
  if (place.holder != Holder::Worn && place.holder != Holder::Costumes) return;
  const QelItemData& item = *place.In(hero);
  const uint8_t slot = place.holder == Holder::Worn ? place.index : InventoryCosp + place.index;
  world.TellOthers(hero, QelPacket(Opcode::UserLookChange, hero.SocketId, slot, item.ItemId, item.Durability));
  if (slot == Shoulder && QelItemDatabase::IsFamiliar(item.ItemId)) TellFamiliar(world, hero);
}

bool Swap(Hero& hero, uint32_t itemId, Place from, Place to) {
  QelItemData *moved = from.In(hero), *other = to.In(hero);
  if (!moved || !other || moved->IsEmpty() || moved->ItemId != itemId || !to.Takes(*moved) || !from.Takes(*other))
    return false;
  std::swap(*moved, *other);
  return true;
}

QelItemMoveResult Accepted(const Hero& hero) {
  QelItemMoveResult result{.Op = QelItemMoveResult::Move, .Result = 1, .HasStats = true, .MaxWeight = hero.WeightMax};
  std::tie(result.HpMaxInt, result.MpMaxInt) = std::tie(hero.HpMax, hero.MpMax);
  std::tie(result.AttackInt, result.GuardInt) = std::tuple(hero.Attack(), hero.Armour());
  return result;
}

void Move(World& world, Hero& hero, QelByteBuffer& in) {
  const auto way = std::ranges::find(kDirections, in.Get<uint8_t>(), &Direction::code);
  const auto itemId = in.Get<uint32_t>();
  const auto [from, to] = in.Get<std::array<uint8_t, 2>>();
  if (way == std::end(kDirections) || !Swap(hero, itemId, {way->from, from}, {way->to, to}))
    return world.Tell(hero, QelPacket(Opcode::ItemMove, QelItemMoveResult{QelItemMoveResult::Move}));
  world.Tell(hero, QelPacket(Opcode::ItemMove, Accepted(hero)));
  Show(world, hero, {way->from, from});
  Show(world, hero, {way->to, to});
  TellWeight(world, hero);
}

void Arrange(World& world, Hero& hero) {
  auto& bag = hero.Inventory;
  std::ranges::stable_sort(bag, {}, [](const QelItemData& item) { return std::pair(item.IsEmpty(), item.ItemId); });
  const QelItemMoveResult result{
      .Op = QelItemMoveResult::Arrange, .ArrangeOk = true, .Arranged = {bag.begin(), bag.end()}};
  world.Tell(hero, QelPacket(Opcode::ItemMove, result));
}

void OnMove(World& world, Hero& hero, QelByteBuffer& in) {
  const auto sub = in.Get<uint8_t>();
  if (sub == QelItemMoveResult::Move) Move(world, hero, in);
  if (sub == QelItemMoveResult::Arrange) Arrange(world, hero);
}

void OnDestroy(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kWorn = 1;
  const auto [kind, index] = in.Get<std::array<uint8_t, 2>>();
  const auto itemId = in.Get<uint32_t>();
  const Place place{kind == kWorn ? Holder::Worn : Holder::Bag, index};
  QelItemData* item = place.In(hero);
  const bool there = item && !item->IsEmpty() && item->ItemId == itemId;
  world.Tell(hero, QelPacket(Opcode::ItemDestroy, there));
  if (!there) return;
  *item = {};
  Show(world, hero, place);
  TellWeight(world, hero);
}

// ---- Chests

enum ChestRequest : uint8_t { Open = 2, Take };
enum TakeResult : uint8_t { Gone, Item, Coins, BagFull = 7 };

QelItemGetPacket Pocket(Hero& hero, const QelBundleItem& loot) {
  if (loot.ItemId == kCoins) {
    wire::Fit(hero.Gold, int64_t{hero.Gold} + loot.CountInt);
    return {.Result = Coins, .BagPos = -1, .ItemId = kCoins, .GoldInt = hero.Gold};
  }
  const auto place = Stow(hero, loot.ItemId, loot.CountInt);
  if (!place) return {BagFull};
  const QelItemData& item = hero.Inventory[*place];
  QelItemGetPacket taken{.Result = Item, .BagPos = static_cast<int8_t>(*place), .GoldInt = hero.Gold};
  std::tie(taken.ItemId, taken.Durability, taken.CountInt) = std::tie(item.ItemId, item.Durability, item.Count);
  return taken;
}

QelItemGetPacket TakeFrom(QelBundleOpenPacket& chest, Hero& hero, uint32_t itemId, uint16_t slot) {
  if (slot >= chest.Items.size() || chest.Items[slot].IsEmpty() || chest.Items[slot].ItemId != itemId) return {Gone};
  QelItemGetPacket taken = Pocket(hero, chest.Items[slot]);
  std::tie(taken.BundleId, taken.DropPos) = std::tie(chest.BundleId, slot);
  if (taken.Result != BagFull) chest.Items[slot] = {};
  return taken;
}

void OnChest(World& world, Hero& hero, QelByteBuffer& in) {
  const auto sub = in.Get<uint8_t>();
  auto& chests = world.ZoneOf(hero).chests;
  const auto found = chests.find(in.Get<uint32_t>());
  QelBundleOpenPacket none;
  QelBundleOpenPacket& chest = found == chests.end() ? none : found->second;
  if (sub == Open) world.Tell(hero, QelPacket(Opcode::ItemBundleDrop, Open, chest));
  if (sub != Take) return;
  const auto itemId = in.Get<uint32_t>();
  world.Tell(hero, QelPacket(Opcode::ItemBundleDrop, Take, TakeFrom(chest, hero, itemId, in.Get<uint16_t>())));
  TellWeight(world, hero);
  if (found != chests.end() && chest.VisibleCount() == 0) chests.erase(found);
}

// It agrees to collect, but leaves the chests to its owner.
void OnFamiliar(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kCollect = 8;
  if (in.Get<std::array<uint8_t, 2>>() == kFamiliar && in.Get<uint8_t>() == kCollect)
    world.Tell(hero, QelPacket(Opcode::Pet, kFamiliar, kCollect));
}

constexpr PlayRoute kRoutes[] = {
    {Opcode::ItemMove, OnMove},
    {Opcode::ItemDestroy, OnDestroy},
    {Opcode::ItemBundleDrop, OnChest},
    {Opcode::Pet, OnFamiliar},
};

}  // namespace

std::span<const PlayRoute> ItemRoutes() { return kRoutes; }
