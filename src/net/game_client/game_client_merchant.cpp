#include "engine/text.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/merchant_records.h"

namespace {

constexpr int kMostAdvertUnits = 40, kMostRows = 12;
constexpr uint8_t kSlaveClose = 4, kSlaveFlag = 5;

}  // namespace

QelGameClient::Routes QelGameClient::MerchantRoutes() { return {}; }

void QelGameClient::SendMerchantOpen() { Send(Opcode::Merchant, QelMerchantOpcode::Open); }
void QelGameClient::SendMerchantClose() { Send(Opcode::Merchant, QelMerchantOpcode::Close); }

void QelGameClient::SendMerchantItemAdd(uint32_t itemId, uint16_t count, uint32_t gold, int8_t bagPos, int8_t merchPos, uint8_t priceType) {
  Send(Opcode::Merchant, QelMerchantOpcode::ItemAdd, itemId, uint32_t{count}, gold, bagPos, merchPos, priceType);
}

void QelGameClient::SendMerchantItemCancel(int8_t merchSlot) { Send(Opcode::Merchant, QelMerchantOpcode::ItemCancel, merchSlot); }
void QelGameClient::SendMerchantItemList(int16_t merchantSid) { Send(Opcode::Merchant, QelMerchantOpcode::ItemList, merchantSid); }

void QelGameClient::SendMerchantItemBuy(uint32_t itemId, uint16_t count, int8_t merchSlot, int8_t bagDest) {
  _pendingBuyItemId = itemId;
  _pendingBuyCount = std::max<int>(count, 1);
  Send(Opcode::Merchant, QelMerchantOpcode::ItemBuy, itemId, uint32_t{count}, merchSlot, bagDest);
}

void QelGameClient::SendMerchantInsert(std::string_view advertMessage, bool slave) {
  SendSlaveFlag(slave);
  Send(Opcode::Merchant, QelMerchantOpcode::Insert, Left(advertMessage, kMostAdvertUnits));
}

void QelGameClient::SendMerchantTradeCancel() { Send(Opcode::Merchant, QelMerchantOpcode::TradeCancel); }

void QelGameClient::SendBuyingMerchantOpen() { Send(Opcode::Merchant, QelMerchantOpcode::BuyOpen); }

void QelGameClient::SendBuyingMerchantInsert(std::span<const QelBuyingMerchantEntry> entries, bool slave) {
  SendSlaveFlag(slave);
  Send(Opcode::Merchant, QelMerchantOpcode::BuyInsert, ListOf<uint8_t>(entries, kMostRows));
}

void QelGameClient::SendBuyingMerchantItemList(int16_t merchantSid) { Send(Opcode::Merchant, QelMerchantOpcode::BuyList, merchantSid); }

void QelGameClient::SendBuyingMerchantSell(int8_t invIdx, int8_t merchantIdx, int32_t count) {
  Send(Opcode::Merchant, QelMerchantOpcode::BuyBuy, invIdx, merchantIdx, count);
}

void QelGameClient::SendBuyingMerchantClose() { Send(Opcode::Merchant, QelMerchantOpcode::BuyClose); }

void QelGameClient::SendMerchantSearchOpen(uint32_t skillId, bool reload) {
  Send(Opcode::Merchant, QelMerchantOpcode::SearchStore, reload ? QelMerchantSearchOpcode::Reload : QelMerchantSearchOpcode::Open, skillId);
}

void QelGameClient::SendMerchantSearchMove(int16_t targetSid) {
  Send(Opcode::Merchant, QelMerchantOpcode::SearchStore, QelMerchantSearchOpcode::Move, targetSid);
}

void QelGameClient::SendMerchantRestore(int8_t state, std::span<const QelMerchantRestoreEntry> entries) {
  Send(Opcode::Merchant, QelMerchantOpcode::Restore, state, ListOf<uint8_t>(entries, kMostRows));
}

void QelGameClient::SendSlaveFlag(bool slave) { Send(Opcode::Merchant, QelMerchantOpcode::List, kSlaveFlag, slave); }
void QelGameClient::SendSlaveClose() { Send(Opcode::Merchant, QelMerchantOpcode::List, kSlaveClose); }
