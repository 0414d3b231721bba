#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"

namespace {

constexpr uint8_t kMonsterStone = 6, kTemple = 7;
constexpr uint8_t kTempleJoin = 2, kTempleDisband = 4;

}  // namespace

QelGameClient::Routes QelGameClient::WorldEventRoutes() { return {}; }

void QelGameClient::SendTempleJoin() { Send(Opcode::Event, kTemple, kTempleJoin, wire::Nearest<uint8_t>(LastTempleEventId)); }
void QelGameClient::SendTempleDisband() { Send(Opcode::Event, kTemple, kTempleDisband, wire::Nearest<uint8_t>(LastTempleEventId)); }

void QelGameClient::SendMonsterStone(uint32_t itemId) {
  Send(Opcode::Event, kMonsterStone, itemId, true);
  LogInfo("[QelGame] SendMonsterStone item={}", itemId);
}
