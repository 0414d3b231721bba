/*
 * Swaps the armour parts of a body by giving its own skinned renderers other meshes, and remembers
 * how each looked so that it can go back. Ensure fills one slot per role, and ApplyArmorRole
 * restores a slot, resolves the item's stem and tries an item model, then a packed part. The
 * finished meshes are shared between bodies of one avatar id, while bones and materials are set on
 * each renderer.
 */
#include "world/avatar/dress/part_cache.h"

#include "engine/base/text.h"
#include "fx/item_shine.h"
#include "model/items/item_database.h"
#include "model/items/item_glb.h"
#include "model/zones/zone_catalog.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/base_looks.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/part_meshes.h"
#include "world/avatar/dress/part_stems.h"

namespace Dress {

namespace {

constexpr float kCullSize = 4;  // a box around the root bone that no pose leaves

// One mesh for all bodies of an avatar id that wear the part.
TextMap<std::shared_ptr<Mesh>> sharedMeshes;

void Show(SkinnedRenderer& skin, std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material) {
  skin.mesh = std::move(mesh);
  skin.cullCenter = Vec3(0);
  skin.cullSize = Vec3(kCullSize);
  SetMainMaterial(skin, std::move(material));
}

}  // namespace

// Records the look at this moment, so it must be taken before any item is applied. The enabled
// flag only helps to choose between renderers; Restore does not bring it back.
SavedSkin::SavedSkin(SkinnedRenderer& skin)
    : renderer(skin),
      mesh(skin.mesh),
      materials(skin.shared),
      bones(skin.bones),
      rootBone(skin.rootBone),
      enabled(skin.IsEnabled()) {}

void SavedSkin::Restore() const {
  if (!renderer) return;
  // Whatever was empty when saved is passed over, so restoring does not strip a renderer of what
  // it has gained since.
  if (mesh) renderer->mesh = mesh;
  if (!materials.empty()) renderer->shared = materials;
  if (!bones.empty()) renderer->bones = bones;
  if (rootBone) renderer->rootBone = rootBone;
}

// ---- Slots

PartCache& PartCache::Ensure(Node& body, std::string_view avatarId) {
  auto& cache = body.Need<PartCache>();
  const bool nodeBody = QelChrBody::IsNode(body);
  const auto isLost = [](const auto& slot) { return !slot.second.renderer; };
  // Template bodies are searched again once a single renderer has gone; node bodies only while
  // they have no slots. The avatar id is taken over only on such a search.
  if (!cache._slots.empty() && (nodeBody || std::ranges::none_of(cache._slots, isLost))) return cache;

  // What is still worn must not be taken for the body's own part.
  for (const auto& [role, slot] : cache._slots) slot.Restore();
  cache._slots.clear();
  cache._avatarId = avatarId;
  RememberDeliveredSkins(body);
  if (nodeBody)
    cache.FindSlotsOfNodeBody();
  else
    cache.FindSlotsOfTemplateBody();
  return cache;
}

// Bodies that wear a shared mesh hold it themselves and keep it. The next one to put the part on
// builds it anew.
void PartCache::ForgetSharedMeshes() { sharedMeshes.clear(); }

// Of several renderers for a role, the first enabled one.
void PartCache::FindSlotsOfNodeBody() {
  for (SkinnedRenderer* skin : BodySkins(node())) {
    const std::string& name = skin->node().Name();
    const auto role = GuessRole(name);
    if (!role || !skin->mesh || ContainsFold(name, "[skip]")) continue;
    const SavedSkin* taken = SlotOf(*role);
    // Of a disabled, an enabled and another enabled renderer for one role, the second is kept: it
    // displaces the first, and the third finds the slot held by an enabled one.
    if (!taken || (!taken->enabled && skin->IsEnabled())) _slots.insert_or_assign(*role, SavedSkin(*skin));
  }
  Trace("[Equip] Node part cache avatar='{}' roles={}", _avatarId, _slots.size());
}

void PartCache::FindSlotsOfTemplateBody() {
  // The race's base look has to be in place before the slots are saved, since they record what
  // Restore returns to.
  ApplyNativeRaceBase(node(), _avatarId);
  const ReferenceSkins reference(_avatarId);
  std::string roles;
  for (SkinnedRenderer* skin : BodySkins(node())) {
    const auto role = GuessRole(skin->node().Name());
    if (!role || _slots.contains(*role)) continue;
    // Renderers without a native base take the reference look, also before they are saved. Here
    // the first renderer of a role wins, enabled or not.
    if (NativeBaseStem(_avatarId, skin->node().Name()).empty()) reference.CopyTo(*skin);
    _slots.emplace(*role, *skin);
    roles += fmt::format("{}{}", roles.empty() ? "" : ",", NameOf(*role));
  }
  Trace("[Equip] PartCache avatar='{}' roles=[{}] count={}", _avatarId, roles, _slots.size());
}

const SavedSkin* PartCache::SlotOf(PartRole role) const {
  const auto slot = _slots.find(role);
  // Null both for a role the body lacks and for a renderer that has since been destroyed.
  return slot != _slots.end() && slot->second.renderer ? &slot->second : nullptr;
}

// ---- Roles

bool PartCache::ApplyArmorRole(PartRole role, uint32_t itemId, uint8_t race) {
  const auto warn = [&](int code, std::string_view what) {
    // The role is part of the code, so the same item can be reported once for each role.
    WarnMissOnce(itemId, race, code + int(role), fmt::format("[Equip] Part {} {}", NameOf(role), what));
  };
  const SavedSkin* slot = SlotOf(role);
  if (!slot) {
    // An empty item on a body without this role is normal and stays silent. A slot whose renderer
    // is lost is reported even then.
    if (itemId != 0 || _slots.contains(role)) warn(Miss::Slot, fmt::format("cache miss item={} race={}", itemId, race));
    return false;
  }
  // Going back first makes every failure below end with the body's own part. It also brings back
  // the body's own bones after a packed part, which an item model relies on.
  slot->Restore();
  slot->renderer->SetEnabled(true);
  const std::string stem = ResolvePartStemForRole(itemId, race, role);
  if (!stem.empty() && TryApplyPartMesh(*slot, stem)) {
    QelItemShine::Apply(*slot->renderer, itemId);
    return true;
  }
  if (!stem.empty())
    warn(Miss::Apply, fmt::format("apply fail stem='{}' item={}", stem, itemId));
  else if (itemId != 0 && role != PartRole::HairHelmet)  // many helmets are meant to leave the hair as it is
    warn(Miss::Stem, fmt::format("stem miss item={} race={}", itemId, race));
  // Takes off the shine that an earlier item may have left on this renderer.
  QelItemShine::Clear(*slot->renderer);
  return false;
}

void PartCache::HidePartRole(PartRole role) {
  const SavedSkin* slot = SlotOf(role);
  if (!slot) return;
  // Restoring before hiding keeps the old item's mesh from staying on the hidden renderer. The
  // next ApplyArmorRole for the role enables it again.
  slot->Restore();
  slot->renderer->SetEnabled(false);
}

// ---- Parts. The slot shows the body's own part when these begin, and still does when they fail.

bool PartCache::TryApplyPartMesh(const SavedSkin& slot, std::string_view stem) {
  return TryApplyItemModel(slot, stem) || TryApplyPackedPart(slot, stem);
}

// An item model counts its bones as the body's own part does.
bool PartCache::TryApplyItemModel(const SavedSkin& slot, std::string_view stem) {
  const auto model = QelItemGlb::TryGetMesh(stem);
  if (!model) return false;
  auto& mesh = sharedMeshes[fmt::format("{}|glb|{}", stem, _avatarId)];
  bool weighted = false;
  if (!mesh) {
    // Works on a copy, because the weights, bind poses and bounds set below belong to this avatar
    // id and must not alter the loaded model.
    mesh = model->mesh->Copy();
    mesh->name = fmt::format("{}_glb", stem);
    weighted = QelItemGlb::ApplyJointWeights(*mesh, model->assetPath);
    // The renderer keeps the body's own bones, so the mesh needs the bind poses that match their
    // order.
    if (slot.mesh && !slot.mesh->bindPoses.empty()) mesh->bindPoses = slot.mesh->bindPoses;
    FitBounds(*mesh, slot.mesh.get());
  }
  Show(*slot.renderer, mesh, model->material);
  // A mesh taken from the shared ones reports weighted as false, since the weights were applied
  // when it was made.
  Trace("[Equip] Glb part '{}' weighted={} verts={} bones={}", stem, Truth(weighted), mesh->positions.size(),
        slot.bones.size());
  return true;
}

// A part from the packs counts its bones as the skeleton file does.
bool PartCache::TryApplyPackedPart(const SavedSkin& slot, std::string_view stem) {
  const std::string_view skeleton = QelZoneCatalog::AnimSetForAvatar(_avatarId);
  const auto wouldStretch = [&](std::string_view missing) {
    LogWarning("[Equip] PartSet '{}' — no gameplay {} '{}', skip (would stretch)", stem, missing, skeleton);
    return false;
  };
  Bones bones = ResolveGameplayBones(node(), _avatarId);
  if (bones.empty()) return wouldStretch("skeleton");

  // The key differs from an item model's by "|glb|", so both kinds of mesh can exist for one stem.
  // After a failure the entry stays empty and the next call tries again.
  auto& mesh = sharedMeshes[fmt::format("{}|{}", stem, _avatarId)];
  std::string_view source = "shared/asset";
  if (!mesh) {
    auto made = TryBuildOfficialPartMesh(stem);
    if (made) source = "r5cpart";
    if (!made) made = CopyPackedPartMesh(stem);
    if (!made) {
      LogWarning("[Equip] Missing part mesh {}", PartMeshPath(stem));
      return false;
    }
    // Bind poses must stand in the order of the skeleton's bones, because those replace the
    // renderer's own below. Without them the skin would be pulled out of shape, so the part is
    // refused.
    const Bindposes poses = BuildGameplayOrderedBindposes(slot.mesh.get(), slot.bones, bones, _avatarId);
    if (poses.empty()) return wouldStretch("bindposes");
    made->name = fmt::format("{}_runtime", stem);
    ApplyBindposes(*made, poses);
    FitBounds(*made, slot.mesh.get());
    mesh = std::move(made);
  }
  Trace("[Equip] PartSet '{}' src={} bind=chrselect@{} bindLen={} bones={} verts={}", stem, source, skeleton,
        mesh->bindPoses.size(), bones.size(), mesh->positions.size());
  // The renderer is touched only from here on, when nothing can fail any more. The list may have
  // gaps, so the first bone that exists becomes the root, and it is read before the list is moved
  // away.
  slot.renderer->rootBone = *std::ranges::find_if(bones, [](const Ref<Node>& bone) { return bool(bone); });
  slot.renderer->bones = std::move(bones);
  Show(*slot.renderer, mesh, LoadPartMaterial(stem));
  return true;
}

bool IsRobeItem(uint32_t itemId) {
  // No item and an unresolved item both count as no robe, so the lower part stays visible for
  // them.
  if (itemId == 0) return false;
  const QelItemResolved item = QelItemDatabase::Resolve(itemId);
  return item.Ok() && item.Basic->ByIsRobeType != 0;
}

}  // namespace Dress
