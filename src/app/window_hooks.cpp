// What the settings and the session ask of windows, which lie above them.
#include "app/wiring.h"
#include "boot/settings.h"
#include "model/autohunt/genie_options.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/safe_area.h"
#include "ui/screens/autohunt/genie_hud.h"
#include "ui/screens/autohunt/genie_panel.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/market/buying_view_hud.h"
#include "ui/screens/market/merchant_stall.h"
#include "ui/screens/market/pazar_goster_hud.h"
#include "ui/screens/own_stall/buying_create_hud.h"
#include "ui/screens/own_stall/buying_item_search_hud.h"
#include "ui/screens/own_stall/merchant_choice_hud.h"
#include "ui/screens/own_stall/merchant_screen.h"
#include "ui/screens/store/zur_screen.h"

namespace {

// Without the game's interface there is no node to refit, so a change of this setting then does
// nothing.
void ApplyNotch() {
  if (auto* ui = QelGameUi::Instance()) QelSafeArea::Refresh(ui->node());
}

// The settings may change before the game's interface exists; then no panel is touched.
void ApplyPanelScales() {
  if (!QelGameUi::Instance()) return;
  if (auto* panel = QelGeniePanel::Instance()) panel->ApplyVisualScale();
  QelZurScreen::ApplyVisualScale();
  QelMerchantScreen::ApplyVisualScale();
  QelMerchantChoiceHud::ApplyVisualScale();
  QelBuyingCreateHud::ApplyVisualScale();
  QelBuyingItemSearchHud::ApplyVisualScale();
  QelMerchantStall::ApplySectionScale();
  QelPazarGosterHud::ApplyVisualScale();
  QelBuyingViewHud::ApplyVisualScale();
}

void ApplyStallLimits() {
  if (QelGameUi::Instance()) QelMerchantStall::RefreshViewLimits();
}

// Depends on the hotkey bar alone, not on the game's interface as the two hooks above do.
void ApplyControlsScale() {
  if (auto* bar = QelHotkeyHud::Instance()) bar->ApplyControlsScale();
}

// Nothing, as opposed to an empty list, means that there is no bar to read or that the bar has no
// profile to give.
std::optional<std::vector<uint32_t>> ExportHotkeys() {
  auto* bar = QelHotkeyHud::Instance();
  return bar ? bar->ExportProfile() : std::nullopt;
}

// False means that nothing was sent: no game connection, periodic work not enabled, or options not
// ready yet. True means only that the message was handed to the client, not that the server kept
// it.
bool SaveAutoHunt(std::string_view) {
  QelGameClient* game = QelNetSession::Ensure().Game();
  const QelGenieHud* hud = QelGenieHud::Instance();
  if (!game || !game->PeriodicEnabled || !hud || !hud->OptionsReady()) return false;
  game->SendGenieSave(hud->Options().Wire);
  return true;
}

}  // namespace

void WireWindowHooks() {
  // The hooks are matched by position, so their order here must follow that of the receiving type.
  QelSettings::windows = {ApplyNotch, ApplyPanelScales, ApplyStallLimits, ApplyControlsScale};
  QelNetSession::exportHotkeys = ExportHotkeys;
  // Replaces the whole list of sources; another one belongs inside these braces.
  QelNetSession::saveSources = {SaveAutoHunt};
}
