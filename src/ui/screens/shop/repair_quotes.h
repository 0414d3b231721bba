// RepairQuotes: what the smith asks for repairs. The client knows the worth of his own wares only, so it can't work out
// the cost for any other item.
//
//   _quotes.Keep(shop);                             // when his list arrives
//   prompt->Prompt(order, _quotes.CostOf(order.item));
#pragma once

struct QelItemData;
struct QelTradeNpcPacket;

class RepairQuotes {
 public:
  void Keep(const QelTradeNpcPacket& shop);
  uint32_t CostOf(const QelItemData& item) const;  // wherever it lies by now; without a quote, by its buy price

 private:
  struct Quote {
    uint32_t itemId = 0;
    int64_t wear = 0;  // the durability that was missing
    uint32_t price = 0;
  };

  std::vector<Quote> _quotes;
};
