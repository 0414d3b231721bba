// Achievements, which a client asks for at the start of the game. Nobody has any.
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

constexpr uint8_t kLoad = 4;

void OnLoad(Server& server, Connection& client, QelByteBuffer&) {
  server.Send(client, Opcode::Achieve, kLoad, std::array<uint32_t, 5>{});
}

const FeatureRegistration kAchievements({.routes = {{Opcode::Achieve, kLoad, OnLoad}}});

}  // namespace
