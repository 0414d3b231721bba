#include "boot/client_config.h"
#include "data/game_database_loader.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/code_text.h"
#include "kit/engine.h"
#include "model/social/king_title_registry.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/login/login_client.h"
#include "net/records/game_scope.h"
#include "net/session/net_session.h"

namespace {

constexpr uint8_t kAccountData = 1;

}  // namespace

void QelNetSession::SelectServerAndEnterGame(const QelServerInfo& server, int listIndex) {
  Account.SelectedServer = server;
  QelKingTitleRegistry::SetFromLogin(server.RizadKing, server.VuziKing);
  QelGameDatabaseLoader::UseServer(static_cast<uint16_t>(std::max(listIndex, 0)));
  _entry.reset();
  const int port = GamePort();
  if (port < 1 || server.Ip.empty()) return GiveUp(fmt::format("Invalid server address '{}:{}'", server.Ip, port));
  Status(fmt::format("Game connect {}:{} (server id={})…", server.Ip, port, server.Id));
  if (_login) _login->Disconnect();
  QelSocket::TraceEnabled = Config().packetTrace;
  ConnectGame();
}

int QelNetSession::GamePort() const {
  return Config().gamePort != 0 ? Config().gamePort : Account.SelectedServer->Port;
}

void QelNetSession::CloseGameConnection() {
  if (_game) _game->Disconnect();
  _disconnectPromptDue = false;
}

void QelNetSession::ConnectGame() {
  _connecting.Stop();
  CloseGameConnection();
  HideDisconnect();
  _liveCharName.clear();
  Await(NetStep::GameConnect);
  _connecting = Start(*this, CoConnectGame());
}

Step QelNetSession::CoConnectGame() {
  _game = std::make_shared<QelGameClient>(Events);
  BindGameEvents(*_game);
  _game->Connect(Account.SelectedServer->Ip, GamePort());
  co_await Until([this] { return !_game->IsConnecting(); });
  const std::string why = _game->ConnectError();
  if (!why.empty()) co_return GiveUp(why);
  _game->SendVersionCheck(clientVersion, clientType);
  if (sendComputerInfo) _game->SendComputerInfo();
  Await(NetStep::Version);
}

// Whatever belonged to the last connection, server or account ends here: nothing of the new one can have come yet.
void QelNetSession::BindGameEvents(QelGameClient& game) {
  game.PingIntervalSec = pingIntervalSec;
  game.AllSaveIntervalSec = allSaveIntervalSec;
  _explicitReturnToSelect = SuppressNextDisconnectUi = _disconnectPromptDue = false;
  const Entered last = _lastEntered;
  _lastEntered.account = Account.Account;
  _lastEntered.server = Account.SelectedServer->Id;
  if (last.account.empty()) return OnScopeEnded(GameScope::Connection);  // the first of this run
  if (last.account != _lastEntered.account) return OnScopeEnded(GameScope::Account);
  OnScopeEnded(last.server != _lastEntered.server ? GameScope::Server : GameScope::Connection);
}

void QelNetSession::HandleVersion(uint16_t serverVersion) {
  if (serverVersion != 0 && serverVersion != clientVersion)
    LogWarning("[QelNet] Server version {} != client {}", serverVersion, clientVersion);
  const bool restore = _entry ? ShouldRestoreSession(_entry->name) : !_restoreCharName.empty();
  _game->Login(Account.Account, Account.HashedPassword, Hwid(), Config().clientChecksum,
               In(NetStep::GameLogin, &QelNetSession::HandleGameLogin), restore);
  Await(NetStep::GameLogin);
}

void QelNetSession::HandleGameLogin(uint8_t result) {
  if (result == 1 || result == 2) {
    Account.Nation = result;
    Status(fmt::format("{}={}", _entry ? "Reconnect login OK nation" : "Nation", result));
    return AskForCharacters();
  }
  if (result != 0 || _entry) return GiveUp(GameLoginFailText(result), true);
  Account.Nation = 0;
  Status("Nation select required");
  Await(NetStep::Player);
  OnNeedNationSelect(0);
}

std::string QelNetSession::GameLoginFailText(uint8_t result) {
  static constexpr CodeText kTexts[] = {
      {4, "Server is under maintenance. Please try again later."},
      {17, "OTP error."},
      {18, "Access restricted: this server is open for users registered for PXT."},
      {19, "This is an outdated version. Please install the newest client."},
      {20, "Your current connection is not able to login to this server."},
      {21, "You have too many connections. Please try again later."},
      {22, "You are taken to the blacklist. You can't log in to the game."},
      {30, "Error occurred during nation transfer. Please contact customer service (0x01)."},
      {31, "Error occurred during nation transfer. Please contact customer service (0x02)."},
      {32, "Error occurred during nation transfer. Please contact customer service (0x03)."},
      {33, "Your clan is being nation-transferred. Please wait before logging into the game."},
  };
  const auto text = TextFor(kTexts, result);
  return text.empty() ? fmt::format("Game login failed ({}).", result) : std::string(text);
}

void QelNetSession::SubmitNation(uint8_t nation) {
  if (!Idle()) return;
  _game->SelectNation(nation, In(NetStep::Nation, &QelNetSession::HandleNation));
  Await(NetStep::Nation);
}

void QelNetSession::HandleNation(uint8_t nation) {
  if (nation == 0) return GiveUp("Nation select failed");
  Account.Nation = nation;
  Account.Vozezu = _game->LastVozezu;
  AskForCharacters();
}

void QelNetSession::RequestCharacters() {
  if (Idle()) AskForCharacters();
}

void QelNetSession::ConnectAgain() {
  if (Idle() && !_game->IsConnected()) ConnectGame();
}

void QelNetSession::AskForCharacters() {
  Status("Requesting characters…");
  const bool first = _liveCharName.empty();
  const bool choose = _entry ? !ShouldRestoreSession(_entry->name) : !first;
  _game->RequestAllCharInfo(In(NetStep::Characters, &QelNetSession::HandleCharacters), choose);
  if (first && !_entry) _game->SendClientDataLoad(kAccountData);
  Await(NetStep::Characters);
}

void QelNetSession::LeaveServer() {
  _connecting.Stop();
  CloseGameConnection();
  _entry.reset();
  Await(NetStep::Player);
}

void QelNetSession::HandleCharacters(const std::vector<QelCharSelectInfo>& characters) {
  if (_entry) return SelectCharacter();
  Account.Characters = characters;
  Status(fmt::format("Chars={}", characters.size()));
  Await(NetStep::Player);
  OnCharactersReady(Account.Characters);
}

void QelNetSession::CreateCharacter(const QelNewCharRequest& character, std::function<void(uint8_t)> onDone) {
  if (_step == NetStep::NewCharacter) return;
  _created.Wait(std::move(onDone));
  if (!Idle()) return _created.Answer(kNotSent);
  Status("Creating '" + character.Name + "'…");
  _game->CreateCharacter(character, In(NetStep::NewCharacter, &QelNetSession::HandleNewCharacter));
  Await(NetStep::NewCharacter);
}

void QelNetSession::HandleNewCharacter(uint8_t result) {
  SuppressNextDisconnectUi = false;  // the line has outlasted the way to the hall
  Await(NetStep::Player);
  if (result == 0) {
    Status("Character created");
    AskForCharacters();
  } else {
    Status(fmt::format("Create failed ({})", result));
    Fail(fmt::format("Create character failed ({})", result));
  }
  _created.Answer(result);
}

void QelNetSession::EnterSelectedCharacter(const std::string& charName, uint8_t zone, OnSelected onDone) {
  if (_entry) return;  // one is on its way
  if (!_game || !useNetwork || _step == NetStep::NewCharacter) {
    if (onDone) onDone({});
    return;
  }
  _entry = Entry{charName, zone, std::move(onDone)};
  const bool newConnection = _liveCharName.empty();
  if (newConnection && IsSigningIn()) return;  // that leads on into the game
  if (newConnection && _game->IsConnected()) return SelectCharacter();
  Reconnect();
}

void QelNetSession::SelectCharacter() {
  const bool restore = ShouldRestoreSession(_entry->name);
  Status(fmt::format("SelChar account='{}' char='{}' zone={} restore={}", Account.Account, _entry->name, _entry->zone,
                     restore ? "True" : "False"));
  _game->SelectCharacter(Account.Account, _entry->name, In(NetStep::Select, &QelNetSession::HandleSelected), !restore,
                         restore);
  Await(NetStep::Select);
}

void QelNetSession::HandleSelected(const QelSelCharResult& result) {
  if (!result.Ok() && _entry->fromPrompt) _restoreCharName.clear();  // asking again wouldn't help
  EndEntry(result);
}

void QelNetSession::EndEntry(const QelSelCharResult& result) {
  Await(NetStep::Player);
  // A server may close behind its refusal, when the prompt is back already.
  SuppressNextDisconnectUi = !result.Ok() && _entry->fromPrompt;
  if (result.Ok()) {
    CharacterEntered(_entry->name);
    QelPlayerState::Current().Channel = result.Channel;
    Status(fmt::format("SelChar OK zone={} ch={} pos=({:.1f},{:.1f},{:.1f})", result.Zone, result.Channel, result.X,
                       result.Y, result.Z));
  } else if (result.NeedsNameChange()) {
    Status("SelChar: name change required");
    Fail("This character name must be changed before entering the game.");
  } else {
    Status(std::string(result.FailText()));
  }
  OnSelCharResult(result);
  const auto entry = std::exchange(_entry, {});
  if (entry && entry->onDone) entry->onDone(result);
}

// What was kept for another character goes before the next message brings the new one's.
void QelNetSession::CharacterEntered(const std::string& name) {
  if (ShouldRestoreSession(name)) _restoreCharName.clear();
  _liveCharName = name;
  QelPlayerState::Current().Name = name;  // much is kept by it
  const std::string last = std::exchange(_lastEntered.name, name);
  if (!last.empty() && !EqualFold(last, name)) OnScopeEnded(GameScope::Character);
}

void QelNetSession::SendGameStartNextFrame(uint8_t phase, const std::string& charName) {
  if (_game && useNetwork && Running()) {
    Start(*this, CoGameStart(phase, charName));
  } else {
    SendGameStart(phase, charName);
  }
}

Step QelNetSession::CoGameStart(uint8_t phase, std::string charName) {
  co_await NextFrame();  // the world begins to load
  co_await NextFrame();
  SendGameStart(phase, charName);
}

void QelNetSession::SendGameStart(uint8_t phase, const std::string& charName) {
  if (!GameClient(Gate::Connected)) return;
  const std::string& name = charName.empty() ? _liveCharName : charName;
  Status(fmt::format("GameStart phase={} char='{}'", phase, name));
  if (phase == 1) _game->SendRequestServerIndex();
  _game->SendGameStart(phase, name, Config().clientChecksum);
  Await(NetStep::Start);
}

void QelNetSession::HandleGameStartAck() {
  ReconnectSupported = true;
  Status("GameStart ack 1 → phase 2");
  if (_step == NetStep::Start) Await(NetStep::Load);
}

void QelNetSession::HandleGameLoaded() {
  if (_step < NetStep::Start) return;  // the connection was lost meanwhile
  Await(NetStep::Playing);
  Status("GameStart ack 2 (INGAME)");
  OnEnteredGame();
}
