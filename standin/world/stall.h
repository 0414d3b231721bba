// A market stall, and the trade at it. Keeper and customer may each be a player or a bot.
//
//   Stall stall{.advert = "Fresh potions"};
//   stall.wares[0] = {.item = NewItem(potion, 20), .price = 55, .bagPos = 3};
//   RaiseStall(world, keeper, stall);
//   if (BuyFromStall(world, customer, keeper, {.slot = 0, .count = 5, .bagPos = 7}) != Deal::Done) ...
#pragma once
#include "kit/engine.h"
#include "net/records/user_info_packet.h"

class World;
struct Hero;

enum PriceType : uint8_t { kInBalance = 1, kInCash, kInGold };

struct Ware {
  QelItemData item;    // its count is what is on offer, or still wanted
  uint32_t price = 0;  // of one
  uint8_t priceType = kInGold;
  std::optional<uint8_t> bagPos;  // where the keeper holds it until it is sold; none: the stall itself does
};

struct Stall {
  static constexpr size_t kSlots = 12;

  bool buys = false;
  bool offline = false;
  std::string advert;
  std::array<Ware, kSlots> wares;
  std::function<void(World&, Hero& keeper, const Ware& traded)> afterDeal;  // `traded` has the count of that deal

  bool IsEmpty() const;
  std::vector<QelMerchantDisplayItem> Display() const;
};

// Everybody in the zone is told. The keeper of a buying stall is not: his answer is the caller's to send.
void RaiseStall(World& world, Hero& keeper, Stall stall);
void CloseStall(World& world, Hero& keeper);  // the keeper is told too; nothing happens without a stall
void FollowBag(World& world, Hero& keeper);   // wares that he has moved there; what has left the bag leaves the stall

// The codes on the wire.
enum class Deal : uint8_t { Done = 1, NoStall, NoSuchWare, BadCount, NoMoney, NoRoom, TooRich };

struct Order {
  uint8_t slot = 0;
  int64_t count = 1;
  uint8_t bagPos = 0;  // the customer's
};

// These move items and money, tell both sides and the zone, and close a stall that has nothing left. A refusal changes
// nothing and tells nobody.
Deal BuyFromStall(World& world, Hero& customer, Hero& keeper, const Order& order);
Deal SellToStall(World& world, Hero& customer, Hero& keeper, const Order& order);

int32_t& Purse(Hero& hero, uint8_t priceType);
