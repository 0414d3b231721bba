/*
 * Turns the store's raw lists into what the shop windows show: categories, filtered wares, price
 * texts and basket totals, and sends voucher codes to the server. The lists are read afresh on
 * each call, and no state is kept here. Baskets hold only store ids, so TryItem finds their
 * offers, and sums pass through Total and Money. A voucher goes through ReadVoucher first, and the
 * caller's order keeps a second one from being sent before the first is answered.
 */
#include "ui/screens/store/zur_wares.h"

#include "engine/base/text.h"
#include "kit/amount_text.h"
#include "model/chat/msg_bus.h"
#include "model/items/item_database.h"
#include "model/items/item_label.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/wire/sub_opcodes.h"

namespace ZurWares {

// The pointer leads into the store's own list, so it must not be kept beyond a change of that
// list.
const QelZurItemInfo* TryItem(uint32_t storeId) {
  const auto found = std::ranges::find(QelZurStore::Items, storeId, &QelZurItemInfo::Id);
  return found == QelZurStore::Items.end() ? nullptr : &*found;
}

bool SameDeal(const QelZurItemInfo& one, const QelZurItemInfo& other) {
  return one.ItemId == other.ItemId && one.Price == other.Price && one.WirePriceType == other.WirePriceType;
}

std::vector<ZurCategory> Categories() {
  std::vector<ZurCategory> shown{{0, "All"}};
  for (const QelZurCategoryInfo& category : QelZurStore::Categories)
    if (category.Status != 0)
      shown.push_back({category.Id, category.Name.empty() ? std::to_string(category.Id) : category.Name});
  return shown;
}

std::vector<ZurWare> Matching(uint32_t category, std::string_view search) {
  QelItemDatabase::EnsureLoaded();
  const std::string wanted = Trim(search);
  std::vector<ZurWare> wares;
  for (const QelZurItemInfo& offer : QelZurStore::Items) {
    if (category != 0 && category != offer.Category) continue;
    std::string name = ItemLabel(offer.ItemId).name;
    if (wanted.empty() || ContainsFold(name, wanted) || ContainsFold(std::to_string(offer.ItemId), wanted))
      wares.push_back({offer, std::move(name)});
  }
  return wares;
}

std::string Money(uint64_t amount, uint8_t currency) {
  const std::string_view unit = currency == kBalance ? "TL" : currency == kCoins ? "Coins" : "TC";
  return fmt::format("{} {}", Grouped(int64_t(amount)), unit);
}

std::string PriceLine(const QelZurItemInfo& offer) {
  const std::string toPay = Money(offer.Price, offer.WirePriceType);
  // The arrow needs a discount above 0 and below the list price. With ListPrice 500, Discount 100
  // and Price 400 in cash the text is "500 TC  →  400 TC"; Price is taken as it stands, not worked
  // out here.
  if (offer.Discount == 0 || offer.Discount >= offer.ListPrice) return toPay;
  return fmt::format("{}  →  {}", Money(offer.ListPrice, offer.WirePriceType), toPay);
}

std::string FormatTotals(std::span<const QelZurBasketLine> basket) {
  std::map<uint8_t, uint64_t> totals;  // the order of the codes is that of the text
  for (const QelZurBasketLine& line : basket) {
    const QelZurItemInfo* offer = TryItem(line.StoreItemId);
    if (!offer) continue;
    const uint8_t code = offer->WirePriceType;
    // Unknown codes share the cash sum: a line of 3 at price 100 with code 2 adds 300 under kCash.
    totals[code == kBalance || code == kCoins ? code : kCash] += Total(offer->Price, line.Count);
  }
  std::string text;
  for (const auto& [currency, total] : totals)
    if (total > 0) text += (text.empty() ? "" : "    ") + Money(total, currency);
  return text.empty() ? "0" : text;
}

std::optional<ZurVoucher> ReadVoucher(std::string_view typed) {
  constexpr int kLength = 20, kDigits = 4;
  std::string code(typed);
  std::erase_if(code, [](char letter) { return letter == ' ' || letter == '-' || letter == '_'; });
  // Separators don't count towards the length: 1234-ABCDEFGH-JKLMNPQR gives the number 1234 and
  // the 16 letters after it.
  if (Units(code) != kLength) return {};
  const std::string head = Left(code, kDigits);
  const auto number = Parse<int32_t>(head);
  if (!number) return {};
  return ZurVoucher{uint32_t(*number), code.substr(head.size())};
}

bool RedeemVoucher(std::string_view typed, ZurOrder& order) {
  if (order.Busy()) return false;
  const auto voucher = ReadVoucher(typed);
  auto* game = GameClient(Gate::Connected);
  if (!voucher || !game) {
    QelMsgBus::System(voucher ? "Not connected." : "Please check the characters you entered.");
    return false;
  }
  order.Begin(QelStoreOpcode::UseEsn);
  game->SendPpCard(voucher->firstFour, voucher->restSixteen);
  return true;
}

}  // namespace ZurWares
