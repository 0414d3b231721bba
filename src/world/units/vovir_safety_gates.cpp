/*
 * Opens the gates on maps whose id contains "war_a" and leaves other maps alone. It gathers the
 * gates of all scenes, switches off what blocks the space around each, and then hides the gate
 * itself.
 */
#include "world/units/vovir_safety_gates.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/physics/collider.h"
#include "engine/scene/node.h"
#include "engine/scene/scenes.h"
#include "kit/walk.h"
#include "world/avatar/remote/other_player.h"
#include "world/npc/npc_unit.h"
#include "world/units/local_player.h"

namespace {

std::vector<Ref<Node>> FindGates() {
  std::vector<Ref<Node>> gates;
  for (const Scene scene : Scenes::All())
    for (Node* root : scene.Roots())
      EachBelow(*root, [&](Node& node) {
        if (node.Named("obj_war_sandgate")) gates.push_back(node);
      });
  return gates;
}

// Looks up through the parents, so that a unit standing in the doorway keeps its collider.
bool OfUnit(const Node& node) {
  return node.Above<QelLocalPlayer>() || node.Above<QelOtherPlayer>() || node.Above<QelNpcUnit>();
}

bool OfGate(const Node* node) {
  // The node itself and up to three parents are checked, four names in all.
  constexpr int kAncestors = 3;
  for (int above = 0; node && above <= kAncestors; ++above, node = node->Parent())
    if (ContainsFold(node->Name(), "sandgate")) return true;
  return false;
}

// What is low is the floor, what is large the wall around the gate.
bool Bars(const Collider& collider) {
  const Vec3 size = collider.Bounds().Size();
  if (size.y < 1.2f || OfUnit(collider.node())) return false;
  // A panel 4 wide and 5 high goes; a wall 20 wide stays, unless it belongs to a gate.
  return (size.x <= 16 && size.z <= 16 && size.y <= 12) || OfGate(&collider.node());
}

int ClearDoorway(Vec3 gate) {
  // Reaches from 0.2 below the gate's origin to 5 above it, and 2.2 to each side.
  const Vec3 middle = gate + Vec3(0, 2.4f, 0), half(2.2f, 2.6f, 2.2f);
  int cleared = 0;
  for (Collider* collider : Overlap({middle - half, middle + half}))
    if (Bars(*collider)) {
      collider->SetEnabled(false);
      ++cleared;
    }
  return cleared;
}

}  // namespace

void QelVovirSafetyGates::Open(std::string_view mapId) {
  if (!ContainsFold(mapId, "war_a")) return;
  const std::vector<Ref<Node>> gates = FindGates();
  int cleared = 0;
  for (const Ref<Node>& gate : gates) {
    cleared += ClearDoorway(gate->WorldPos());
    gate->SetActive(false);
  }
  if (!gates.empty()) LogInfo("[Vovir] Safety gates open={} colliders cleared={}", gates.size(), cleared);
}
