#include "net/session/net_session.h"

#include "boot/client_config.h"
#include "engine/base/clock.h"
#include "engine/base/frame_parts.h"
#include "engine/base/log.h"
#include "engine/platform/device.h"
#include "engine/platform/tcp_stream.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/login/login_client.h"
#include "net/records/in_flight.h"
#include "net/wire/cp1254.h"

namespace {

constexpr std::string_view kConnectionLost = "Disconnected from server";
constexpr double kMostSecondsOfFrame = 0.25;  // a server isn't slow because the application was away

constexpr const NetStepRow& RowOf(NetStep step) { return kNetSteps[static_cast<size_t>(step)]; }
static_assert(std::ranges::all_of(kNetSteps, [](const NetStepRow& row) { return &row == &RowOf(row.step); }),
              "a row for each, in order");

void ProbePatch(const std::string& host, int port, std::array<uint8_t, 3> request, std::stop_token stop) {
  try {
    auto stream = TcpStream::Connect(host, port, 5, stop);
    const std::array<uint8_t, 9> frame{0xAA, 0x55, 3, 0, request[0], request[1], request[2], 0x55, 0xAA};
    stream.Write(frame);
    LogInfo("[QelNet] Patch request sent {}:{}, Version=0, Bytes={}", host, port, frame.size());
  } catch (const NetError& error) {
    if (std::string_view(error.what()).starts_with("Connect timeout"))
      return LogWarning("[QelNet] Patch probe timeout {}:{}", host, port);
    LogWarning("[QelNet] Patch probe: {}", error.what());
  }
}

}  // namespace

QelGameClient* GameClient(Gate gate) {
  const auto* session = QelNetSession::Instance();
  QelGameClient* game = session ? session->Game() : nullptr;
  if (!game || !session->useNetwork) return nullptr;
  return (gate == Gate::Gameplay ? session->IsInGame() : game->IsConnected()) ? game : nullptr;
}

QelGameEvents& GameEvents() { return QelNetSession::Ensure().Events; }

void QelNetSession::Created() {
  Events.OnVersionChecked.Set(*this, In(NetStep::Version, &QelNetSession::HandleVersion));
  Events.OnGameStartAck.Set(*this, &QelNetSession::HandleGameStartAck);
  Events.OnGameLoaded.Set(*this, &QelNetSession::HandleGameLoaded);
  Events.OnLogout.Set(*this, &QelNetSession::HandleLogout);
  Events.OnDisconnected.Set(*this, &QelNetSession::HandleDisconnected);
  Events.OnAllSaveData.Set(*this, [this] { SaveAllData("timer"); });
  Events.OnSkillHotkeySaveRequest.Set(*this, [this] { SaveHotkeysToServer("server-request"); });
  SetGameRoutes(*this);
}

void QelNetSession::Update() {
  const FramePartTimer timer(FramePart::Network);
  const auto login = _login;
  const auto game = _game;
  if (login) login->Update();
  if (game) game->Update();
  if (GameClient(Gate::Connected)) OnRequestsWait(std::min(Clock::RealDelta(), kMostSecondsOfFrame));

  // An answer may have begun the next step on a connection of its own, so these are asked anew.
  const NetStepRow& row = RowOf(_step);
  const bool lost = (row.awaited == NetPeer::Login && (!_login || _login->IsOver())) ||
                    (row.awaited == NetPeer::Game && (!_game || _game->IsOver()));
  if (lost || (row.seconds > 0 && Clock::Game() >= _until)) Unanswered(lost);

  if (std::exchange(_disconnectPromptDue, false)) TellLoss();
}

void QelNetSession::AppPaused(bool paused) {
  if (paused && IsInGame()) SaveAllData("pause");
}

void QelNetSession::AppQuit() {
  if (IsInGame()) SaveAllData("quit");
}

void QelNetSession::Await(NetStep step) {
  _step = step;
  _until = Clock::Game() + RowOf(step).seconds;  // time in the background doesn't count
}

void QelNetSession::Unanswered(bool lost) {
  const NetStepRow& row = RowOf(_step);
  if (lost && row.awaited == NetPeer::Login) LastAuthCode = kNoConnection;
  if (_step == NetStep::Characters && _entry && !lost) {
    LogWarning("[QelNet] Reconnect char list timed out; selecting anyway");
    return SelectCharacter();
  }
  // On the way to the hall the server has ended the line, or says nothing more. A second failure is told.
  if (_step == NetStep::Characters && SuppressNextDisconnectUi) return ConnectGame();
  // Whoever waits is told now, so the loss itself stays silent. A deaf server would be deaf to the next try, too.
  if (row.awaited == NetPeer::Game) CloseGameConnection();
  if (_step == NetStep::NewCharacter) {
    Await(NetStep::Player);
    _disconnectPromptDue = true;  // the character may exist: who signs in again sees it
    SuppressNextDisconnectUi = false;
    return _created.Answer(kNotSent);
  }
  if (_step == NetStep::Select) {
    LogWarning("[QelNet] SelChar timeout");
    return EndEntry({});
  }
  GiveUp(std::string(lost ? kConnectionLost : row.tooLate));
}

// The reason comes last, for it says more than whoever waits for the entry can. Only the prompt says by itself that the
// line is dead.
void QelNetSession::GiveUp(const std::string& why, bool refused) {
  CloseGameConnection();
  Await(NetStep::Player);
  const auto entry = std::exchange(_entry, {});
  if (entry && entry->onDone) entry->onDone({});
  entry && entry->fromPrompt && !refused ? Status(why) : Fail(why);
}

void QelNetSession::Fail(const std::string& why) { OnLoginFailed(why); }

void QelNetSession::Status(const std::string& message) {
  LogInfo("[QelNet] {}", message);
  OnStatus(message);
}

uint64_t QelNetSession::Hwid() const {
  uint64_t hash = 0xCBF29CE484222325;  // FNV-1a
  for (const char c : QelCp1254::Encode(Device::Id())) hash = (hash ^ static_cast<uint8_t>(c)) * 0x100000001B3;
  return hash;
}

void QelNetSession::ProbePatchServer() {
  const ClientConfig& config = Config();
  if (!useNetwork || config.patchPort == 0 || config.patchHost.empty()) return;
  _patchProbe = Worker("QelPatchProbe", [host = config.patchHost, port = config.patchPort, request = config.patchProbe](
                                            std::stop_token stop) { ProbePatch(host, port, request, stop); });
}
