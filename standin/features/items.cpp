// Moving and throwing away items, chests, and the familiar.
#include "model/items/bag_ops.h"
#include "model/items/belongings_text.h"
#include "model/items/item_database.h"
#include "model/items/item_slot_map.h"
#include "net/records/item_change_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"
#include "standin/world/fellows.h"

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
      case Holder::Worn: return hero.ownGear ? nullptr : at(hero.Equipped, index);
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
enum FamiliarSub : uint8_t { kInfo = 1, kLootOff = 3, kCollect = 8 };

void TellFamiliar(World& world, const Hero& hero) {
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
  if (slot != Shoulder) return;
  if (QelItemDatabase::IsFamiliar(item.ItemId)) TellFamiliar(world, hero);
  if (item.IsEmpty()) world.Tell(hero, QelPacket(Opcode::Pet, kFamiliar, kLootOff));
}

// The client asks a charm to collect only when it is put on. One that is still worn goes on by itself.
void Welcome(World& world, Hero& hero) {
  TellRatings(world, hero);
  const QelItemData& worn = hero.Equipped[Shoulder];
  if (!worn.IsEmpty() && !QelItemDatabase::IsFamiliar(worn.ItemId))
    world.Tell(hero, QelPacket(Opcode::Pet, kFamiliar, kCollect));
}

bool Swap(Hero& hero, uint32_t itemId, Place from, Place to) {
  QelItemData *moved = from.In(hero), *other = to.In(hero);
  if (!moved || !other || moved->IsEmpty() || moved->ItemId != itemId || !to.Takes(*moved) || !from.Takes(*other))
    return false;
  std::swap(*moved, *other);
  if (hero.BagWithOffers()) return true;
  std::swap(*moved, *other);
  return false;
}

// The client may have taken unasked ratings for the answer, and have moved the items already.
void TellAgain(World& world, Hero& hero, Place place) {
  if (place.holder == Holder::Bag && place.index < hero.Inventory.size()) TellPlace(world, hero, place.index);
  if (place.holder == Holder::Worn && place.index < hero.Equipped.size()) TellWorn(world, hero, place.index);
}

void OnMove(World& world, Hero& hero, QelByteBuffer& in) {
  const auto direction = std::ranges::find(kDirections, in.Get<uint8_t>(), &Direction::code);
  const auto itemId = in.Get<uint32_t>();
  const auto [source, target] = in.Get<std::array<uint8_t, 2>>();
  const QelPacket refusal(Opcode::ItemMove, QelItemMoveResult{QelItemMoveResult::Move});
  if (direction == std::end(kDirections)) return world.Tell(hero, refusal);
  const Place from{direction->from, source}, to{direction->to, target};
  if (!Swap(hero, itemId, from, to)) {
    world.Tell(hero, refusal);
    TellAgain(world, hero, from);
    return TellAgain(world, hero, to);
  }
  TellRatings(world, hero);
  Show(world, hero, from);
  Show(world, hero, to);
  TellWeight(world, hero);
}

void KeepPlacesForOffers(Hero& hero) {
  auto bag = hero.Inventory;
  for (auto& [place, item] : hero.offers)
    place = uint8_t(BagOps::PutBack(bag, place, item, QelItemDatabase::Resolve(item.ItemId).IsStackable()).value_or(0));
}

void OnArrange(World& world, Hero& hero, QelByteBuffer&) {
  auto& bag = hero.Inventory;
  std::ranges::stable_sort(bag, {}, [](const QelItemData& item) { return std::pair(item.IsEmpty(), item.ItemId); });
  KeepPlacesForOffers(hero);
  const QelItemMoveResult result{
      .Op = QelItemMoveResult::Arrange, .ArrangeOk = true, .Arranged = {bag.begin(), bag.end()}};
  world.Tell(hero, QelPacket(Opcode::ItemMove, result));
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
  if (kind == kWorn) TellRatings(world, hero);
  Show(world, hero, place);
  TellWeight(world, hero);
}

// ---- Chests

enum TakeResult : uint8_t { Gone, Item, Coins, BagFull = 7 };

struct Looted {
  std::map<uint32_t, int64_t> pieces;
};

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

// Coins are the whole party's, other things the hero's alone.
QelItemGetPacket TakeFrom(World& world, QelBundleOpenPacket& chest, Hero& hero, uint32_t itemId, uint16_t slot) {
  if (slot >= chest.Items.size() || chest.Items[slot].IsEmpty() || chest.Items[slot].ItemId != itemId) return {Gone};
  QelBundleItem& loot = chest.Items[slot];
  const auto hand = [&](Hero& taker, int32_t count) {
    loot.CountInt = count;
    QelItemGetPacket taken = Pocket(taker, loot);
    std::tie(taken.BundleId, taken.DropPos) = std::tie(chest.BundleId, slot);
    if (taken.Result != BagFull) taker.State<Looted>().pieces[itemId] += count;
    return taken;
  };
  int32_t own = loot.CountInt;
  if (itemId == kCoins)
    own = ShareWithParty(world, hero, own, [&](Hero& member, int32_t part) {
      world.Tell(member, QelPacket(Opcode::ItemBundleDrop, QelBundleOpcode::Take, hand(member, part)));
    });
  const QelItemGetPacket taken = hand(hero, own);
  if (taken.Result != BagFull) loot = {};
  return taken;
}

void OnOpenChest(World& world, Hero& hero, QelByteBuffer& in) {
  const auto& chests = world.ZoneOf(hero).chests;
  const auto found = chests.find(in.Get<uint32_t>());
  const QelBundleOpenPacket chest = found == chests.end() ? QelBundleOpenPacket() : found->second;
  world.Tell(hero, QelPacket(Opcode::ItemBundleDrop, QelBundleOpcode::Open, chest));
}

void OnTakeFromChest(World& world, Hero& hero, QelByteBuffer& in) {
  auto& chests = world.ZoneOf(hero).chests;
  const auto found = chests.find(in.Get<uint32_t>());
  const auto itemId = in.Get<uint32_t>();
  const auto slot = in.Get<uint16_t>();
  const QelItemGetPacket taken =
      found == chests.end() ? QelItemGetPacket{Gone} : TakeFrom(world, found->second, hero, itemId, slot);
  world.Tell(hero, QelPacket(Opcode::ItemBundleDrop, QelBundleOpcode::Take, taken));
  TellWeight(world, hero);
  if (found != chests.end() && found->second.VisibleCount() == 0) chests.erase(found);
}

// It agrees to collect, but leaves the chests to its owner.
void OnFamiliar(World& world, Hero& hero, QelByteBuffer& in) {
  if (in.Get<std::array<uint8_t, 2>>() == kFamiliar && in.Get<uint8_t>() == kCollect)
    world.Tell(hero, QelPacket(Opcode::Pet, kFamiliar, kCollect));
}

// ---- Commands

// What doesn't stack counts by its places, so that two in one place are one too few.
std::string OwnedTogether(Server& server, Words) {
  std::map<uint32_t, int64_t> pieces;
  for (Account& account : server.accounts)
    for (Hero& hero : account.heroes) {
      pieces[kCoins] += hero.Gold;
      for (const std::span<const QelItemData> slots :
           {std::span<const QelItemData>(hero.Equipped), {hero.Inventory}, {hero.Cospre}, {hero.MagicBags}})
        for (const QelItemData& item : slots)
          pieces[item.ItemId] += QelItemDatabase::Resolve(item.ItemId).IsStackable() ? item.Count : 1;
      for (const auto& [item, count] : hero.State<Looted>().pieces) pieces[item] -= count;
    }
  std::string text;
  for (const auto& [item, count] : pieces)
    if (item != 0 && count != 0) text += fmt::format("{}x{} ", item, count);
  return text;
}

void GiveItem(World& world, Hero& hero, Words words) {
  const auto itemId = Number<uint32_t>(words[1]);
  if (!QelItemDatabase::Resolve(itemId).Ok()) throw Wrong(words[1]);
  if (!Give(world, hero, itemId, Number(words[2]))) throw std::runtime_error("the bag is full");
}

void EmptyBag(World& world, Hero& hero, Words) {
  for (const QelItemData& item : hero.Inventory)
    if (const uint32_t itemId = item.ItemId) TakeFromBag(world, hero, itemId, CountInBag(hero, itemId));
}

void FillBag(World& world, Hero& hero, Words) {
  constexpr uint32_t kDagger = 110050000;  // light, and no two share a place
  Give(world, hero, kDagger, QelInventoryLayout::HaveMax);
}

void Gold(World& world, Hero& hero, Words words) {
  SetGold(world, hero, wire::Nearest<int32_t>(Number<uint32_t>(words[1])));
}

void Hunger(World& world, Hero& hero, Words words) { Feed(world, hero, -Number(words[1])); }

std::string Belongings(Server& server, Words) { return BelongingsText(server.Subject()); }

const FeatureRegistration kItems({
    .routes =
        {
            {Opcode::ItemMove, QelItemMoveResult::Move, OnMove},
            {Opcode::ItemMove, QelItemMoveResult::Arrange, OnArrange},
            {Opcode::ItemDestroy, OnDestroy},
            {Opcode::ItemBundleDrop, QelBundleOpcode::Open, OnOpenChest},
            {Opcode::ItemBundleDrop, QelBundleOpcode::Take, OnTakeFromChest},
            {Opcode::Pet, OnFamiliar},
        },
    .commands =
        {
            {"give", "ITEM COUNT", "into its bag", GiveItem},
            {"empty-bag", "", "leaves nothing in its bag", EmptyBag},
            {"full-bag", "", "leaves no place in its bag", FillBag},
            {"hunger", "POINTS", "its familiar loses so many of its 100 points of satisfaction", Hunger},
            {"belongings", "", "its gold and all items that it wears or carries", Belongings},
            {"owned", "", "what all players have together, without what came from chests", OwnedTogether},
            {"gold", "N", "what it has from now on", Gold},
        },
    .entered = Welcome,
});

}  // namespace
