/*
 * Puts a chest with a collider beside a parent node and takes it away when its time is up. Spawn
 * builds the visual, from the model or from a plain box, and starts the clock; Update fades it and
 * finally calls Expire, which also takes the bundle number off the units above it.
 */
#include "world/units/loot_chest.h"

#include "boot/content.h"
#include "engine/assets/template.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/physics/collider.h"
#include "model/units/targetable.h"
#include "world/npc/npc_unit.h"
#include "world/units/unit_bounds.h"

namespace {

constexpr double kFadeSec = 3;

Node& MakePlainBox() {
  LogWarning("[Loot] Missing {}", QelLootChest::GlbPath);
  Node& chest = Node::Create("ItemBox");
  Node& cube = Node::Create("Cube", &chest);
  cube.SetScale({0.45f, 0.35f, 0.4f});
  auto& renderer = cube.Add<MeshRenderer>();
  renderer.mesh = Mesh::Cube();
  renderer.shared = {Material::Make("Standard")};
  renderer.shared[0]->Set("_Color", Color{0.72f, 0.52f, 0.18f, 1});
  return chest;
}

Node& MakeVisual() {
  const auto model = QelContent::Load<Template>(QelLootChest::GlbPath);
  Node& chest = model ? model->Make() : MakePlainBox();
  KeepWhole(chest);
  if (const Box bounds = UnionBounds(chest); !bounds.Empty()) {
    auto& box = chest.Add<BoxCollider>();
    // Only the centre is converted to local space, not the size, so this is done before Spawn
    // turns the chest. The minimum of 0.25 keeps a flat model from getting a collider without
    // thickness.
    box.center = chest.ToLocal(bounds.Center());
    box.size = glm::max(bounds.Size(), 0.25f);
  }
  return chest;
}

}  // namespace

QelLootChest* QelLootChest::Spawn(Node& parent, uint32_t bundleId, int16_t npcSid) {
  if (bundleId == 0) return nullptr;
  // A parent has one chest at a time; a new bundle replaces the old chest.
  parent.Each<QelLootChest>([](QelLootChest& old) { Destroy(old.node()); });
  Node& visual = MakeVisual();
  visual.SetName(fmt::format("LootChest_{}", bundleId));
  visual.SetParent(&parent);
  visual.SetPos({0, 0.02f, 0.55f});
  visual.SetRot(Yaw(35));
  visual.SetScale(Vec3(1));
  auto& chest = visual.Add<QelLootChest>();
  chest.BundleId = bundleId;
  chest.OwnerNpcSid = npcSid;
  chest._spawnedAt = Clock::Game();
  return &chest;
}

void QelLootChest::Update() {
  if (!_spawnedAt) return;
  const double left = *_spawnedAt + LifetimeSec - Clock::Game();
  if (left <= 0) return Expire();
  // With 1.5 seconds left the fade is 0.5.
  if (left <= kFadeSec) node().Each<Renderer>([&](Renderer& part) { part.SetFade(float(left / kFadeSec)); });
}

void QelLootChest::Expire() {
  // The unit may carry a newer bundle by now, which has to stay.
  if (const auto unit = node().Above<QelTargetable>(); unit && unit->BundleId == BundleId) unit->BundleId = 0;
  if (const auto npc = node().Above<QelNpcUnit>(); npc && npc->BundleId == BundleId) npc->BundleId = 0;
  Destroy(node());
}
