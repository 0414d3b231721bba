#pragma once
#include "net/records/npc_trade_records.h"

// What the shop of a unit sells, as the server last listed it. The prices stay known after the shop was left.
class QelShopCatalog {
 public:
  struct Page : std::array<uint32_t, 24> {  // item ids, 0 for an empty slot
    int32_t NIndex = 0;                     // its number, from 0
  };

  static void SetServerPages(std::span<const QelTradeNpcPacket::Entry> entries);
  static void ClearServerPages() { SetServerPages({}); }
  static bool HasServerPages() { return !_pages.empty(); }
  static const std::vector<Page>& GetPages() { return _pages; }
  static std::optional<uint32_t> TryGetServerBuyPrice(uint32_t itemId);

 private:
  static inline std::vector<Page> _pages;
  static inline std::map<uint32_t, uint32_t> _prices;
};
