/*
 * Swaps what the renderers of a body show beneath its equipment, and can put the delivered state
 * back. A component on the body holds a snapshot of its skins and the height measured from them;
 * restoring writes the snapshot back and removes the component. Race parts, faces and hair go one
 * way: a stem is built from the avatar id, a mesh copy is loaded for it, given bind poses and
 * bounds, and swapped in with a material. Where no mesh is found for a stem, the renderer keeps
 * what it has.
 */
#include "world/avatar/dress/base_looks.h"

#include "boot/content.h"
#include "engine/gpu/texture.h"
#include "fx/item_shine.h"
#include "kit/pick.h"
#include "model/items/item_glb.h"
#include "world/avatar/body/chr_body.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/part_cache.h"
#include "world/avatar/dress/part_meshes.h"
#include "world/avatar/dress/part_stems.h"

namespace Dress {

namespace {

constexpr float kUsualHeight = 1.8f;

// On a body that has been dressed.
class DeliveredSkins : public Component {
 public:
  std::vector<SavedSkin> skins;
  // Measured once by EstimateChrHeight. It goes away with the component, so a restored body is
  // measured anew.
  std::optional<float> height;

  const SavedSkin* Of(const SkinnedRenderer& skin) const {
    const auto found = std::ranges::find_if(skins, [&](const SavedSkin& saved) { return saved.renderer == &skin; });
    return found == skins.end() ? nullptr : &*found;
  }
};

// The first call takes the snapshot of whatever the body shows at that moment, and later calls
// return the same one. It therefore has to run before a renderer is changed.
DeliveredSkins& DeliveredOf(Node& body) {
  if (const auto known = body.Get<DeliveredSkins>()) return *known;
  auto& delivered = body.Add<DeliveredSkins>();
  for (SkinnedRenderer* skin : BodySkins(body)) delivered.skins.emplace_back(*skin);
  return delivered;
}

// The first match wins, so the order of the tests matters. A plain "hand" counts just when the
// name has no "head" in it, and face and hair map to style 00.
std::string_view NativePartOf(std::string_view name) {
  const auto has = [&](std::string_view part) { return ContainsFold(name, part); };
  if (has("upper")) return "upper";
  if (has("lower")) return "lower";
  if (has("hands") || (has("hand") && !has("head"))) return "hands";
  if (ContainsAny(name, {"feet", "foots", "shoes"})) return "feet";
  if (has("face")) return "face00";
  return ContainsAny(name, {"hair", "helmat", "helmet"}) ? "hair00" : "";
}

// The copy must belong to this renderer alone, because its name, bind poses and bounds are
// overwritten here. FitBounds is given the mesh that the renderer still holds, so the swap has to
// come after it.
void ShowCopy(SkinnedRenderer& skin, std::shared_ptr<Mesh> copy, std::string_view stem, const Bindposes& poses) {
  copy->name = stem;
  ApplyBindposes(*copy, poses);
  FitBounds(*copy, skin.mesh.get());
  skin.mesh = std::move(copy);
  skin.SetEnabled(true);
}

// ---- Face and hair

FoldMap<std::shared_ptr<Material>> lookMaterials;

// One material per stem, shared by the bodies that show it: a change to it is seen on all of them.
// For a known stem the texture and the hair flag of the call are ignored.
std::shared_ptr<Material> LookMaterial(const std::string& stem, std::shared_ptr<Texture> texture, bool hair) {
  auto& material = lookMaterials[stem];
  if (material) return material;
  material = Material::Make("Qel/Character");
  material->name = stem + "_look";
  material->Set("_MainTex", std::move(texture));
  material->Set("_Cutoff", hair ? 0.3f : 0.01f);
  material->Set("_Color", kWhite);
  return material;
}

// Packed parts come first, then the item model. That one is copied before its joint weights are
// written, so the loaded model stays unchanged.
std::shared_ptr<Mesh> CopyLookMesh(std::string_view stem) {
  if (auto packed = CopyPackedPartMesh(stem)) return packed;
  const auto model = QelItemGlb::TryGetMesh(stem);
  if (!model) return nullptr;
  auto copy = model->mesh->Copy();
  QelItemGlb::ApplyJointWeights(*copy, model->assetPath);
  return copy;
}

void ApplyLookStem(Node& body, SkinnedRenderer& skin, const std::string& stem, bool hair) {
  // Texture and mesh are both fetched before the renderer is touched, so a style that lacks either
  // one changes nothing.
  auto texture = QelContent::Load<Texture>(fmt::format("{}{}.png", QelItemGlb::Folder, stem));
  auto mesh = texture ? CopyLookMesh(stem) : nullptr;
  if (!mesh) return;
  // A helmet from the packs leaves the bones in another order, in which the hair would tear.
  if (const SavedSkin* own = DeliveredOf(body).Of(skin); own && own->bones != skin.bones) own->Restore();
  // The reference avatar has other proportions than a body with a marker, which always has bind poses of its own.
  const bool ownPoses = QelChrBody::IsNode(body) && HasUsableBindposes(skin.mesh.get());
  ShowCopy(skin, std::move(mesh), stem, ownPoses ? skin.mesh->bindPoses : ResolveAvatarBindposes(skin));
  SetMainMaterial(skin, LookMaterial(stem, std::move(texture), hair));
}

}  // namespace

// ApplyNativeRaceBase and RestoreRenderersFromReference take no snapshot themselves, so this must
// run before them if their changes are to be undone.
void RememberDeliveredSkins(Node& body) { DeliveredOf(body); }

void RestoreDeliveredSkins(Node& body) {
  const auto delivered = body.Get<DeliveredSkins>();
  if (!delivered) return;
  for (const SavedSkin& skin : delivered->skins) {
    if (!skin.renderer) continue;
    QelItemShine::Clear(*skin.renderer);
    skin.Restore();
    skin.renderer->SetEnabled(skin.enabled);
  }
  // With the component gone, the next change takes a fresh snapshot.
  Destroy(*delivered);
}

// ---- Older bodies

ReferenceSkins::ReferenceSkins(std::string_view avatarId) : _reference(LoadReferenceAvatar(avatarId)) {
  // The skins are plain pointers into the template, which _reference keeps alive for as long as
  // this object lives.
  if (_reference) _skins = BodySkins(_reference->Source());
  std::ranges::reverse(_skins);  // of two with one name the later counts
}

// True means that a namesake was found, even if it had no mesh or materials to give; what it lacks
// stays as it was on the renderer.
bool ReferenceSkins::CopyTo(SkinnedRenderer& skin) const {
  const std::string& name = skin.node().Name();
  const auto same = FirstOf(_skins, [&](const SkinnedRenderer* each) { return EqualFold(each->node().Name(), name); });
  if (name.empty() || !same) return false;
  if ((*same)->mesh) skin.mesh = (*same)->mesh;
  if (!(*same)->shared.empty()) skin.shared = (*same)->shared;
  return true;
}

// A body with a marker is no copy of the reference, whose meshes are bound to another skeleton.
void RestoreRenderersFromReference(Node& body, std::string_view avatarId) {
  if (QelChrBody::IsNode(body)) return;
  const ReferenceSkins reference(avatarId);
  for (SkinnedRenderer* skin : BodySkins(body))
    if (reference.CopyTo(*skin)) skin->SetEnabled(true);
}

// Tries the suffixes in this order and takes the first id whose reference avatar loads: a renderer
// named "upc_el_rm_face" leads to "el_rm_wa", then "el_rm_rog", and so on.
std::string GuessAvatarId(Node& body) {
  for (const SkinnedRenderer* skin : BodySkins(body)) {
    const auto groups = Split(skin->node().Name(), "_");
    if (groups.size() < 3 || !EqualFold(groups[0], "upc")) continue;
    for (std::string_view suffix : {"wa", "rog", "pri", "ma", "wiz"})
      if (std::string id = fmt::format("{}_{}_{}", groups[1], groups[2], suffix); LoadReferenceAvatar(id)) return id;
  }
  return "";
}

// For "ka_pu_wa" and a renderer with "upper" in its name this is "upc_ka_pu_upper", provided that
// such a part exists. Avatars of other races get an empty stem.
std::string NativeBaseStem(std::string_view avatarId, std::string_view rendererName) {
  const std::string_view part = BeginsFold(avatarId, "ka_pu") ? NativePartOf(rendererName) : "";
  const std::string stem = fmt::format("upc_ka_pu_{}", part);
  return !part.empty() && PartExists(stem) ? stem : "";
}

void ApplyNativeRaceBase(Node& body, std::string_view avatarId) {
  if (QelChrBody::IsNode(body)) return;
  for (SkinnedRenderer* skin : BodySkins(body)) {
    const std::string stem = NativeBaseStem(avatarId, skin->node().Name());
    auto mesh = stem.empty() ? nullptr : CopyPackedPartMesh(stem);
    if (!mesh) continue;
    ShowCopy(*skin, std::move(mesh), stem, ResolveAvatarBindposes(*skin));
    SetMainMaterial(*skin, LoadPartMaterial(stem));
  }
}

// ---- Face and hair

std::string_view FaceHairPrefix(std::string_view avatarId) {
  const std::string_view joints = QelChrBody::JointStemForAvatar(avatarId);
  if (EqualFold(joints, "upc_ka_rf")) return "upc_ka_pu";
  return EqualFold(joints, "upc_ka_rf_wiz") ? "upc_ka_pu_wiz" : joints;
}

void ApplyFaceHair(Node& body, std::string_view avatarId, int face, int hair) {
  if (avatarId.empty()) return;
  // Styles have at least two digits and negative ones count as 0, so 3 gives "face03" and -1 gives
  // "face00".
  const auto stemOf = [prefix = FaceHairPrefix(avatarId)](std::string_view look, int style) {
    return fmt::format("{}_{}{:02}", prefix, look, std::max(style, 0));
  };
  for (SkinnedRenderer* skin : BodySkins(body)) {
    // The mesh name counts too. ShowCopy names the mesh after its stem, such as
    // "upc_el_rm_hair12", so a renderer with an unhelpful name is still recognised at the next
    // change of style.
    const auto shows = [&](std::string_view look) {
      return ContainsFold(skin->node().Name(), look) || (skin->mesh && ContainsFold(skin->mesh->name, look));
    };
    if (shows("hair"))
      ApplyLookStem(body, *skin, stemOf("hair", hair), true);
    else if (shows("face"))
      ApplyLookStem(body, *skin, stemOf("face", face), false);
  }
}

void ForgetLookMaterials() { lookMaterials.clear(); }

// ---- Size

float EstimateChrHeight(Node& body) {
  constexpr float kLeastBelievable = 0.5f;
  constexpr float kShortest = 1.2f;
  constexpr float kTallest = 3.5f;
  // Asking for the height takes the snapshot too, if there is none yet.
  std::optional<float>& height = DeliveredOf(body).height;
  if (height) return *height;
  float top = 0;
  for (const SkinnedRenderer* skin : BodySkins(body))
    if (skin->mesh) top = std::max(top, skin->mesh->bounds.max.y);
  // A top of 0.5 or less is taken for no measurement and gives the usual 1.8; above that the value
  // is clamped, so 0.9 becomes 1.2 and 4 becomes 3.5.
  height = top > kLeastBelievable ? std::clamp(top, kShortest, kTallest) : kUsualHeight;
  return *height;
}

// A body 2.7 high gives 1.5. The clamp above keeps the result between about 0.67 and 1.94.
float ComputeHandPlugScale(Node& body) { return EstimateChrHeight(body) / kUsualHeight; }

}  // namespace Dress
