/*
 * Turns part files and packed assets into the meshes and materials that a body's renderers wear. A
 * stem leads to JSON, which is checked array by array before it becomes a Mesh, or to a packed
 * mesh that is copied. Bind poses are worked out apart from that, from the body's own mesh or from
 * a reference avatar, and ApplyBindposes writes them into a mesh whose weights are already set.
 * Materials come from one shared map that lasts until ForgetMaterials. Failure shows as a null
 * pointer or an empty list.
 */
#include "world/avatar/dress/part_meshes.h"

#include "boot/pack.h"
#include "engine/base/json.h"
#include "engine/gpu/texture.h"
#include "engine/platform/files.h"
#include "kit/pick.h"
#include "model/items/plug_catalog.h"
#include "world/avatar/dress/attachment_basics.h"
#include "world/avatar/dress/bone_lookup.h"
#include "world/avatar/dress/part_stems.h"

namespace Dress {

namespace {

constexpr int32_t kMaxBones = 341;  // that one draw can have
const Mat4 kIdentity(1);

// Flat arrays as they stand in the file: three floats a vertex in verts and norms, two in uvs,
// four entries a vertex in boneIndices and boneWeights. The tris are vertex numbers, three to a
// triangle.
struct SkinnedPartJson {
  std::vector<float> verts;
  std::vector<float> norms;
  std::vector<float> uvs;
  std::vector<int32_t> tris;
  std::vector<int32_t> boneIndices;
  std::vector<float> boneWeights;

  static void Fields(FieldList& f) {
    using P = SkinnedPartJson;
    f("verts", &P::verts)("norms", &P::norms)("uvs", &P::uvs)("tris", &P::tris);
    f("boneIndices", &P::boneIndices)("boneWeights", &P::boneWeights);
  }

  bool AllFinite() const {
    for (const auto* values : {&verts, &norms, &uvs, &boneWeights})
      if (!std::ranges::all_of(*values, [](float value) { return std::isfinite(value); })) return false;
    return true;
  }
};

template <class Vector>
std::vector<Vector> AsVectors(const std::vector<float>& values) {
  // The division drops an incomplete vector at the end: seven floats read as Vec3 make two
  // vectors, and the loop stops before the seventh.
  constexpr int kSize = Vector::length();
  std::vector<Vector> vectors(values.size() / kSize);
  for (size_t i = 0; i < vectors.size() * kSize; ++i) vectors[i / kSize][int(i % kSize)] = values[i];
  return vectors;
}

// None when a vertex follows a bone that can't exist.
std::optional<std::vector<SkinWeight>> WeightsOf(const SkinnedPartJson& part) {
  // Reads boneWeights at the same index as boneIndices, so the caller must have checked that both
  // have the same length.
  std::vector<SkinWeight> weights(part.boneIndices.size() / 4);
  for (size_t i = 0; i < part.boneIndices.size(); ++i) {
    const int32_t bone = part.boneIndices[i];
    const bool possible = bone >= 0 && bone < kMaxBones;
    // An impossible bone with weight 0 is mere filling: a -1 becomes bone 0 and pulls nothing.
    // With any other weight the vertex would follow the wrong bone, so the whole part is refused.
    if (!possible && part.boneWeights[i] != 0) return std::nullopt;
    weights[i / 4].bone[i % 4] = possible ? uint16_t(bone) : 0;
    weights[i / 4].weight[i % 4] = part.boneWeights[i];
  }
  return weights;
}

std::shared_ptr<Mesh> MeshOf(const SkinnedPartJson& part) {
  const size_t vertices = part.verts.size() / 3;
  if (vertices == 0 || part.tris.empty() || part.tris.size() % 3 != 0 || !part.AllFinite()) return nullptr;
  auto mesh = std::make_shared<Mesh>();
  mesh->positions = AsVectors<Vec3>(part.verts);
  // Normals, uvs or weights of the wrong length are left out and the mesh is still built. Bad
  // positions or triangles, or a weight on an impossible bone, give no mesh at all.
  if (part.norms.size() == part.verts.size()) mesh->normals = AsVectors<Vec3>(part.norms);
  if (part.uvs.size() == 2 * vertices) mesh->uvs = AsVectors<Vec2>(part.uvs);
  if (!mesh->SetTriangles(0, std::vector<uint32_t>(part.tris.begin(), part.tris.end()))) return nullptr;
  if (part.boneIndices.size() == 4 * vertices && part.boneWeights.size() == 4 * vertices) {
    auto weights = WeightsOf(part);
    if (!weights) return nullptr;
    mesh->weights = std::move(*weights);
  }
  mesh->RecalcBounds();
  return mesh;
}

// ---- Bind poses

bool AnyNonIdentity(const Bindposes& poses) {
  return std::ranges::any_of(poses, [](const Mat4& pose) { return pose != kIdentity; });
}

bool IsForeignPartMesh(const Mesh& mesh) { return ContainsAny(mesh.name, {"ka_pu", "ka_pt"}); }

// GuessRole gives no role to a name with "face" in it, so two faces can only be matched by the
// word itself.
bool ShowSamePart(std::string_view name, std::string_view other) {
  const auto both = [&](std::string_view word) { return ContainsFold(name, word) && ContainsFold(other, word); };
  const auto role = GuessRole(name);
  return (role && role == GuessRole(other)) || both("face") || both("hair");
}

// ---- Materials

TextMap<std::shared_ptr<Material>> texturedMaterials;

std::shared_ptr<Material> BuildTexturedMaterial(const std::shared_ptr<Material>& shared, std::string_view texturesPath,
                                                std::string_view stem) {
  const auto textures = QelPack::LoadAll<Texture>(texturesPath);
  // Writes into the source material itself, so whoever else holds it gets the shader too. The copy
  // made below takes it along.
  if (shared && !HasShader(shared->Shader())) shared->SetShader("Qel/Character");
  if (shared && shared->GetTexture("_MainTex") && textures.empty()) return shared;
  // A copy, so that the texture and the name set here don't reach the source. Only the first of
  // the loaded textures is used.
  auto made = shared ? shared->Copy() : Material::Make("Qel/Character");
  made->name = fmt::format("{}_runtime", stem);
  if (!textures.empty()) made->Set("_MainTex", textures.front());
  return made;
}

// One material for each textures path and for whether there was a source. The stem only names a
// new material and is no part of the key, so a source that turns up later gets an entry of its
// own.
std::shared_ptr<Material> EnsureTexturedMaterial(const std::shared_ptr<Material>& shared, std::string_view texturesPath,
                                                 std::string_view stem) {
  // Not by the source's id: a pack that has forgotten the source loads another one.
  auto& known = texturedMaterials[fmt::format("{}|{}", texturesPath, bool(shared))];
  if (!known) known = BuildTexturedMaterial(shared, texturesPath, stem);
  return known;
}

}  // namespace

// ---- Part files

std::shared_ptr<Mesh> ReadPartMesh(std::string_view json) {
  try {
    const auto part = Json::Read<SkinnedPartJson>(json);
    return part ? MeshOf(*part) : nullptr;
  } catch (const JsonError&) {
    return nullptr;
  }
}

// A loose file goes before the packed text, even when it can't be read: then the result is null
// with a warning, and the pack isn't asked. Stem "2_1012_50_0" looks for
// Resources/Chr/Parts/2_1012_50_0/r5cpart.json. When neither is there, it returns null silently.
std::shared_ptr<Mesh> TryBuildOfficialPartMesh(std::string_view stem) {
  const std::string path = fmt::format("Chr/Parts/{}/r5cpart", stem);
  const auto loose = ReadLooseFile(fmt::format("Resources/{}.json", path));
  const auto packed = loose ? nullptr : QelPack::Load<TextAsset>(path);
  if (!loose && !packed) return nullptr;
  auto mesh = ReadPartMesh(loose ? *loose : packed->text);
  if (mesh)
    mesh->name = stem;
  else
    LogWarning("[Equip] Part file unreadable {}", path);
  return mesh;
}

// A copy, because ApplyBindposes and FitBounds write into the mesh that they are given.
std::shared_ptr<Mesh> CopyPackedPartMesh(std::string_view stem) {
  const auto mesh = QelPack::Load<Mesh>(PartMeshPath(stem));
  return mesh ? mesh->Copy() : nullptr;
}

std::optional<std::string> ReadLooseFile(std::string_view path) {
  if (Files::ApplicationFolder().empty()) return std::nullopt;
  const auto file = Files::Inside(Files::ApplicationFolder(), path);
  return file ? Files::Read(*file) : std::nullopt;
}

// ---- Bind poses

bool HasUsableBindposes(const Mesh* mesh) { return mesh && AnyNonIdentity(mesh->bindPoses); }

// The result has one pose for each bone of `to`, looked up by node. From {hip, knee} to {knee,
// none, hip} it gives the second pose, the identity and the first pose.
Bindposes ReorderBindposes(std::span<const Ref<Node>> from, const Bindposes& poses, std::span<const Ref<Node>> to) {
  std::vector<Mat4> reordered(to.size(), kIdentity);
  // A bone without a pose must not be found, or its index would lie past the end of poses.
  from = from.first(std::min(from.size(), poses.size()));
  for (size_t i = 0; i < to.size(); ++i) {
    const auto found = std::find(from.begin(), from.end(), to[i]);
    if (to[i] && found != from.end()) reordered[i] = poses[size_t(found - from.begin())];
  }
  return reordered;
}

Bindposes BuildGameplayOrderedBindposes(const Mesh* ownMesh, std::span<const Ref<Node>> ownBones,
                                        std::span<const Ref<Node>> gameplayBones, std::string_view avatarId) {
  // The body's own poses are taken only if at least one survives the reordering. When no bone is
  // shared they would all be the identity, and the reference avatar is asked instead.
  if (HasUsableBindposes(ownMesh)) {
    Bindposes reordered = ReorderBindposes(ownBones, ownMesh->bindPoses, gameplayBones);
    if (AnyNonIdentity(reordered)) return reordered;
  }
  const auto reference = LoadReferenceAvatar(avatarId);
  if (!reference) return {};
  Node& root = reference->Source();
  std::vector<Mat4> poses;
  // Leads from the root's space into the bone's, as the reference avatar stands. For an unturned
  // bone one unit above the root, the pose moves points down by one. A bone without a match keeps
  // its place with the identity, so that the indexes stay right.
  for (const Ref<Node>& bone : MatchGameplayBones(root, avatarId))
    poses.push_back(bone ? glm::inverse(bone->World()) * root.World() : kIdentity);
  return poses;
}

Bindposes ResolveAvatarBindposes(const SkinnedRenderer& skin) {
  if (HasUsableBindposes(skin.mesh.get()) && !IsForeignPartMesh(*skin.mesh)) return skin.mesh->bindPoses;
  const auto reference = LoadReferenceAvatar("el_rf_wa");
  if (!reference) return {};
  auto candidates = BodySkins(reference->Source());
  std::erase_if(candidates, [](const SkinnedRenderer* each) { return !HasUsableBindposes(each->mesh.get()); });
  // Needed before the last line, where value_or evaluates candidates.front() even when a skin of
  // the same part was found.
  if (candidates.empty()) return {};
  const auto same = [&](const SkinnedRenderer* each) { return ShowSamePart(skin.node().Name(), each->node().Name()); };
  return FirstOf(candidates, same).value_or(candidates.front())->mesh->bindPoses;
}

// Call it once the weights are set, since they tell how many poses are needed. If the highest bone
// named is 5 and there are four poses, two identities are added to make six. Bones of weight 0
// count as well. With no poses the mesh keeps its own.
void ApplyBindposes(Mesh& mesh, const Bindposes& poses) {
  if (poses.empty()) return;
  size_t needed = 1;
  for (const SkinWeight& vertex : mesh.weights) needed = std::max<size_t>(needed, std::ranges::max(vertex.bone) + 1);
  mesh.bindPoses = poses;
  if (poses.size() < needed) mesh.bindPoses.Edit().resize(needed, kIdentity);
}

// Bodies that were modelled in centimetres, or with another axis up, get their size and place from their bind poses
// alone. Their vertices then lie elsewhere than they are seen, and so would the box of a new part: it takes that of the
// mesh that it replaces. Where only the pose differs, the two are less than a quarter of the length apart.
void FitBounds(Mesh& mesh, const Mesh* replaced) {
  if (!replaced) return;
  Box modelled;
  for (const Vec3& point : replaced->positions) modelled.Add(point);
  // With a box whose diagonal is 4, centres up to 1 apart leave the new mesh its own box; from 1
  // on it takes the old one.
  const float away = glm::distance(modelled.Center(), replaced->bounds.Center());
  if (away >= glm::length(replaced->bounds.Size()) / 4) mesh.bounds = replaced->bounds;
}

std::shared_ptr<Template> LoadReferenceAvatar(std::string_view avatarId) {
  return avatarId.empty() ? nullptr : QelPack::Load<Template>(fmt::format("ChrSelect/Avatars/{}/Avatar", avatarId));
}

// ---- Materials

std::shared_ptr<Material> LoadPartMaterial(std::string_view stem) {
  const auto packed = QelPack::Load<Material>(fmt::format("Chr/Parts/{0}/{0}", stem));
  return EnsureTexturedMaterial(packed, fmt::format("Chr/Parts/{}/textures", stem), stem);
}

std::shared_ptr<Material> LoadPlugMaterial(std::string_view stem) {
  auto material = QelPack::Load<Material>(fmt::format("Chr/Plugs/{0}/{0}", stem));
  // The prefab is loaded only when the pack has no material for the plug, and lends the first one
  // of its renderer.
  if (const auto model = material ? nullptr : QelPlugCatalog::TryLoadPrefab(stem)) {
    const auto renderer = model->Source().Get<MeshRenderer>();
    if (renderer && !renderer->shared.empty()) material = renderer->shared.front();
  }
  return EnsureTexturedMaterial(material, fmt::format("Chr/Plugs/{}/textures", stem), stem);
}

void SetMainMaterial(Renderer& renderer, std::shared_ptr<Material> material) {
  if (!material) return;
  // Makes sure there is a first place to write to. Materials in later places stay as they are.
  if (renderer.shared.empty()) renderer.shared.resize(1);
  renderer.shared.front() = std::move(material);
}

// Renderers that hold a material keep it; the next load of the same part builds a new one.
void ForgetMaterials() { texturedMaterials.clear(); }

}  // namespace Dress
