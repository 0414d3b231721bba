// Writes a purchase or a sale that the server has accepted into the player's bag and gold.
//
//   QelTransactionScreenApply::Buy(line, QelTransactionScreenApply::GoldOf(result));
#pragma once

struct QelItemTradeResultPacket;

// So many pieces of an item, into or out of a slot of the bag.
struct ShopLine {
  uint32_t itemId = 0;
  int bag = -1;
  int count = 0;
};

// A purchase has one line.
struct ShopTrade {
  bool buys = false;
  std::vector<ShopLine> lines;
};

namespace QelTransactionScreenApply {

inline constexpr int kFullStack = 32767;
using Gold = std::optional<uint32_t>;  // the player's, as the server has told it

Gold GoldOf(const QelItemTradeResultPacket& result);
void SetGold(Gold gold);

// Without the server's gold the player pays `cost`, if that can be paid, or earns `value`.
void Buy(const ShopLine& line, Gold gold, int64_t cost = 0);
void Sell(const ShopLine& line, Gold gold, int64_t value);

}  // namespace QelTransactionScreenApply
