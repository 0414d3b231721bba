#include "app/routes/routes.h"
#include "model/trade/merchant_registry.h"
#include "model/trade/own_stall.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/market/buying_view_hud.h"
#include "ui/screens/market/merchant_browse_screen.h"
#include "ui/screens/market/pazar_goster_hud.h"
#include "ui/screens/trade/trade_sended_hud.h"

namespace {

void CloseBrowseWindows(int16_t owner) {
  if (auto* window = QelMerchantBrowseScreen::Instance()) window->HandleMerchantGone(owner);
  if (auto* window = QelPazarGosterHud::Instance()) window->HandleMerchantGone(owner);
  if (auto* window = QelBuyingViewHud::Instance()) window->HandleMerchantGone(owner);
}

}  // namespace

void SetTradeRoutes(QelNetSession& session) {
  QelMerchantRegistry::OnMerchantGone.Set(session, CloseBrowseWindows);
  QelOwnStall::OnNotice.Set(session, QelChatHud::DeliverSlavePrivate);
  QelTradeSendedHud::Hook();
}
