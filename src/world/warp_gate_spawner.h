#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

// Puts the warp gates of a zone onto its map.
class QelWarpGateSpawner : public Component {
 public:
  static void Attach(Node& mapRoot, std::string_view mapId, int zoneId, std::span<const Ref<Node>> sceneRoots);
  void SpawnAll(std::string_view mapId, int zoneId);
};
