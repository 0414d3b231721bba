#include "ui/screens/trade/npc_inventory_bridge.h"

#include "items/service/item_service.h"
#include "kit/unbuilt.h"
#include "model/trade/exchange_state.h"
#include "net/session/net_session.h"

// The first window that is open decides alone.
bool QelNpcInventoryBridge::TryHandleBagClick([[maybe_unused]] int bagIndex, const QelItemData& item) {
  if (QelItemService::BlocksMadClassChange() || !GameClient(Gate::Gameplay) || item.IsEmpty()) return false;
  if (Unbuilt("QelNpcTradingScreen::IsVisible", false)) return Unbuilt("QelNpcTradingScreen::TrySellFromBag", false);
  if (Unbuilt("QelTransactionScreen::IsVisible", false)) return Unbuilt("QelTransactionScreen::TrySellFromBag", false);
  if (Unbuilt("QelWarehouseScreen::IsVisible", false)) return Unbuilt("QelWarehouseScreen::TryDepositFromBag", false);
  if (Unbuilt("QelExchangeScreen::IsVisible", false) && QelExchangeState::Current().Phase == QelExchangePhase::Trading)
    return Unbuilt("QelExchangeActions::TryOfferFromBag", false);
  return false;
}
