/*
 * Joins an animation rig to loose part meshes that share its bones, and starts an idle clip on the
 * result. Spawn asks QelNpcCatalog for the animation set and the part stems, then takes one of two
 * ways: a still figure when the set does not exist, or a rig that Animate fills with skinned
 * parts. The order of the bone list ties everything together, because mesh weights and bind poses
 * refer to bones by index. For this reason a bone that can't be found keeps an empty place in the
 * list. Bind poses come from the set's skeleton file, or else from where the rig's bones stand at
 * that moment.
 */
#include "world/npc/npc_avatar_factory.h"

#include "boot/mobile_perf.h"
#include "boot/pack.h"
#include "engine/assets/template.h"
#include "engine/base/json.h"
#include "engine/base/log.h"
#include "engine/gpu/texture.h"
#include "engine/render/renderer.h"
#include "kit/walk.h"
#include "world/avatar/body/chr_anim_load.h"
#include "world/avatar/body/chr_clip_binder.h"
#include "world/npc/npc_catalog.h"
#include "world/npc/npc_visual.h"

namespace {

using Bones = std::vector<Ref<Node>>;
using Stems = std::vector<std::string>;

// One bone of a skeleton file. The parent is an index into the same list, and a bone that names
// none gets 0, the first bone.
struct BoneJson {
  std::string name;
  int32_t parent = 0;
  std::vector<float> bindPos, bindRot, bindScale;

  static void Fields(FieldList& f) {
    f("name", &BoneJson::name)("parent", &BoneJson::parent);
    f("bindPos", &BoneJson::bindPos)("bindRot", &BoneJson::bindRot)("bindScale", &BoneJson::bindScale);
  }

  // A point is scaled first, then turned, then moved. The file stores a rotation as x, y, z, w
  // while Quat takes w first, hence the index 3 in front. An array that is too short leaves its
  // step out.
  Mat4 Local() const {
    Mat4 local(1);
    if (bindPos.size() >= 3) local = glm::translate(local, Vec3(bindPos[0], bindPos[1], bindPos[2]));
    if (bindRot.size() >= 4) local *= glm::mat4_cast(Quat(bindRot[3], bindRot[0], bindRot[1], bindRot[2]));
    if (bindScale.size() >= 3) local = glm::scale(local, Vec3(bindScale[0], bindScale[1], bindScale[2]));
    return local;
  }
};

struct SkeletonJson {
  std::vector<BoneJson> bones;
  static void Fields(FieldList& f) { f("bones", &SkeletonJson::bones); }
};

// None without the file.
std::optional<SkeletonJson> ReadSkeleton(std::string_view animSet) {
  const auto file = QelPack::Load<TextAsset>(fmt::format("Chr/Anims/{}/skeleton", animSet));
  if (!file) return std::nullopt;
  // When the text yields no skeleton, an empty one is returned, so that nullopt keeps meaning that
  // there is no file.
  return Json::Read<SkeletonJson>(file->text).value_or(SkeletonJson());
}

// A chain of parents that leads back into itself ends where it would repeat.
Mat4 RestPose(const std::vector<BoneJson>& bones, size_t index) {
  Mat4 world(1);
  std::vector<bool> passed(bones.size());
  // Climbs from the bone to its root and puts each parent's matrix on the left: bone 2 under 1
  // under 0 gives L0 * L1 * L2. A parent of -1 turns into a huge size_t and so ends the climb.
  for (; index < bones.size() && !passed[index]; index = size_t(bones[index].parent)) {
    passed[index] = true;
    world = bones[index].Local() * world;
  }
  return world;
}

std::shared_ptr<Mesh> PartMesh(std::string_view stem) {
  return stem.empty() ? nullptr : QelPack::Load<Mesh>(fmt::format("Chr/Parts/{}/mesh", stem));
}

// Tries the id with each known suffix, such as "mob_wolf_upper", and keeps the stems that have a
// mesh. The result follows the order of the suffixes.
Stems GuessParts(std::string_view characterId) {
  Stems stems;
  for (const char* suffix : {"upper", "lower", "headwing", "head", "face", "hands", "hand", "feets", "feet", "foots",
                             "helmat", "helmet", "hair", "body", "tail", "weapon", "arms", "leg", "cloack"})
    if (std::string stem = fmt::format("{}_{}", characterId, suffix); PartMesh(stem)) stems.push_back(stem);
  return stems;
}

// A material without a texture gets the first one that lies beside it.
std::shared_ptr<Material> PartMaterial(const std::string& stem) {
  static TextMap<std::shared_ptr<Material>> textured;
  const auto material = QelPack::Load<Material>(fmt::format("Chr/Parts/{0}/{0}", stem));
  if (!material || material->GetTexture("_MainTex")) return material;
  // One finished copy per stem is kept, so that figures with the same part share a material
  // instead of copying it for each spawn.
  if (const auto made = textured.find(stem); made != textured.end()) return made->second;
  const auto textures = QelPack::LoadAll<Texture>(fmt::format("Chr/Parts/{}/textures", stem));
  if (textures.empty()) return material;
  // The texture is set on a copy, which leaves the material from the pack as it was loaded.
  const auto copy = material->Copy();
  copy->name = material->name + "_runtime";
  copy->Set("_MainTex", textures.front());
  return textured[stem] = copy;
}

// Finds the bones in the order in which the mesh weights count them. A rig that already has a
// bound skin knows that order best; next comes the skeleton file, and without one the order of the
// nodes below "Bones".
Bones ResolveBones(Node& root, std::string_view animSet) {
  if (const auto skin = root.Below<SkinnedRenderer>(); skin && !skin->bones.empty()) return skin->bones;
  const auto top = root.Child("Bones");
  if (!top) return {};
  Bones bones;
  const auto skeleton = ReadSkeleton(animSet);
  if (!skeleton) {
    EachBelow(*top, [&](Node& node) { bones.push_back(node); });
    return bones;
  }
  for (const BoneJson& bone : skeleton->bones) {
    const Ref<Node> named = bone.name.empty() ? nullptr : top->Find(bone.name, Case::Ignore);
    // The size of the list is also the index of the current bone, since each round adds one entry,
    // found or not. The fourth bone, if its name is not found, is therefore looked up as "Bone_3".
    bones.push_back(named ? named : top->Find(fmt::format("Bone_{}", bones.size()), Case::Ignore));
  }
  return bones;
}

// Relative to the avatar, like the meshes that they bind, wherever it stands.
std::vector<Mat4> BindPosesOf(const Bones& bones, const Node& root) {
  std::vector<Mat4> poses;
  // An empty bone gets the identity, so that later poses keep their index.
  for (const auto& bone : bones) poses.push_back(bone ? glm::inverse(bone->World()) * root.World() : Mat4(1));
  return poses;
}

// Fewer than two poses that differ from the identity count as no usable binding: a mesh with 40
// poses, 39 of them identity, gets new ones.
bool NeedsRepair(const Mesh& mesh) {
  return std::ranges::count_if(mesh.bindPoses, [](const Mat4& pose) { return pose != Mat4(1); }) < 2;
}

// Makes sure that each bone index used by a weight has a pose. If the highest index is 57, at
// least 58 poses are needed, and missing ones become the identity. The poses come by value, so the
// caller can use its list again for the next part.
void Repair(Mesh& mesh, std::vector<Mat4> poses) {
  size_t needed = 1;
  for (const SkinWeight& weight : mesh.weights) needed = std::max<size_t>(needed, std::ranges::max(weight.bone) + 1);
  if (poses.size() < needed) poses.resize(needed, Mat4(1));
  mesh.bindPoses = std::move(poses);
}

void AttachSkinnedParts(Node& root, std::string_view animSet, const Stems& stems) {
  const Bones bones = ResolveBones(root, animSet);
  if (stems.empty()) return;
  const auto firstBone = std::ranges::find_if(bones, [](const Ref<Node>& bone) { return bool(bone); });
  std::vector<Mat4> poses = QelNpcAvatarFactory::GetSkeletonBindposes(animSet);
  // This fallback reads the bones where they stand now, so it has to run before a clip moves them.
  // Animate keeps to that by playing the idle clip last.
  if (poses.empty()) poses = BindPosesOf(bones, root);

  for (const std::string& stem : stems) {
    const auto mesh = PartMesh(stem);
    if (!mesh) continue;
    auto& skin = Node::Create(stem, &root).Add<SkinnedRenderer>();
    // Repair writes to the mesh, so each part works on its own copy.
    skin.mesh = mesh->Copy();
    if (!poses.empty() && NeedsRepair(*mesh)) Repair(*skin.mesh, poses);
    if (const auto material = PartMaterial(stem)) skin.shared = {material};
    if (bones.empty()) continue;
    skin.bones = bones;
    // Brings the bones to the same count as the bind poses. With 60 bones and 58 poses the last
    // two are dropped; with too few bones the rest are empty.
    skin.bones.resize(skin.mesh->bindPoses.size());
    // The list may begin with empty places, so the root bone is the first one that was found.
    skin.rootBone = firstBone != bones.end() ? *firstBone : root.Child("Bones");
  }
}

Ref<Node> MakeStaticFigure(std::string_view name, const Stems& stems, const NpcVisual::Placement& placement) {
  Node& figure = Node::Create(name, placement.parent);
  placement.Put(figure);
  for (const std::string& stem : stems) {
    const auto mesh = PartMesh(stem);
    if (!mesh) continue;
    auto& part = Node::Create(stem, &figure).Add<MeshRenderer>();
    part.mesh = mesh;
    if (const auto material = PartMaterial(stem)) part.shared = {material};
    part.castShadows = false;
    part.receiveShadows = false;
  }
  // If no part had a mesh, the empty node is removed again and the caller gets none.
  if (figure.Children().empty()) {
    Destroy(figure);
    return nullptr;
  }
  QelNpcAnimEventSink::Ensure(figure);
  return figure;
}

void Animate(Node& root, std::string_view animSet, const Stems& stems) {
  Ref<Animator> animator = root.Below<Animator>();
  if (!animator) animator = root.Add<Animator>();
  if (QelChrAnimLoad::SetExists(animSet)) {
    QelChrAnimLoad::Apply(animator, animSet);
    animator->culling = Culling::StopUnseen;
  }
  AttachSkinnedParts(root, animSet, stems);
  animator->Rebind();
  static constexpr std::string_view kIdle[] = {"ANI_BREATH", "ANI_WALK", "clip_0", "ANI_BREATH0"};
  QelChrClipBinder::Play(animator, NpcVisual::FirstState(animator, kIdle));
}

}  // namespace

std::vector<Mat4> QelNpcAvatarFactory::GetSkeletonBindposes(std::string_view animSet) {
  static FoldMap<std::vector<Mat4>> cache;
  if (const auto cached = cache.find(animSet); cached != cache.end()) return cached->second;
  const auto skeleton = animSet.empty() ? std::nullopt : ReadSkeleton(animSet);
  // A missing or empty skeleton is not cached, so the next call looks for it again. The cache
  // entry is made only after reading has succeeded; a file that throws leaves no empty entry
  // behind.
  if (!skeleton || skeleton->bones.empty()) return {};
  auto& poses = cache[std::string(animSet)];
  // The rest pose leads from bone to model space, and its inverse is the bind pose. Poses stand in
  // the order of the file, as the bones from ResolveBones do when they follow it.
  for (size_t i = 0; i < skeleton->bones.size(); ++i) poses.push_back(glm::inverse(RestPose(skeleton->bones, i)));
  return poses;
}

Ref<Node> QelNpcAvatarFactory::Spawn(std::string_view characterId, Vec3 position, Quat rotation, Node* parent) {
  const NpcVisual::Placement placement{position, rotation, parent};
  const std::string name = fmt::format("Npc_{}", characterId);
  const auto* entry = QelNpcCatalog::FindById(characterId);
  // A character that the catalog doesn't know uses its own id as the name of its animation set.
  const std::string animSet = entry ? QelNpcCatalog::ResolveAnimSetId(*entry) : std::string(characterId);
  const Stems stems = entry && !entry->parts.empty() ? entry->parts : GuessParts(characterId);

  if (!QelChrAnimLoad::SetExists(animSet)) {
    // Without animation the parts are still worth showing; none is returned only when there are no
    // parts either.
    if (!stems.empty()) return MakeStaticFigure(name, stems, placement);
    LogWarning("[Npc] Missing anim set GameData/Chr/Anims/{}", animSet);
    return nullptr;
  }
  const auto rig = QelPack::Load<Template>(fmt::format("Chr/Anims/{}/AnimRig", animSet));
  Node& root = rig ? rig->Make(parent) : Node::Create(name, parent);
  root.SetName(name);
  placement.Put(root);
  try {
    Animate(root, animSet, stems);
  } catch (const JsonError&) {
    // A broken skeleton file throws when the root already hangs in the scene, so it is destroyed
    // before the error goes on to the caller.
    Destroy(root);
    throw;
  }
  QelNpcAnimEventSink::Ensure(root);
  QelMobilePerf::TuneSkinnedMeshes(root);
  return root;
}
