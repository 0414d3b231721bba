#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/inventory_layout.h"
#include "net/records/zur_store.h"

namespace {

// The item behind an offer of the shop; 0 when the shop has no such offer.
uint32_t ItemOf(uint32_t zurId) {
  const auto offer = std::ranges::find(QelZurStore::Items, zurId, &QelZurItemInfo::Id);
  return offer == QelZurStore::Items.end() ? 0 : offer->ItemId;
}

}  // namespace

QelGameClient::Routes QelGameClient::StoreRoutes() { return {}; }

void QelGameClient::SendZurCatalogRequest() {
  Send(Opcode::Store, QelStoreOpcode::Open);
  Send(Opcode::Store, QelStoreOpcode::List);
}

void QelGameClient::SendZurPurchase(uint32_t zurId, int32_t count) {
  count = std::max(count, 1);
  Send(Opcode::Store, QelStoreOpcode::Buy, false, zurId, ItemOf(zurId), count);
}

void QelGameClient::SendZurGift(uint32_t zurId, const std::string& targetName, int32_t count) {
  count = std::max(count, 1);
  Send(Opcode::Store, QelStoreOpcode::Buy, true, zurId, ItemOf(zurId), count, targetName);
}

void QelGameClient::SendZurBasket(const std::string& promoKey, std::span<const QelZurBasketLine> lines) {
  lines = lines.first(std::min<size_t>(lines.size(), 255));
  QelPacket packet(Opcode::Store, QelStoreOpcode::BuyBasket, promoKey, static_cast<uint8_t>(lines.size()));
  for (const QelZurBasketLine& line : lines) {
    const int32_t count = std::max(line.Count, 1);
    packet.Body.Put(line.StoreItemId, line.ItemId, count);
  }
  _socket.Send(packet);
}

void QelGameClient::SendZurRefundReturn(uint64_t serial) {
  const auto refund = std::ranges::find(QelZurStore::Refunds, serial, &QelZurRefundItem::Serial);
  const bool known = refund != QelZurStore::Refunds.end();
  Send(Opcode::Store, QelStoreOpcode::Refund, known ? static_cast<uint32_t>(serial) : 0u, known ? refund->ItemId : 0u);
}

void QelGameClient::SendZurRefundList() { Send(Opcode::Store, QelStoreOpcode::RefundList); }
void QelGameClient::SendStoreBalanceRequest() { Send(Opcode::Store, QelStoreOpcode::BalanceList); }

void QelGameClient::SendBalanceExchange(int32_t id, int32_t zarnBalance, int32_t gameCash) {
  Send(Opcode::Store, QelStoreOpcode::BalanceExchange, id, zarnBalance, gameCash);
}

void QelGameClient::SendStoreWheel(uint8_t action) { Send(Opcode::Store, QelStoreOpcode::WheelOfFun, action); }
void QelGameClient::SendPromotionCheck(const std::string& key) { Send(Opcode::Store, QelStoreOpcode::PromotionCheck, key); }

void QelGameClient::SendPpCard(uint32_t firstFour, const std::string& restSixteen) {
  SendSecret(Opcode::Store, QelStoreOpcode::UseEsn, fmt::format("{}{}", firstFour, restSixteen));
}

void QelGameClient::SendStoreItemExchangeList(int bagIndex, uint32_t itemId, bool rawBagIndex) {
  const int8_t slot = rawBagIndex ? static_cast<int8_t>(bagIndex) : QelInventoryLayout::StorePackageWireSlot(bagIndex);
  LogInfo("[QelGame] Store ItemExchangeList req bag={} slot={} mode={} item={}", bagIndex, slot, rawBagIndex ? "bag" : "wire", itemId);
  Send(Opcode::Store, QelStoreOpcode::ItemExchangeList, slot, itemId);
}

void QelGameClient::SendStoreItemExchange(int bagIndex, uint32_t itemId, uint8_t maxSelected, std::span<const uint32_t> selectedItemIds,
                                          bool rawBagIndex) {
  const int8_t slot = rawBagIndex ? static_cast<int8_t>(bagIndex) : QelInventoryLayout::StorePackageWireSlot(bagIndex);
  LogInfo("[QelGame] Store ItemExchange req bag={} slot={} mode={} item={} max={} ids={}", bagIndex, slot, rawBagIndex ? "bag" : "wire",
          itemId, maxSelected, selectedItemIds.size());
  QelPacket packet(Opcode::Store, QelStoreOpcode::ItemExchange, slot, itemId, maxSelected);
  for (const uint32_t id : selectedItemIds) packet.Body.Put(id);
  _socket.Send(packet);
}

void QelGameClient::SendPersonalCape(int16_t capeId, uint32_t rgba) {
  if (capeId == 0 && rgba == 0) return;
  Send(Opcode::Cape, uint8_t{1}, uint8_t{1}, capeId, rgba);
  LogInfo("[Cape] send change type=1 id={} rgba={}", capeId, rgba);
}

void QelGameClient::SendDailyRewardOpen() { Send(Opcode::DailyReward, uint8_t{1}); }
void QelGameClient::SendDailyRewardClaim(uint8_t day) { Send(Opcode::DailyReward, uint8_t{2}, day); }
