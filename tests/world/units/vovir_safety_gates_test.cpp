/*
 * Checks what opening the war map's gates switches off: the gate nodes and the colliders that
 * would still block a doorway. The rows are boxes laid round the place of one gate, each with the
 * outcome expected of it. The collected log lines show how many gates and colliders were counted.
 */
#include "world/units/vovir_safety_gates.h"

#include <doctest/doctest.h>

#include "engine/base/log.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"
#include "world/npc/npc_unit.h"
#include "world/units/local_player.h"

TEST_CASE("the sand gates of the war map open, with all that stands in their doorways") {
  std::vector<std::string> lines;
  const LogListener listener([&](LogLevel, std::string_view line) { lines.emplace_back(line); });
  Node& map = Node::Create("Map");
  Scenes::Move(map, Scenes::Make("war_a"));
  map.SetPos({100, 5, 100});
  const auto under = [](Node& parent, std::initializer_list<const char*> names) {
    Node* node = &parent;
    for (const char* name : names) node = &Node::Create(name, node);
    return node;
  };
  Node *npc = under(map, {"npc"}), *player = under(map, {"player"});
  npc->Add<QelNpcUnit>();
  player->Add<QelLocalPlayer>();
  // step is too low, wall too wide, and house stands aside, so they stay. The same wide wall is
  // cleared with SandGate_2 three levels above it, but not with four. Bodies of NPCs and the
  // player stay solid.
  struct {
    Node* node;
    Vec3 center, size;
    bool cleared;
  } rows[] = {
      {under(map, {"door"}), {0, 2, 0}, {16, 12, 1}, true},
      {under(map, {"step"}), {0, 0.5f, 0}, {4, 1.1f, 4}, false},
      {under(map, {"wall"}), {0, 2, 0}, {20, 4, 1}, false},
      {under(map, {"house"}), {4.3f, 2, 0}, {4, 4, 4}, false},
      {under(map, {"SandGate_2", "a", "b", "wall"}), {0, 2, 0}, {20, 4, 1}, true},
      {under(map, {"SandGate_2", "a", "b", "c", "wall"}), {0, 2, 0}, {20, 4, 1}, false},
      {under(*npc, {"body"}), {0, 1, 0}, {1, 2, 1}, false},
      {under(*player, {"body"}), {0, 1, 0}, {1, 2, 1}, false},
  };
  for (auto& row : rows) {
    auto& box = row.node->Add<BoxCollider>();
    box.center = row.center;
    box.size = row.size;
  }
  // Must neither clear a box nor log a line: the list at the end holds just the line of the last
  // call.
  QelVovirSafetyGates::Open("war_a");  // without a gate

  Node *gate = under(map, {"obj_war_sandgate"}), *hidden = under(map, {"far", "obj_war_sandgate"});
  hidden->SetPos({50, 0, 0});
  hidden->Parent()->SetActive(false);
  QelVovirSafetyGates::Open("arena");
  CHECK(gate->Active());

  // The map's name is recognised in capitals and with more text in front of it.
  QelVovirSafetyGates::Open("New_WAR_A");
  CHECK_FALSE(gate->ActiveSelf());
  // The parent is inactive, so Active would be false in any case; ActiveSelf shows that the gate
  // itself was switched off.
  CHECK_FALSE(hidden->ActiveSelf());
  for (auto& row : rows) CHECK(row.node->Get<BoxCollider>()->IsEnabled() != row.cleared);
  CHECK(lines == std::vector<std::string>{"[Vovir] Safety gates open=2 colliders cleared=2"});
  Destroy(map);
}
