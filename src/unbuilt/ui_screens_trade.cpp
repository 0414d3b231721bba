// Stands in for src/ui/screens/trade until it is built.
#include "kit/unbuilt.h"
#include "ui/screens/trade/merchant_scroll_screen.h"
#include "ui/screens/trade/transaction_screen.h"

// Success and failure end the same way: the flag is ignored, and no item or display is changed
// here.
void QelTransactionScreen::ApplyRepairResult(bool) { Unbuilt("QelTransactionScreen::ApplyRepairResult"); }
void QelMerchantScrollScreen::HandleList(const std::vector<QelMerchantOfficialEntry>&) {
  Unbuilt("QelMerchantScrollScreen::HandleList");
}
void QelMerchantScrollScreen::HandleFail(uint8_t) { Unbuilt("QelMerchantScrollScreen::HandleFail"); }
