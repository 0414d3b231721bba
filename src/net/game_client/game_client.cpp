/*
 * Runs the connection to the game server: Update takes the queued messages one at a time and
 * Handle finds the route for the opcode, unpacking compressed ones and sending what is inside
 * through Handle again. A loss noted by the socket's callback is dealt with at the start of the
 * next Update, so the listeners hear of it there. Once StartTimers has run, Update also sends
 * pings, asks for saves and watches for a silent server. Connect first clears what belongs to the
 * earlier connection.
 */
#include "net/game_client/game_client.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/early_queue.h"
#include "kit/engine.h"
#include "model/units/player_state.h"
#include "net/game_client/message_family.h"
#include "net/records/genie_wire.h"
#include "net/records/ingress_state.h"
#include "net/records/merchant_records.h"
#include "net/wire/lzf.h"
#include "net/wire/opcode_names.h"

namespace {

constexpr double kPingGivenUpSec = 5;
// Floors for the intervals set from outside: an interval of 0 still leaves at least 0.2 s between
// pings and 30 s between saves.
constexpr float kLeastPingSec = 0.2f, kLeastSaveSec = 30;
constexpr int kMostInflating = 4;
constexpr size_t kDumpedBytes = 128, kMostWaiting = 200;

// Counts for as long as it lives, so the count comes down again on return and on a throw alike.
struct Counted {
  explicit Counted(int& count) : _count(count) { ++_count; }
  ~Counted() { --_count; }
  int& _count;
};

}  // namespace

QelGameClient::QelGameClient(QelGameEvents& events)
    : Events(events),
      _socket(std::make_unique<QelSocket>()),
      _beforeMyInfo(std::make_unique<EarlyQueue<QelPacket>>(kMostWaiting)) {
  _socket->OnError = [](const std::string& text) { LogWarning("[QelGame] {}", text); };
  _socket->OnDisconnected = [this] { _lost = true; };
}

QelGameClient::~QelGameClient() = default;

void QelGameClient::Connect(const std::string& host, int port) {
  Disconnect();
  ForgetConnection();
  PeriodicEnabled = false;
  _pingSentAt.reset();
  _pingsOut.clear();
  _answersPings = false;
  ServerIndex = 0;
  HotkeyProfiles.Clear();
  _socket->Connect(host, port);
}

bool QelGameClient::IsConnected() const { return _socket->IsConnected(); }
bool QelGameClient::IsOver() const { return _socket->IsOver(); }
bool QelGameClient::IsConnecting() const { return _socket->IsConnecting(); }
const std::string& QelGameClient::ConnectError() const { return _socket->ConnectError(); }

void QelGameClient::Disconnect() {
  _socket->Disconnect();
  // A loss already noted would otherwise raise OnDisconnected at the next Update.
  _lost = false;
}

void QelGameClient::Update() {
  if (_lost.exchange(false)) HandleLoss();
  while (auto message = _socket->TryDequeue()) {
    try {
      Handle(*message);
    } catch (const std::exception& error) {
      LogWarning("[QelGame] Handle {} threw: {}", QelOpcodeNames::GameName(message->Opcode), error.what());
    }
    // A message ends the wait for a sign of life, even if its handler threw.
    if (PeriodicEnabled) _word.Forget();
  }
  if (!_killParts.empty()) FlushKillLine();
  // A handler may have disconnected, so the connection is checked again after the messages.
  if (PeriodicEnabled && IsConnected()) TickPeriodic();
}

void QelGameClient::Handle(QelPacket& message) {
  // A notice may go on with the connection; it decides for itself.
  if (!_killParts.empty() && Opcode{message.Opcode} != Opcode::Notice) FlushKillLine();
  // Whom a skill or a buff is for can't be told before the own character's id has come.
  if (Opcode{message.Opcode} == Opcode::Magic && !QelSocketId::IsValid(QelPlayerState::Current().SocketId))
    return _beforeMyInfo->Push(message);
  const Route& route = RouteOf(message.Opcode);
  if (!route.handle) return LogUnhandled(message.Opcode, message.Body);
  try {
    route.handle(*this, message.Body);
  } catch (const std::exception& error) {
    // Without a text of its own the route passes the error on to the caller, which logs it.
    if (!route.failed) throw;
    LogWarning("{}{}", route.failed, error.what());
  }
}

const QelGameClient::Route& QelGameClient::RouteOf(uint8_t opcode) {
  static const auto kRoutes = [] {
    // One place for each value of a byte, so the index needs no check; when two families list the
    // same opcode, the later one wins.
    std::array<Route, 256> all;
    for (const Routes family : {CoreRoutes(), LoginRoutes(), WorldRoutes(), CombatRoutes(), ItemRoutes(),
                                SocialRoutes(), PartyRoutes(), ClanRoutes(), MerchantRoutes(), StoreRoutes(),
                                DialogueRoutes(), NoticeRoutes(), WorldEventRoutes(), RankRoutes(), GenieRoutes()})
      for (const Route& route : family) all[static_cast<uint8_t>(route.opcode)] = route;
    return all;
  }();
  return kRoutes[opcode];
}

QelGameClient::Routes QelGameClient::CoreRoutes() {
  static constexpr auto kIgnore = [](QelGameClient&, QelByteBuffer&) {};
  static constexpr Route kRoutes[] = {
      {Opcode::CompressedPacket, [](QelGameClient& game, QelByteBuffer& body) { game.HandleCompressed(body); }},
      {Opcode::PingPong, [](QelGameClient& game, QelByteBuffer&) { game.HandlePong(); }},
      {Opcode::TovriksListBasic, kIgnore},
      {Opcode::Terrain, kIgnore},
  };
  return kRoutes;
}

void QelGameClient::HandleCompressed(QelByteBuffer& body) {
  // Four bytes of size and at least one of data.
  if (!body.Has(5)) return LogWarning("[QelGame] CompressPacket too short");
  try {
    const Counted level(_inflating);
    // The fifth level throws, and the catch below ends just that message.
    if (_inflating > kMostInflating) throw std::runtime_error("too many within each other");
    const auto size = body.Get<uint32_t>();
    const auto packed = body.GetBytes(body.Remaining());
    // The size comes from the message, so it is bounded before Decompress gets it.
    if (size == 0 || size > QelZarnCodec::MaxRecvPayload)
      return LogWarning("[QelGame] CompressPacket bad origLen={} comp={}", size, packed.size());
    const auto payload = QelLzf::Decompress(packed, size);
    if (!payload) return LogWarning("[QelGame] LZF decompress failed");
    auto inner = QelPacket::FromPayload(*payload);
    if (QelSocket::TraceEnabled)
      LogInfo("RECV*: " + QelZarnCodec::ToHex(inner.Opcode, inner.Body.Bytes(), QelSocket::TraceMaxBytes));
    Handle(inner);
  } catch (const std::exception& error) {
    LogWarning("[QelGame] CompressPacket failed: {}", error.what());
  }
}

void QelGameClient::LogUnhandled(uint8_t opcode, const QelByteBuffer& body) {
  const std::string name = QelOpcodeNames::GameName(opcode);
  if (_unhandledDumped.insert(opcode).second) {
    LogInfo("[QelGame] Unhandled opcode {} (first) {}", name, QelZarnCodec::ToHex(opcode, body.Bytes(), kDumpedBytes));
  } else {
    LogInfo("[QelGame] Unhandled opcode {} len={}", name, body.Remaining());
  }
}

// What is kept outside the client but belongs to one connection. An earlier one may have ended without a word.
void QelGameClient::ForgetConnection() {
  ServerGenieActive = false;
  QelIngressState::Current().ClearFlashes();
  Events.OnConnectionReset();
}

void QelGameClient::HandleLoss() {
  ForgetConnection();
  LogWarning("[QelGame] Disconnected");
  Events.OnDisconnected();
}

// The line stands, but the server's program hangs, or something between holds the bytes.
void QelGameClient::HandleSilence() {
  LogWarning("[QelGame] Nothing has come for {} s", kMostSilentSec);
  // Disconnect also clears _lost, so that a loss noted by then isn't handled twice.
  Disconnect();
  HandleLoss();
}

void QelGameClient::HandlePong() {
  if (!_pingsOut.empty()) {
    LastAnsweredPing = _pingsOut.front();  // or a later one, when this was never answered
    _pingsOut.pop_front();
  }
  // No ping is being timed when this is one answer more than expected, so PingMs stays as it is.
  if (!_pingSentAt) return;
  _answersPings = true;
  const auto seconds = static_cast<float>(Clock::Real() - *_pingSentAt);
  // 0.085 s becomes 85 ms.
  PingMs = static_cast<int32_t>(RoundEven(seconds * 1000));
  _pingSentAt.reset();
}

void QelGameClient::StartTimers() {
  PeriodicEnabled = true;
  // 0 makes the first ping due at the next tick, while the first save waits a whole interval.
  _nextPingAt = 0;
  _nextAllSaveAt = Clock::Real() + std::max(AllSaveIntervalSec, kLeastSaveSec);
}

void QelGameClient::TickPeriodic() {
  const double now = Clock::Real();
  if (now >= _nextPingAt) {
    _nextPingAt = now + std::max(PingIntervalSec, kLeastPingSec);
    // Only one ping is timed at once: with one sent at 10 s and no answer, the ticks before 15 s
    // send none, then a new one takes its place.
    if (!_pingSentAt || now - *_pingSentAt >= kPingGivenUpSec) {
      _pingSentAt = now;
      std::erase_if(_pingsOut, [now](double at) { return now - at > kMostSilentSec; });
      _pingsOut.push_back(now);
      Send(Opcode::PingPong);
    }
  }
  // Begins only when no wait runs, or each tick would push the end of it back and silence would go
  // unnoticed.
  if (_answersPings && _pingSentAt && !_word.Peek()) _word.Begin();
  if (now >= _nextAllSaveAt) {
    _nextAllSaveAt = now + std::max(AllSaveIntervalSec, kLeastSaveSec);
    Events.OnAllSaveData();
  }
}
