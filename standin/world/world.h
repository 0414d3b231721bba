// The zones, who is in them, and who is told what. All in a zone see each other, however far apart and on whatever
// channel.
//
//   world.After(10, [&world, id] { Respawn(world, id); });
#pragma once
#include <ranges>

#include "engine/base/random.h"
#include "standin/server/connection.h"
#include "standin/world/hero.h"
#include "standin/world/zone.h"

enum class Opcode : uint8_t;

class World {
 public:
  static constexpr double kTickSeconds = 0.05;

  World(const std::string& folder, ConnectionFaults& faults);  // with the sample world's server files

  const std::string& Folder() const { return _folder; }
  double Now() const { return _ticks * kTickSeconds; }
  void After(double seconds, std::function<void()> job);  // in the first tick that late
  void Advance(double seconds);                           // runs the ticks that fall into them
  Random random{1};                                       // the same numbers in every run

  std::vector<Zone>& Zones() { return _zones; }
  const std::vector<Hero*>& Heroes() const { return _seen; }  // players and bots
  Zone* FindZone(int id);
  Zone& ZoneOf(const Hero& hero) { return *FindZone(hero.zone); }
  const Creature* FindCreature(int id) const;
  // The others in its zone. While they are gone through, nobody may come or go.
  auto Around(const Hero& hero) const {
    return _seen |
           std::views::filter([&hero](const Hero* other) { return other != &hero && other->zone == hero.zone; });
  }
  Hero* FindHero(int16_t id) const;  // a player or a bot, in any zone
  Hero* FindAround(const Hero& hero, int16_t id) const;
  Hero* FindBot(std::string_view name);
  bool Foes(const Hero& one, const Hero& other);

  void Enter(Hero& hero, Connection& connection);  // the game starts; Arrive follows
  void Leave(Hero& hero);
  void Arrive(Hero& hero);  // its client has loaded the zone: it sees and is seen
  void Travel(Hero& hero, uint8_t zone, Vec3 place);
  void Travel(Hero& hero, uint8_t zone) { Travel(hero, zone, FindZone(zone)->Home()); }
  void Put(Hero& hero, Vec3 place);               // in its zone, at once; its own player isn't told
  void Moved(const Hero& hero, float speed = 0);  // for the others to see
  void Reappear(const Hero& hero);                // the others learn of its new name or body

  Npc& Spawn(Zone& zone, const Creature& kind, const Post& post);
  void Remove(Zone& zone, int16_t npc);
  void Respawn(Zone& zone, int16_t npc);
  void Walk(Zone& zone, Npc& npc, Vec3 goal, float speed);

  // The crowd comes and goes without a word: ListPlayers tells.
  Hero& AddToCrowd(Hero walker);
  void RemoveCrowd();
  size_t CrowdSize() const { return _bots.size() - _namedBots; }
  void ListPlayers(uint8_t zone);

  uint32_t NextChestId() { return ++_lastChest; }

  // To its player, to the others in its zone, to all in a zone. A bot hears nothing.
  void Tell(const Hero& hero, const QelPacket& message);
  void TellOthers(const Hero& hero, const QelPacket& message);
  void TellZone(uint8_t zone, const QelPacket& message);

 private:
  void Tick();
  void AddBot(Hero bot);
  void Appear(Hero& hero);
  void Vanish(const Hero& hero);
  void ShowToOthers(const Hero& hero);
  void ListPlayers(const Hero& hero);
  void TellRules(const Hero& hero);
  void TellRegion(const Hero& hero, Opcode opcode, std::span<const int16_t> ids);

  std::string _folder;
  ConnectionFaults& _faults;
  std::vector<Creature> _creatures;
  std::vector<Zone> _zones;
  std::deque<Hero> _bots;
  size_t _namedBots = 0;     // the crowd stands behind them
  std::vector<Hero*> _seen;  // not those whose client is loading a zone
  int16_t _lastUnit = 9999;  // the ids below are the players'
  int16_t _lastPlayer = 0;
  uint32_t _lastChest = 0;
  int64_t _ticks = 0;
  double _untilTick = kTickSeconds;
  std::multimap<double, std::function<void()>> _timers;
};
