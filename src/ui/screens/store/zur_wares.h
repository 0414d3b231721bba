// What both cash shops make of the store's lists: the wares and categories to show, prices and voucher codes.
//
//   for (const ZurWare& ware : ZurWares::Matching(category, "potion")) AddCard(ware);
//   price.Set(ZurWares::Money(ZurWares::Total(offer.Price, 3), offer.WirePriceType));     // "450 TC"
#pragma once
#include "net/records/in_flight.h"
#include "net/records/zur_store.h"

struct ZurWare {
  QelZurItemInfo offer;
  std::string name;
};

struct ZurCategory {
  uint32_t id = 0;  // 0: all
  std::string name;
};

// The one order that the server has not answered, by its sub-opcode: a purchase, an exchange, something given back or a
// voucher. Each shop has its own.
using ZurOrder = InFlight<uint8_t>;

struct ZurVoucher {
  uint32_t firstFour = 0;
  std::string restSixteen;
};

namespace ZurWares {

inline constexpr uint8_t kCash = 0, kBalance = 1, kCoins = 3;  // currencies; every unknown code means cash

const QelZurItemInfo* TryItem(uint32_t storeId);
// Whether paying for one buys the same thing for the same money as paying for the other.
bool SameDeal(const QelZurItemInfo& one, const QelZurItemInfo& other);

std::vector<ZurCategory> Categories();                                      // "All" is the first
std::vector<ZurWare> Matching(uint32_t category, std::string_view search);  // by name or item id

constexpr uint64_t Total(uint32_t price, int32_t count) { return uint64_t{price} * uint64_t(std::max(count, 0)); }
std::string Money(uint64_t amount, uint8_t currency);
std::string PriceLine(const QelZurItemInfo& offer);  // with the list price when it is on sale
std::string FormatTotals(std::span<const QelZurBasketLine> basket);

std::optional<ZurVoucher> ReadVoucher(std::string_view typed);
// False when nothing was sent: the player has been told why, or waits for the last order's answer.
bool RedeemVoucher(std::string_view typed, ZurOrder& order);

}  // namespace ZurWares
