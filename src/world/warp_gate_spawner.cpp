/*
 * Makes a node with a trigger and a target for each open gate in a map's object events, then ties
 * the gates to the portal models in the scene. Attach does it all at once, and spawning again
 * first removes the old gates. Binding waits until all gates exist, since each portal takes the
 * nearest one still free. A gate that gets no portal stays where its event put it, without an
 * anchor.
 */
#include "world/warp_gate_spawner.h"

#include "boot/device_log.h"
#include "engine/base/log.h"
#include "engine/physics/collider.h"
#include "kit/pick.h"
#include "model/units/targetable.h"
#include "model/zones/physics_layers.h"
#include "world/object_events.h"
#include "world/units/unit_bounds.h"
#include "world/warp_gate.h"

namespace {

// The fallback height serves twice: as the height the ground query prefers, and as the result when
// it finds no ground.
Vec3 OnGround(float x, float z, float fallbackY) {
  return {x, GroundHeight(x, z, {{.fromY = 80, .reach = 200, .preferY = fallbackY}}).value_or(fallbackY), z};
}

// For the stem "gate" the names "gate", "Gate_root", "gate (2)" and "gate_root(1)" pass, while
// "gates" and "gate_2" don't.
bool IsStemRoot(std::string_view name, std::string_view stem) {
  if (stem.empty() || !BeginsFold(name, stem) || name.size() < stem.size()) return false;
  const std::string_view rest = name.substr(stem.size());
  return rest.empty() || EqualFold(rest, "_root") || rest.starts_with(" (") || BeginsFold(rest, "_root (") ||
         BeginsFold(rest, "_root(");
}

bool IsAnchor(const Node& visual) {
  return std::ranges::any_of(QelWarpGate::Active(), [&](QelWarpGate* gate) { return gate->ButtonAnchor == &visual; });
}

}  // namespace

QelWarpGateSpawner& QelWarpGateSpawner::Attach(Node& mapRoot, std::string_view mapId, int zoneId,
                                               std::span<const Ref<Node>> sceneRoots) {
  auto& spawner = Node::Create(fmt::format("WarpGates_{}", mapId), &mapRoot).Add<QelWarpGateSpawner>();
  spawner._searchRoots.assign(sceneRoots.begin(), sceneRoots.end());
  if (sceneRoots.empty()) spawner._searchRoots = {mapRoot};
  spawner.SpawnAll(mapId, zoneId);
  return spawner;
}

void QelWarpGateSpawner::Clear() {
  // The list is emptied before the nodes are destroyed, so nothing that runs meanwhile finds old
  // gates in it. A gate may already be gone with its node.
  for (const auto& gate : std::exchange(_gates, {}))
    if (gate) Destroy(gate->node());
}

void QelWarpGateSpawner::SpawnAll(std::string_view mapId, int zoneId) {
  Clear();
  // Counted even if no gate follows, so that readers of the version look again.
  ++QelWarpGate::Version;
  const auto events = LoadObjectEvents(mapId, zoneId);
  if (events.empty()) {
    return LogInfo("[Warp] No object event data for map '{0}' zone={1} (Maps/{0}/object_events.json, {2})", mapId,
                   zoneId, "Data/Zarn/OBJECT_EVENT.json");
  }
  for (const ObjectEvent& event : events) {
    // A zone below 1 is unknown and fits any: on zone 21 an event of zone 0 is spawned, one of
    // zone 1 is not.
    const bool ofOtherZone = zoneId >= 1 && event.zoneId >= 1 && event.zoneId != zoneId;
    // One coordinate that is infinite or not a number spoils the sum, so a single check covers all
    // three.
    if (event.IsOpenGate() && !ofOtherZone && std::isfinite(event.x + event.y + event.z)) Spawn(event);
  }
  BindVisuals();

  const Vec3 place = _gates.empty() ? Vec3(0) : _gates.front()->node().WorldPos();
  const std::string first = _gates.empty() ? "-" : fmt::format("({:.0f}, {:.0f}, {:.0f})", place.x, place.y, place.z);
  LogInfo("[Warp] Spawned {} gates on '{}' zone={} first={}", _gates.size(), mapId, zoneId, first);
  QelDeviceLog::Line(fmt::format("warp map={} zone={} gates={} first={}", mapId, zoneId, _gates.size(), first));
}

void QelWarpGateSpawner::Spawn(const ObjectEvent& event) {
  Node& object = Node::Create(fmt::format("WarpGate_{}", event.index), &node());
  object.layer = QelPhysicsLayers::Npc;
  object.SetWorldPos(OnGround(event.x, event.z, event.y));

  auto& gate = object.Add<QelWarpGate>();
  gate.EventIndex = int16_t(event.index);
  gate.Belong = int16_t(event.belong);
  gate.Status = int16_t(event.status);
  gate.ControlNpcId = int16_t(event.controlNpcId);
  gate.ZoneId = event.zoneId;
  gate.SourceX = event.x;
  gate.SourceZ = event.z;
  gate.DisplayName = event.name;
  gate.ShapeStem = event.shape;
  _gates.push_back(gate);

  auto& capsule = object.Add<CapsuleCollider>();
  // A trigger can be picked by a tap without blocking anybody's way.
  capsule.trigger = true;
  capsule.radius = 1.5f;
  capsule.height = 5;
  // At height 5 the capsule reaches from 0.5 below the node to 4.5 above it, so it still meets the
  // ground on a slope.
  capsule.center = {0, 2, 0};
  auto& unit = object.Add<QelTargetable>();
  unit.DisplayName = "Gate";
  unit.SetServerIsTarget(false);
}

void QelWarpGateSpawner::FindVisuals(Node& root, std::string_view stem, std::vector<Node*>& found) {
  // The search ends at a match, so a portal whose child carries the same stem counts once.
  if (IsStemRoot(root.Name(), stem)) return found.push_back(&root);
  for (Node* child : root.Children()) FindVisuals(*child, stem, found);
}

void QelWarpGateSpawner::BindVisuals() {
  // Gates that share a shape have their stem searched once. The shapes named by the events go
  // first, for any nation; the two fixed stems then serve gates still without a portal, if they
  // belong to that nation or to everybody.
  FoldSet bound;
  for (const auto& gate : _gates)
    if (!gate->ShapeStem.empty() && bound.insert(gate->ShapeStem).second) BindStem(gate->ShapeStem, 0);
  BindStem(kRizadStem, 1);
  BindStem(kVaRevadStem, 2);
}

void QelWarpGateSpawner::BindStem(std::string_view stem, int nation) {
  std::vector<Node*> visuals;
  for (const auto& root : _searchRoots)
    if (root) FindVisuals(*root, stem, visuals);
  const auto placeIfFree = [nation](const Ref<QelWarpGate>& gate) {
    // A gate with an anchor drops out, so no gate gets two portals. The distance counts from the
    // event's place.
    return !gate->ButtonAnchor && gate->OpenTo(nation) ? std::optional(gate->Source()) : std::nullopt;
  };
  for (Node* visual : visuals) {
    const Vec3 place = visual->WorldPos();
    // Portals choose in the order they were found: if two have just one free gate within 40, the
    // first gets it.
    const auto* nearest = IsAnchor(*visual) ? nullptr : Nearest(_gates, place, {kBindWithin, true}, placeIfFree);
    if (!nearest) continue;
    QelWarpGate& gate = **nearest;
    gate.node().SetWorldPos(OnGround(place.x, place.z, gate.node().WorldPos().y));
    gate.ButtonAnchor = visual;
  }
}
