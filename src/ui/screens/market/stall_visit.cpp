/*
 * Shared checks, messages and requests for visiting a stall, with no state of their own. Begin
 * returns the game client only when the visit may go ahead.
 */
#include "ui/screens/market/stall_visit.h"

#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/screens/inventory/inventory_screen.h"

QelGameClient* StallVisit::Begin(int16_t sid) {
  // An sid below 1 gets the same message as a missing connection.
  QelGameClient* game = sid < 1 ? nullptr : GameClient(Gate::Gameplay);
  if (!game) {
    QelMsgBus::System("Not connected.");
    return nullptr;
  }
  if (sid == QelPlayerState::Current().SocketId) {
    QelMsgBus::System("Cannot browse your own merchant.");
    return nullptr;
  }
  return game;
}

void StallVisit::SendCancel() {
  if (auto* game = GameClient(Gate::Gameplay)) game->SendMerchantTradeCancel();
}

// A result of -3 gives "Cannot open stall (-3).", while 0 and positive codes give the text for an
// empty stall.
std::string StallVisit::RefusalText(int16_t result, const std::string& busyName) {
  if (result == kBusy)
    return busyName.empty() ? "Someone else is browsing that stall." : fmt::format("Stall busy ({}).", busyName);
  return result < 0 ? fmt::format("Cannot open stall ({}).", result) : kEmpty;
}

void StallVisit::RefreshInventory() {
  if (auto* inventory = QelInventoryScreen::Instance()) inventory->Refresh(QelPlayerState::Current());
}
