#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "ui/screens/autohunt/model/genie_options.h"

// The server has to report the hunt as running, and the hunt itself has to steer.
bool QelGameClient::GenieLive() { return ServerGenieActive && QelGenieOptions::Running; }

QelGameClient::Routes QelGameClient::GenieRoutes() { return {}; }

void QelGameClient::SendGenieUseSpirit(uint32_t itemId) {
  if (itemId != 0) Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::UseSpirit);  // the server knows which
}

void QelGameClient::SendGenieLoadOptions() { Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::LoadOptions); }

void QelGameClient::SendGenieStart() {
  LogInfo("[Zever] C→S Start");
  Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::Start);
}

void QelGameClient::SendGenieStop() { Send(Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::Stop); }
