// Stands in for src/ui/screens/trade/merchant_scroll_screen.h until it is built.
#include "ui/screens/trade/merchant_scroll_screen.h"

#include "kit/unbuilt.h"

void QelMerchantScrollScreen::HandleList(const std::vector<QelMerchantOfficialEntry>&) {
  Unbuilt("QelMerchantScrollScreen::HandleList");
}
void QelMerchantScrollScreen::HandleFail(uint8_t) { Unbuilt("QelMerchantScrollScreen::HandleFail"); }
