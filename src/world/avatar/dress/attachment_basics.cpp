/*
 * Puts models on a body, recognises them later and takes them off again. The node's name is the
 * only record of what was put on, so a name given to Attach or AttachMesh must begin with one of
 * the prefixes or be that of a weapon socket. BodySkins relies on this to leave worn things out,
 * and DetachAll gathers its matches before it destroys them.
 */
#include "world/avatar/dress/attachment_basics.h"

#include "engine/base/text.h"
#include "fx/fx_weapon_glow.h"

namespace Dress {

namespace {

// The server may name any number of unknown items.
constexpr size_t kMaxRememberedWarnings = 16'384;
std::unordered_set<uint64_t> missWarned;

void CollectBodySkins(Node& node, std::vector<SkinnedRenderer*>& skins) {
  if (const auto skin = node.Get<SkinnedRenderer>()) skins.push_back(skin.get());
  // A foreign child is skipped with all below it, so skins inside a worn item don't pass for the
  // body's.
  for (Node* child : node.Children())
    if (!IsForeign(*child)) CollectBodySkins(*child, skins);
}

void CollectMatches(Node& node, const std::function<bool(Node&)>& matches, std::vector<Ref<Node>>& found) {
  for (Node* child : node.Children()) {
    // The walk stops at a match, since what is below it goes with it.
    if (matches(*child))
      found.push_back(child);
    else
      CollectMatches(*child, matches, found);
  }
}

}  // namespace

void WarnMissOnce(uint32_t itemId, uint8_t race, int code, std::string_view message) {
  if (missWarned.size() >= kMaxRememberedWarnings) ForgetWarnings();
  // The code has the lowest 8 bits, the race the next 8 and the item those above: item 5, race 1
  // and code 250 give 328186. Codes must stay below 256, or two of them would share a key.
  const uint64_t key = uint64_t(itemId) << 16 | uint64_t(race) << 8 | uint8_t(code);
  if (missWarned.insert(key).second || QelMobilePerf::VerboseLog) LogWarning(message);
}

void ForgetWarnings() { missWarned.clear(); }

// ---- What belongs to the body, and what was put on it

bool IsRuntimeWeaponSocket(std::string_view name) {
  constexpr std::string_view kSockets[] = {"Weapon_RH",      "Weapon_RH_Dagger", "Weapon_RH_Crossbow",
                                           "Weapon_RH_Mage", "Weapon_LH",        "Shield"};
  return std::ranges::find(kSockets, name) != std::end(kSockets);
}

bool IsRuntimeAttachment(const Node& node) {
  const std::string_view name = node.Name();
  return name.starts_with(kPlugPrefix) || name.starts_with(kAddonPrefix) || name.starts_with(kPartPrefix) ||
         name.starts_with(kCapePrefix) || IsRuntimeWeaponSocket(name);
}

bool IsForeign(const Node& node) { return IsRuntimeAttachment(node) || node.Name() == "Polymorph"; }

std::vector<SkinnedRenderer*> BodySkins(Node& body) {
  std::vector<SkinnedRenderer*> skins;
  CollectBodySkins(body, skins);
  return skins;
}

// ---- Putting on

Node& Attach(const Template& model, Node& parent, std::string_view name) {
  Node& copy = model.Make(&parent);
  copy.SetName(name);
  KeepWhole(copy);
  return copy;
}

MeshRenderer& AttachMesh(std::shared_ptr<Mesh> mesh, std::shared_ptr<Material> material, Node& parent,
                         std::string_view name) {
  auto& renderer = Node::Create(name, &parent).Add<MeshRenderer>();
  renderer.mesh = std::move(mesh);
  renderer.givesWay = false;
  if (material) renderer.shared = {std::move(material)};
  return renderer;
}

void Place(Node& attachment, const Node& body, Vec3 offset, float size) {
  // With a body scale of 2 and a bone scale of 0.02 the unit is 100. An offset of 0.06 becomes 6
  // on the bone, which is 0.12 in the world and so 0.06 of the body's units.
  const Vec3 unit = CounterParentScale(body, *attachment.Parent(), Vec3(1));
  attachment.SetPos(offset * unit);
  attachment.SetRot(Quat(1, 0, 0, 0));
  attachment.SetScale(size * unit);
}

Vec3 CounterParentScale(const Node& body, const Node& parent, Vec3 wanted) {
  constexpr float kSmallestScale = 0.00001f;
  // The lower limit keeps a bone scaled to zero from causing a division by zero.
  return wanted * body.WorldScale() / glm::max(parent.WorldScale(), Vec3(kSmallestScale));
}

void EnableRenderers(Node& root) {
  root.Each<Renderer>([](Renderer& renderer) { renderer.SetEnabled(true); });
}

void SetShown(Renderer& renderer, bool shown) {
  renderer.SetEnabled(shown);
  // EnableRenderers sets only the enabled state, so this second flag is what outlasts it.
  renderer.forcedOff = !shown;
}

bool IsCollisionSkin(const Renderer& renderer) { return ContainsFold(renderer.node().Name(), "collision_skin"); }

int HideCollisionSkin(Node& root) {
  int hidden = 0;
  root.Each<Renderer>([&](Renderer& renderer) {
    if (!IsCollisionSkin(renderer)) return;
    SetShown(renderer, false);
    ++hidden;
  });
  return hidden;
}

// ---- Taking off

void DestroyDetached(Node& attachment) {
  // The glows must let go of their effects while their nodes still exist.
  attachment.Each<QelFxWeaponGlow>([](QelFxWeaponGlow& glow) { glow.ReleaseFx(); });
  Destroy(attachment);
}

void DetachAll(Node& body, const std::function<bool(Node&)>& matches) {
  // Destroying during the walk could change the child lists being read. The references are tested
  // again below, as a node may be gone before its turn.
  std::vector<Ref<Node>> found;
  CollectMatches(body, matches, found);
  for (const Ref<Node>& node : found)
    if (node) DestroyDetached(*node);
}

}  // namespace Dress
