// QelLootChest: the chest beside a corpse that has loot. It fades and goes after a while, and the loot with it.
//
//   QelLootChest::Spawn(corpse, drop.BundleId, drop.NpcId);
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

class QelLootChest : public Component {
 public:
  static constexpr double LifetimeSec = 18;
  static constexpr std::string_view GlbPath = "Assets/Nodes/Misc/itembox.glb";

  uint32_t BundleId = 0;
  int16_t OwnerNpcSid = 0;

  static QelLootChest* Spawn(Node& parent, uint32_t bundleId, int16_t npcSid);  // none for the bundle 0

  void Update();

 private:
  void Expire();

  std::optional<double> _spawnedAt;
};
