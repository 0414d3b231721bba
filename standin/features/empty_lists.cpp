// What a client asks for at the start of the game, and a new player has none of.
#include "standin/server/feature.h"

namespace {

constexpr uint8_t kLoadAchievements = 4;

void OnAchievements(Server& server, Connection& client, QelByteBuffer&) {
  server.Send(client, Opcode::Achieve, kLoadAchievements, std::array<uint32_t, 5>{});
}

const FeatureRegistration kEmptyLists({
    .routes =
        {
            {Opcode::Achieve, kLoadAchievements, OnAchievements},
        },
});

}  // namespace
