// How a character shows itself.
#include "model/units/person_text.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

void OnState(World& world, Hero& hero, QelByteBuffer& in) {
  const auto type = in.Get<uint8_t>();
  const auto value = in.Get<uint32_t>();
  constexpr uint8_t kTitleChange = 14;
  if (type == Hero::kStanceChange) hero.sits = value == Hero::Sits;
  if (type == kTitleChange) wire::Fit(hero.CoverTitle, value);
  world.TellZone(hero.zone, QelPacket(Opcode::StateChange, hero.SocketId, type, value));
}

void OnHelmet(World& world, Hero& hero, QelByteBuffer& in) {
  std::tie(hero.hideHelmet, hero.hideCostume) = std::tuple_cat(in.Get<std::array<bool, 2>>());
  world.TellZone(hero.zone, QelPacket(Opcode::Helmet, hero.hideHelmet, hero.hideCostume, hero.SocketId));
}

std::string Person(Server& server, Words) { return PersonText(server.Subject()); }

const FeatureRegistration kLooks({
    .routes =
        {
            {Opcode::StateChange, OnState},
            {Opcode::Helmet, OnHelmet},
        },
    .commands = {{"person", "", "who it is, what it looks like and how it feels", Person}},
});

}  // namespace
