/*
 * Hangs one costume item on a body as a named child of one of its joints. The preferred way is an
 * item model, which also gets its clips, its effects and a QelCosprePlugFx that bears its label.
 * Without such a model a chain of still substitutes is tried, and the first that succeeds ends the
 * search. All of them get names with the same prefix, by which ClearCosprePlugs finds them again,
 * so clear before attaching anew.
 */
#include "world/avatar/dress/costume_plugs.h"

#include "boot/pack.h"
#include "fx/unique_weapons.h"
#include "model/items/item_craft_tables.h"
#include "model/items/item_glb.h"
#include "model/items/plug_catalog.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/base_looks.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/cospre_plug_anim.h"
#include "world/avatar/dress/part_meshes.h"
#include "world/avatar/dress/part_stems.h"
#include "world/avatar/dress/plug_effects.h"
#include "world/avatar/dress/weapon_plugs.h"
#include "world/npc/npc_avatar_factory.h"

namespace Dress {

namespace {

constexpr Vec3 kOnTheBack{0, 0.06f, -0.16f};
constexpr Vec3 kBesideTheShoulder{0.42f, 0.35f, -0.18f};

// An emblem's sign is an effect; the flat boards in its model only mark the place.
void HideEmblemBoards(Node& emblem) {
  constexpr size_t kMostVerticesOfABoard = 15;
  emblem.Each<Renderer>([](Renderer& renderer) {
    const Mesh* mesh = renderer.GetMesh();
    // A mesh of 4 vertices is hidden and one of 16 stays. Renderers without a mesh are left as
    // they are.
    if (mesh && mesh->positions.size() <= kMostVerticesOfABoard) renderer.SetEnabled(false);
  });
}

std::shared_ptr<Template> TryLoadUniqueWingPrefab(uint32_t itemId) {
  constexpr std::string_view kGroups[] = {"70", "80", "60", "90", "20", "30", "40"};
  const std::string stem = ResolveCospreFallbackStem(itemId);
  const auto exists = [](std::string_view each) { return QelUniqueWeaponPrefabs::TryLoadWing(each) != nullptr; };
  // A wing of the item's own stem or one of its variants comes first. Only stems that begin with
  // "7_" may then take another wing of that prefix; the rest give null.
  if (auto wing = QelUniqueWeaponPrefabs::TryLoadWing(FirstVariant(stem, kGroups, exists))) return wing;
  return stem.starts_with("7_") ? QelUniqueWeaponPrefabs::TryLoadWingByPrefix("7_") : nullptr;
}

std::shared_ptr<Mesh> TryLoadPlugMesh(std::string_view stem) {
  if (stem.empty()) return nullptr;
  // The packed mesh is preferred to the one inside the catalog's prefab. Null lets the caller go
  // on to its next substitute.
  if (auto mesh = QelPack::Load<Mesh>(PlugMeshPath(stem))) return mesh;
  const auto model = QelPlugCatalog::TryLoadPrefab(stem);
  const auto renderer = model ? model->Source().Get<MeshRenderer>() : nullptr;
  return renderer ? renderer->mesh : nullptr;
}

// Puts one costume item on one body.
class CostumePlug {
 public:
  // The bones and the label are only referred to, so the object must not outlive them. It is meant
  // to be used at once, as AttachCosmeticPlug does.
  CostumePlug(Node& body, const Bones& bones, uint32_t itemId, std::string_view label)
      : _body(body), _bones(bones), _itemId(itemId), _label(label) {}

  void AttachFrom(int slot) const {
    auto row = QelItemCraftTables::TryChrPart(_itemId);
    // Falls back on the row of the item's thousand: 508123 asks for 508000.
    if (!row) row = QelItemCraftTables::TryChrPart(_itemId / 1000 * 1000);
    const std::string stem = row ? row->Stem() : ResolveCosprePlugStem(_itemId);
    const int jointIndex = row ? row->JointIndex : -1;
    const Ref<Node> joint = QelChrBody::FindJoint(_body, jointIndex);
    // An index of -1 means that no joint was asked for, so only a joint that was asked for and is
    // absent gets logged.
    if (jointIndex >= 0 && !joint)
      LogInfo("[Equip] Cospre {} item={} joint={} missing — chest fallback", _label, _itemId, jointIndex);
    const auto model = QelItemGlb::TryLoad(stem);
    if (!model) return AttachFallback();

    Node& plug = Attach(*model, joint ? *joint : FindChestTransform(_body, _bones), NameFor(stem));
    // At its own joint the model sits on the joint itself. On the chest it needs the offset, or it
    // would sit inside the body.
    Place(plug, _body, joint ? Vec3(0) : kOnTheBack);
    plug.SetActive(true);
    BringToLife(plug, stem, slot);
  }

 private:
  std::string NameFor(std::string_view stem) const { return fmt::format("{}{}_{}", kCostumePrefix, _label, stem); }

  void BringToLife(Node& plug, std::string_view stem, int slot) const {
    const int collisionSkins = HideCollisionSkin(plug);
    auto& host = plug.Need<QelCosprePlugFx>();
    // IsEmblem recognises the plug by this label.
    host.Label = _label;
    // The path is there to dereference because AttachFrom has already loaded a model for this
    // stem.
    const std::string clip = plug.Need<QelCosprePlugAnim>().Begin(*QelItemGlb::TryGetPath(stem));
    if (_label == Label::Emblem) HideEmblemBoards(plug);  // only now, since the animation reveals every renderer
    const std::string effects = AttachStemFx(host, stem);
    LogInfo("[Equip] Cospre slot={} {} item={} stem='{}' joint='{}' skin={} clip='{}' fx={} hit", slot, _label, _itemId,
            stem, plug.Parent()->Name(), collisionSkins, clip, effects);
  }

  void AttachFallback() const {
    if (_bones.empty() || TryAttachChrPart()) return;
    const std::string stem = ResolveCosprePlugStem(_itemId);
    // Worth a try although AttachFrom found no model: it may have searched by the stem of a table
    // row, while this stem comes from the item id.
    if (TryAttachItemGlb(stem)) return;
    if (const auto mesh = TryLoadPlugMesh(stem)) return AttachStillMesh(mesh, stem);
    if (TryAttachUniqueWing()) return;

    const std::string fallback = ResolveCospreFallbackStem(_itemId);
    // The last resort is an ordinary part mesh under the fallback stem. If that is absent too,
    // nothing is attached and only a trace tells of it.
    const std::string part = FindExistingPartStem(fallback, 0, PartExists);
    if (const auto mesh = part.empty() ? nullptr : QelPack::Load<Mesh>(PartMeshPath(part)))
      return AttachStillMesh(mesh, part);
    Trace("[Equip] Cospre {} mesh miss item={} stem='{}' — no official r5cplug/r5chr in Resources", _label, _itemId,
          part.empty() ? fallback : part);
  }

  // A whole character, such as a pet, worn as a costume piece.
  bool TryAttachChrPart() const {
    const auto row = QelItemCraftTables::TryChrPart(_itemId);
    const std::string characterId = row ? row->Stem() : "";
    if (characterId.empty()) return false;
    // A row may name a joint that this skeleton lacks; the character then hangs from the back.
    const int joint = BoneAt(_bones, row->JointIndex) ? row->JointIndex : ResolveCospreBackJoint(_bones);
    Node* bone = BoneAt(_bones, joint);
    const auto plug =
        bone ? QelNpcAvatarFactory::Spawn(characterId, bone->WorldPos(), bone->WorldRot(), bone) : nullptr;
    if (!plug) return false;
    plug->SetName(NameFor(characterId));
    Place(*plug, _body, kOnTheBack);
    Trace("[Equip] ChrPart '{}' item={} joint={} bone='{}'", characterId, _itemId, joint, bone->Name());
    return true;
  }

  bool TryAttachItemGlb(std::string_view stem) const {
    const auto model = QelItemGlb::TryLoad(stem);
    if (!model) return false;
    const int jointIndex = QelItemGlb::WeaponJoint(model->Source());
    const Ref<Node> joint = QelChrBody::FindJoint(_body, jointIndex);
    // The model names its own joint. If the body lacks it, the plug hangs from the body's root
    // node.
    Node& parent = joint ? *joint : _body;
    Attach(*model, MakePlugHolder(parent, stem, false), NameFor(stem));
    Trace("[Equip] Glb plug '{}' → bone='{}' joint={}", stem, parent.Name(), jointIndex);
    return true;
  }

  bool TryAttachUniqueWing() const {
    const auto model = TryLoadUniqueWingPrefab(_itemId);
    const int joint = ResolveCospreBackJoint(_bones);
    Node* bone = BoneAt(_bones, joint);
    if (!model || !bone) return false;
    Node& plug = QelUniqueWeaponPrefabs::InstantiateOnSocket(*model, *bone, NameFor(model->name));
    // This is the only substitute that places a fairy beside the shoulder; the others use the
    // place on the back or the model's own joint.
    Place(plug, _body, _label == Label::Fairy ? kBesideTheShoulder : kOnTheBack);
    QelUniqueWeaponPrefabs::ApplyQelCharacterMaterials(plug);
    Trace("[Equip] Cospre UniqueData wing '{}' item={} joint={} bone='{}'", model->name, _itemId, joint, bone->Name());
    return true;
  }

  void AttachStillMesh(const std::shared_ptr<Mesh>& mesh, std::string_view stem) const {
    const auto row = QelItemCraftTables::TryChrPart(_itemId);
    const Node* asked = row ? BoneAt(_bones, row->JointIndex) : nullptr;
    // A still mesh does not follow hands or head, so a row that asks for such a bone is overruled
    // in favour of the back.
    const int joint = asked && !IsHandOrHeadBone(*asked) ? row->JointIndex : ResolveCospreBackJoint(_bones);
    Node* bone = BoneAt(_bones, joint);
    if (!bone) return LogWarning("[Equip] Cospre plug '{}' item={} back joint missing — skip", stem, _itemId);
    Node& plug = AttachMesh(mesh, LoadPlugMaterial(stem), *bone, NameFor(stem)).node();
    Place(plug, _body, kOnTheBack, ComputeHandPlugScale(_body));
    Trace("[Equip] Cospre plug '{}' item={} joint={} bone='{}'", stem, _itemId, joint, bone->Name());
  }

  Node& _body;
  const Bones& _bones;
  uint32_t _itemId;
  std::string_view _label;
};

}  // namespace

void AttachCosmeticPlug(Node& body, const Bones& bones, uint32_t itemId, int slot, std::string_view label) {
  if (itemId != 0) CostumePlug(body, bones, itemId, label).AttachFrom(slot);
}

void ClearCosprePlugs(Node& body) {
  // The prefix is the one NameFor puts first, so every plug attached here is caught, whichever
  // substitute it came from.
  DetachAll(body, [](Node& node) { return node.Name().starts_with(kCostumePrefix); });
}

bool IsEmblem(const Node& plug) {
  // Only plugs made from an item model by AttachFrom get this component here, so an emblem that
  // fell back on a still mesh answers false.
  const auto host = plug.Get<QelCosprePlugFx>();
  return host && host->Label == Label::Emblem;
}

}  // namespace Dress
