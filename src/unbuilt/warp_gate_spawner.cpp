// Stands in for src/world/warp_gate_spawner.h until it is built.
#include "world/warp_gate_spawner.h"

#include "kit/unbuilt.h"

void QelWarpGateSpawner::Attach(Node&, std::string_view, int, std::span<const Ref<Node>>) {
  Unbuilt("QelWarpGateSpawner::Attach");
}
void QelWarpGateSpawner::SpawnAll(std::string_view, int) { Unbuilt("QelWarpGateSpawner::SpawnAll"); }
