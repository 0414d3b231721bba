/*
 * Routes a click on a bag item to the open window that can take it, asking the NPC windows first,
 * then the warehouse, then the player trade. False means that no window took the item.
 */
#include "ui/screens/trade/npc_inventory_bridge.h"

#include "items/service/item_service.h"
#include "kit/unbuilt.h"
#include "model/trade/exchange_state.h"
#include "net/session/net_session.h"
#include "ui/screens/inventory/warehouse_screen.h"

// The first window that is open decides alone.
bool QelNpcInventoryBridge::TryHandleBagClick(int bagIndex, const QelItemData& item) {
  if (QelItemService::BlocksMadClassChange() || !GameClient(Gate::Gameplay) || item.IsEmpty()) return false;
  if (Unbuilt("QelNpcTradingScreen::IsVisible", false)) return Unbuilt("QelNpcTradingScreen::TrySellFromBag", false);
  if (Unbuilt("QelTransactionScreen::IsVisible", false)) return Unbuilt("QelTransactionScreen::TrySellFromBag", false);
  if (auto* warehouse = QelWarehouseScreen::Instance(); warehouse && warehouse->IsVisible())
    return warehouse->TryDepositFromBag(bagIndex, item);
  // Visible is not enough here, because the exchange screen also counts as visible while only its
  // invitation is shown.
  if (Unbuilt("QelExchangeScreen::IsVisible", false) && QelExchangeState::Current().Phase == QelExchangePhase::Trading)
    return Unbuilt("QelExchangeActions::TryOfferFromBag", false);
  return false;
}
