/*
 * Keeps one entry per socket id in a map and tells listeners through events. Set stores, then
 * hands OnChanged a pointer into the map; Clear hands it null. Wiping the whole map raises
 * nothing.
 */
#include "model/trade/merchant_registry.h"

#include "engine/base/clock.h"
#include "model/units/player_state.h"

const QelMerchantRegistry::Info* QelMerchantRegistry::TryGet(int16_t socketId) {
  const auto found = _bySid.find(socketId);
  return found == _bySid.end() ? nullptr : &found->second;
}

bool QelMerchantRegistry::Is(int16_t socketId, Kind kind) {
  const Info* stall = TryGet(socketId);
  return stall && stall->State == kind;
}

void QelMerchantRegistry::Set(int16_t socketId, uint8_t state, bool premium, std::optional<std::string> advert,
                              std::span<const uint32_t> itemIds) {
  if (!QelSocketId::IsValid(socketId)) return;
  // Makes the entry on the first word of a stall; a later word changes the same one.
  Info& stall = _bySid[socketId];
  stall.State = state;
  stall.Premium = premium;
  if (advert) stall.Advert = std::move(*advert);
  if (!itemIds.empty()) stall.ItemIds.assign(itemIds.begin(), itemIds.end());
  if (state == Selling) stall.InsertedAt = Clock::Real();
  TryAttach(socketId);
}

void QelMerchantRegistry::TryAttach(int16_t socketId) {
  if (const Info* stall = TryGet(socketId)) OnChanged(socketId, stall);
}

void QelMerchantRegistry::Clear(int16_t socketId) {
  _bySid.erase(socketId);
  // Raised even if there was no entry, so a listener may get null for a stall it never showed.
  OnChanged(socketId, nullptr);
}

void QelMerchantRegistry::ClearLocal() {
  const int16_t own = QelPlayerState::Current().SocketId;
  if (own != 0) _bySid.erase(own);
  OnOwnCleared();
}

void QelMerchantRegistry::ClearAll() { _bySid.clear(); }
