/*
 * Turns the server's messages about one temple event, the border war, into calls on a BDWScreen,
 * and passes the player's wish to join or leave back to the server. Created hooks up the three
 * handlers. An event with time left goes through EnsureUi, which makes the window once and hides
 * it, and is then shown and started. Messages with another event id are dropped.
 */
#include "ui/screens/events/bdw_screen_hud.h"

#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "model/chat/msg_bus.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "ui/core/kit/code_window.h"
#include "ui/screens/events/bdw_screen.h"

namespace {

constexpr std::string_view ResourcePath = "UI/QelmExport/BDWScreen/BDWScreen", RootName = "BDWScreen";
constexpr int kBorderWar = 4;
constexpr uint8_t kDone = 1, kAlreadyQueued = 4;

std::string ResultText(bool isJoin, uint8_t result) {
  if (result == kDone) return isJoin ? "Joined the Border Defense War queue." : "Left the Border Defense War queue.";
  if (!isJoin) return fmt::format("Could not leave the queue ({}).", result);
  if (result == kAlreadyQueued) return "Already in the Border Defense War queue.";
  return fmt::format("Could not join Border Defense War ({}).", result);
}

}  // namespace

void QelBdwScreenHud::Created() {
  QelGameEvents& events = GameEvents();
  events.OnTempleEvent.Set(*this, &QelBdwScreenHud::HandleTempleEvent);
  events.OnTempleJoinResult.Set(*this, &QelBdwScreenHud::HandleJoinResult);
  events.OnTempleCounter.Set(*this, &QelBdwScreenHud::HandleCounter);
}

// Replays the last recorded signup with the time since its arrival taken off: 120 seconds recorded
// 30.5 seconds ago leave 120 - 30 = 90. One that has run out is not shown.
void QelBdwScreenHud::CatchUp() {
  const QelGameClient* game = GameClient(Gate::Connected);
  if (!game || game->LastTempleEventId == 0) return;
  const int rest = game->LastTempleRemain - int(std::max(Clock::Real() - game->LastTempleAtTime, 0.0));
  if (rest > 0) HandleTempleEvent(game->LastTempleEventId, uint16_t(rest));
}

void QelBdwScreenHud::Hide() {
  if (_ui) _ui->ForceClose();
}

void QelBdwScreenHud::SendJoin() {
  if (auto* game = GameClient(Gate::Gameplay))
    game->SendTempleJoin();
  else
    QelMsgBus::System("Not connected.");
}

void QelBdwScreenHud::SendDisband() {
  if (auto* game = GameClient(Gate::Gameplay)) game->SendTempleDisband();
}

// _root is set before the component is looked up, so a template without a BDWScreen is made once
// and later calls just return false. A template that fails to load leaves _root empty, and the
// next call tries again.
bool QelBdwScreenHud::EnsureUi() {
  if (_root || !hudCanvas) return bool(_ui);
  const auto source = QelPack::Load<Template>(ResourcePath);
  if (!source) {
    LogError("[BDW] Missing prefab Resources/{}", ResourcePath);
    return false;
  }
  _root = source->Make(hudCanvas.get());
  _root->SetName(RootName);
  _ui = _root->Below<BDWScreen>();
  Hide();  // only a signup shows it, whatever the layout says
  return bool(_ui);
}

void QelBdwScreenHud::HandleTempleEvent(int16_t eventId, uint16_t remainSeconds) {
  if (eventId != kBorderWar) return;
  if (remainSeconds == 0) return Hide();
  if (!EnsureUi()) return;
  _root->SetActive(true);
  _root->SetIndex(-1);
  _ui->StartWindow(remainSeconds);
  if (auto* game = GameClient(Gate::Connected)) _ui->SetNationCounts(game->LastTempleRizad, game->LastTempleVarevad);
}

void QelBdwScreenHud::HandleJoinResult(bool isJoin, uint8_t result, int16_t eventId) {
  if (eventId != kBorderWar) return;
  // An answer of "already queued" to a join also proves that the player is in the queue, so the
  // button changes as after a success.
  if (_ui && (result == kDone || (isJoin && result == kAlreadyQueued))) _ui->SetJoined(isJoin);
  QelMsgBus::System(ResultText(isJoin, result));
}

// Counts may arrive before a signup; the window made for them stays hidden.
void QelBdwScreenHud::HandleCounter(uint16_t eventId, uint16_t rizad, uint16_t varevad) {
  if (eventId == kBorderWar && EnsureUi()) _ui->SetNationCounts(rizad, varevad);
}
