// Who is around: NPCs and other players.
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

// Long answers travel compressed. Runs of plain bytes are all that it takes.
QelPacket Compressed(const QelPacket& message) {
  // Each run follows a byte with its length less one, so 70 plain bytes become runs of 32, 32 and
  // 6 behind the bytes 31, 31 and 5.
  constexpr size_t kLongestRun = 32;
  QelByteBuffer plain;
  // The message's own opcode goes in with the body, because the outer packet carries
  // CompressedPacket in its place.
  plain.Put(message.Opcode);
  plain.Append(message.Body.Bytes());
  QelPacket packed(Opcode::CompressedPacket, static_cast<uint32_t>(plain.Size()));
  // The run is 0 once nothing remains, and that ends the loop.
  while (const size_t run = std::min(plain.Remaining(), kLongestRun)) {
    packed.Body.Put(static_cast<uint8_t>(run - 1));
    packed.Body.Append(plain.GetBytes(run));
  }
  return packed;
}

// A set, so an id that is asked for twice is answered once.
std::set<int16_t> AskedIds(QelByteBuffer& in) {
  std::set<int16_t> ids;
  for (auto count = in.Get<uint32_t>(); count > 0; --count) ids.insert(in.Get<int16_t>());
  return ids;
}

// Ids that the hero's zone doesn't know, and those of dead NPCs, are left out without a word. The
// answer goes out even if its list is empty.
void OnNpcsWanted(World& world, Hero& hero, QelByteBuffer& in) {
  std::vector<QelNpcInfoPacket> npcs;
  for (const int16_t id : AskedIds(in))
    if (const Npc* npc = world.ZoneOf(hero).FindNpc(id); npc && !npc->Dead()) npcs.push_back(npc->Info());
  world.Tell(hero, Compressed(QelPacket(Opcode::RequestNpcIn, ListOf<uint32_t>(npcs))));
}

// Goes through the heroes around, not through the ids, so asking for somebody who isn't around
// gives nothing. What is shown of a hero depends on whether the two are foes.
void OnPlayersWanted(World& world, Hero& hero, QelByteBuffer& in) {
  const auto ids = AskedIds(in);
  std::vector<QelUserInfoPacket> players;
  for (const Hero* other : world.Around(hero))
    if (ids.contains(other->SocketId)) players.push_back(other->ForOthers(world.Foes(hero, *other)));
  world.Tell(hero, Compressed(QelPacket(Opcode::RequestUserIn, ListOf<uint32_t>(players))));
}

// ---- Commands

Npc& NpcOf(World& world, const Hero& hero, const std::string& id) {
  // Looks only in the hero's own zone, so an NPC elsewhere is as wrong as one that doesn't exist.
  if (Npc* npc = world.ZoneOf(hero).FindNpc(Number<int16_t>(id))) return *npc;
  throw Wrong(id);
}

// In a row before the character.
void Spawn(World& world, Hero& hero, Words words) {
  const Creature* kind = world.FindCreature(Number(words[1]));
  if (!kind) throw Wrong(words[1]);
  // At X 100 and Z 50, a count of 3 puts them at X 100, 102 and 104, all at Z 53.
  for (int i = 0, count = Number(words[2]); i < count; ++i)
    world.Spawn(world.ZoneOf(hero), *kind, {kind->id, hero.X + 2 * i, hero.Z + 3, 180});
}

void Walk(World& world, Hero& hero, Words words) {
  constexpr float kSpeed = 3;
  const Vec3 goal(Number<float>(words[2]), 0, Number<float>(words[3]));
  world.Walk(world.ZoneOf(hero), NpcOf(world, hero, words[1]), goal, kSpeed);
}

void Despawn(World& world, Hero& hero, Words words) {
  world.Remove(world.ZoneOf(hero), NpcOf(world, hero, words[1]).id);
}

// The handlers read words by index, so the second column must name every word that they need.
const FeatureRegistration kUnits({
    .routes =
        {
            {Opcode::RequestNpcIn, OnNpcsWanted},
            {Opcode::RequestUserIn, OnPlayersWanted},
        },
    .commands =
        {
            {"spawn", "CREATURE COUNT", "more NPCs before it", Spawn},
            {"walk", "NPC X Z", "an NPC of its zone goes there", Walk},
            {"despawn", "NPC", "an NPC of its zone is gone", Despawn},
        },
});

}  // namespace
