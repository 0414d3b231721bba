// Stands in for src/world/world_bootstrap.h until it is built.
#include "world/world_bootstrap.h"

#include "engine/scene/step.h"
#include "kit/engine.h"
#include "kit/unbuilt.h"
#include "kit/wait.h"
#include "model/zones/enter_game_context.h"
#include "net/session/net_session.h"
#include "ui/core/loading_overlay.h"
#include "world/ports.h"

// The one placeholder with behaviour: once the server has let the character in, the player is back among the
// characters.
static Step ComeBack() {
  const auto lost = [] { return QelNetSession::Ensure().useNetwork && !GameClient(Gate::Connected); };
  const auto decided = [lost] { return lost() || QelNetSession::Ensure().IsInGame(); };
  co_await UntilFor(decided, 30);
  if (lost()) co_return;  // the session's prompt takes over
  QelLoadingOverlay::Hide();
  ReturnToCharacterSelect();
}

void QelWorldBootstrap::EnterWorld(const QelEnterGameContext& context) {
  Unbuilt("QelWorldBootstrap::EnterWorld");
  QelEnterGameContext::Current = context;
  StopAll(*this);
  Start(*this, ComeBack());
}

void QelWorldBootstrap::RefreshLocalAppearance() { Unbuilt("QelWorldBootstrap::RefreshLocalAppearance"); }
void QelWorldBootstrap::RefreshWornCape() { Unbuilt("QelWorldBootstrap::RefreshWornCape"); }
void QelWorldBootstrap::ApplySameZoneWarp(float, float) { Unbuilt("QelWorldBootstrap::ApplySameZoneWarp"); }
void QelWorldBootstrap::ApplyZoneChangeTeleport(const QelZoneChangeTeleportPacket&) {
  Unbuilt("QelWorldBootstrap::ApplyZoneChangeTeleport");
}
void QelWorldBootstrap::FinishZoneChangeLoaded() { Unbuilt("QelWorldBootstrap::FinishZoneChangeLoaded"); }
