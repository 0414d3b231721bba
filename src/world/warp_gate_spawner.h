// QelWarpGateSpawner: puts the warp gates of a zone onto its map, and ties each to the portal that stands there.
//
//   QelWarpGateSpawner::Attach(mapRoot, "rezaded", 21, sceneRoots);
#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelWarpGate;
struct ObjectEvent;

class QelWarpGateSpawner : public Component {
 public:
  static constexpr std::string_view kRizadStem = "obj_potal_2005_karu", kVaRevadStem = "obj_el_potal_gate_2005";
  static constexpr float kBindWithin = 40;

  // Portals are looked for below the scene's roots; without any, below the map's root.
  static QelWarpGateSpawner& Attach(Node& mapRoot, std::string_view mapId, int zoneId,
                                    std::span<const Ref<Node>> sceneRoots);
  void SpawnAll(std::string_view mapId, int zoneId);  // in place of those that it has
  void Clear();

  // The outermost objects below the root that are named after the stem, as "stem", "stem_root" or "stem (2)".
  static void FindVisuals(Node& root, std::string_view stem, std::vector<Node*>& found);

 private:
  void Spawn(const ObjectEvent&);
  void BindVisuals();
  void BindStem(std::string_view stem, int nation);

  std::vector<Ref<QelWarpGate>> _gates;
  std::vector<Ref<Node>> _searchRoots;
};
