// A hostile server: it sends what it has sent before, spoilt at random, and now and then pure nonsense.
#include "net/wire/opcode_names.h"
#include "standin/server/feature.h"

namespace {

using Bytes = std::vector<uint8_t>;

// The longest message of each kind, by its opcode and first byte.
std::map<std::pair<uint8_t, uint8_t>, Bytes> samples;
bool makesNoise = false;
Random dice(1);

void Remember(const QelPacket& packet) {
  constexpr uint8_t kSubOpcodes = 128;
  const auto body = packet.Body.Bytes();
  if (makesNoise || body.empty()) return;
  Bytes& sample = samples[{packet.Opcode, body[0] % kSubOpcodes}];
  if (body.size() >= sample.size()) sample.assign(body.begin(), body.end());
}

uint8_t AnyByte() {
  constexpr uint8_t kEdges[] = {0, 0, 1, 1, 2, 3, 0x7F, 0x80, 0xFF, 0xFF};
  return dice.Below(2) == 0 ? kEdges[dice.Below(std::ssize(kEdges))] : uint8_t(dice.Below(256));
}

void Spoil(Bytes& body) {
  constexpr int kHead = 24;  // where kinds, counts and ids mostly stand
  const int size = int(body.size());
  const auto at = body.begin() + dice.Below(dice.Below(2) == 0 ? std::min(size, kHead) : size);
  switch (body.empty() ? 0 : dice.Below(6)) {
    case 0: std::generate_n(std::back_inserter(body), dice.Between(1, 40), AnyByte); break;
    case 1: body.erase(at, body.end()); break;
    case 2: std::fill(at, at + std::min<ptrdiff_t>(4, body.end() - at), AnyByte()); break;
    case 3: body[0] = uint8_t(dice.Below(64)); break;
    default: *at = AnyByte();
  }
}

QelPacket MakeNoise() {
  uint8_t opcode = uint8_t(dice.Below(256));
  Bytes body;
  if (!samples.empty() && dice.Below(5) != 0) {
    // By opcode first, or the many moves of units would drown the rest.
    const auto kind = samples.lower_bound({opcode, uint8_t(dice.Below(32))});
    const auto& [key, sample] = kind == samples.end() ? *samples.begin() : *kind;
    opcode = key.first;
    body = sample;
  }
  for (int changes = dice.Between(1, 3); changes > 0; --changes) Spoil(body);
  return QelPacket::FromBody(opcode, body);
}

// A notice of logout may rightly end the play for good.
bool EndsThePlay(const QelPacket& packet) { return QelOpcodeNames::GameName(packet.Opcode).starts_with("Logout"); }

void Noise(World& world, Hero& hero, Words words) {
  makesNoise = true;
  for (int count = Number(words[1]); count > 0; --count) {
    const QelPacket noise = MakeNoise();
    if (!EndsThePlay(noise)) world.Tell(hero, noise);
  }
  makesNoise = false;
}

void Seed(Server&, Words words) { dice = Random(Number<uint32_t>(words[1])); }

const FeatureRegistration kNoise({
    .commands =
        {
            {"noise", "COUNT", "it gets so many spoilt messages", Noise},
            {"noise-seed", "N", "of their random numbers", Seed},
        },
    .start = [](World&) { Connection::observer = Remember; },
});

}  // namespace
