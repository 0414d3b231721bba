#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/prefs.h"
#include "kit/engine.h"
#include "kit/guarded.h"
#include "model/units/player_state.h"
#include "model/zones/enter_game_context.h"
#include "net/game_client/game_client.h"
#include "net/records/zur_store.h"
#include "net/session/net_session.h"
#include "ui/core/loading_overlay.h"

namespace {

constexpr double kBetweenHotkeySavesSec = 0.5;

// Preferences that carry a character's name in their key.
void RenamePrefs(const std::string& from, const std::string& to) {
  const auto move = [&](const std::string& before, const std::string& after = "") {
    Prefs::Rename(before + from + after, before + to + after);
  };
  move("QelHudLayout_");
  move("QelSkillCoach_");
  move("QelPreferred_");
  move("QelHotkey2_", "_v");
  for (int cell = 0; cell < QelHotkeyLayout::Cells; ++cell)
    for (const char* part : {"", "_k", "_s"}) move("QelHotkey2_", fmt::format("_{}{}", cell, part));
  for (const int nation : {100, 200})
    for (int job = 1; job <= 24; ++job)
      for (int slot = 0; slot < 5; ++slot) move(fmt::format("QelSkillPt_{}_", nation + job), fmt::format("_{}", slot));
  Prefs::Save();
}

}  // namespace

void QelNetSession::MarkLeftGame() {
  SaveAllData("leave-game");
  if (_step >= NetStep::Start) Await(NetStep::Player);
  _restoreCharName.clear();
  _explicitReturnToSelect = true;
  OnLeftGame();
}

void QelNetSession::HandleLogout(bool reconnect) {
  ReconnectSupported = reconnect;
  if (!reconnect) _restoreCharName.clear();
  if (reconnect && !_explicitReturnToSelect && !_liveCharName.empty()) _restoreCharName = _liveCharName;
  Status(fmt::format("Logout notice (reconnect={})", reconnect ? "True" : "False"));
}

void QelNetSession::HandleDisconnected() {
  if (_step >= NetStep::Start) Await(NetStep::Player);
  Status("Game socket disconnected");
  LogWarning("[QelNet] Game socket disconnected");
  _disconnectPromptDue = _step != NetStep::GameConnect;  // one that closes at once is told of by the next step
}

// After everything that still came over the connection, and only when nobody else tells the player.
void QelNetSession::TellLoss() {
  if (!_explicitReturnToSelect && ReconnectSupported && !_liveCharName.empty()) _restoreCharName = _liveCharName;
  if (!std::exchange(SuppressNextDisconnectUi, false)) FlushGameDisconnectUi();
}

void QelNetSession::FlushGameDisconnectUi() {
  QelZurStore::Clear();
  QelLoadingOverlay::Hide();
  ShowDisconnect(CanOfferReconnect());
}

bool QelNetSession::ShouldRestoreSession(std::string_view charName) const {
  return !_restoreCharName.empty() && EqualFold(_restoreCharName, charName);
}

bool QelNetSession::CanOfferReconnect() const {
  return ReconnectSupported && !_restoreCharName.empty() && Account.SelectedServer &&
         !Account.SelectedServer->Ip.empty();
}

bool QelNetSession::BeginReconnect() {
  if (!CanOfferReconnect() || _entry) return false;
  QelLoadingOverlay::Show("Reconnecting", 0.2f);
  const auto finish = [this](const QelSelCharResult& result) { FinishDisconnectReconnect(result); };
  _entry = Entry{_restoreCharName, QelPlayerState::Current().Zone, finish, true};
  Reconnect();
  return true;
}

// The whole flow into the game for `_entry`: a new connection, and the login without the player.
void QelNetSession::Reconnect() {
  const auto& server = Account.SelectedServer;
  if (!server || server->Ip.empty() || GamePort() < 1) return GiveUp("No server to reconnect to");
  if (_game && _game->PeriodicEnabled) SaveAllData("reconnect");
  Status(fmt::format("Reconnect {}:{} for char='{}'…", server->Ip, GamePort(), _entry->name));
  ConnectGame();
}

void QelNetSession::FinishDisconnectReconnect(const QelSelCharResult& result) {
  if (!result.Ok()) return CanOfferReconnect() ? FlushGameDisconnectUi() : OnGameGone();
  auto context = QelEnterGameContext::Current.value_or(QelEnterGameContext());
  auto& player = QelPlayerState::Current();
  context.CharacterName = _liveCharName;
  context.Place(result);
  if (context.NationId < 1) context.NationId = player.Nation;
  player.Zone = result.Zone != 0 ? result.Zone : wire::Nearest<uint8_t>(context.ZoneId);
  std::tie(player.PosX, player.PosY, player.PosZ) = std::tie(context.SpawnX, context.SpawnY, context.SpawnZ);
  player.Changed();
  OnReentry(context);
  SendGameStartNextFrame(1, context.CharacterName);
}

void QelNetSession::CharacterRenamed(const std::string& from, const std::string& to) {
  RenamePrefs(from, to);
  const auto rename = [&](std::string& name) {
    if (name == from) name = to;
  };
  rename(_liveCharName);
  rename(_restoreCharName);
  rename(_lastEntered.name);
  for (QelCharSelectInfo& character : Account.Characters) rename(character.Name);
  if (auto& context = QelEnterGameContext::Current) rename(context->CharacterName);
}

void QelNetSession::SaveAllData(std::string_view reason) {
  const std::string what = fmt::format("[QelNet] SaveAllData({}) failed", reason);
  Guarded(what, [&] { SaveHotkeysToServer(reason); });
  for (const auto save : saveSources) Guarded(what, [&] { save(reason); });
}

bool QelNetSession::SaveHotkeysToServer(std::string_view reason) {
  auto* game = GameClient(Gate::Connected);
  if (!game) return false;
  if (!game->HotkeyProfiles.HasLoaded()) {
    LogWarning("[Hotkey] save skipped ({}): no 0x79 Load reply yet", reason);
    return false;
  }
  const double now = Clock::Real();
  if (reason != "server-request" && now - _lastHotkeySaveAt < kBetweenHotkeySavesSec) return true;
  auto bar = exportHotkeys ? exportHotkeys() : std::nullopt;
  if (bar) game->HotkeyProfiles.ReplaceProfile(QelHotkeyDataType::Profile1, std::move(*bar));
  game->SendSkillHotkeySave();
  _lastHotkeySaveAt = now;
  LogInfo("[Hotkey] C→S Save ({}) p1={} total={} fromBar={}", reason,
          game->HotkeyProfiles.GetProfile(QelHotkeyDataType::Profile1).size(), game->HotkeyProfiles.TotalCodes(),
          bar ? "True" : "False");
  return true;
}
