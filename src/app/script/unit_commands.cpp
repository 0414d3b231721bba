// Script commands for NPCs and other players.
#include "engine/render/renderer.h"
#include "engine/script/script.h"
#include "model/units/targetable.h"
#include "net/records/user_info_packet.h"
#include "ui/screens/market/merchant_stall.h"
#include "world/avatar/remote/other_player.h"
#include "world/npc/npc_spawner.h"
#include "world/units/remote_player_visual_pool.h"
#include "world/units/user_world.h"

namespace {

// The one of this name, else the first whose name has this part.
QelTargetable& Unit(const std::string& name) {
  QelTargetable* found = nullptr;
  for (QelTargetable* unit : QelTargetable::Live()) {
    if (EqualFold(unit->DisplayName, name)) return *unit;
    if (!found && ContainsFold(unit->DisplayName, name)) found = unit;
  }
  if (!found) throw ScriptError("there is no such unit");
  return *found;
}

// A player once its body lies still.
bool Dead(const std::string& name) {
  const auto body = Unit(name).node().Get<QelOtherPlayer>();
  return body ? body->DeathSettled() : Unit(name).IsDead;
}

uint32_t Weapon(const std::string& name) {
  const auto body = Unit(name).node().Get<QelOtherPlayer>();
  if (!body) throw ScriptError("that is no player");
  return body->Info()->ToEquippedSlots()[QelInventoryLayout::HandRight].ItemId;
}

// Whether its body is drawn, and not only its name or its stall.
bool Drawn(const std::string& name) {
  bool drawn = false;
  Unit(name).node().Each<SkinnedRenderer>([&](SkinnedRenderer& part) { drawn |= part.Running(); });
  return drawn;
}

// Maps bring their own only while there is no game server.
void AddOfflineNpc(Script& script, ScriptWords words) {
  const QelNpcSpawner::SpawnEntry entry{
      .npcId = ToInt(words[0].Number()), .name = words[1].text, .x = words[2].Number(), .z = words[3].Number()};
  Node::Create("NpcSpawns_script").Add<QelNpcSpawner>().Queue({entry}, "script");
  script.Frame();
}

void Select(Script& script, ScriptWords words) {
  script.Run("print unit.id " + words[0].Written());  // waits until it is there
  QelTargetable::Select(&Unit(words[0].text));
  script.Frame();
}

const ScriptCommand kCommands[] = {
    {"offline", "KIND NAME X Z", AddOfflineNpc},
    {"select", "NAME", Select},
};

int ShownStallDisplays() {
  int shown = 0;
  All<QelMerchantDisplayTag>([&](const QelMerchantDisplayTag& display) { shown += display.node().Active(); });
  return shown;
}

const ScriptValue kValues[] = {
    {"unit.id", [](const std::string& name) { return Unit(name).ServerId; }},
    {"unit.x", [](const std::string& name) { return Unit(name).node().WorldPos().x; }},
    {"unit.y", [](const std::string& name) { return Unit(name).node().WorldPos().y; }},
    {"unit.z", [](const std::string& name) { return Unit(name).node().WorldPos().z; }},
    {"unit.dead", Dead},
    {"unit.drawn", Drawn},
    {"unit.weapon", Weapon},
    {"players.known", [] { return int(QelUserWorld::Ensure().StateCount()); }},
    {"players.shown", [] { return int(QelUserWorld::Ensure().Players().size()); }},
    {"displays", ShownStallDisplays},
    {"players.pooled", QelRemotePlayerVisualPool::Count},
};

}  // namespace
