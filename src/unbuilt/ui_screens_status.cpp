// Stands in for src/ui/screens/status until it is built.
#include "kit/unbuilt.h"
#include "ui/screens/status/change_screen.h"
#include "ui/screens/status/character_sheet_screen.h"
#include "ui/screens/status/sag_ust_yeni_hud.h"
#include "ui/screens/status/server_channel_hud.h"
#include "ui/screens/status/target_bar_hud.h"
#include "world/ports.h"

// Neither this nor HideDeathBox keeps a flag, so they can be called in any order and any number of
// times.
void ShowDeathBox() { Unbuilt("ShowDeathBox"); }
void HideDeathBox() { Unbuilt("HideDeathBox"); }
void QelChangeScreen::HandleGender(const QelGenderResult&) { Unbuilt("QelChangeScreen::HandleGender"); }
void QelChangeScreen::HandleStore(uint8_t, uint8_t) { Unbuilt("QelChangeScreen::HandleStore"); }
void QelCharacterSheetScreen::Refresh() { Unbuilt("QelCharacterSheetScreen::Refresh"); }
void QelSagUstYeniHud::Refresh() { Unbuilt("QelSagUstYeniHud::Refresh"); }
void QelServerChannelHud::Refresh() { Unbuilt("QelServerChannelHud::Refresh"); }
// The channel isn't kept, so a later Refresh has no number to show.
void QelServerChannelHud::SetChannel(uint32_t) { Unbuilt("QelServerChannelHud::SetChannel"); }
// The three arguments are dropped, not queued, so a line delivered now can't turn up later.
void QelServerChannelHud::Deliver(uint8_t, const std::string&, const std::string&) {
  Unbuilt("QelServerChannelHud::Deliver");
}
// The packet is left unread and no health value is remembered here.
void QelTargetBarHud::ApplyTargetHp(const QelTargetHpPacket&) { Unbuilt("QelTargetBarHud::ApplyTargetHp"); }
