/*
 * Asks whether to sell or to buy and opens the window that fits the offline stall that may already
 * run. A running stall of the chosen kind leads to its details, one of the other kind to a message
 * on where to close it, and with none a new stall begins.
 */
#include "ui/screens/own_stall/merchant_choice_hud.h"

#include "model/chat/msg_bus.h"
#include "ui/core/kit/text_look.h"
#include "ui/screens/own_stall/buying_create_hud.h"
#include "ui/screens/own_stall/merchant_screen.h"
#include "ui/screens/own_stall/slave_detail_hud.h"

QelMerchantChoiceHud::QelMerchantChoiceHud() : OwnStallWindow("MerchantChoice", Centred(248, 148), 5000) {}

void QelMerchantChoiceHud::ApplyVisualScale() {
  if (auto* choice = Instance()) choice->ApplyScale();
}

void QelMerchantChoiceHud::Build(Panel window) {
  window.AddLabel("Title", At(34, 8, 180, 22), "Merchant", look::Sized(look::kCaption, 15));
  window.AddButton("X", At(210, 6, 26, 26), "", look::kClose, [this] { Hide(); });
  window.AddButton("Selling Merchant", At(18, 42, 212, 36), "Selling Merchant", [this] { OnSelling(); });
  window.AddButton("Buying Merchant", At(18, 88, 212, 36), "Buying Merchant", [this] { OnBuying(); });
}

void QelMerchantChoiceHud::OnSelling() {
  // The choice closes in each case, even when the tap ends in nothing but a message.
  Hide();
  switch (RunningOfflineStall()) {
    case OfflineStall::Buying: return QelMsgBus::System("Buying slave is open. Close it from Buying Merchant.");
    case OfflineStall::Selling: return QelSlaveDetailHud::Ensure().Present();
    case OfflineStall::None: return QelMerchantScreen::Ensure().BeginOpen();
  }
}

void QelMerchantChoiceHud::OnBuying() {
  Hide();
  // Mirrors OnSelling with the kinds swapped; a new OfflineStall value needs a case in both.
  switch (RunningOfflineStall()) {
    case OfflineStall::Selling: return QelMsgBus::System("Selling slave is open. Close it from Selling Merchant.");
    case OfflineStall::Buying: return QelSlaveDetailHud::Ensure().Present();
    case OfflineStall::None: return QelBuyingCreateHud::Ensure().Present();
  }
}
