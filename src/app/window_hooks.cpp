// What the settings and the session ask of windows, which lie above them.
#include "app/wiring.h"
#include "boot/settings.h"
#include "kit/unbuilt.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/safe_area.h"
#include "ui/screens/skills/hotkey_hud.h"
#include "ui/screens/social/party_hud.h"
#include "ui/screens/trade/merchant_stall.h"

namespace {

void ApplyNotch() {
  if (auto* ui = QelGameUi::Instance()) QelSafeArea::Refresh(ui->node());
}

void ApplyPartyScale() {
  if (auto* party = QelPartyHud::Instance()) party->ApplyScale(QelSettings::PartyScale);
}

void ApplyPanelScales() {
  if (!QelGameUi::Instance()) return;
  Unbuilt("QelGeniePanel::ApplyVisualScale");
  Unbuilt("QelZurScreen::ApplyVisualScale");
  Unbuilt("QelMerchantStall::ApplySectionScale");
  Unbuilt("QelPazarGosterHud::ApplyVisualScale");
  Unbuilt("QelBuyingViewHud::ApplyVisualScale");
  Unbuilt("QelMerchantScreen::ApplyVisualScale");
  Unbuilt("QelMerchantChoiceHud::ApplyVisualScale");
  Unbuilt("QelBuyingCreateHud::ApplyVisualScale");
  Unbuilt("QelBuyingItemSearchHud::ApplyVisualScale");
}

void ApplyStallLimits() {
  if (QelGameUi::Instance()) QelMerchantStall::RefreshViewLimits();
}

void ApplyControlsScale() {
  if (auto* bar = QelHotkeyHud::Instance()) bar->ApplyControlsScale();
}

std::optional<std::vector<uint32_t>> ExportHotkeys() {
  auto* bar = QelHotkeyHud::Instance();
  return bar ? bar->ExportProfile() : std::nullopt;
}

bool SaveAutoHunt(std::string_view) {
  const QelGameClient* game = QelNetSession::Ensure().Game();
  return game && game->PeriodicEnabled && Unbuilt("QelGenieHud: SendGenieSave of its loaded options", false);
}

}  // namespace

void WireWindowHooks() {
  QelSettings::windows = {ApplyNotch, ApplyPartyScale, ApplyPanelScales, ApplyStallLimits, ApplyControlsScale};
  QelNetSession::exportHotkeys = ExportHotkeys;
  QelNetSession::saveSources = {SaveAutoHunt};
}
