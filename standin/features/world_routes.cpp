// Who is around, walking, gates and zones, and how a character shows itself.
#include "standin/server/routes.h"
#include "standin/world/actions.h"

namespace {

// Long answers travel compressed. Runs of plain bytes are all that it takes.
QelPacket Compressed(const QelPacket& message) {
  // Each run follows a byte with its length less one, so 32 bytes are announced by 31. 40 plain
  // bytes become runs of 32 and 8 behind the bytes 31 and 7.
  constexpr size_t kLongestRun = 32;
  QelByteBuffer plain;
  // The message's own opcode is packed with its body, as the outer packet has CompressedPacket
  // there.
  plain.Put(message.Opcode);
  plain.Append(message.Body.Bytes());
  // The plain size goes ahead of the runs and counts the opcode too, but not the bytes that
  // announce the runs.
  QelPacket packed(Opcode::CompressedPacket, static_cast<uint32_t>(plain.Size()));
  while (const size_t run = std::min(plain.Remaining(), kLongestRun)) {
    packed.Body.Put(static_cast<uint8_t>(run - 1));
    packed.Body.Append(plain.GetBytes(run));
  }
  return packed;
}

// Reads a count and then that many ids. An id that comes twice is kept once.
std::set<int16_t> AskedIds(QelByteBuffer& in) {
  std::set<int16_t> ids;
  for (auto count = in.Get<uint32_t>(); count > 0; --count) ids.insert(in.Get<int16_t>());
  return ids;
}

// Unknown ids and dead NPCs are passed over in silence, and the answer goes out even with an empty
// list.
void OnNpcsWanted(World& world, Hero& hero, QelByteBuffer& in) {
  std::vector<QelNpcInfoPacket> npcs;
  for (const int16_t id : AskedIds(in))
    if (const Npc* npc = world.ZoneOf(hero).FindNpc(id); npc && !npc->Dead()) npcs.push_back(npc->Info());
  world.Tell(hero, Compressed(QelPacket(Opcode::RequestNpcIn, ListOf<uint32_t>(npcs))));
}

// Only heroes around can be answered for, since the loop goes through them and uses the ids as a
// filter. Foes decides which view of a hero the asker gets.
void OnPlayersWanted(World& world, Hero& hero, QelByteBuffer& in) {
  const auto ids = AskedIds(in);
  std::vector<QelUserInfoPacket> players;
  for (const Hero* other : world.Around(hero))
    if (ids.contains(other->SocketId)) players.push_back(other->ForOthers(world.Foes(hero, *other)));
  world.Tell(hero, Compressed(QelPacket(Opcode::RequestUserIn, ListOf<uint32_t>(players))));
}

// ---- Walking

void OnMove(World& world, Hero& hero, QelByteBuffer& in) {
  in.Skip(1);  // whether it moves: the speed tells
  const auto [x, y, z, towardsX, towardsY, towardsZ, speed, yaw] = in.Get<std::array<float, 8>>();
  // The dead can't walk, so their message is dropped before it changes the place or the yaw.
  if (hero.Dead()) return;
  hero.PutAt({x, y, z});
  hero.yaw = yaw;
  world.Moved(hero, speed);
}

void OnRotate(World& world, Hero& hero, QelByteBuffer& in) {
  in.Fields(hero.yaw);
  world.TellOthers(hero, QelPacket(Opcode::Rotate, hero.SocketId, hero.yaw));
}

void OnHome(World& world, Hero& hero, QelByteBuffer&) {
  // Home is that of the zone the hero is in, so it never changes zones here.
  if (!hero.Dead()) world.Travel(hero, hero.zone, world.ZoneOf(hero).Home());
}

// A Warp request is taken without reading it or answering.
void OnWarped(World&, Hero&, QelByteBuffer&) {}

// ---- Gates and zones

// The event index of a gate is its number in the zone.
void OnObject(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kGate = 5, kDestinations = 1;
  const auto gate = in.Get<uint16_t>();
  std::vector<uint32_t> ids;
  for (const Warp& warp : world.ZoneOf(hero).warps)
    if (warp.gate == gate) ids.push_back(warp.id);
  // This answer goes out for every gate, also one without warps. The list follows only when there
  // is something to choose.
  world.Tell(hero, QelPacket(Opcode::ObjectEvent, kGate, !ids.empty()));
  if (!ids.empty()) world.Tell(hero, QelPacket(Opcode::WarpList, kDestinations, ListOf<uint16_t>(ids)));
}

// Sent as they are by OnDestination: Failed is 0, Done 1, LevelTooLow 2. An entry put between them
// would change what the client reads.
enum class WarpResult : uint8_t { Failed, Done, LevelTooLow, NotQualified = 7 };

// The first check that fails decides, so a dead hero below minLevel gets LevelTooLow, not Failed.
// A maxLevel of 0 sets no limit. Gold equal to the price is enough.
WarpResult Judge(const Warp& warp, const Hero& hero) {
  if (hero.Level < warp.minLevel) return WarpResult::LevelTooLow;
  if (warp.maxLevel != 0 && hero.Level > warp.maxLevel) return WarpResult::NotQualified;
  return hero.Dead() || hero.Gold < warp.coins ? WarpResult::Failed : WarpResult::Done;
}

void OnDestination(World& world, Hero& hero, QelByteBuffer& in) {
  constexpr uint8_t kResult = 2;
  in.Skip(2);  // the gate: the id tells
  const auto& warps = world.ZoneOf(hero).warps;
  const auto warp = std::ranges::find(warps, in.Get<uint32_t>(), &Warp::id);
  const WarpResult result = warp == warps.end() ? WarpResult::Failed : Judge(*warp, hero);
  QelPacket answer(Opcode::WarpList, kResult, result);
  // The needed level follows only this result. It implies that a warp was found, as Judge isn't
  // called otherwise.
  if (result == WarpResult::LevelTooLow) answer.Body.Put(warp->minLevel);
  world.Tell(hero, answer);
  if (result != WarpResult::Done) return;
  // Paid before the journey, and only after Judge has found enough gold. A free warp leaves the
  // gold alone.
  if (warp->coins > 0) SetGold(world, hero, hero.Gold - warp->coins);
  world.Travel(hero, warp->to, {warp->x, 0, warp->z});
}

// The first byte tells what the message is about. Loading is answered at once with Loaded, and the
// client's own Loaded makes the hero arrive. Only Channel has more to read, and other values do
// nothing.
void OnZoneChange(World& world, Hero& hero, QelByteBuffer& in) {
  // Loaded follows on from Loading and is 2.
  enum : uint8_t { Loading = 1, Loaded, Channel = 4 };
  const auto sub = in.Get<uint8_t>();
  if (sub == Loading) world.Tell(hero, QelPacket(Opcode::ZoneChange, Loaded));
  if (sub == Loaded) world.Arrive(hero);
  if (sub != Channel) return;
  const auto channel = in.Get<uint32_t>();
  const uint8_t channels = world.ZoneOf(hero).channels;
  // Valid channels run from 0 to channels - 1, so with 3 of them, 3 is refused and the hero's
  // channel stays.
  if (channel >= channels) return world.Tell(hero, QelPacket(Opcode::ZoneChange, Channel, false));
  hero.channel = channel;
  world.Tell(hero, QelPacket(Opcode::ZoneChange, Channel, true, channels, channel));
}

// ---- Looks

void OnState(World& world, Hero& hero, QelByteBuffer& in) {
  const auto type = in.Get<uint8_t>();
  const auto value = in.Get<uint32_t>();
  // Only the stance is remembered, and any value but Sits ends sitting. Other types are just
  // passed on to the zone.
  if (type == Hero::kStanceChange) hero.sits = value == Hero::Sits;
  world.TellZone(hero.zone, QelPacket(Opcode::StateChange, hero.SocketId, type, value));
}

void OnHelmet(World& world, Hero& hero, QelByteBuffer& in) {
  // The two flags come as an array. tuple_cat makes a tuple of it, which tie can take: first the
  // helmet, then the costume.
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
  // A cape of 0 keeps the present one and changes only its colour. The right side is complete
  // before anything is assigned, so it still reads the old CapeId.
  std::tie(hero.CapeType, hero.CapeId, hero.CapeColor) = std::tuple(kPersonal, cape != 0 ? cape : hero.CapeId, colour);
  // The one who asked hears of the purchase first, then the zone gets the new look from the fields
  // just set.
  world.Tell(hero, QelPacket(Opcode::Cape, kChange, type, kBought));
  world.TellZone(hero.zone, QelPacket(Opcode::Cape, kState, kWorn, hero.SocketId, hero.CapeType, hero.CapeSymbolType,
                                      hero.CapeId, hero.CapeColor, hero.CapeAnim, hero.UserMarkVersion));
}

constexpr PlayRoute kRoutes[] = {
    {Opcode::RequestNpcIn, OnNpcsWanted},
    {Opcode::RequestUserIn, OnPlayersWanted},
    {Opcode::Move, OnMove},
    {Opcode::Rotate, OnRotate},
    {Opcode::Home, OnHome},
    {Opcode::Warp, OnWarped},
    {Opcode::ObjectEvent, OnObject},
    {Opcode::WarpList, OnDestination},
    {Opcode::ZoneChange, OnZoneChange},
    {Opcode::StateChange, OnState},
    {Opcode::Helmet, OnHelmet},
    {Opcode::Cape, OnCape},
};

}  // namespace

std::span<const PlayRoute> WorldRoutes() { return kRoutes; }
