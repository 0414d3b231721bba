// A zone and what is in it besides players, from the sample world's "zones.json" and "creatures.json".
#pragma once
#include "engine/assets/fields.h"
#include "kit/engine.h"
#include "net/records/loot_records.h"
#include "net/records/npc_info_packet.h"

struct QelSkillRow;

constexpr uint8_t kTown = 21;  // the zone where everybody begins

// A kind of NPC.
struct Creature {
  struct Drop {
    uint32_t item = 0;
    int32_t count = 1;
    int32_t every = 1;  // only the first of so many leaves it
    static void Fields(FieldList& f) { f("item", &Drop::item)("count", &Drop::count)("every", &Drop::every); }
  };

  uint16_t id = 0, look = 0;
  uint8_t type = 0, level = 0;
  int32_t hp = 0, attack = 0, armour = 0, coins = 0, exp = 0;
  float notices = 0;    // from how many metres it attacks; 0: only when it is hit
  uint16_t size = 100;  // in percent
  bool monster = false, immortal = false;
  std::vector<Drop> drops;
  float reach = 1.8f;  // from its middle to that of whom it strikes, when its size is 100
  float Reach() const { return reach * float(size) / 100; }
  static void Fields(FieldList& f);
};

// Where the sample world wants an NPC.
struct Post {
  uint16_t npc = 0;
  float x = 0, z = 0;
  float facing = 0;  // degrees
  static void Fields(FieldList& f) { f("npc", &Post::npc)("x", &Post::x)("z", &Post::z)("facing", &Post::facing); }
};

struct Npc {
  int16_t id = 0;
  const Creature* kind = nullptr;
  Post home;
  Vec3 at{};
  int32_t hp = 0;

  std::optional<Vec3> goal;  // while it walks
  float speed = 0;
  std::optional<int16_t> foe;
  bool returning = false;  // home, after it has given up
  double restsUntil = 0;
  double strikesAt = 0;
  bool respawns = false;
  int16_t spareId = 0;  // for its next life

  struct Curse {
    const QelSkillRow* skill = nullptr;
    double until = 0;
  };
  std::map<int32_t, Curse> curses;  // by the kind of their buff
  // What those that last add to a value: npc.Cursed(&QelSkillRow::iAC, world.Now())
  int32_t Cursed(int32_t QelSkillRow::*value, double now) const;

  bool Dead() const { return hp == 0; }
  QelNpcInfoPacket Info() const;
};

// A destination that a gate offers.
struct Warp {
  uint32_t id = 0;
  uint16_t gate = 0;
  uint8_t minLevel = 0, maxLevel = 0;  // 0: any
  int32_t coins = 0;
  uint8_t to = 0;
  float x = 0, z = 0;
  static void Fields(FieldList& f);
};

struct Zone {
  uint8_t id = 0;
  float x = 0, z = 0;
  bool war = false;  // the nations are foes
  uint8_t channels = 1, weather = 0;
  uint16_t tariff = 0, clouds = 0;
  std::vector<Post> posts;
  std::vector<Warp> warps;
  static void Fields(FieldList& f);

  std::map<int16_t, Npc> npcs;                     // the dead too
  std::map<uint32_t, QelBundleOpenPacket> chests;  // that still hold something
  std::map<uint16_t, int> slain;                   // how many of each kind

  Vec3 Home() const { return {x, 0, z}; }
  Npc* FindNpc(int16_t npc);
};
