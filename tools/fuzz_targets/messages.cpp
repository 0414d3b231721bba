// sources: src/[b-z]*/**/*.cpp
// What the game server may send: the first byte is the opcode, the rest its body. Everything has a listener, so everything is read.
#include "net/game_client/game_client.h"
#include "net/records/ingress_state.h"

using namespace engine;

namespace {

struct Game {
  QelGameEvents events;
  QelGameClient client{events};
  std::vector<Token> tokens;

  Game() {
    Hear(events.OnAttack, events.OnChat, events.OnExpChange, events.OnHpChange, events.OnMpChange, events.OnLevelChange);
    Hear(events.OnLoyaltyChange, events.OnPointChange, events.OnSkillPtChange, events.OnWeightChange, events.OnNpcMove, events.OnQuest);
    Hear(events.OnItemDrop, events.OnItemGet, events.OnItemTradeResult, events.OnItemUpgrade, events.OnWarehouse, events.OnVipWarehouse);
    Hear(events.OnNationTransfer, events.OnJobChange, events.OnGenderChange);
  }
  void Hear(auto&... all) {
    (tokens.push_back(all.Listen([] {})), ...);
  }
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static Game game;
  if (size == 0) return 0;
  QelPacket message = QelPacket::FromPayload({data, size});
  try {
    game.client.Handle(message);
  } catch (const QelBufferUnderrun&) {
  }
  return 0;
}
