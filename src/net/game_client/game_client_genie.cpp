/*
 * Keeps the client's picture of the genie in step with the server: whether it runs, how much time
 * it has and which options it uses. Replies come in through Genie::Zever, which stores the new
 * value and then raises the event. The options record in _genieBaseline is shared by both
 * directions: a load or a save replaces it, and the next save from raw bytes is built on it.
 */
#include "engine/base/log.h"
#include "kit/engine.h"
#include "model/autohunt/genie_options.h"
#include "model/units/player_state.h"
#include "net/game_client/message_family.h"
#include "net/records/genie_wire.h"

struct QelGameClient::Genie {
  static void Zever(QelGameClient& game, QelByteBuffer& body) {
    // Both bytes must be there before the first is taken off the body. A body that does not begin
    // with InfoRequest is ignored.
    if (!body.Has(2) || body.Get<uint8_t>() != QelGenieOpcode::InfoRequest) return;
    switch (const auto sub = body.Get<uint8_t>()) {
      case QelGenieOpcode::UseSpirit:
      case QelGenieOpcode::RemainingTime:
      case QelGenieOpcode::Training:
        // The time is stored and raised first. If it is 0 while the genie still counts as running,
        // a stop follows: listeners get OnGenieTime(0), then OnGenieStatus(false, 0).
        if (Time(game, body) == 0 && ServerGenieActive) Status(game, false, 0);
        return;
      case QelGenieOpcode::Start:
      // Time runs while the arguments are being worked out, so OnGenieTime is raised before
      // OnGenieStatus here too.
      case QelGenieOpcode::Stop: return Status(game, sub == QelGenieOpcode::Start, Time(game, body));
      case QelGenieOpcode::LoadOptions: return Options(game, body);
      case QelGenieOpcode::Activated: return Activated(game, body);
    }
  }
  static void Status(QelGameClient& game, bool running, uint16_t hours) {
    ServerGenieActive = running;
    game.Events.OnGenieStatus(running, hours);
  }
  static uint16_t Time(QelGameClient& game, QelByteBuffer& body) {
    const auto hours = QelPlayerState::Current().GenieHours = body.Opt<uint16_t>();
    game.Events.OnGenieTime(hours);
    return hours;
  }
  static void Options(QelGameClient& game, QelByteBuffer& body) {
    constexpr size_t kSize = 179;
    // A body with fewer than 179 bytes left is logged and dropped, and the options kept so far
    // stay in force.
    if (!body.Has(kSize)) return LogInfo("[Zever] LOAD short remain={}", body.Remaining());
    const auto options = body.Get<QelGenieWire>();
    // Kept before the event, so a listener that saves in response already builds on the new
    // options.
    Keep(game, options);
    game.Events.OnGenieOptions(options);
  }
  // In place, since `options` may be the kept record itself.
  static void Keep(QelGameClient& game, const QelGenieWire& options) {
    // A record is created just once. If `options` is the kept record, one exists already, so it is
    // not replaced while it is being read.
    if (!game._genieBaseline) game._genieBaseline = std::make_unique<QelGenieWire>();
    *game._genieBaseline = options;
  }
  // Says nothing about the time, so what was last known still holds.
  static void Activated(QelGameClient& game, QelByteBuffer& body) {
    const auto& player = QelPlayerState::Current();
    // Three bytes are the two of the id and the one of the flag. Without a valid id of its own the
    // client could not tell its own genie from another player's, so the message is dropped.
    if (!body.Has(3) || !QelSocketId::IsValid(player.SocketId)) return;
    const auto who = body.Get<int16_t>();
    const auto running = body.Get<bool>();
    if (who == player.SocketId)
      Status(game, running, player.GenieHours);
    else
      game.Events.OnUserGenie(who, running);
  }
};

// The server has to report the hunt as running, and the hunt itself has to steer.
bool QelGameClient::GenieLive() { return ServerGenieActive && QelGenieOptions::Running; }

QelGameClient::Routes QelGameClient::GenieRoutes() {
  static constexpr Route kRoutes[] = {{Opcode::Zever, Genie::Zever}};
  return kRoutes;
}

void QelGameClient::SendGenieUseSpirit(uint32_t itemId) {
  if (itemId != 0)
    Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::UseSpirit);  // the server knows which
}

void QelGameClient::SendGenieLoadOptions() {
  Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::LoadOptions);
}

void QelGameClient::SendGenieSave(const QelGenieWire& options) {
  // The baseline takes the new options at once, without waiting for an answer from the server.
  Genie::Keep(*this, options);
  Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::SaveOptions, options);
}

void QelGameClient::SendGenieSaveOptions(std::span<const uint8_t> raw, const QelGenieWire::SlotReader& slots) {
  // A default record stands in until options have been loaded or saved. The result is a copy, so
  // the pulls below leave the baseline alone until SendGenieSave keeps it.
  auto options = QelGenieWire::FromRaw(raw, _genieBaseline ? *_genieBaseline : QelGenieWire());
  if (slots) {
    options.PullAssistTail(slots);
    options.PullSlotMap(slots);
  }
  SendGenieSave(options);
}

void QelGameClient::ApplyLoadedGenieTail(const QelGenieWire::SlotWriter& write,
                                         const QelGenieWire::SlotReader& read) const {
  // Does nothing until there is a record to apply, so it has to come after a load or a save. The
  // vitals need the reader as well as the writer and are left out without it.
  if (!write || !_genieBaseline) return;
  _genieBaseline->PushAssistTail(write);
  if (read) _genieBaseline->PushVitals(write, read);
}

void QelGameClient::SendGenieStart() {
  LogInfo("[Zever] C→S Start");
  Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::Start);
}

void QelGameClient::SendGenieStop() { Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::Stop); }
