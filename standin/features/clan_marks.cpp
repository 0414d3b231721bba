// The marks of clans. Each has a round shield in a colour of its own; players have none.
#include "net/records/clan_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

// 32 x 32 pixels of blue, green, red and alpha.
std::vector<uint8_t> DrawMark(uint16_t clanId) {
  using Bgra = std::array<uint8_t, 4>;
  constexpr int kSide = 32;
  constexpr Bgra kClear{}, kGold{97, 184, 219, 255}, kRed{46, 80, 194, 255}, kBlue{184, 120, 60, 255};
  std::vector<uint8_t> bytes;
  for (int i = 0; i < kSide * kSide; ++i) {
    const Vec2 at = glm::abs(Vec2(i % kSide, i / kSide) - (kSide - 1) / 2.f);
    const float radius = glm::length(at);
    const bool gilded = radius > 8.5f || at.x + at.y < 5;
    const Bgra& pixel = radius > 10.5f ? kClear : gilded ? kGold : clanId % 2 ? kRed : kBlue;
    bytes.insert(bytes.end(), pixel.begin(), pixel.end());
  }
  return bytes;
}

void OnMarkWanted(World& world, Hero& hero, QelByteBuffer& in) {
  QelTovriksPackets::MarkBlob mark{.Type = in.Get<uint8_t>()};
  if (mark.Type == 0) {
    mark.Result = 1;
    mark.TovrikId = in.Get<uint16_t>();
    mark.MarkVersion = 1;
    mark.Raw = DrawMark(mark.TovrikId);
  }
  world.Tell(hero, QelPacket(Opcode::Tovriks, QelTovriksOpcode::MarkReq, mark));
}

const FeatureRegistration kClanMarks({.routes = {{Opcode::Tovriks, QelTovriksOpcode::MarkReq, OnMarkWanted}}});

}  // namespace
