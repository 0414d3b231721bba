// Talking to NPCs. A feature takes an NPC for itself by `talkedTo`; all others answer by their kind here.
#include "net/records/item_upgrade_packet.h"
#include "net/records/npc_trade_records.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"
#include "standin/world/npc_menu.h"

namespace {

// Answers a player who talks to an NPC. The NPC is looked up in his zone and offered to each
// feature in turn; the first that takes it ends the matter. Otherwise AnswerByKind sends a menu, a
// window or an empty trade. Choices from a menu come back as a bare number, which OnChoice hands
// to the menu code.
enum NpcType : uint8_t { kAnvil = 24, kGenerator = 137 };
// The id of the NPC's kind, not that of the single NPC in a zone.
constexpr uint16_t kBram = 311;

// Declared ahead because BramTells and BramGreets lead to each other.
void BramGreets(World& world, Hero& hero);

// The text is a template argument so that each one yields a plain function that a choice can name.
template <int32_t talk>
void BramTells(World& world, Hero& hero) {
  constexpr int32_t kFarewell = 7, kOneMoreThing = 11;
  ShowMenu(world, hero, {.npc = kBram, .talk = talk, .choices = {{kOneMoreThing, BramGreets}, {kFarewell}}});
}

void BramCrafts(World& world, Hero& hero) {
  constexpr uint8_t kCraftWindow = 18;
  world.Tell(hero, QelPacket(Opcode::QuestSelect, kCraftWindow, kBram));
}

void BramGreets(World& world, Hero& hero) {
  // Counted on from 7, so the choices are 7 to 10; BramTells uses 11 for the way back.
  enum Line { kFarewell = 7, kNews, kGolem, kCombine };
  enum Talk { kGreeting = 311, kOfTheHarbour = 3111, kOfTheGolem };
  ShowMenu(
      world, hero,
      {.npc = kBram,
       .talk = kGreeting,
       .choices = {
           {kNews, BramTells<kOfTheHarbour>}, {kGolem, BramTells<kOfTheGolem>}, {kCombine, BramCrafts}, {kFarewell}}});
}

// A trade without wares makes the client offer the services that it knows the NPC by.
void AnswerByKind(World& world, Hero& hero, const Npc& npc) {
  // Comes before the switch, so his type does not matter.
  if (npc.kind->id == kBram) return BramGreets(world, hero);
  switch (npc.kind->type) {
    case kAnvil: return world.Tell(hero, QelPacket(Opcode::ItemUpgrade, QelItemUpgradePacket::OpenAnvil, npc.id));
    case kGenerator: return world.Tell(hero, QelPacket(Opcode::ItemUpgrade, QelItemUpgradePacket::OpenRadozoz, true));
    default: world.Tell(hero, QelPacket(Opcode::ItemTradeStart, QelTradeNpcPacket()));
  }
}

void OnTalk(World& world, Hero& hero, QelByteBuffer& in) {
  in.Skip(1);
  const Npc* npc = world.ZoneOf(hero).FindNpc(in.Get<int16_t>());
  // Such a request gets no answer at all.
  if (!npc || npc->kind->monster || hero.Dead()) return;
  for (const Feature& feature : Features())
    if (feature.talkedTo && feature.talkedTo(world, hero, *npc)) return;
  AnswerByKind(world, hero, *npc);
}

void OnChoice(World& world, Hero& hero, QelByteBuffer& in) { ChooseInMenu(world, hero, in.Get<uint8_t>()); }

const FeatureRegistration kTalk({
    .routes =
        {
            {Opcode::NpcEvent, OnTalk},
            {Opcode::QuestSelect, OnChoice},
        },
});

}  // namespace
