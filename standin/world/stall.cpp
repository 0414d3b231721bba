/*
 * Runs the stalls at which heroes sell or buy goods. A deal in either direction first checks ware,
 * goods, money and room, and returns the reason if one fails, with nothing changed yet. Then goods
 * and money move on both sides, and each side is told along the way. A ware's count in the stall
 * is separate from the stack in the keeper's bag, so a deal has to change both where the ware has
 * a place there. FinishDeal comes last, since it may close the stall in which the ware lives.
 */
#include "standin/world/stall.h"

#include "model/items/item_database.h"
#include "net/records/item_change_records.h"
#include "net/wire/opcodes.h"
#include "net/wire/sub_opcodes.h"
#include "standin/world/actions.h"
#include "standin/world/bag.h"

namespace {

// Below the int32 limit of 2,147,483,647, so a purse that passes CheckMoney can hold the new sum.
constexpr int64_t kMostMoney = 2'100'000'000;
constexpr auto kDone = uint8_t(Deal::Done);

enum MoneyChange : uint8_t { Payout = 1, Lost, Gained };

// In 64 bits, as 3 pieces at 1,000,000,000 are more than an int32 holds.
int64_t Total(const Ware& ware, const Order& order) { return int64_t{ware.price} * order.count; }

// A stack of 9990 takes 9 more but not 10: kLargestStack counts here, not the bag's larger limit.
bool Fits(const QelItemData& place, uint32_t itemId, int64_t count) {
  if (place.IsEmpty()) return true;
  return place.ItemId == itemId && QelItemDatabase::Resolve(itemId).IsStackable() &&
         place.Count + count <= kLargestStack;
}

bool Holds(const Hero& hero, uint8_t bagPos, uint32_t itemId, int64_t count) {
  return bagPos < hero.Inventory.size() && hero.Inventory[bagPos].ItemId == itemId &&
         hero.Inventory[bagPos].Count >= count;
}

// The order matters, as each test makes the next one's access valid: first the stall, then the
// slot, then the ware's count.
Deal CheckWare(const Hero& keeper, bool buys, const Order& order) {
  if (!keeper.stall || keeper.stall->buys != buys) return Deal::NoStall;
  if (order.slot >= Stall::kSlots || keeper.stall->wares[order.slot].item.IsEmpty()) return Deal::NoSuchWare;
  if (order.count < 1 || order.count > keeper.stall->wares[order.slot].item.Count) return Deal::BadCount;
  return Deal::Done;
}

// A payer who has the total also proves that it fits into 32 bits, which ChangeMoney relies on.
Deal CheckMoney(Hero& payer, Hero& payee, const Ware& ware, const Order& order) {
  if (Purse(payer, ware.priceType) < Total(ware, order)) return Deal::NoMoney;
  if (Purse(payee, ware.priceType) + Total(ware, order) > kMostMoney) return Deal::TooRich;
  return Deal::Done;
}

void ChangeMoney(World& world, Hero& hero, MoneyChange kind, uint8_t priceType, int64_t amount) {
  int32_t& purse = Purse(hero, priceType);
  purse += int32_t(kind == Lost ? -amount : amount);
  world.Tell(hero, QelPacket(Opcode::GoldChange, QelGoldChangePacket{kind, priceType, int32_t(amount), purse}));
}

// The count must not exceed the stack; the callers check that first. An emptied stack turns blank,
// which marks a free place in the bag or a sold-out slot in the stall.
QelItemData Take(QelItemData& stack, int64_t count) {
  QelItemData taken = stack;
  taken.Count = int32_t(count);
  stack.Count -= taken.Count;
  if (stack.Count <= 0) stack = {};
  return taken;
}

// The arriving item's other fields replace those that lay there; only the counts are added.
void Put(QelItemData& place, QelItemData item) {
  item.Count += place.Count;
  place = std::move(item);
}

void TellPurchase(World& world, const Hero& customer, const QelItemData& item, int32_t left, const Order& order) {
  QelPacket answer(Opcode::Merchant, QelMerchantOpcode::ItemBuy, int16_t{1}, item.ItemId, item.Durability, left,
                   item.Flag, order.slot, order.bagPos, item.SpecialId);
  QelRecordIo io(answer.Body, QelRecordIo::kWrite);
  QelItemData rest = item;
  if (rest.SpecialId != 0) SpecialBlock(io, rest.ItemId, rest.Special);
  io(rest.Soul, rest.ObtainType, rest.Serial);
  world.Tell(customer, answer);
}

void ShowWhatIsLeft(World& world, Hero& keeper) {
  if (keeper.stall->IsEmpty()) return CloseStall(world, keeper);
  const auto sub = keeper.stall->buys ? QelMerchantOpcode::BuyingRegionItemUpdate : QelMerchantOpcode::RegionItemUpdate;
  const auto display = keeper.stall->Display();
  world.TellOthers(keeper, QelPacket(Opcode::Merchant, sub, keeper.SocketId, ListOf<uint8_t>(display)));
}

void FinishDeal(World& world, Hero& keeper, const Ware& traded) {
  // Called through a copy, as it may close the stall and with it destroy the function that is
  // running. For the same reason the stall is tested again afterwards.
  if (const auto afterDeal = keeper.stall->afterDeal) afterDeal(world, keeper, traded);
  if (keeper.stall) ShowWhatIsLeft(world, keeper);
}

// Serial and durability tell apart pieces with the same item id. The stack may be larger than the
// ware, but not smaller.
bool LiesAt(const Hero& keeper, const Ware& ware, uint8_t place) {
  const QelItemData& item = keeper.Inventory[place];
  return Holds(keeper, place, ware.item.ItemId, ware.item.Count) && item.Durability == ware.item.Durability &&
         item.Serial == ware.item.Serial;
}

// A place counts as another's only if that ware still lies there, so an outdated position blocks
// nothing, not even the old one of this ware.
std::optional<uint8_t> FindInBag(const Hero& keeper, const Ware& ware) {
  const auto isAnothers = [&](uint8_t place) {
    return std::ranges::any_of(
        keeper.stall->wares, [&](const Ware& other) { return other.bagPos == place && LiesAt(keeper, other, place); });
  };
  for (uint8_t place = 0; place < keeper.Inventory.size(); ++place)
    if (LiesAt(keeper, ware, place) && !isAnothers(place)) return place;
  return {};
}

}  // namespace

bool Stall::IsEmpty() const {
  return std::ranges::all_of(wares, [](const Ware& ware) { return ware.item.IsEmpty(); });
}

// Blank slots are left out, so each entry names its slot: wares in 0 and 3 give two entries with
// those numbers.
std::vector<QelMerchantDisplayItem> Stall::Display() const {
  std::vector<QelMerchantDisplayItem> shown;
  for (size_t slot = 0; slot < kSlots; ++slot)
    if (const Ware& ware = wares[slot]; !ware.item.IsEmpty())
      shown.push_back({int8_t(slot), ware.item.ItemId, ware.priceType, ware.price, ware.item.Soul});
  return shown;
}

// Returns a reference, through which ChangeMoney alters the hero's own balance. Any price type but
// the two named here means gold.
int32_t& Purse(Hero& hero, uint8_t priceType) {
  return priceType == kInBalance ? hero.ZarnBalance : priceType == kInCash ? hero.GameCash : hero.Gold;
}

void RaiseStall(World& world, Hero& keeper, Stall stall) {
  const Stall& raised = keeper.stall.emplace(std::move(stall));
  const auto display = raised.Display();
  if (raised.buys)
    world.TellOthers(keeper, QelPacket(Opcode::Merchant, QelMerchantOpcode::BuyingInsertRegion, keeper.SocketId,
                                       ListOf<uint8_t>(display)));
  else
    world.TellZone(keeper.zone, QelPacket(Opcode::Merchant, QelMerchantOpcode::Insert, raised.advert, keeper.SocketId,
                                          raised.offline, ListOf<uint8_t>(display)));
}

void CloseStall(World& world, Hero& keeper) {
  if (!keeper.stall) return;
  // Has to be read before the reset, which destroys the stall.
  const auto sub = keeper.stall->buys ? QelMerchantOpcode::BuyClose : QelMerchantOpcode::Close;
  keeper.stall.reset();
  const QelPacket closed(Opcode::Merchant, sub, keeper.SocketId);
  world.Tell(keeper, closed);
  world.TellOthers(keeper, closed);
}

// Follows a ware to its new place after the bag has changed. One that is nowhere in it any more,
// or only in too small a stack, is struck off. The keeper must have a stall.
void FollowBag(World& world, Hero& keeper) {
  bool lacksSome = false;
  for (uint8_t slot = 0; slot < Stall::kSlots; ++slot) {
    Ware& ware = keeper.stall->wares[slot];
    if (ware.item.IsEmpty() || !ware.bagPos || LiesAt(keeper, ware, *ware.bagPos)) continue;
    if ((ware.bagPos = FindInBag(keeper, ware))) continue;
    ware = {};
    world.Tell(keeper, QelPacket(Opcode::Merchant, QelMerchantOpcode::ItemCancel, kDone, slot));
    lacksSome = true;
  }
  // Only after the loop, as this may close the stall whose wares the loop walks through.
  if (lacksSome) ShowWhatIsLeft(world, keeper);
}

Deal BuyFromStall(World& world, Hero& customer, Hero& keeper, const Order& order) {
  if (const Deal deal = CheckWare(keeper, false, order); deal != Deal::Done) return deal;
  Ware& ware = keeper.stall->wares[order.slot];
  const uint32_t itemId = ware.item.ItemId;
  // A ware without a place in the bag is in the stall alone, so there is no stack to compare.
  if (ware.bagPos && !Holds(keeper, *ware.bagPos, itemId, order.count)) return Deal::NoSuchWare;
  if (const Deal deal = CheckMoney(customer, keeper, ware, order); deal != Deal::Done) return deal;
  if (order.bagPos >= customer.Inventory.size() || !Fits(customer.Inventory[order.bagPos], itemId, order.count))
    return Deal::NoRoom;

  // The copy keeps the ware's details and the traded count for afterDeal, when the slot's own item
  // may already be blank.
  Ware traded = ware;
  traded.item = Take(ware.item, order.count);
  Put(customer.Inventory[order.bagPos], traded.item);
  ChangeMoney(world, customer, Lost, ware.priceType, Total(ware, order));
  TellPurchase(world, customer, traded.item, ware.item.Count, order);
  TellWeight(world, customer);

  if (ware.bagPos) {
    Take(keeper.Inventory[*ware.bagPos], order.count);
    TellPlace(world, keeper, *ware.bagPos);
  }
  ChangeMoney(world, keeper, keeper.stall->offline ? Payout : Gained, ware.priceType, Total(ware, order));
  // The keeper's client counts one piece off with each of these.
  for (int64_t piece = 0; piece < order.count; ++piece)
    world.Tell(keeper, QelPacket(Opcode::Merchant, QelMerchantOpcode::ItemPurchased, itemId, customer.Name));
  FinishDeal(world, keeper, traded);
  return Deal::Done;
}

Deal SellToStall(World& world, Hero& customer, Hero& keeper, const Order& order) {
  if (const Deal deal = CheckWare(keeper, true, order); deal != Deal::Done) return deal;
  Ware& ware = keeper.stall->wares[order.slot];
  const uint32_t itemId = ware.item.ItemId;
  if (!Holds(customer, order.bagPos, itemId, order.count)) return Deal::NoSuchWare;
  if (const Deal deal = CheckMoney(keeper, customer, ware, order); deal != Deal::Done) return deal;
  const auto place = keeper.BagPlaceFor(itemId);
  if (!place || !Fits(keeper.Inventory[*place], itemId, order.count)) return Deal::NoRoom;

  Ware traded = ware;
  traded.item = Take(customer.Inventory[order.bagPos], order.count);
  // Here the ware's count is what the keeper still wants, so it shrinks while the goods go into
  // the keeper's bag.
  Take(ware.item, order.count);
  TellPlace(world, customer, order.bagPos);
  ChangeMoney(world, customer, Gained, ware.priceType, Total(ware, order));
  world.Tell(customer, QelPacket(Opcode::Merchant, QelMerchantOpcode::BuyingItemSold, kDone, order.slot,
                                 ware.item.Count, order.bagPos, customer.Inventory[order.bagPos].Count));
  world.Tell(customer, QelPacket(Opcode::Merchant, QelMerchantOpcode::BuyBuy, kDone));

  Put(keeper.Inventory[*place], traded.item);
  TellPlace(world, keeper, *place);
  ChangeMoney(world, keeper, Lost, ware.priceType, Total(ware, order));
  world.Tell(keeper, QelPacket(Opcode::Merchant, QelMerchantOpcode::BuyingItemBrought, order.slot, ware.item.Count,
                               customer.Name));
  FinishDeal(world, keeper, traded);
  return Deal::Done;
}
