/*
 * Checks how a list of destinations is traced to the owner of a gate, and that gates enter and
 * leave the active list along with their nodes.
 */
#include "world/warp_gate.h"

#include <doctest/doctest.h>

#include "model/units/player_state.h"

TEST_CASE("whose gate a list of destinations belongs to") {
  const auto gate = [](int16_t eventIndex, int16_t owner) -> Node& {
    auto& made = Node::Create("gate").Add<QelWarpGate>();
    made.EventIndex = eventIndex;
    made.Belong = owner;
    return made.node();
  };
  const int32_t before = QelWarpGate::Version;
  Node &first = gate(1, 1), &common = gate(2, 0), &same = gate(3, 1);
  CHECK(QelWarpGate::GateObjectFor(1) == 0);  // no two owners
  Node& other = gate(4, 2);
  QelPlayerState::Current().Nation = 1;
  CHECK(QelWarpGate::GateObjectFor(4) == 2);
  // Gate 2 has owner 0, so the player's nation is used in its place.
  CHECK(QelWarpGate::GateObjectFor(2) == 1);  // the player's own
  QelPlayerState::Current().Nation = 0;
  for (Node* node : {&first, &common, &same, &other}) Destroy(*node);
  CHECK(QelWarpGate::Active().empty());
  // Four gates made and four destroyed raise the version by one each.
  CHECK(QelWarpGate::Version == before + 8);
}
