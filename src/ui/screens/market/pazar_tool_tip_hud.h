// The market's own tooltip for an item, with its price and at most one action. Any tap closes it.
//
//   QelPazarToolTipHud::Show(itemId, price, count, "Geri Çek", [self = Ref(*this)] { if (self) self->Withdraw(); });
#pragma once
#include "kit/engine.h"

namespace QelPazarToolTipHud {

// A price of 0 is not shown. An empty label leaves the button's caption as it is.
void Show(uint32_t itemId, uint32_t price, int32_t count, std::string_view actionLabel, std::function<void()> action);
void Hide();
std::string BuildBody(uint32_t itemId, uint32_t price, int32_t count);

}  // namespace QelPazarToolTipHud
