/*
 * Strips a body of its cape and clan addon and dresses it afresh from one ClanLook. The cape goes
 * on first and does not depend on membership here, since the flag is only handed on to the choice
 * of cape, while the addon needs a clan. The addon comes from an item model or, failing that, from
 * a plain mesh, and both ways lead to the step that puts the rank's glow on its effect plane.
 */
#include "world/avatar/dress/clan_visuals.h"

#include "boot/pack.h"
#include "engine/base/text.h"
#include "fx/fx_bundle.h"
#include "fx/fx_weapon_glow.h"
#include "model/items/item_glb.h"
#include "model/items/plug_catalog.h"
#include "model/units/player_state.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/base_looks.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/capes.h"
#include "world/avatar/dress/part_meshes.h"
#include "world/avatar/dress/part_stems.h"
#include "world/avatar/dress/player_equip_applier.h"

namespace Dress {

namespace {

bool IsChaosZone(int zoneId) { return zoneId == 85 || zoneId == 89; }

std::string ResolveClanAddonStem(const ClanLook& look) {
  // The grade is clamped to 1..5, so nation 2 with grade 7 gives "clanaddon_011_5" and any other
  // nation with grade 0 gives "clanaddon_001_1". A stem without a plug becomes empty, which the
  // caller takes as no addon.
  const std::string stem =
      fmt::format("clanaddon_{:03}_{}", look.nation == 2 ? 11 : 1, std::clamp<int>(look.clanGrade, 1, 5));
  return PlugExists(stem) ? stem : "";
}

// Two levels above the right hand, but never the body itself.
Node* ClanBracerBone(Node& body) {
  const auto mark = body.Get<QelChrBodyMark>();
  Node* bone = QelChrBody::FindJoint(body, mark ? mark->RightHand : QelChrBody::Hands().right).get();
  for (int level = 0; level < 2; ++level)
    if (bone && bone->Parent() && bone->Parent() != &body) bone = bone->Parent();
  return bone;
}

// ---- The rank's glow

void ClearClanRankBundles(Node& plane) {
  plane.Each<QelFxBundle>([](QelFxBundle& bundle) {
    // The node is noted before Stop and tested after it, so it is destroyed only if it is still
    // there.
    const Ref<Node> object = bundle.node();
    bundle.Stop(true);
    if (object) Destroy(*object);
  });
}

// The model's own effect meshes only mark the place.
void ApplyClanAddonRankFx(Node& addon, uint8_t rank) {
  constexpr uint8_t kLowestGlowingRank = 5;
  Node* plane = QelFxWeaponGlow::FindPlane(addon);
  if (!plane) return;
  plane->Each<Renderer>([](Renderer& renderer) { renderer.SetEnabled(false); });
  // This must come before the new glow is attached below the plane, or the glow would be switched
  // off along with the model's own children.
  for (Node* child : plane->Children()) child->SetActive(false);
  // Ranks 1 to 5 glow. Rank 0 or 6 leaves the addon with its place markers hidden and no glow.
  if (rank < 1 || rank > kLowestGlowingRank) return;
  ClearClanRankBundles(*plane);
  if (QelFxBundle* glow = QelFxWeaponGlow::AttachLoopToPlane(*plane, fmt::format("clan_rank_{}", rank), &addon, 1))
    glow->node().SetName("ClanAddonRank");
}

// ---- The addon

Node* AttachAddonMesh(Node& body, Node& arm, std::string_view stem, CapeColor color) {
  constexpr float kSize = 0.5f;
  auto mesh = QelPack::Load<Mesh>(PlugMeshPath(stem));
  std::shared_ptr<Material> material;
  const auto model = mesh ? nullptr : QelPlugCatalog::TryLoadPrefab(stem);
  if (const auto source = model ? model->Source().Get<MeshRenderer>() : nullptr) {
    mesh = source->mesh;
    // The prefab is asked only when the pack has no mesh, and its material counts only if it has
    // one; otherwise the stem's plug material is used.
    if (!source->shared.empty()) material = source->shared.front();
  }
  if (!mesh) return nullptr;
  auto& addon =
      AttachMesh(mesh, material ? material : LoadPlugMaterial(stem), arm, fmt::format("{}{}", kAddonPrefix, stem));
  Place(addon.node(), body, Vec3(0), ComputeHandPlugScale(body) * kSize);
  if (color.IsDyed()) addon.Own().Set("_Color", color.Tint());
  return &addon.node();
}

void AttachClanAddon(Node& body, const Bones& bones, std::string_view stem, const ClanLook& look) {
  constexpr int kUsualForearm = 10;
  Node* arm = ClanBracerBone(body);
  // The item model is tried only when the right hand led to a bone. Without it the mesh goes on
  // that same bone, else on bone 10, else on bone 0. Only the mesh takes the cape's dye.
  if (const auto model = arm ? QelItemGlb::TryLoad(stem) : nullptr) {
    Node& addon = Attach(*model, *arm, fmt::format("{}{}", kAddonPrefix, stem));
    EnableRenderers(addon);
    ApplyClanAddonRankFx(addon, look.clanRank);
    return LogInfo("[Equip] Clan addon '{}' rank={} → bone='{}'", stem, look.clanRank, arm->Name());
  }
  if (!arm) arm = BoneAt(bones, kUsualForearm);
  if (!arm) arm = BoneAt(bones, 0);
  if (Node* addon = arm ? AttachAddonMesh(body, *arm, stem, look.capeColor) : nullptr)
    ApplyClanAddonRankFx(*addon, look.clanRank);
}

void AttachCape(Node& body, const Bones& bones, std::string_view avatarId, ClanLook look, bool inClan) {
  const int zone = QelPlayerState::Current().Zone;
  // The look is a copy, so the picked id can replace the one asked for. The pick also decides for
  // chaos zones: kNoCape means no cape there either.
  look.capeId = PickWornCapeId(look, zone, inClan);
  if (look.capeId == kNoCape) return;
  if (IsChaosZone(zone))
    AttachChaosCape(body, bones, avatarId, look.capeColor);
  else
    AttachTableCape(body, bones, avatarId, look, inClan);
}

}  // namespace

void ApplyClanVisuals(Node& body, std::string_view avatarId, const ClanLook& look) {
  DetachAll(body, [](Node& node) { return BelongsToCape(node) || ContainsFold(node.Name(), kAddonPrefix); });
  // A clan id without a name, or a name without an id of at least 1, does not count as membership.
  const bool inClan = look.clanId >= 1 && !Blank(look.clanName);
  if (!inClan) LogInfo("[Clan] skip addon tovriksId={} name='{}'", look.clanId, look.clanName);
  const Bones bones = ResolveBonesOrdered(body, avatarId);
  AttachCape(body, bones, avatarId, look, inClan);
  if (const std::string stem = inClan ? ResolveClanAddonStem(look) : ""; !stem.empty())
    AttachClanAddon(body, bones, stem, look);
}

}  // namespace Dress
