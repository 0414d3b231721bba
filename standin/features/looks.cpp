// How a character shows itself.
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

// Every cape is free.
void OnCape(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kChange = 1, kBought = 1, kState = 3, kWorn = 0, kPersonal = 1;
  const auto [group, type] = in.Get<std::array<uint8_t, 2>>();
  const auto cape = in.Get<int16_t>();
  const auto colour = in.Get<uint32_t>();
  if (group != kChange) return;
  std::tie(hero.CapeType, hero.CapeId, hero.CapeColor) = std::tuple(kPersonal, cape != 0 ? cape : hero.CapeId, colour);
  world.Tell(hero, QelPacket(Opcode::Cape, kChange, type, kBought));
  world.TellZone(hero.zone, QelPacket(Opcode::Cape, kState, kWorn, hero.SocketId, hero.CapeType, hero.CapeSymbolType,
                                      hero.CapeId, hero.CapeColor, hero.CapeAnim, hero.UserMarkVersion));
}

const FeatureRegistration kLooks({
    .routes =
        {
            {Opcode::StateChange, OnState},
            {Opcode::Helmet, OnHelmet},
            {Opcode::Cape, OnCape},
        },
});

}  // namespace
