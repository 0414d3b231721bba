/*
 * Keeps the clock of the world, the heroes that can be seen and the NPCs of the zones, and tells
 * players about them. Time moves through Advance, which runs whole ticks; a tick runs the timers
 * that are due and then the features. A player passes through Enter, then Arrive once its client
 * has loaded the zone, and at last Leave. Until Arrive it isn't in _seen, so zone messages pass it
 * by. Messages find their audience through _seen and the hero's zone, so it matters whether these
 * change before or after the telling.
 */
#include "standin/world/world.h"

#include "kit/pick.h"
#include "model/units/zone_ability_state.h"
#include "net/records/zone_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/accounts.h"
#include "standin/world/rows.h"

namespace {

constexpr int kMostPlayers = 9999;
constexpr double kRounding = 1e-6;  // sums of fractions of seconds miss their mark by less

enum Presence : uint8_t { In = 1, Out };

// _lastUnit starts at 9999, so the first unit gets 10000 and the last possible one 32767. NPCs,
// bots and the crowd share this counter and no id is given back; then it throws rather than leave
// the range.
int16_t Next(int16_t& id) {
  if (id == std::numeric_limits<int16_t>::max()) throw std::runtime_error("no id is left for a unit");
  return ++id;
}

}  // namespace

World::World(const std::string& folder, ConnectionFaults& faults)
    : _folder(folder),
      _faults(faults),
      _creatures(ReadRows<Creature>(folder, "creatures.json")),
      _zones(ReadRows<Zone>(folder, "zones.json")) {
  // Spawn leaves respawns false, so it is set here for those that the sample world posts. Each
  // post must name a known creature, as the result is dereferenced. The NPCs keep pointers into
  // _creatures, which therefore mustn't change later.
  for (Zone& zone : _zones)
    for (const Post& post : zone.posts) Spawn(zone, *FindCreature(post.npc), post).respawns = true;
  for (const Hero& bot : LoadBots(folder)) AddBot(bot);
  // Taken after the last named bot: CrowdSize counts what comes behind it, and RemoveCrowd stops
  // there.
  _namedBots = _bots.size();
}

Zone* World::FindZone(int id) {
  const auto found = std::ranges::find(_zones, id, &Zone::id);
  return found == _zones.end() ? nullptr : &*found;
}

const Creature* World::FindCreature(int id) const {
  const auto found = std::ranges::find(_creatures, id, &Creature::id);
  return found == _creatures.end() ? nullptr : &*found;
}

Hero* World::FindHero(int16_t id) const {
  const auto found = std::ranges::find(_seen, id, &Hero::SocketId);
  return found == _seen.end() ? nullptr : *found;
}

Hero* World::FindAround(const Hero& hero, int16_t id) const {
  Hero* other = FindHero(id);
  return other && other != &hero && other->zone == hero.zone ? other : nullptr;
}

Hero* World::FindBot(std::string_view name) {
  const auto found = std::ranges::find(_bots, name, &Hero::Name);
  return found == _bots.end() ? nullptr : &*found;
}

// War is looked up in the zone of the first alone, so both are expected in the same one. There,
// nations 1 and 2 are foes if war is set; an outlaw is everybody's foe in any zone.
bool World::Foes(const Hero& one, const Hero& other) {
  return &one != &other && (one.outlaw || other.outlaw || (ZoneOf(one).war && one.Nation != other.Nation));
}

// ---- Time

void World::After(double seconds, std::function<void()> job) {
  // At least one tick ahead: a job that calls After(0, ...) for itself runs again in the next tick
  // instead of keeping the loop in Tick busy for ever.
  _timers.emplace(Now() + std::max(seconds, kTickSeconds), std::move(job));
}

void World::Advance(double seconds) {
  // _untilTick carries the rest over to the next call. From 0.05, Advance(0.12) brings it to
  // -0.07, ticks at -0.07 and at -0.02, and leaves 0.03.
  for (_untilTick -= seconds; _untilTick < kRounding; _untilTick += kTickSeconds) Tick();
}

void World::Tick() {
  ++_ticks;
  while (!_timers.empty() && _timers.begin()->first < Now() + kRounding) _timers.extract(_timers.begin()).mapped()();
  for (const Feature& feature : Features())
    if (feature.tick) feature.tick(*this);
}

// ---- Coming and going

void World::Enter(Hero& hero, Connection& connection) {
  if (hero.connection) Leave(hero);  // an earlier connection still holds it
  Vanish(hero);                      // its stall may have stayed
  hero.connection = &connection;
  hero.away = false;
  hero.isNew = true;
  hero.teleports = 0;
  hero.sits = false;
  // Only now, since Vanish has to name the old id to the others. After 9999 the ids start again at
  // 1.
  hero.SocketId = _lastPlayer = static_cast<int16_t>(_lastPlayer % kMostPlayers + 1);
}

void World::Leave(Hero& hero) {
  for (const Feature& feature : Features())
    if (feature.left) feature.left(*this, hero);
  // A keeper with an offline stall stays in _seen without a connection; Enter makes it vanish when
  // the player returns.
  hero.away = hero.stall && hero.stall->offline;
  if (!hero.away) Vanish(hero);
  hero.connection = nullptr;
}

void World::Arrive(Hero& hero) {
  hero.teleports = 0;
  Appear(hero);
  TellRules(hero);
  std::vector<int16_t> npcs;
  for (const auto& [id, npc] : ZoneOf(hero).npcs)
    if (!npc.Dead()) npcs.push_back(id);
  TellRegion(hero, Opcode::UpdateRegionNpc, npcs);
  ListPlayers(hero);
  if (hero.Dead()) Tell(hero, QelPacket(Opcode::Dead, hero.SocketId));
  // Enter sets isNew, so entered runs on the first arrival alone, and arrived also after later
  // changes of zone.
  const bool enters = std::exchange(hero.isNew, false);
  for (const Feature& feature : Features()) {
    if (enters && feature.entered) feature.entered(*this, hero);
    if (feature.arrived) feature.arrived(*this, hero);
  }
}

void World::Travel(Hero& hero, uint8_t zone, Vec3 place) {
  if (hero.connection) ++hero.teleports;
  if (zone == hero.zone) {
    Tell(hero, QelPacket(Opcode::Warp, place.x, place.y, place.z));
    return Put(hero, place);
  }
  hero.PutAt(place);
  // Before the zone changes, since TellOthers looks for its audience in hero.zone: it is the old
  // zone that must hear of the going.
  Vanish(hero);
  hero.zone = zone;
  hero.channel = 0;
  Tell(hero, QelPacket(Opcode::ZoneChange, QelZoneRequestOpcode::Teleport,
                       QelZoneChangeTeleportPacket{zone, hero.channel, place.x, place.y, place.z}));
  if (!hero.connection) Appear(hero);  // a bot has nothing to load
}

// The others would see it run all the way.
void World::Put(Hero& hero, Vec3 place) {
  constexpr float kStep = 5;
  const bool far = FlatDistance(hero.At(), place) > kStep;
  hero.PutAt(place);
  // A hero that isn't in _seen, as while its client loads, mustn't be shown by Reappear before
  // Arrive. A jump of 30 metres becomes an out and an in, one of 4 metres a move.
  if (far && std::ranges::count(_seen, &hero) > 0) return Reappear(hero);
  Moved(hero);
}

void World::Moved(const Hero& hero, float speed) {
  TellOthers(hero, QelPacket(Opcode::Move, hero.SocketId, hero.X, hero.Y, hero.Z, speed, speed != 0));
}

void World::Appear(Hero& hero) {
  if (std::ranges::count(_seen, &hero) > 0) return;
  _seen.push_back(&hero);
  ShowToOthers(hero);
}

void World::ShowToOthers(const Hero& hero) {
  for (const Hero* other : Around(hero))
    if (other->connection) Tell(*other, QelPacket(Opcode::UserInOut, In, hero.ForOthers(Foes(hero, *other))));
}

void World::Reappear(const Hero& hero) {
  TellOthers(hero, QelPacket(Opcode::UserInOut, Out, hero.SocketId));
  ShowToOthers(hero);
}

void World::Vanish(const Hero& hero) {
  if (std::erase(_seen, &hero) > 0) TellOthers(hero, QelPacket(Opcode::UserInOut, Out, hero.SocketId));
}

void World::TellRules(const Hero& hero) {
  constexpr uint8_t kRules = 1;
  constexpr uint16_t kYear = 412;
  constexpr std::array<uint8_t, 5> kNoon = {6, 21, 12, 0, 0};  // from month to second
  const Zone& zone = ZoneOf(hero);
  const QelZoneAbilityState rules{
      .TradeOtherNation = !zone.war, .TalkOtherNation = !zone.war, .ZoneType = zone.war, .Tariff = zone.tariff};
  Tell(hero, QelPacket(Opcode::ZoneAbility, kRules, rules, zone.channels));
  Tell(hero, QelPacket(Opcode::Time, kYear, kNoon));
  Tell(hero, QelPacket(Opcode::Weather, zone.weather, zone.clouds));
}

void World::TellRegion(const Hero& hero, Opcode opcode, std::span<const int16_t> ids) {
  enum : uint8_t { Start, Ids, End };
  Tell(hero, QelPacket(opcode, Start));
  Tell(hero, QelPacket(opcode, Ids, ListOf<uint32_t>(ids)));
  Tell(hero, QelPacket(opcode, End));
}

// ---- Units that the server runs

Npc& World::Spawn(Zone& zone, const Creature& kind, const Post& post) {
  const int16_t id = Next(_lastUnit);
  Npc& npc = zone.npcs[id] = {.id = id, .kind = &kind, .home = post, .at = {post.x, 0, post.z}, .hp = kind.hp};
  TellZone(zone.id, QelPacket(Opcode::NpcInOut, In, npc.Info()));
  return npc;
}

void World::Remove(Zone& zone, int16_t npc) {
  if (zone.npcs.erase(npc) > 0) TellZone(zone.id, QelPacket(Opcode::NpcInOut, Out, npc));
}

// Under another id, so that clients keep the corpse and its loot. Two ids take turns.
void World::Respawn(Zone& zone, int16_t npc) {
  const auto corpse = zone.npcs.extract(npc);
  if (corpse.empty()) return;
  const Npc& old = corpse.mapped();
  // The first death takes a new id, say 10005 after 10000, and keeps the old one as the spare; the
  // next life is 10000 again, with 10005 to spare. So an NPC uses up two ids however often it
  // dies.
  const int16_t id = old.spareId ? old.spareId : Next(_lastUnit);
  const Npc& born = zone.npcs[id] = {.id = id,
                                     .kind = old.kind,
                                     .home = old.home,
                                     .at = {old.home.x, 0, old.home.z},
                                     .hp = old.kind->hp,
                                     .respawns = true,
                                     .spareId = old.id};
  TellZone(zone.id, QelPacket(Opcode::NpcInOut, In, born.Info()));
}

void World::Walk(Zone& zone, Npc& npc, Vec3 goal, float speed) {
  constexpr uint8_t kWalks = 1;
  npc.goal = goal;
  npc.speed = speed;
  const QelNpcMovePacket move{npc.id, goal.x, goal.y, goal.z, speed, kWalks};
  TellZone(zone.id, QelPacket(Opcode::NpcMove, move));
}

void World::AddBot(Hero bot) {
  bot.SocketId = Next(_lastUnit);
  Appear(_bots.emplace_back(std::move(bot)));
}

Hero& World::AddToCrowd(Hero walker) {
  walker.SocketId = Next(_lastUnit);
  // _seen holds pointers into the deque. They stay valid because bots are added and removed at its
  // end only.
  return *_seen.emplace_back(&_bots.emplace_back(std::move(walker)));
}

void World::RemoveCrowd() {
  // The pointer must leave _seen before the bot is destroyed.
  for (; CrowdSize() > 0; _bots.pop_back()) std::erase(_seen, &_bots.back());
}

void World::ListPlayers(uint8_t zone) {
  for (const Hero* hero : _seen)
    if (hero->connection && hero->zone == zone) ListPlayers(*hero);
}

void World::ListPlayers(const Hero& hero) {
  std::vector<int16_t> players;
  std::ranges::transform(Around(hero), std::back_inserter(players), &Hero::SocketId);
  TellRegion(hero, Opcode::UpdateRegionUpc, players);
}

// ---- Messages

void World::Tell(const Hero& hero, const QelPacket& message) {
  if (hero.connection) hero.connection->Send(message, _faults);
}

void World::TellOthers(const Hero& hero, const QelPacket& message) {
  for (const Hero* other : Around(hero)) Tell(*other, message);
}

void World::TellZone(uint8_t zone, const QelPacket& message) {
  for (const Hero* hero : _seen)
    if (hero->zone == zone) Tell(*hero, message);
}
