/*
 * Offers a tapped bag item to the NPC shop, the transaction shop, the warehouse or the trade
 * panel, asked in that order. The result of the first one seen is returned as it is, so a refusal
 * there does not pass the item on to the next.
 */
#include "ui/screens/shop/npc_inventory_bridge.h"

#include "items/service/item_service.h"
#include "net/session/net_session.h"
#include "ui/screens/inventory/warehouse_screen.h"
#include "ui/screens/shop/npc_trading_screen.h"
#include "ui/screens/shop/transaction_screen.h"
#include "ui/screens/trade/exchange_actions.h"
#include "ui/screens/trade/exchange_screen.h"

// The first window that can be seen decides alone.
bool QelNpcInventoryBridge::TryHandleBagClick(int bagIndex, const QelItemData& item) {
  // False leaves the tap to the caller, as it also does when none of the windows is seen.
  if (QelItemService::BlocksMadClassChange() || !GameClient(Gate::Gameplay) || item.IsEmpty()) return false;
  if (auto* shop = QelNpcTradingScreen::Instance(); shop && shop->IsSeen()) return shop->TrySellFromBag(bagIndex, item);
  if (auto* shop = QelTransactionScreen::Instance(); shop && shop->IsSeen())
    return shop->TrySellFromBag(bagIndex, item);
  if (auto* warehouse = QelWarehouseScreen::Instance(); warehouse && warehouse->IsSeen())
    return warehouse->TryDepositFromBag(bagIndex, item);
  const auto* exchange = QelExchangeScreen::Instance();
  if (exchange && exchange->IsTradePanelSeen()) return QelExchangeActions::TryOfferFromBag(bagIndex, item);
  return false;
}
