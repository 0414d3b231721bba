/*
 * Spreads the server's flat list over pages of 24 places and keeps a price for each item id.
 */
#include "model/trade/shop_catalog.h"

void QelShopCatalog::SetServerPages(std::span<const QelTradeNpcPacket::Entry> entries) {
  _pages.clear();
  _prices.clear();
  for (const auto& entry : entries) {
    // Page 1 with Pos 25 gives slot 49, which is place 1 of page 2.
    const size_t slot = entry.Page * Page().size() + entry.Pos;  // a place beyond its page's end lies on a later one
    const size_t page = slot / Page().size();
    while (page >= _pages.size()) _pages.push_back({{}, static_cast<int32_t>(_pages.size())});
    _pages[page][slot % Page().size()] = entry.ItemId;
    // An item listed twice keeps its last price.
    if (entry.ItemId != 0) _prices[entry.ItemId] = entry.BuyPrice;
  }
}

std::optional<uint32_t> QelShopCatalog::TryGetServerBuyPrice(uint32_t itemId) {
  const auto found = _prices.find(itemId);
  return found == _prices.end() ? std::nullopt : std::optional(found->second);
}
