/*
 * Empties a body's hands and hangs the models of two item ids there. ApplyWeaponPlugs detaches old
 * weapons, looks up the bones and runs one WeaponPlug per hand, which makes a holder under the
 * hand joint and tries four model sources until one loads. The resulting nodes, either of which
 * may be null, then go to the glow. The QelHandPlug and the names given here are what the next
 * call's detaching goes by, so both halves must change together.
 */
#include "world/avatar/dress/weapon_plugs.h"

#include "boot/pack.h"
#include "fx/item_shine.h"
#include "fx/unique_weapons.h"
#include "fx/weapon_glow_applier.h"
#include "kit/pick.h"
#include "model/items/item_database.h"
#include "model/items/item_glb.h"
#include "model/items/plug_catalog.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/body/chr_body_mark.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/part_meshes.h"
#include "world/avatar/dress/part_stems.h"

namespace Dress {

namespace {

constexpr uint8_t kShieldClass = 60;
constexpr float kDefaultPlugScale = 1.25f;

// ---- Taking off

bool HoldsCostume(const Node& holder) {
  // Looks at direct children only; a costume deeper down doesn't count.
  return std::ranges::any_of(holder.Children(),
                             [](const Node* held) { return held->Name().starts_with(kCostumePrefix); });
}

bool IsWeaponPlug(Node& node) {
  // The component settles it and the name is no longer asked: a hand holder stays on the body as
  // long as it holds a costume.
  if (node.Get<QelHandPlug>()) return !HoldsCostume(node);
  const std::string_view name = node.Name();
  return IsRuntimeWeaponSocket(name) || BeginsFold(name, "Plug_RH") || BeginsFold(name, "Plug_LH");
}

// What a body of the character screens carries as delivered. Parts of costumes may have such names too.
bool IsStockWeapon(const Node& node, const Node& body) {
  const std::string_view name = node.Name();
  const auto namedLikeOne = [&] {
    return ContainsAny(name, {"_bow", "quiver", "_sword", "_mace", "_staff", "_wand", "_axe"}) ||
           EqualFold(node.Parent()->Name(), "Plugs");
  };
  // The prefix alone is enough. Any other name must belong to a node with a mesh and also contain
  // a weapon word or hang under "Plugs".
  if (!BeginsFold(name, "wea_") && !(node.Get<MeshRenderer>() && namedLikeOne())) return false;
  // The walk starts at the node itself and leaves the body out. It has no check for a missing
  // parent, so the node must lie below the body.
  for (const Node* above = &node; above != &body; above = above->Parent())
    if (IsForeign(*above)) return false;
  return true;
}

// ---- Putting on

std::string Text(Vec3 v, int decimals = 2) {
  return fmt::format("({1:.{0}f}, {2:.{0}f}, {3:.{0}f})", decimals, v.x, v.y, v.z);
}

void ApplyPlugPose(Node& plug) {
  plug.SetPos(Vec3(0));
  plug.SetRot(Quat(1, 0, 0, 0));
  plug.SetScale(Vec3(kDefaultPlugScale));
}

bool IsUnposed(const Node& plug) {
  // The square of 0.0001, compared with a squared length so that no root is needed.
  constexpr float kSquaredOffset = 1e-8f;
  constexpr float kDegrees = 0.5f;
  // A quaternion and its negative are the same turn, hence abs. Rounding can lift w just above 1,
  // where acos gives NaN, hence min. A w of 0.99999 comes to about 0.51 degrees and already counts
  // as posed.
  const float turn = glm::degrees(2 * std::acos(std::min(std::abs(plug.Rot().w), 1.f)));
  return glm::dot(plug.Pos(), plug.Pos()) < kSquaredOffset && turn < kDegrees;
}

// Puts one item into one hand.
class WeaponPlug {
 public:
  // Members are initialised in the order of their declaration, so _stem must stay declared before
  // _name, which is built from it. Item 0 gets class 0 without a look into the database.
  WeaponPlug(Node& body, uint32_t itemId, bool rightHand)
      : _body(body),
        _itemId(itemId),
        _rightHand(rightHand),
        _itemClass(itemId ? QelItemDatabase::ClassOf(itemId) : 0),
        _stem(ResolvePlugStem(itemId)),
        _name(fmt::format("Plug_{}_{}", HandName(rightHand), _stem)) {}

  // The model's node, or none when the item has no model.
  Node* AttachTo(const Bones& bones) {
    // Leaves before a holder exists, so there is nothing to clean up.
    if (_stem.empty()) return nullptr;
    Node& holder = MakePlugHolder(HandOf(bones), _stem, _rightHand);
    if (const auto model = QelItemGlb::TryLoad(_stem)) return &AttachItemModel(*model, holder);
    if (const auto model = QelUniqueWeaponPrefabs::TryLoad(_stem)) return &AttachUnique(*model, holder);
    if (const auto model = QelPlugCatalog::TryLoadPrefab(_stem)) return &AttachCatalogTemplate(*model, holder);
    if (const auto mesh = QelPack::Load<Mesh>(PlugMeshPath(_stem))) return &AttachPlainMesh(mesh, holder);
    LogWarning("[Equip] Missing plug mesh {}", PlugMeshPath(_stem));
    // The holder was made before it was known whether any source has the model; without this an
    // empty one would stay on the hand.
    Destroy(holder);
    return nullptr;
  }

 private:
  Node& HandOf(const Bones& bones) const {
    // The class matters in the left hand only; a shield in the right hand is placed like any
    // weapon.
    const bool shield = !_rightHand && _itemClass == kShieldClass;
    // The joints named by the mark come first. If there is no mark or its joint isn't found, the
    // bone table follows, then bone 0, then the body itself, so there is always a node to hang the
    // holder on.
    if (const auto mark = _body.Get<QelChrBodyMark>()) {
      const int left = shield ? mark->LeftHand2 : mark->LeftHand;
      if (const auto joint = QelChrBody::FindJoint(_body, _rightHand ? mark->RightHand : left)) return *joint;
    }
    Node* bone = BoneAt(bones, ResolveLooksHandJoint(bones, _rightHand, shield));
    if (!bone) bone = BoneAt(bones, 0);
    return bone ? *bone : _body;
  }

  // The model may ask for another joint, but the poses of the character hall need the weapon in the right hand.
  Node& AttachItemModel(const Template& model, Node& holder) const {
    const int joint = QelItemGlb::WeaponJoint(model.Source());
    const auto mark = _body.Get<QelChrBodyMark>();
    const bool staysInHand = mark && mark->SelectScene && _rightHand;
    // Moves the whole holder, not just the model. If the joint isn't found, it stays at the hand
    // chosen by HandOf.
    if (const auto asked = staysInHand ? nullptr : QelChrBody::FindJoint(_body, joint)) holder.SetParent(asked.get());
    Node& plug = Attach(model, holder, _name);
    plug.Each<Renderer>([&](Renderer& renderer) {
      renderer.SetEnabled(true);
      QelItemShine::Apply(renderer, _itemId);
    });
    Trace("[Equip] Glb plug {} joint={} hand={}", Describe(holder), joint, HandName(_rightHand));
    return plug;
  }

  Node& AttachUnique(const Template& model, Node& holder) const {
    Node& plug = QelUniqueWeaponPrefabs::InstantiateOnSocket(model, holder, _name);
    // Replaces the position and turn from the instantiation but calculates with the scale it
    // finds, so a later change of scale would shift the mesh off the holder's origin.
    AlignUniqueToR5cPlug(plug);
    const bool elementFx = QelUniqueWeaponPrefabs::ApplyElementFx(plug);
    QelUniqueWeaponPrefabs::PrepareAllIn1Fx(plug);
    QelUniqueWeaponPrefabs::ApplyWeaponShine(plug, _stem, _itemId);
    if (QelMobilePerf::VerboseLog)
      LogInfo("[Equip] Unique plug {} plugRot={} scale={} uniqueFx={}", DescribePose(plug), Text(ToEuler(plug.Rot())),
              Text(plug.Scale()), Truth(elementFx));
    return plug;
  }

  Node& AttachCatalogTemplate(const Template& model, Node& holder) const {
    Node& plug = Attach(model, holder, _name);
    // A template with a pose of its own keeps it. An unposed one gets the default, which also
    // overwrites its scale with 1.25.
    if (IsUnposed(plug)) ApplyPlugPose(plug);
    if (const auto renderer = plug.Get<MeshRenderer>()) QelItemShine::Apply(*renderer, _itemId);
    Trace("[Equip] Plug prefab {} hand={}", Describe(holder), HandName(_rightHand));
    return plug;
  }

  Node& AttachPlainMesh(const std::shared_ptr<Mesh>& mesh, Node& holder) const {
    MeshRenderer& renderer = AttachMesh(mesh, LoadPlugMaterial(_stem), holder, _name);
    Node& plug = renderer.node();
    ApplyPlugPose(plug);
    QelItemShine::Apply(renderer, _itemId);
    if (QelMobilePerf::VerboseLog)
      LogInfo("[Equip] Plug {} plugScale={} meshY={:.3f}", DescribePose(plug), Text(plug.Scale()),
              mesh->bounds.Size().y);
    return plug;
  }

  std::string Describe(const Node& holder) const {
    // Reads the bone from the holder's present parent, so a holder moved by AttachItemModel is
    // logged with its new joint.
    return fmt::format("'{}' item={} class={} → bone='{}'", _stem, _itemId, _itemClass, holder.Parent()->Name());
  }

  std::string DescribePose(const Node& plug) const {
    const Node& holder = *plug.Parent();
    return fmt::format("{} hand={} rot={} plugPos={}", Describe(holder), HandName(_rightHand),
                       Text(ToEuler(holder.Rot())), Text(plug.Pos(), 4));
  }

  Node& _body;
  uint32_t _itemId;
  bool _rightHand;
  uint8_t _itemClass;
  std::string _stem;
  std::string _name;
};

}  // namespace

void ApplyWeaponPlugs(Node& body, std::string_view avatarId, uint32_t rhItemId, uint32_t lhItemId, bool weaponGlow) {
  // Must come before the attaching, since the new plugs would pass the same test. It also precedes
  // the search for bones, so a body without any still loses its old weapons.
  DetachAll(body, [&](Node& node) { return IsWeaponPlug(node) || IsStockWeapon(node, body); });
  Bones bones = ResolveGameplayBones(body, avatarId);
  if (bones.empty()) bones = ResolveBonesOrdered(body, avatarId);
  if (bones.empty()) return LogWarning("[Equip] No skeleton bones — cannot attach plugs");
  Node* right = WeaponPlug(body, rhItemId, true).AttachTo(bones);
  Node* left = WeaponPlug(body, lhItemId, false).AttachTo(bones);
  if (weaponGlow) QelWeaponGlowApplier::Apply(body, rhItemId, lhItemId, right, left);
}

Node& MakePlugHolder(Node& parent, std::string_view stem, bool rightHand) {
  Node& holder = Node::Create(fmt::format("{}{}", kPlugPrefix, stem), &parent);
  holder.Add<QelHandPlug>().Right = rightHand;
  return holder;
}

void AlignUniqueToR5cPlug(Node& unique) {
  Vec3 offset(0);
  Quat turn(1, 0, 0, 0);
  const auto weapon = QelUniqueWeaponPrefabs::FindWeaponMesh(unique);
  // Gathers where the mesh lies and how it is turned within the unique's own space, so the
  // unique's pose is left out. If there is no mesh, or it sits on the unique itself, the loop
  // doesn't run and the pose becomes zero.
  for (const Node* node = weapon ? &weapon->node() : &unique; node != &unique; node = node->Parent()) {
    offset = node->Pos() + node->Rot() * (node->Scale() * offset);
    turn = node->Rot() * turn;
  }
  // Comes before the position, which is calculated from the new turn. With no turn, a mesh offset
  // of (0, 0, 2) and a scale of 1.5, the position becomes (0, 0, -3), and the mesh's origin lands
  // on zero.
  unique.SetRot(glm::inverse(turn));
  unique.SetPos(-(unique.Rot() * (offset * unique.Scale())));
}

}  // namespace Dress
