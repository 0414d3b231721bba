#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/genie_wire.h"
#include "ui/screens/autohunt/model/genie_options.h"

// The server has to report the hunt as running, and the hunt itself has to steer.
bool QelGameClient::GenieLive() { return ServerGenieActive && QelGenieOptions::Running; }

QelGameClient::Routes QelGameClient::GenieRoutes() { return {}; }

void QelGameClient::SendGenieUseSpirit(uint32_t itemId) {
  if (itemId != 0) Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::UseSpirit);  // the server knows which
}

void QelGameClient::SendGenieLoadOptions() { Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::LoadOptions); }

void QelGameClient::SendGenieSave(const QelGenieWire& options) {
  _genieBaseline = std::make_unique<QelGenieWire>(options);
  Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::SaveOptions, options);
}

void QelGameClient::SendGenieSaveOptions(std::span<const uint8_t> raw, const QelGenieWire::SlotReader& slots) {
  auto options = QelGenieWire::FromRaw(raw, _genieBaseline ? *_genieBaseline : QelGenieWire());
  if (slots) {
    options.PullAssistTail(slots);
    options.PullSlotMap(slots);
  }
  SendGenieSave(options);
}

void QelGameClient::ApplyLoadedGenieTail(const QelGenieWire::SlotWriter& write, const QelGenieWire::SlotReader& read) const {
  if (!write || !_genieBaseline) return;
  _genieBaseline->PushAssistTail(write);
  if (read) _genieBaseline->PushVitals(write, read);
}

void QelGameClient::SendGenieStart() {
  LogInfo("[Zever] C→S Start");
  Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::Start);
}

void QelGameClient::SendGenieStop() { Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::Stop); }
