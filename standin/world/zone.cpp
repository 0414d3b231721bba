/*
 * Binds the names in the sample world's files to the members of creatures, warps and zones, and
 * works out an NPC's packet, the sum of its curses and its place in a zone.
 */
#include "standin/world/zone.h"

#include "model/skills/skill_row.h"

void Creature::Fields(FieldList& f) {
  f("id", &Creature::id)("look", &Creature::look)("type", &Creature::type)("level", &Creature::level);
  f("hp", &Creature::hp)("attack", &Creature::attack)("armour", &Creature::armour)("coins", &Creature::coins);
  f("exp", &Creature::exp)("notices", &Creature::notices)("size", &Creature::size);
  f("monster", &Creature::monster)("immortal", &Creature::immortal)("drops", &Creature::drops);
  f("reach", &Creature::reach);
}

void Warp::Fields(FieldList& f) {
  // The file says min and max for minLevel and maxLevel.
  f("id", &Warp::id)("gate", &Warp::gate)("min", &Warp::minLevel)("max", &Warp::maxLevel)("coins", &Warp::coins);
  f("to", &Warp::to)("x", &Warp::x)("z", &Warp::z);
}

void Zone::Fields(FieldList& f) {
  f("id", &Zone::id)("x", &Zone::x)("z", &Zone::z);
  f("war", &Zone::war)("channels", &Zone::channels)("tariff", &Zone::tariff);
  f("weather", &Zone::weather)("clouds", &Zone::clouds)("posts", &Zone::posts)("warps", &Zone::warps);
}

QelNpcInfoPacket Npc::Info() const {
  QelNpcInfoPacket info{.ServerId = id, .IsTarget = kind->monster, .ProtoId = kind->id, .PictureId = kind->look};
  std::tie(info.NpcType, info.Level, info.ScaleId) = std::tie(kind->type, kind->level, kind->size);
  // The direction is that of its post, whichever way it has walked since.
  std::tie(info.X, info.Y, info.Z, info.Direction) = std::tie(at.x, at.y, at.z, home.facing);
  return info;
}

int32_t Npc::Cursed(int32_t QelSkillRow::*value, double now) const {
  int32_t sum = 0;
  // Curses that have run out are passed over but stay in the map. With -10 until 5.0 and -20 until
  // 9.0, the sum at 6.0 is -20.
  for (const auto& [kind, curse] : curses)
    if (now < curse.until) sum += curse.skill->*value;
  return sum;
}

Npc* Zone::FindNpc(int16_t npc) {
  const auto found = npcs.find(npc);
  return found == npcs.end() ? nullptr : &found->second;
}
