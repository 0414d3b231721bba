// Stands in for src/ui/screens/trade/transaction_screen.h until it is built.
#include "ui/screens/trade/transaction_screen.h"

#include "kit/unbuilt.h"

void QelTransactionScreen::ApplyRepairResult(bool) { Unbuilt("QelTransactionScreen::ApplyRepairResult"); }
