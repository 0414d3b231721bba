/*
 * Keeps the request panel in step with the trade: OnExchangeChanged runs when the state reports a
 * change, shows the panel in Asking and WaitingReply and hides it in other phases. The panel is
 * mounted at its first showing and then reused. Its Cancel button only calls Withdraw; hiding is
 * left to the change of state.
 */
#include "ui/screens/trade/trade_sended_hud.h"

#include "engine/ui/controls.h"
#include "model/trade/exchange_state.h"
#include "ui/core/kit/line_text.h"
#include "ui/mobile/export_popup.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/trade/exchange_actions.h"

namespace QelTradeSendedHud {
namespace {

constexpr std::string_view kPath = "UI/QelmExport/PlayerTradeRequestSendedPanel/PlayerTradeRequestSendedPanel";
constexpr Vec2 kDesignSize{507, 384};
constexpr float kLargestScale = 0.85f;

Ref<Node> root;
Token subscription;

void OnExchangeChanged() {
  const auto& trade = QelExchangeState::Current();
  const bool asks = trade.Phase == QelExchangePhase::Asking || trade.Phase == QelExchangePhase::WaitingReply;
  asks ? Show(trade.PartnerName) : Hide();
}

void Mount() {
  root = QelQelmUiUtil::Mount(kPath, "PlayerTradeRequestSendedPanel");
  if (!root) return;
  QelQelmUiUtil::FitToCanvas(*root, kDesignSize.x, kDesignSize.y, kLargestScale);
  QelQelmUiUtil::WireButton(*root, "Cancel", QelExchangeActions::Withdraw);
}

}  // namespace

void Hook() { subscription = QelExchangeState::Current().Changed.Listen(OnExchangeChanged); }

void Unhook() { subscription.Reset(); }

void Show(std::string_view partnerName) {
  if (!root) Mount();
  // A mount that failed leaves root empty, so the next call to Show tries again.
  if (!root) return;
  QelQelmUiUtil::SetText(*root, "TextDescription",
                         "Trade request sent to " + Escaped(partnerName) + ". Please wait for a reply.");
  root->SetActive(true);
  QelMobilePanelLayout::RaiseInvitation(*root->rect);
}

void Hide() {
  if (root) root->SetActive(false);
}

}  // namespace QelTradeSendedHud
