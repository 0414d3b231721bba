// What stands at the top right of a player's screen: notices and flash bonuses.
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

constexpr uint8_t kTopRight = 2, kFlash = 9;

void Post(World& world, Hero& hero, const std::string& title, const std::string& message) {
  world.Tell(hero, QelPacket(Opcode::Notice, kTopRight, uint8_t{1}, title, message));
}

void Greet(World& world, Hero& hero) {
  Post(world, hero, "Open world", "Welcome to Amber Haven.|Type .help in the chat for its commands.");
}

void Notice(World& world, Hero& hero, Words words) { Post(world, hero, words[1], words[2]); }

void Flash(World& world, Hero& hero, Words words) {
  constexpr uint32_t kMinutes = 30;
  world.Tell(hero, QelPacket(Opcode::Notice, kFlash, Number<uint8_t>(words[1]), Number<uint32_t>(words[2]), kMinutes));
}

const FeatureRegistration kNotices({
    .commands =
        {
            {"top-notice", "TITLE MESSAGE", "a standing notice at the top right", Notice},
            {"flash", "TYPE BONUS", "a bonus for drops (1), experience (2) or war (3); 0 ends all", Flash},
        },
    .arrived = Greet,
});

}  // namespace
