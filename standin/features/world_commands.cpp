// Commands that set the world up for a test or a look.
#include "model/items/item_database.h"
#include "standin/server/commands.h"
#include "standin/world/actions.h"

namespace {

// Takes the words from X on, so callers cut off what stands before: At one word, Walk two.
Vec3 PlaceAt(Words words) { return {Number<float>(words[0]), 0, Number<float>(words[1])}; }

// Throws both for text that is no int16_t and for an id that the hero's zone doesn't have, so
// callers can use the reference at once.
Npc& NpcOf(World& world, const Hero& hero, const std::string& id) {
  if (Npc* npc = world.ZoneOf(hero).FindNpc(Number<int16_t>(id))) return *npc;
  throw Wrong(id);
}

void ToZone(World& world, Hero& hero, Words words) {
  const Zone* zone = world.FindZone(Number(words[1]));
  if (!zone) throw Wrong(words[1]);
  // Without a place of its own in the command, the hero lands at the zone's Home.
  world.Travel(hero, zone->id, zone->Home());
}

void GiveItem(World& world, Hero& hero, Words words) {
  const auto itemId = Number<uint32_t>(words[1]);
  // An unknown item is refused before Give, or its failure would be reported as a full bag.
  if (!QelItemDatabase::Resolve(itemId).Ok()) throw Wrong(words[1]);
  if (!Give(world, hero, itemId, Number(words[2]))) throw std::runtime_error("the bag is full");
}

void FillBag(World& world, Hero& hero, Words) {
  constexpr uint32_t kDagger = 110050000;  // light, and no two share a place
  // It asks for HaveMax daggers whatever the bag holds already. The result is not looked at, so
  // the command answers "ok" where GiveItem would throw.
  Give(world, hero, kDagger, QelInventoryLayout::HaveMax);
}

void Level(World& world, Hero& hero, Words words) {
  // Parsed before anything changes, so a wrong number leaves Exp as it was.
  const auto level = Number<uint8_t>(words[1]);
  hero.Exp = 0;
  SetLevel(world, hero, level);
}

void Gold(World& world, Hero& hero, Words words) {
  // The type is named because Number reads a uint16_t by default, and that ends at 65535.
  SetGold(world, hero, wire::Nearest<int32_t>(Number<uint32_t>(words[1])));
}

void Hp(World& world, Hero& hero, Words words) {
  // A dead hero comes back through Wake, which calls Revive, and not by being given hit points.
  if (hero.Dead()) throw std::runtime_error("it is dead; try revive");
  SetHp(world, hero, Number(words[1]));
}

// The four trees are the last four categories. The client learns of them with the whole character.
void AllSkills(World& world, Hero& hero, Words words) {
  if (words[1] != "all") throw Wrong(words[1]);
  // Each of the last four entries gets the hero's level: at level 60 all four become 60, whatever
  // they held.
  std::fill(hero.Skills.end() - 4, hero.Skills.end(), hero.Level);
  // The cast hands over only the QelMyInfoPacket part of the hero. This comes after the change, so
  // that the client gets the new values.
  world.Tell(hero, QelPacket(Opcode::MyInfo, static_cast<const QelMyInfoPacket&>(hero)));
}

void Premium(World& world, Hero& hero, Words words) {
  // Set before TellPremium, which gets no number of its own, only the hero.
  hero.premiumHours = Number(words[1]);
  TellPremium(world, hero);
}

// In a row before the character.
void Spawn(World& world, Hero& hero, Words words) {
  const Creature* kind = world.FindCreature(Number(words[1]));
  if (!kind) throw Wrong(words[1]);
  // At X 100 and Z 50, a count of 3 puts them at X 100, 102 and 104, all at Z 53. A count of 0
  // makes none.
  for (int i = 0, count = Number(words[2]); i < count; ++i)
    world.Spawn(world.ZoneOf(hero), *kind, {kind->id, hero.X + 2 * i, hero.Z + 3, 180});
}

void Walk(World& world, Hero& hero, Words words) {
  constexpr float kSpeed = 3;
  constexpr uint8_t kWalks = 1;
  Npc& npc = NpcOf(world, hero, words[1]);
  // The server has the NPC at its goal at once, with no steps between. The message below reads
  // npc.at, so this has to come first.
  npc.at = PlaceAt(words.subspan(2));
  world.TellZone(hero.zone,
                 QelPacket(Opcode::NpcMove, QelNpcMovePacket{npc.id, npc.at.x, npc.at.y, npc.at.z, kSpeed, kWalks}));
}

void Despawn(World& world, Hero& hero, Words words) {
  // NpcOf throws for an unknown id, so Remove gets only the id of an NPC that is there.
  world.Remove(world.ZoneOf(hero), NpcOf(world, hero, words[1]).id);
}

void Effect(World& world, Hero& hero, Words words) {
  world.TellZone(hero.zone, QelPacket(Opcode::Effect, hero.SocketId, Number<uint32_t>(words[1])));
}

// Makes a function of the shape that the table wants out of one that changes a hero. The function
// is a template argument, so each gets its own OnHero and nothing has to be captured. When change
// throws, "ok" is not reached.
template <void (*change)(World&, Hero&, Words)>
std::string OnHero(Server& server, Words words) {
  change(server.world, server.Subject(), words);
  return "ok";
}

// The words from the third on become a line again: "as Tove level 60" runs "level 60" for Tove.
std::string As(Server& server, Words words) {
  return server.ExecuteAs(words[1], fmt::format("{}", fmt::join(words.subspan(2), " ")));
}

std::string Where(Server& server, Words) {
  const Hero& hero = server.Subject();
  return fmt::format("zone={} x={} z={} yaw={:.0f}", hero.zone, hero.X, hero.Z, glm::degrees(hero.yaw));
}

void At(World& world, Hero& hero, Words words) { world.Travel(hero, hero.zone, PlaceAt(words.subspan(1))); }
void Mp(World& world, Hero& hero, Words words) { SetMp(world, hero, Number(words[1])); }
void Kill(World& world, Hero& hero, Words) { SetHp(world, hero, 0); }
// Revived at its own place, so the hero doesn't move.
void Wake(World& world, Hero& hero, Words) { Revive(world, hero, hero.At()); }
void Crowd(World& world, Hero& hero, Words words) { world.AddCrowd(hero, Number(words[1])); }

// The handlers read words by index without counting them, so the second column must name every
// word that a handler needs.
constexpr Command kCommands[] = {
    {"as", "NAME COMMAND", "one of the following for this bot or player, and not for the newest player", As},
    {"where", "", "its place", Where},
    {"at", "X Z", "puts it there", OnHero<At>},
    {"zone", "ID", "sends it there", OnHero<ToZone>},
    {"give", "ITEM COUNT", "into its bag", OnHero<GiveItem>},
    {"full-bag", "", "leaves no place in its bag", OnHero<FillBag>},
    {"level", "N", "with the points for each that it gains", OnHero<Level>},
    {"gold", "N", "what it has from now on", OnHero<Gold>},
    {"hp", "N", "likewise", OnHero<Hp>},
    {"mp", "N", "likewise", OnHero<Mp>},
    {"premium", "HOURS", "likewise", OnHero<Premium>},
    {"skill", "all", "fills its four trees", OnHero<AllSkills>},
    {"kill", "", "it dies", OnHero<Kill>},
    {"revive", "", "it lives again where it is", OnHero<Wake>},
    {"effect", "SKILL", "shows the skill's effect on it", OnHero<Effect>},
    {"crowd", "COUNT", "more bots around it", OnHero<Crowd>},
    {"spawn", "CREATURE COUNT", "more NPCs before it", OnHero<Spawn>},
    {"walk", "NPC X Z", "an NPC of its zone goes there", OnHero<Walk>},
    {"despawn", "NPC", "an NPC of its zone is gone", OnHero<Despawn>},
};

}  // namespace

// The table lives as long as the program, so the span stays valid.
std::span<const Command> WorldCommands() { return kCommands; }
