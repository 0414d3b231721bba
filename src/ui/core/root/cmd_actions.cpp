#include "ui/core/root/cmd_actions.h"

#include "fx/audio_mgr.h"
#include "kit/unbuilt.h"
#include "net/session/net_session.h"
#include "ui/core/loading_overlay.h"
#include "ui/core/root/game_ui.h"
#include "ui/core/screen_fade.h"
#include "world/ports.h"
#include "world/world_bootstrap.h"

void QelCmdActions::ExitToCharacterSelect() {
  Unbuilt("QelExitGameHud::Hide");
  Unbuilt("QelSettingsHud::Hide");
  Unbuilt("QelMapHud::Hide");
  Unbuilt("QelZurHud::Hide");
  Unbuilt("QelZurScreen::Hide");
  QelLoadingOverlay::Hide();
  QelScreenFade::Ensure().Clear();
  if (auto* ui = QelGameUi::Instance()) ui->HideForCharacterSelect();
  if (auto* world = QelWorldBootstrap::Instance()) world->LeaveWorld();
  QelAudioMgr::Ensure().StopBgm();
  if (auto* session = QelNetSession::Instance()) {
    session->MarkLeftGame();
    session->SuppressNextDisconnectUi = true;
  }
  ReturnToCharacterSelect();
}
