// Challenges to a duel. Bots have no time for that.
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

namespace Sub = QelChallengeOpcode;

constexpr double kBotThinks = 1;  // seconds

// A name that belongs to no bot is sent back with GenericError. A bot's refusal follows its
// confirmation after the delay.
void OnChallenge(World& world, Hero& hero, QelByteBuffer& in) {
  const std::string name = in.Get<std::string>();
  const Hero* bot = world.FindBot(name);
  if (!bot) return world.Tell(hero, QelPacket(Opcode::Challenge, Sub::GenericError, name));
  world.Tell(hero, QelPacket(Opcode::Challenge, Sub::PvpRequestSent, bot->Name));
  // The id is looked up when the delay is over, because the challenger may have left by then.
  world.After(kBotThinks, [&world, id = hero.SocketId, name = bot->Name] {
    if (const Hero* player = world.FindHero(id))
      world.Tell(*player, QelPacket(Opcode::Challenge, Sub::PvpReject, name));
  });
}

const FeatureRegistration kDuels({.routes = {{Opcode::Challenge, Sub::PvpRequest, OnChallenge}}});

}  // namespace
