/*
 * Makes NPC bodies and fits them out: a look by id, a catalog avatar or a plain capsule, then
 * colliders, a nameplate and a listener for clip sounds. TryLook and TryAvatar can come back null,
 * so a caller tries them in turn and ends with Capsule, which returns a reference. The fitting
 * steps walk the node tree and therefore need a finished body. The sound sink works on its own
 * afterwards, turning the animator's clip events into sounds at the unit's position.
 */
#include "world/npc/npc_visual.h"

#include "engine/physics/collider.h"
#include "engine/render/renderer.h"
#include "fx/audio_mgr.h"
#include "fx/fx_weapon_glow.h"
#include "fx/weapon_glow_applier.h"
#include "kit/pick.h"
#include "model/units/targetable.h"
#include "model/zones/physics_layers.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/nameplates/nameplate.h"
#include "world/npc/npc_avatar_factory.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_looks.h"
#include "world/npc/npc_unit.h"
#include "world/units/click_volume.h"

namespace {

bool IsWeaponNode(std::string_view name) {
  for (std::string_view start : {"Plug_RH", "Plug_LH", "Weapon_RH", "Weapon_LH"})
    if (BeginsFold(name, start)) return true;
  return false;
}

bool IsHandBone(std::string_view name) {
  return EqualFold(name, "UPC_12") || EqualFold(name, "UPC_7") || ContainsAny(name, {"R Hand", "L Hand"});
}

// The walk goes on below children that it has just switched off, so nested weapon nodes are
// inactive in their own right and stay hidden if a parent is shown again.
void HideWhatIsHeld(Node& node) {
  const bool hand = IsHandBone(node.Name());
  for (Node* child : node.Children()) {
    if (IsWeaponNode(child->Name()) || (hand && child->Below<Renderer>())) child->SetActive(false);
    HideWhatIsHeld(*child);
  }
}

}  // namespace

void NpcVisual::Placement::Put(Node& npc) const {
  npc.SetWorldPos(position);
  npc.SetWorldRot(rotation);
}

Ref<Node> NpcVisual::TryLook(int32_t lookId, const Placement& at) {
  return QelNpcLookFactory::TrySpawn(lookId, at.position, at.rotation, at.parent);
}

// The catalog is asked first, so an unknown id gives null and never reaches the factory.
Ref<Node> NpcVisual::TryAvatar(std::string_view chrId, const Placement& at) {
  if (!QelNpcCatalog::FindById(chrId)) return nullptr;
  return QelNpcAvatarFactory::Spawn(chrId, at.position, at.rotation, at.parent);
}

Node& NpcVisual::Capsule(const Placement& at) {
  // Made on the first call and shared by every capsule, so a change to it shows on all of them.
  static const auto plain = Material::Make("Qel/MobileDiffuse");
  Node& npc = Node::Create("Capsule", at.parent);
  at.Put(npc);
  auto& shape = npc.Add<MeshRenderer>();
  shape.mesh = Mesh::Capsule();
  shape.shared = {plain};
  return npc;
}

void NpcVisual::EnsureTargetCollider(Node& npc) {
  QelNpcCollisionSkin::Apply(npc);
  npc.SetLayerBelow(QelPhysicsLayers::Npc);
  QelClickVolume::Ensure(npc);
}

void NpcVisual::ShowName(QelTargetable& npc) {
  QelNameplate::Ensure(npc.node()).SetNpc(npc.DisplayName, npc.ServerIsTarget(), npc.Nation);
}

// The order of the states is the order of preference: an animator with both "Walk" and "2_run"
// gets whichever is listed first.
std::string_view NpcVisual::FirstState(Ref<Animator> animator, std::span<const std::string_view> states) {
  return FirstOf(states, [&](std::string_view state) { return QelChrClipBinder::Has(animator, state); }).value_or("");
}

void QelNpcCollisionSkin::Apply(Node& root) {
  root.Each<Renderer>([](Renderer& skin) {
    Node& node = skin.node();
    if (!ContainsFold(node.Name(), SkinName)) return;
    skin.SetEnabled(false);
    skin.forcedOff = true;
    // If a node has both kinds of renderer, the skinned mesh wins. Without a mesh the renderer is
    // still hidden, but no collider is made.
    std::shared_ptr<Mesh> mesh;
    if (const auto rigid = node.Get<MeshRenderer>()) mesh = rigid->mesh;
    if (const auto skinned = node.Get<SkinnedRenderer>()) mesh = skinned->mesh;
    if (!mesh) return;
    auto& collider = node.Need<MeshCollider>();
    collider.mesh = mesh;
    collider.Reshaped();
  });
}

void QelNpcTableWeapons::HideWeaponVisuals(Node& root) {
  QelWeaponGlowApplier::Clear(root);
  root.Each<QelFxWeaponGlow>([](QelFxWeaponGlow& glow) {
    // The effect is released while the glow still exists, before its node is destroyed.
    glow.ReleaseFx();
    Destroy(glow.node());
  });
  HideWhatIsHeld(root);
}

// Enabled looks for the animator on its own node only, so the sink has to sit there. On a body
// without an animator it lands on the root and subscribes to nothing.
void QelNpcAnimEventSink::Ensure(Node& root) {
  const auto animator = root.Below<Animator>();
  (animator ? animator->node() : root).Need<QelNpcAnimEventSink>();
}

void QelNpcAnimEventSink::Enabled() {
  const auto animator = node().Get<Animator>();
  if (!animator) return;
  animator->clipEvent.Set(*this, [this](const ClipEvent& event) {
    // The index in this list is the slot: "OnSound_1" calls OnSoundCue(1). Other event names are
    // ignored.
    static constexpr std::array<std::string_view, 3> kCues = {"OnSound_0", "OnSound_1", "OnSound_2"};
    if (const auto cue = std::ranges::find(kCues, event.name); cue != kCues.end()) OnSoundCue(int(cue - kCues.begin()));
  });
}

void QelNpcAnimEventSink::OnSoundCue(int slot) {
  // Looked up at the first cue, because the NPC world adds the sink to a new body before the unit.
  if (!_unit) _unit = node().Above<QelNpcUnit>();
  if (!_unit || _unit->IsDead) return;
  if (const int32_t sound = _unit->ResolveSoundForAnimCue(slot); sound > 0)
    QelAudioMgr::Play(sound, _unit->node().WorldPos());
}
