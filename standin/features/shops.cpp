// Merchants: their wares, buying, selling and repairs.
#include "kit/pick.h"
#include "model/items/bag_ops.h"
#include "model/items/item_database.h"
#include "model/items/item_repair_cost.h"
#include "model/items/stack_rules.h"
#include "net/records/npc_trade_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/bag.h"
#include "standin/world/rows.h"

namespace {

// Sells, buys and repairs items at the NPCs listed in kWares. ListWares shows the pages and prices
// when a hero talks to one; OnBuy, OnSell and OnRepair then look the merchant up again through
// MerchantNear, check the request and only afterwards touch gold or items. The prices rest on
// PriceOf, which reads the table that is loaded at the start. Trades end in Settle, which moves
// the gold and sends the new state, or in Refuse.
enum Request : uint8_t { kBuy = 1, kSell };
enum Refusal : uint8_t { kNoMerchant = 1, kWrongItem, kTooPoor, kTooMuch };
constexpr uint16_t kSella = 301;
constexpr uint16_t kDorrek = 302;
constexpr uint16_t kMarek = 1881;
constexpr uint16_t kTamsel = 18004;
constexpr uint16_t kHulda = 29999;
constexpr float kReach = 13;

using Page = std::vector<uint32_t>;
const std::vector<Page> kForTravellers = {{140010000, 140020000, 140040000, 140060000}};
// Keyed by the NPC's kind. Being a key here is what makes an NPC a merchant, for ListWares as well
// as MerchantNear. The order of pages and items is the one the client receives as Page and Pos.
const std::map<uint16_t, std::vector<Page>> kWares = {
    {kSella,
     {{140010000, 140020000, 140030000, 140040000, 140050000, 140060000, 140070000, 391010000, 140080000, 140090000,
       135010000, 135020000},
      {379221000, 379205000, 379016000, 379159000, 379152000, 379256000, 379257000}}},
    {kDorrek,
     {{110010001, 110010007, 110020000, 110030000, 110040000, 110050000, 391010000, 140070000, 120010000, 120020000,
       120030000, 120040000, 120050000},
      {125010000, 125020000, 125030001, 125040000}}},
    // The client offers a trade with everybody who has services.
    {kMarek, kForTravellers},
    {kTamsel, kForTravellers},
    {kHulda, kForTravellers},
};

struct Price {
  uint32_t id = 0;
  int32_t price = 0;
  static void Fields(FieldList& f) { f("id", &Price::id)("price", &Price::price); }
};
// Filled by the start hook below. Until then PriceOf finds no row and returns 0.
std::vector<Price> prices;

// A variant costs what its base item does, and half as much again for each upgrade beyond the first.
int32_t PriceOf(uint32_t itemId) {
  // Clearing the last three digits leads from a variant to its base row: 110010007 is looked up as
  // 110010000.
  const auto row = std::ranges::find(prices, itemId / 1000 * 1000, &Price::id);
  const int upgrades = std::max(QelItemDatabase::Resolve(itemId).ResolvePlus() - 1, 0);
  // With a base price of 1000, plus 3 counts as two upgrades and costs 1000 + 500 * 2 = 2000. Plus
  // 0 and plus 1 both cost 1000. An item without a row costs 0.
  return row == prices.end() ? 0 : row->price + row->price / 2 * upgrades;
}

// A piece of what lies there. A bottle that has been drunk from is worth what is left in it.
int32_t SellPriceOf(const QelItemData& item) {
  if (item.IsEmpty()) return 0;
  const int32_t full = StackRules::StackQty(NewItem(item.ItemId));
  // The cap at a new item's quantity keeps a larger stack from raising the price of a single
  // piece.
  const int32_t left = std::min(StackRules::StackQty(item), full);
  // A price of 600 with 5 of 10 left gives 600 / 6 * 5 / 10 = 50. The lower bound of 1 means that
  // even an item without a price row sells for something.
  return std::max(PriceOf(item.ItemId) / 6 * left / full, 1);
}

// kWares.at throws for an NPC that isn't a key, so the merchant has to come from MerchantNear.
bool Stocks(const Npc& merchant, uint32_t itemId) {
  return std::ranges::any_of(kWares.at(merchant.kind->id),
                             [=](const Page& page) { return std::ranges::count(page, itemId) > 0; });
}

int32_t RepairCostOf(const QelItemData& item) {
  const int32_t maxDurability = QelItemDatabase::Resolve(item.ItemId).MaxDurability();
  return QelItemRepairCost::Calculate(PriceOf(item.ItemId), maxDurability, item.Durability);
}

// Null stands for an unknown id, an NPC without wares, a dead hero or one who is too far away;
// callers treat them alike. A distance of exactly kReach still counts as near.
const Npc* MerchantNear(World& world, const Hero& hero, int16_t id) {
  const Npc* npc = world.ZoneOf(hero).FindNpc(id);
  const bool serves = npc && kWares.contains(npc->kind->id) && !hero.Dead();
  return serves && FlatDistance(npc->at, hero.At()) <= kReach ? npc : nullptr;
}

bool ListWares(World& world, Hero& hero, const Npc& npc) {
  const auto pages = kWares.find(npc.kind->id);
  if (pages == kWares.end()) return false;
  QelTradeNpcPacket shop;
  for (uint8_t page = 0; page < pages->second.size(); ++page)
    for (uint8_t place = 0; const uint32_t item : pages->second[page])
      shop.Items.push_back({.Page = page, .Pos = place++, .ItemId = item, .BuyPrice = uint32_t(PriceOf(item))});
  // The price list runs through the worn slots first and the bag after them: if 14 slots were
  // worn, entry 14 would be the first of the bag. Empty slots sell for 0.
  for (size_t i = 0; i < shop.Inventory.size(); ++i) {
    const size_t worn = hero.Equipped.size();
    const QelItemData& item = i < worn ? hero.Equipped[i] : hero.Inventory[i - worn];
    shop.Inventory[i].SellPrice = SellPriceOf(item);
    shop.Inventory[i].RepairPrice = RepairCostOf(item);
  }
  world.Tell(hero, QelPacket(Opcode::ItemTradeStart, shop));
  return true;
}

// ---- Buying and selling

void Refuse(World& world, const Hero& hero, Refusal why) {
  world.Tell(hero, QelPacket(Opcode::NpcTrade, uint8_t{0}, uint8_t{why}));
}

// Income is negative for a purchase, while TotalValue carries its size without the sign. Call this
// after the bag has changed, since the prices sent here are those of its present contents. The
// caller has already made sure that the gold stays in range.
void Settle(World& world, Hero& hero, const Npc& merchant, int32_t income) {
  hero.Gold += income;
  QelItemTradeResultPacket result{.Success = true,
                                  .HasInventoryGold = true,
                                  .NpcType = merchant.kind->type,
                                  .InventoryValue = hero.Gold,
                                  .TotalValue = std::abs(income)};
  for (size_t i = 0; i < result.BagPrices.size(); ++i) result.BagPrices[i] = SellPriceOf(hero.Inventory[i]);
  world.Tell(hero, QelPacket(Opcode::NpcTrade, result));
  TellWeight(world, hero);
}

struct Line {
  uint32_t item = 0;
  uint8_t place = 0;
  int32_t count = 0;

  // Braces evaluate from left to right, so the fields are read in the order of the message: item,
  // place, count.
  static Line Read(QelByteBuffer& in) { return {in.Get<uint32_t>(), in.Get<uint8_t>(), in.Get<int32_t>()}; }
  // This must hold before place is used as an index. A count below 1 has to fail too, for a
  // negative one would turn the cost of a purchase into income.
  bool Fits(const Hero& hero) const { return item != 0 && place < hero.Inventory.size() && count >= 1; }
};

void OnBuy(World& world, Hero& hero, QelByteBuffer& in) {
  const Npc* merchant = MerchantNear(world, hero, in.Get<int16_t>());
  in.Skip(1);
  const Line line = Line::Read(in);
  if (!merchant) return Refuse(world, hero, kNoMerchant);
  if (!line.Fits(hero) || !Stocks(*merchant, line.item)) return Refuse(world, hero, kWrongItem);
  QelItemData& slot = hero.Inventory[line.place];
  const QelItemResolved item = QelItemDatabase::Resolve(line.item);
  // A stackable item may join its own kind or take an empty slot; anything else needs an empty
  // slot and comes one at a time.
  const bool hasRoom =
      item.IsStackable() ? slot.IsEmpty() || slot.ItemId == line.item : slot.IsEmpty() && line.count == 1;
  if (!hasRoom) return Refuse(world, hero, kWrongItem);
  // Counted in 64 bits, as 1000000 * 3000 wouldn't fit in 32. Once the cost is known to be no more
  // than the hero's gold, the cast for Settle below loses nothing.
  const int64_t cost = int64_t{PriceOf(line.item)} * line.count;
  if (cost > hero.Gold) return Refuse(world, hero, kTooPoor);
  // The count is limited first, which keeps the product for the weight small. Tenths are rounded
  // down after multiplying: 3 pieces of 15 tenths add 45 / 10 = 4.
  if (int64_t{slot.Count} + line.count > kFullStack ||
      hero.Load() + item.WeightTenths() * line.count / 10 > hero.WeightMax)
    return Refuse(world, hero, kTooMuch);
  BagOps::AddTo(slot, NewItem(line.item), line.count);
  Settle(world, hero, *merchant, -int32_t(cost));
}

// All lines or none.
void OnSell(World& world, Hero& hero, QelByteBuffer& in) {
  const Npc* merchant = MerchantNear(world, hero, in.Get<int16_t>());
  if (!merchant) return Refuse(world, hero, kNoMerchant);
  // The lines are taken from a copy, so a refusal halfway through leaves the hero's own bag as it
  // was.
  auto bag = hero.Inventory;
  int64_t income = 0;
  for (int lines = in.Get<uint8_t>(); lines > 0; --lines) {
    const Line line = Line::Read(in);
    // Each line is checked against what the earlier ones left: of a stack of 5, two lines of 3
    // fail at the second, which finds only 2.
    if (!line.Fits(hero) || bag[line.place].ItemId != line.item || bag[line.place].Count < line.count)
      return Refuse(world, hero, kWrongItem);
    // Priced before the pieces are taken, because a slot that has been emptied is worth 0.
    income += int64_t{SellPriceOf(bag[line.place])} * line.count;
    BagOps::TakeFrom(bag[line.place], line.count);
  }
  if (hero.Gold + income > INT32_MAX) return Refuse(world, hero, kTooMuch);
  hero.Inventory = bag;
  Settle(world, hero, *merchant, int32_t(income));
}

// ---- Repairs

QelItemData* SlotOf(Hero& hero, bool worn, size_t index) {
  // Null for an index outside the slots or for an empty slot, so callers need a single test.
  const auto slots = worn ? std::span<QelItemData>(hero.Equipped) : hero.Inventory;
  return index < slots.size() && !slots[index].IsEmpty() ? &slots[index] : nullptr;
}

void OnRepair(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kWorn = 1;
  const bool worn = in.Get<uint8_t>() == kWorn;
  QelItemData* item = SlotOf(hero, worn, in.Get<uint8_t>());
  const Npc* merchant = MerchantNear(world, hero, in.Get<int16_t>());
  // The order matters: the null checks come before the item is used. The reply goes out in either
  // case, with the gold as it then stands.
  const bool done = merchant && item && item->ItemId == in.Get<uint32_t>() && RepairCostOf(*item) <= hero.Gold;
  if (done) {
    // Paid before the mending, as the cost is worked out from the durability that the next line
    // restores.
    hero.Gold -= RepairCostOf(*item);
    item->Durability = NewItem(item->ItemId).Durability;
  }
  world.Tell(hero, QelPacket(Opcode::ItemRepairRequest, done, hero.Gold));
}

void WearOut(World& world, Hero& hero, Words words) {
  const bool worn = words[1] == "worn";
  const auto index = Number<uint8_t>(words[2]);
  QelItemData* item = SlotOf(hero, worn, index);
  if (!item) throw Wrong(words[2]);
  const int32_t left = Number(words[3]);
  // SetDurability looks after worn items; a bag item is changed directly and its place told.
  if (worn) return SetDurability(world, hero, index, left);
  item->Durability = left;
  TellPlace(world, hero, index);
}

const FeatureRegistration kShops({
    .routes =
        {
            {Opcode::NpcTrade, kBuy, OnBuy},
            {Opcode::NpcTrade, kSell, OnSell},
            {Opcode::ItemRepairRequest, OnRepair},
        },
    .commands = {{"wear-out", "worn|bag SLOT DURABILITY", "what is left of this item", WearOut}},
    .start = [](World& world) { prices = ReadRows<Price>(world.Folder(), "prices.json"); },
    .talkedTo = ListWares,
});

}  // namespace
