// Stands in for src/net/game_client until it is built.
#include "kit/unbuilt.h"
#include "net/game_client/game_client.h"

void QelGameClient::FlushKillLine() { Unbuilt("QelGameClient::FlushKillLine"); }
void QelGameClient::SendWarehouseOpen(int16_t) { Unbuilt("QelGameClient::SendWarehouseOpen"); }
void QelGameClient::SendBuyingMerchantInsert(std::span<const QelBuyingMerchantEntry>, bool) {
  Unbuilt("QelGameClient::SendBuyingMerchantInsert");
}
void QelGameClient::SendMerchantRestore(int8_t, std::span<const QelMerchantRestoreEntry>) { Unbuilt("QelGameClient::SendMerchantRestore"); }
void QelGameClient::SendZurPurchase(uint32_t, int32_t) { Unbuilt("QelGameClient::SendZurPurchase"); }
void QelGameClient::SendZurGift(uint32_t, const std::string&, int32_t) { Unbuilt("QelGameClient::SendZurGift"); }
void QelGameClient::SendZurRefundReturn(uint64_t) { Unbuilt("QelGameClient::SendZurRefundReturn"); }
void QelGameClient::SendZurBasket(const std::string&, std::span<const QelZurBasketLine>) { Unbuilt("QelGameClient::SendZurBasket"); }
void QelGameClient::SendGenieSave(const QelGenieWire&) { Unbuilt("QelGameClient::SendGenieSave"); }
void QelGameClient::SendSkillHotkeySave(const QelHotkeyProfileStore*) { Unbuilt("QelGameClient::SendSkillHotkeySave"); }
