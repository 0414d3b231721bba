// The zones, who is in them, and who is told what. All in a zone see each other, however far apart and on whatever
// channel. Nothing happens by itself: every change comes from a request or a command.
#pragma once
#include "net/wire/opcodes.h"
#include "standin/server/connection.h"
#include "standin/world/hero.h"
#include "standin/world/zone.h"

class World {
 public:
  World(const std::string& folder, LineFaults& faults);  // with the sample world's server files

  Zone* FindZone(int id);
  Zone& ZoneOf(const Hero& hero) { return *FindZone(hero.zone); }
  const Creature* FindCreature(int id) const;
  std::vector<Hero*> Around(const Hero& hero) const;  // the others in its zone
  Hero* FindAround(const Hero& hero, int16_t id) const;
  Hero* FindBot(std::string_view name);
  bool Foes(const Hero& one, const Hero& other);

  void Enter(Hero& hero, Connection& line);  // the game starts; Arrive follows
  void Leave(Hero& hero);
  void Arrive(Hero& hero);  // its client has loaded the zone: it sees and is seen
  void Travel(Hero& hero, uint8_t zone, Vec3 place);
  void Moved(const Hero& hero, float speed = 0);  // for the others to see

  Npc& Spawn(Zone& zone, const Creature& kind, const Post& post);
  void Remove(Zone& zone, int16_t npc);
  void AddCrowd(const Hero& centre, int count);  // of the bots' looks
  uint32_t NextChestId() { return ++_lastChest; }

  // To its player, to the others in its zone, to all in a zone. A bot hears nothing.
  void Tell(const Hero& hero, const QelPacket& message);
  void TellOthers(const Hero& hero, const QelPacket& message);
  void TellZone(uint8_t zone, const QelPacket& message);

 private:
  void AddBot(Hero bot);
  void Appear(Hero& hero);
  void Vanish(const Hero& hero);
  void TellRules(const Hero& hero);
  void TellRegion(const Hero& hero, Opcode opcode, std::span<const int16_t> ids);

  LineFaults& _faults;
  std::vector<Creature> _creatures;
  std::vector<Zone> _zones;
  std::deque<Hero> _bots;
  size_t _namedBots = 0;     // the crowd stands behind them
  std::vector<Hero*> _seen;  // not those whose client is loading a zone
  int16_t _lastUnit = 9999;  // the ids below are the players'
  uint32_t _lastChest = 0;
};
