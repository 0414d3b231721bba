/*
 * Picks the window that shows a given stall: a buying stall gets its own, whatever layouts the
 * packs hold for selling ones.
 */
#include "ui/screens/market/buying_view_hud.h"
#include "ui/screens/market/merchant_browse_screen.h"
#include "ui/screens/market/pazar_goster_hud.h"
#include "world/ports.h"

void OpenStall(int16_t ownerId, bool buying) {
  if (buying)
    QelBuyingViewHud::Ensure().RequestOpen(ownerId);
  else if (QelPazarGosterHud::LayoutAvailable())
    QelPazarGosterHud::Ensure().RequestOpen(ownerId);
  else
    QelMerchantBrowseScreen::Ensure().RequestOpen(ownerId);
}
