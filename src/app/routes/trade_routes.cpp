#include "app/routes/routes.h"
#include "kit/unbuilt.h"
#include "model/trade/merchant_registry.h"
#include "model/trade/own_stall.h"
#include "ui/screens/chat/chat_hud.h"

namespace {

void CloseBrowseWindows(int16_t) {
  Unbuilt("QelMerchantBrowseScreen::HandleMerchantGone");
  Unbuilt("QelPazarGosterHud::HandleMerchantGone");
  Unbuilt("QelBuyingViewHud::HandleMerchantGone");
}

}  // namespace

void SetTradeRoutes(QelNetSession& session) {
  QelMerchantRegistry::OnMerchantGone.Set(session, CloseBrowseWindows);
  QelOwnStall::OnNotice.Set(session, QelChatHud::DeliverSlavePrivate);
  Unbuilt("QelTradeSendedHud::Hook");
}
