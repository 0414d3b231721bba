// Script commands for shops and trade.
#include "engine/script/script.h"
#include "model/trade/exchange_state.h"
#include "model/units/targetable.h"
#include "ui/screens/shop/npc_trading_screen.h"
#include "ui/screens/shop/transaction_screen.h"

namespace {

// The game opens it only where the exported shop is missing.
void OpenPlainShop(Script& script, ScriptWords) {
  auto* shop = QelTransactionScreen::Instance();
  if (!shop || !QelTargetable::Current) throw ScriptError("no merchant is selected");
  if (auto* exported = QelNpcTradingScreen::Instance()) exported->Hide();
  shop->Open(0, QelTargetable::Current->ServerId, false);
  script.Frame();
}

const ScriptCommand kPlainShop("plain-shop", "", OpenPlainShop);
const ScriptValue kTrading("trade.active", [] { return QelExchangeState::Current().IsActive(); });

}  // namespace
