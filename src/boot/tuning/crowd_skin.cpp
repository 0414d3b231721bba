/*
 * Replaces the worn skinned parts of a body with a single skinned renderer while CrowdFit is on.
 * TryCombine picks the parts, MakeHostBeside places a node for the result, and Merger gathers
 * vertices, bones and sub-meshes in that node's space. Only when the merged renderer stands are
 * the parts switched off and kept in _hidden. SetNear takes the shadow flags from those hidden
 * parts, and Restore switches them on again and destroys the merged node.
 */
#include "boot/tuning/crowd_skin.h"

#include "boot/settings.h"
#include "engine/base/log.h"
#include "engine/render/cloth.h"
#include "engine/scene/node.h"

namespace {

constexpr std::string_view kName = "CrowdSkin";
constexpr Vec3 kCullSize{4, 4, 4};

bool loggedUnreadable = false;

bool CanBeMerged(Ref<SkinnedRenderer> part) {
  // Parts with cloth stay separate, and the name keeps the result of a merge from being merged
  // again.
  return part && part->mesh && !part->bones.empty() && !part->node().Get<Cloth>() && !part->node().Named(kName);
}

// A body also carries parts that are switched off, such as other faces or the hair under a helmet. The body itself may
// be inactive while it is prepared.
bool IsWorn(const SkinnedRenderer& part, const Node& body) {
  for (const Node* node = &part.node(); node && node != &body; node = node->Parent())
    if (!node->ActiveSelf()) return false;
  return part.IsEnabled();
}

// The lists keep their memory from body to body, as fresh memory takes longer than the merging itself.
Mesh& EmptyMesh() {
  // There is one such mesh for all bodies, so a second Merger must not begin before the first has
  // finished. Finish hands out a copy, which the next body leaves untouched.
  static Mesh mesh;
  mesh.positions.Edit().clear();
  mesh.normals.Edit().clear();
  mesh.uvs.Edit().clear();
  mesh.colors.Edit().clear();
  mesh.weights.Edit().clear();
  mesh.bindPoses = {};
  mesh.triangles.clear();
  mesh.bounds = {};
  return mesh;
}

// Collects parts into one mesh in the host's space, which has all their sub-meshes.
class Merger {
 public:
  explicit Merger(const Node& host) : _hostToWorld(host.World()) {}

  void Add(const SkinnedRenderer& part) {
    // Taken before the part's vertices are added, as it shifts their indices: after 100 vertices,
    // the part's index 5 becomes 105.
    const auto first = uint32_t(_mesh.positions.size());
    AddVertices(part, MapBones(part));
    // Triangles and materials are added in pairs. A sub-mesh without a material, or a material
    // without a sub-mesh, is left out.
    for (size_t i = 0; i < std::min(part.mesh->triangles.size(), part.shared.size()); ++i) {
      std::vector<uint32_t> indices;
      for (uint32_t index : part.mesh->triangles[i]) indices.push_back(first + index);
      _mesh.triangles.emplace_back(std::move(indices));
      materials.push_back(part.shared[i]);
    }
  }

  // Only the GPU keeps its content.
  std::shared_ptr<Mesh> Finish() const {
    if (_mesh.positions.empty() || bones.empty()) return nullptr;
    auto merged = _mesh.Copy();
    merged->name = kName;
    merged->DropCpuCopy();
    return merged;
  }

  MaterialList materials;
  std::vector<Ref<Node>> bones;

 private:
  // The place of each of the part's bones in the merged list, which takes those it lacks.
  std::vector<uint16_t> MapBones(const SkinnedRenderer& part) {
    // A bind pose expects points in the part's space, but the merged points are in the host's.
    // This matrix leads them back first.
    const Mat4 hostToPart = glm::inverse(part.node().World()) * _hostToWorld;
    const auto& poses = part.mesh->bindPoses;
    std::vector<uint16_t> places;
    for (size_t i = 0; i < part.bones.size(); ++i) {
      Ref<Node> bone = part.bones[i];
      auto known = std::ranges::find(bones, bone);
      // For a new bone the search ends at the list's end, which is just the place it is given
      // below: with three bones known, it gets 3. A missing bone points to place 0.
      places.push_back(bone ? uint16_t(known - bones.begin()) : 0);
      // A bone that several parts share is listed once, with the bind pose of the first part that
      // brought it.
      if (!bone || known != bones.end()) continue;
      bones.push_back(bone);
      // Without a stored pose the bone's present place counts as its rest, so the points start out
      // where the host puts them.
      _mesh.bindPoses.Edit().push_back(i < poses.size() ? poses[i] * hostToPart
                                                        : glm::inverse(bone->World()) * _hostToWorld);
    }
    return places;
  }

  void AddVertices(const SkinnedRenderer& part, std::span<const uint16_t> bonePlaces) {
    const Mesh& from = *part.mesh;
    const Mat4 toHost = glm::inverse(_hostToWorld) * part.node().World();
    _mesh.bounds.Add(from.bounds.Moved(toHost));  // its points may be in another measure, which only the bones undo
    auto& positions = _mesh.positions.Edit();
    auto& normals = _mesh.normals.Edit();
    auto& uvs = _mesh.uvs.Edit();
    auto& colors = _mesh.colors.Edit();
    auto& weights = _mesh.weights.Edit();
    for (size_t i = 0; i < from.positions.size(); ++i) {
      positions.emplace_back(toHost * Vec4(from.positions[i], 1));
      // Every list gets one entry per vertex, so data that a part lacks is filled in, here with a
      // normal pointing up. The 3x3 matrix leaves out the shift, which must not affect directions.
      Vec3 normal = i < from.normals.size() ? glm::mat3(toHost) * from.normals[i] : Vec3(0, 1, 0);
      // Normalising a vector of no length would divide by zero.
      normals.push_back(glm::length(normal) > 1e-5f ? glm::normalize(normal) : Vec3(0));
      uvs.push_back(i < from.uvs.size() ? from.uvs[i] : Vec2(0));
      colors.push_back(i < from.colors.size() ? from.colors[i] : kWhite);
      SkinWeight& weight = weights.emplace_back(SkinWeight{.weight = {}});
      if (i >= from.weights.size()) continue;
      weight = from.weights[i];
      // Turns the part's bone numbers into merged ones: with places {0, 5, 7}, bone 2 becomes 7.
      // Numbers beyond the list become 0.
      for (uint16_t& bone : weight.bone) bone = bone < bonePlaces.size() ? bonePlaces[bone] : 0;
    }
  }

  Mesh& _mesh = EmptyMesh();
  Mat4 _hostToWorld;
};

Node& MakeHostBeside(const Node& base) {
  Node& host = Node::Create(kName, base.Parent());
  host.layer = base.layer;
  // With the same parent and the same local place, the host's space is that of the base part.
  host.SetPos(base.Pos());
  host.SetRot(base.Rot());
  host.SetScale(base.Scale());
  return host;
}

Ref<SkinnedRenderer> Merge(std::span<const Ref<SkinnedRenderer>> parts, Node& host) {
  Merger merger(host);
  for (Ref<SkinnedRenderer> part : parts) merger.Add(*part);
  auto mesh = merger.Finish();
  if (!mesh) return nullptr;
  auto& renderer = host.Add<SkinnedRenderer>();
  renderer.mesh = std::move(mesh);
  renderer.shared = merger.materials;
  renderer.bones = merger.bones;
  // There is a first bone, as Finish returns no mesh without one.
  renderer.rootBone = merger.bones[0];
  renderer.cullSize = kCullSize;
  // Shadows stay off until SetNear asks for them.
  renderer.castShadows = false;
  renderer.receiveShadows = false;
  return renderer;
}

}  // namespace

bool QelCrowdSkin::TryCombine(std::span<const Ref<SkinnedRenderer>> sources) {
  if (_active) return true;
  if (!QelSettings::CrowdFit) return false;
  std::vector<Ref<SkinnedRenderer>> parts;
  for (Ref<SkinnedRenderer> part : sources)
    if (CanBeMerged(part) && IsWorn(*part, node())) parts.push_back(part);
  // A single part would gain nothing from merging. The test also ensures that the search for the
  // largest below has something to compare.
  if (parts.size() < 2) return false;
  // The merge reads vertices on the CPU, so one unreadable mesh keeps the whole body in parts.
  // This is logged once per run of the program.
  if (!std::ranges::all_of(parts, [](Ref<SkinnedRenderer> part) { return part->mesh->Readable(); })) {
    if (!std::exchange(loggedUnreadable, true))
      LogInfo("[Perf] Crowd skin left as separate parts; a mesh is not readable.");
    return false;
  }
  auto base = std::ranges::max(parts, {}, [](Ref<SkinnedRenderer> part) { return part->bones.size(); });
  Node& host = MakeHostBeside(base->node());
  _merged = Merge(parts, host);
  if (!_merged) {
    Destroy(host);
    return false;
  }
  for (Ref<SkinnedRenderer> part : parts) part->SetEnabled(false);
  _hidden = std::move(parts);
  _active = true;
  return true;
}

void QelCrowdSkin::SetNear(bool near) {
  _near = near;
  if (!_merged) return;
  // The hidden parts keep their flags while they are off. Near the camera, one part with the flag
  // is enough to set it on the merged renderer; far away both are off.
  const auto any = [&](bool Renderer::*has) {
    return near && std::ranges::any_of(_hidden, [&](Ref<SkinnedRenderer> part) { return part && (*part).*has; });
  };
  _merged->castShadows = any(&Renderer::castShadows);
  _merged->receiveShadows = any(&Renderer::receiveShadows);
}

void QelCrowdSkin::Restore() {
  // Only parts that were on had been hidden, so all of them may be switched on again. Emptying the
  // list makes a second call harmless, and parts destroyed in the meantime are skipped.
  for (Ref<SkinnedRenderer> part : std::exchange(_hidden, {}))
    if (part) part->SetEnabled(true);
  if (_merged) Destroy(_merged->node());
  _active = false;
}
