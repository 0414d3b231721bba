// sources: src/[b-z]*/**/*.cpp src/app/routes/*.cpp
// What the game server may send: the first byte is the opcode, the rest its body. The game's own routes listen, so
// everything is read and reaches the models. They keep their state from one input to the next: what they hold on to
// must stay small. The seed is the own character, all zeros: with it inputs are long from the start. The tests' bodies
// take it much further:
//   mkdir -p build/fuzz/messages/seen; FUZZ_SEEDS=build/fuzz/messages/seen ctest --preset sanitize -R net/game_client
#include <SDL_log.h>
#include <sanitizer/allocator_interface.h>

#include "engine/scene/step.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/session/net_session.h"
#include "net/wire/packet.h"
#include "support/game_tables.h"
#include "world/units/buff_runtime.h"
#include "world/units/local_player.h"
#include "world/units/user_world.h"
#include "world/world_bootstrap.h"

namespace {

// Ids that are soon hit on: small ones, and for items four equal bytes.
const std::map<std::string, std::string> kTables = {
    {"ITEM_ORG",
     R"([{"ItemID":16843000,"strName":"Potion","Ext":200,"Countable":1},{"ItemID":33686000,"Kind":151,"Ext":200},
                     {"ItemID":50529000,"Kind":160,"Ext":200}])"},
    {"SKILL_MAGIC_MAIN", R"([{"SkillID":1,"Type1":4}])"},
    {"COLLECTION_RACE", R"([{"QuestNum":1,"QuestName":"Run"}])"},
    {"NOTICE",
     R"([{"NoticeID":1,"Text":"{} met {}","TopNotice":true},{"NoticeID":2,"Text":"<b>{}</b>","ChatNotice":true},
                   {"NoticeID":3,"Text":"{}","MessageBox":true},{"NoticeID":44042,"Text":"<b>{}</b> killed"}])"},
};

struct Game {
  const GameTables tables{kTables};
  QelGameClient client{GameEvents()};

  Game() {
    SDL_LogSetAllPriority(SDL_LOG_PRIORITY_CRITICAL);
    QelWorldBootstrap::Ensure();
    QelUserWorld::Ensure();
    QelBuffRuntime::Ensure(&Node::Create("Player").Add<QelLocalPlayer>());
  }
  void Take(std::span<const uint8_t> payload) {
    QelPlayerState::Current().SocketId =
        payload.size() % 16 == 15 ? QelSocketId::None : 5;  // as in the tests, or not known yet
    QelPacket message = QelPacket::FromPayload(payload);
    try {
      client.Handle(message);
    } catch (const std::runtime_error&) {
    }
    if (payload.size() % 4 == 0) client.Update();  // a frame ends now and then
    Steps::StopEverything();                       // nothing resumes a zone change here
  }
};

// What the messages have left on the heap. The size of the process says little: most of it is the fuzzer's.
struct Kept {
  static constexpr int64_t kMost = 64 << 20;
  int64_t bytes = 0, peak = 0;

  ~Kept() { fmt::print(stderr, "kept by the game: at most {} KB\n", peak >> 10); }
  void During(auto work) {
    const auto before = static_cast<int64_t>(__sanitizer_get_current_allocated_bytes());
    work();
    bytes += static_cast<int64_t>(__sanitizer_get_current_allocated_bytes()) - before;
    peak = std::max(peak, bytes);
    if (bytes > kMost) std::abort();
  }
};

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size) {
  static Game& game = *new Game;  // outlives the engine's own statics
  static Kept kept;
  if (size > 0) kept.During([&] { game.Take({data, size}); });
  return 0;
}
