// Walking, gates and zones.
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

void OnMove(World& world, Hero& hero, QelByteBuffer& in) {
  in.Skip(1);  // whether it moves: the speed tells
  // The three towards values go unused, but speed and yaw lie behind them in the message.
  const auto [x, y, z, towardsX, towardsY, towardsZ, speed, yaw] = in.Get<std::array<float, 8>>();
  // A dead hero stays where it is. Moves are also dropped while teleports is above 0. OnFollowed
  // lowers it by one for each Warp request, so at 2 it takes two of them before a move counts
  // again.
  if (hero.Dead() || hero.teleports > 0) return;
  hero.PutAt({x, y, z});
  hero.yaw = yaw;
  world.Moved(hero, speed);
}

void OnRotate(World& world, Hero& hero, QelByteBuffer& in) {
  in.Fields(hero.yaw);
  world.TellOthers(hero, QelPacket(Opcode::Rotate, hero.SocketId, hero.yaw));
}

// The floor at 0 matters: a surplus Warp request would leave -1, and raising that by one would
// give 0, which OnMove takes for no teleport at all.
void OnFollowed(World&, Hero& hero, QelByteBuffer&) { hero.teleports = std::max(hero.teleports - 1, 0); }

void OnHome(World& world, Hero& hero, QelByteBuffer&) {
  if (!hero.Dead()) world.Travel(hero, kTown);
}

// ---- Gates and zones

// The event index of a gate is its number in the zone.
void OnObject(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kGate = 5, kDestinations = 1;
  constexpr uint16_t kAnvil = 5001;
  const auto gate = in.Get<uint16_t>();
  if (gate == kAnvil) return;  // it has answered the talk already
  std::vector<uint32_t> ids;
  for (const Warp& warp : world.ZoneOf(hero).warps)
    if (warp.gate == gate) ids.push_back(warp.id);
  // The client hears first whether the gate leads anywhere. The list follows only if it has an
  // entry.
  world.Tell(hero, QelPacket(Opcode::ObjectEvent, kGate, !ids.empty()));
  if (!ids.empty()) world.Tell(hero, QelPacket(Opcode::WarpList, kDestinations, ListOf<uint16_t>(ids)));
}

// These numbers go out as they are in the answer of OnDestination, so a new entry must not shift
// the others: Failed is 0, Done 1, LevelTooLow 2.
enum class WarpResult : uint8_t { Failed, Done, LevelTooLow, NotQualified = 7 };

// The level is judged before life and gold, and a maxLevel of 0 means no upper limit. With levels
// 35 to 59 and a price of 1000, level 34 gives LevelTooLow, level 60 NotQualified, level 40 with
// 999 gold Failed, and with 1000 Done.
WarpResult Judge(const Warp& warp, const Hero& hero) {
  if (hero.Level < warp.minLevel) return WarpResult::LevelTooLow;
  if (warp.maxLevel != 0 && hero.Level > warp.maxLevel) return WarpResult::NotQualified;
  return hero.Dead() || hero.Gold < warp.coins ? WarpResult::Failed : WarpResult::Done;
}

void OnDestination(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kResult = 2;
  in.Skip(2);  // the gate: the id tells
  const auto& warps = world.ZoneOf(hero).warps;
  // Only the warps of the hero's present zone are searched, so an id from another zone fails.
  const auto warp = std::ranges::find(warps, in.Get<uint32_t>(), &Warp::id);
  const WarpResult result = warp == warps.end() ? WarpResult::Failed : Judge(*warp, hero);
  QelPacket answer(Opcode::WarpList, kResult, result);
  // LevelTooLow comes only from Judge, which runs only on a warp that was found, so warp can be
  // read here.
  if (result == WarpResult::LevelTooLow) answer.Body.Put(warp->minLevel);
  world.Tell(hero, answer);
  if (result != WarpResult::Done) return;
  // Judge has made sure that the gold covers the price, so this can't go below 0.
  if (warp->coins > 0) SetGold(world, hero, hero.Gold - warp->coins);
  world.Travel(hero, warp->to, {warp->x, 0, warp->z});
}

void OnLoading(World& world, Hero& hero, QelByteBuffer&) {
  world.Tell(hero, QelPacket(Opcode::ZoneChange, QelZoneRequestOpcode::Loaded));
}

void OnLoaded(World& world, Hero& hero, QelByteBuffer&) { world.Arrive(hero); }

void OnChannel(World& world, Hero& hero, QelByteBuffer& in) {
  const auto channel = in.Get<uint32_t>();
  const uint8_t channels = world.ZoneOf(hero).channels;
  // Channels count from 0: with 3 of them, 2 is the last that is accepted.
  if (channel >= channels) return world.Tell(hero, QelPacket(Opcode::ZoneChange, QelZoneRequestOpcode::Channel, false));
  hero.channel = channel;
  world.Tell(hero, QelPacket(Opcode::ZoneChange, QelZoneRequestOpcode::Channel, true, channels, channel));
}

// ---- Commands

std::string Where(Server& server, Words) {
  const Hero& hero = server.Subject();
  return fmt::format("zone={} x={} z={} yaw={:.0f}", hero.zone, hero.X, hero.Z, glm::degrees(hero.yaw));
}

const Zone& NamedZone(World& world, const std::string& id) {
  const Zone* zone = world.FindZone(Number(id));
  if (!zone) throw Wrong(id);
  return *zone;
}

void At(World& world, Hero& hero, Words words) {
  const Vec3 place{Number<float>(words[1]), 0, Number<float>(words[2])};
  // The command itself is words[0], so a fourth word is the optional zone. Without it the hero
  // stays in its own.
  world.Travel(hero, words.size() > 3 ? NamedZone(world, words[3]).id : hero.zone, place);
}

void ToZone(World& world, Hero& hero, Words words) { world.Travel(hero, NamedZone(world, words[1]).id); }

// The ZoneChange rows differ in their second code. OnChannel begins to read behind that code, at
// the channel's number.
const FeatureRegistration kTravel({
    .routes =
        {
            {Opcode::Move, OnMove},
            {Opcode::Rotate, OnRotate},
            {Opcode::Home, OnHome},
            {Opcode::Warp, OnFollowed},
            {Opcode::ObjectEvent, OnObject},
            {Opcode::WarpList, OnDestination},
            {Opcode::ZoneChange, QelZoneRequestOpcode::Loading, OnLoading},
            {Opcode::ZoneChange, QelZoneRequestOpcode::Loaded, OnLoaded},
            {Opcode::ZoneChange, QelZoneRequestOpcode::Channel, OnChannel},
        },
    .commands =
        {
            {"where", "", "its place", Where},
            {"at", "X Z [ZONE]", "puts it there", At},
            {"zone", "ID", "sends it there", ToZone},
        },
});

}  // namespace
