/*
 * Finds item models by file stem and gives out their meshes, weapon joints and skin weights. The
 * first lookup fills one index that later lookups share; TryLoad goes through it, and the mesh
 * getters go through TryLoad. Weights take another path: ApplyJointWeights tries the weight table,
 * then what the mesh already has, then the loose .glb, which is split into JSON and binary data
 * and bounds-checked before a vertex is read. Paths handed out are views into the index, so none
 * may be kept across Reset.
 */
#include "model/items/item_glb.h"

#include "boot/content.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "engine/render/renderer.h"
#include "model/items/item_weights.h"

namespace {

constexpr std::string_view kIndexRoots[] = {
    "Assets/Nodes/Item",       "Assets/Nodes/Chr/wing", "Assets/Nodes/Chr/fairy", "Assets/Nodes/Chr/talisman",
    "Assets/Nodes/Chr/emblem", "Assets/Nodes/Chr/cape", "Assets/Nodes/Misc"};
constexpr std::string_view kEnding = ".glb";

using PathIndex = FoldMap<std::string>;
std::optional<PathIndex> pathIndex;

// Loose models lie beside the application's folder, where artists can try them without making packs.
std::optional<std::string> LoosePath(std::string_view assetPath) {
  // The trailing slash has to go first, or rfind would stop at it and give the application's own
  // folder: "/games/app/" becomes "/games/app", whose parent is "/games/".
  const std::string application = TrimEnd(Files::ApplicationFolder(), "/");
  const size_t slash = application.rfind('/');
  if (slash == application.npos) return std::nullopt;
  return Files::Inside(application.substr(0, slash + 1), assetPath);
}

// The path must end in ".glb", since its last four characters are cut unchecked:
// "Assets/Nodes/Item/1_1001_00_0.glb" is filed as "1_1001_00_0". try_emplace keeps the first path
// of a stem and drops later ones.
void Add(PathIndex& index, std::string_view assetPath) {
  std::string_view stem = assetPath.substr(assetPath.rfind('/') + 1);
  stem.remove_suffix(kEnding.size());
  index.try_emplace(std::string(stem), assetPath);
}

// Loose files go in before the content's paths, so a loose model wins over a packed one of the
// same stem. Among loose files the earlier root wins.
PathIndex MakeIndex() {
  PathIndex index;
  for (std::string_view root : kIndexRoots)
    if (const auto folder = LoosePath(root))
      for (const std::string& file : Files::List(*folder, kEnding))
        Add(index, Files::Join(root, std::string_view(file).substr(folder->size())));
  for (const std::string& path : QelContent::PathsUnder("Assets/Nodes"))
    if (EndsFold(path, kEnding) && QelItemGlb::UnderIndexRoot(path)) Add(index, path);
  LogInfo("[ItemGlb] indexed {} glb from Nodes/Item", index.size());
  return index;
}

// Searches depth first, a node before its children. A node that fails the test is passed over, but
// its children are still searched.
template <class Test>
Ref<Renderer> FirstWithMesh(const Node& node, Test test) {
  const auto renderer = node.Get<Renderer>();
  if (renderer && renderer->GetMesh() && test(node)) return renderer;
  for (const Node* child : node.Children())
    if (auto found = FirstWithMesh(*child, test)) return found;
  return nullptr;
}

std::shared_ptr<Mesh> MeshOf(const Renderer& renderer) {
  if (const auto skinned = renderer.node().Get<SkinnedRenderer>()) return skinned->mesh;
  const auto rigid = renderer.node().Get<MeshRenderer>();
  return rigid ? rigid->mesh : nullptr;
}

void CollectJoints(const Node& node, std::string_view prefix, std::vector<int>& joints) {
  if (const auto joint = QelItemGlb::TryPrefixedJoint(node.Name(), prefix)) joints.push_back(*joint);
  for (const Node* child : node.Children()) CollectJoints(*child, prefix, joints);
}

// ---- The weights of a file. Only two accessors are needed, so its JSON is searched as text instead of parsed.

std::optional<int32_t> NumberAfter(std::string_view json, std::string_view name) {
  // Takes the first place where the quoted name occurs, so callers narrow the text to one object
  // when a key such as "count" repeats. Only digits are read: 12 from "count": 12, and no sign or
  // fraction.
  size_t at = json.find(fmt::format("\"{}\"", name));
  if (at != json.npos) at = json.find(':', at);
  if (at != json.npos) at = json.find_first_not_of(" \t\r\n", at + 1);
  if (at == json.npos) return std::nullopt;
  return Parse<int32_t>(json.substr(at, json.find_first_not_of("0123456789", at) - at));
}

// Counts braces so that nested objects don't count as elements: in "accessors":[{"a":{}},{"b":1}]
// index 1 gives {"b":1}. A ']' ends the search only at depth 0, as arrays inside an element have
// their own. A missing array or an index past its end gives none.
std::optional<std::string_view> NthObject(std::string_view json, std::string_view arrayName, int32_t index) {
  size_t at = json.find(fmt::format("\"{}\"", arrayName));
  if (at != json.npos) at = json.find('[', at);
  size_t start = 0;
  for (int64_t depth = 0; at < json.size(); ++at) {
    if (json[at] == ']' && depth == 0) break;
    if (json[at] == '{' && depth++ == 0) start = at;
    if (json[at] == '}' && --depth == 0 && index-- == 0) return json.substr(start, at + 1 - start);
  }
  return std::nullopt;
}

// Where the four values of each vertex lie in the binary chunk.
struct Attribute {
  uint64_t count = 0;
  uint64_t offset = 0;
  uint64_t stride = 0;
  uint64_t size = 0;
  bool wide = false;  // of the larger of its two possible types

  bool FitsInto(std::string_view data) const {
    // Needs a count of at least 1, which FindAttribute ensures, or count - 1 would wrap. The
    // product can't overflow, because both factors come from 32-bit numbers.
    return offset + (count - 1) * stride + std::max(stride, size) <= data.size();
  }
};

// Follows the glTF chain from attribute to accessor to buffer view and adds both byte offsets, a
// missing one counting as 0. Without a byteStride the vertices are packed, so the stride is the
// size of four values: 16 bytes for float weights, 8 for 16-bit joints.
std::optional<Attribute> FindAttribute(std::string_view json, std::string_view name, int wideType, uint64_t wideSize) {
  const auto field = [](std::string_view object, std::string_view key) { return NumberAfter(object, key).value_or(0); };
  const auto index = NumberAfter(json, name);
  const auto accessor = index ? NthObject(json, "accessors", *index) : std::nullopt;
  if (!accessor || field(*accessor, "count") < 1) return std::nullopt;
  const auto view = NthObject(json, "bufferViews", field(*accessor, "bufferView"));
  if (!view) return std::nullopt;

  Attribute attribute;
  attribute.count = uint64_t(field(*accessor, "count"));
  attribute.offset = uint64_t(field(*view, "byteOffset")) + uint64_t(field(*accessor, "byteOffset"));
  attribute.wide = field(*accessor, "componentType") == wideType;
  attribute.size = attribute.wide ? wideSize : wideSize / 2;
  const int32_t stride = field(*view, "byteStride");
  attribute.stride = stride ? uint64_t(stride) : attribute.size;
  return attribute;
}

// Copies bytes because the offset need not be aligned for T. It checks no bounds; callers must
// have done so.
template <class T>
T ValueAt(std::string_view bytes, uint64_t offset, size_t index = 0) {
  T value;
  std::memcpy(&value, bytes.data() + offset + index * sizeof(T), sizeof(T));
  return value;
}

struct Chunks {
  std::string_view json;
  std::string_view data;  // up to the end of the file
};

// With a JSON length of 100, the JSON starts at byte 20, the length of the binary chunk stands at
// 120 and its data starts at 128. The sizes are compared first, so a truncated file gives none.
std::optional<Chunks> SplitChunks(std::string_view glb) {
  constexpr size_t kJsonLengthAt = 12;
  constexpr size_t kChunkHeader = 8;
  constexpr size_t kJsonAt = kJsonLengthAt + kChunkHeader;
  if (glb.size() < kJsonAt || !glb.starts_with("glTF")) return std::nullopt;
  const auto jsonLength = ValueAt<int32_t>(glb, kJsonLengthAt);
  if (jsonLength <= 0 || glb.size() < kJsonAt + size_t(jsonLength) + kChunkHeader) return std::nullopt;
  const auto dataLength = ValueAt<int32_t>(glb, kJsonAt + size_t(jsonLength));
  const std::string_view data = glb.substr(kJsonAt + size_t(jsonLength) + kChunkHeader);
  if (dataLength <= 0 || data.size() < size_t(dataLength)) return std::nullopt;
  return Chunks{glb.substr(kJsonAt, size_t(jsonLength)), data};
}

}  // namespace

// ---- The index

std::optional<std::string_view> QelItemGlb::TryGetPath(std::string_view stem) {
  if (stem.empty()) return std::nullopt;
  if (!pathIndex) pathIndex = MakeIndex();
  const auto found = pathIndex->find(stem);
  if (found == pathIndex->end()) return std::nullopt;
  return found->second;
}

bool QelItemGlb::UnderIndexRoot(std::string_view assetPath) {
  const std::string path = QelItemWeights::Norm(assetPath);
  // The added slash keeps a folder such as "Assets/Nodes/Items" from passing as
  // "Assets/Nodes/Item".
  return std::ranges::any_of(kIndexRoots, [&](auto root) { return BeginsFold(path, fmt::format("{}/", root)); });
}

void QelItemGlb::Reset() {
  pathIndex.reset();
  QelItemWeights::Reset();
}

// ---- Models

std::shared_ptr<Template> QelItemGlb::TryLoad(std::string_view stem) {
  const auto path = TryGetPath(stem);
  return path ? QelContent::Load<Template>(*path) : nullptr;
}

std::optional<QelItemGlb::MainMesh> QelItemGlb::TryGetMesh(std::string_view stem) {
  const auto model = TryLoad(stem);
  if (!model) return std::nullopt;
  const auto main = FirstWithMesh(model->Source(), [](const Node& node) { return !ContainsFold(node.Name(), "_fx"); });
  if (!main) return std::nullopt;
  // TryGetPath has a value here, since TryLoad has just found the model by the same stem.
  return MainMesh{MeshOf(*main), main->shared.empty() ? nullptr : main->shared.front(), *TryGetPath(stem)};
}

std::shared_ptr<Mesh> QelItemGlb::TryGetFxMesh(std::string_view stem) {
  const auto model = TryLoad(stem);
  if (!model) return nullptr;
  const auto isEffect = [](const Node& node) { return node.Get<MeshRenderer>() && EndsFold(node.Name(), "_fx"); };
  const auto effect = FirstWithMesh(model->Source(), isEffect);
  return effect ? MeshOf(*effect) : nullptr;
}

// The first CHRPLUG_ node decides, however many there are. WEAPON_ nodes count only without one,
// and only when there is a single one: two of them give -1.
int QelItemGlb::WeaponJoint(const Node& model) {
  std::vector<int> joints;
  CollectJoints(model, "CHRPLUG_", joints);
  if (!joints.empty()) return joints.front();
  CollectJoints(model, "WEAPON_", joints);
  return joints.size() == 1 ? joints.front() : -1;
}

// "CHRPLUG_12" gives 12; the bare prefix or a negative number gives none.
std::optional<int> QelItemGlb::TryPrefixedJoint(std::string_view name, std::string_view prefix) {
  if (name.size() <= prefix.size() || !BeginsFold(name, prefix)) return std::nullopt;
  const auto joint = Parse<int32_t>(name.substr(prefix.size()));
  return joint && *joint >= 0 ? joint : std::nullopt;
}

// ---- Skin weights

bool QelItemGlb::ApplyJointWeights(Mesh& mesh, std::string_view assetPath) {
  if (assetPath.empty()) return false;
  if (QelItemWeights::TryApply(mesh, assetPath)) return true;
  if (!mesh.weights.empty() && mesh.weights.size() == mesh.positions.size()) return true;
  auto weights = TryReadWeights(assetPath);
  if (!weights) return false;
  if (weights->size() != mesh.positions.size()) {
    LogWarning("[ItemGlb] Weight count {} != verts {} '{}'", weights->size(), mesh.positions.size(), assetPath);
    return false;
  }
  mesh.weights = std::move(*weights);
  return true;
}

// Looks only beside the application's folder, so a model that exists just in a pack gives none,
// without a warning.
std::optional<std::vector<SkinWeight>> QelItemGlb::TryReadWeights(std::string_view assetPath) {
  const auto file = LoosePath(assetPath);
  if (!file || !Files::Exists(*file)) return std::nullopt;
  if (const auto bytes = Files::Read(*file)) return ReadWeights(*bytes);
  LogWarning("[ItemGlb] Read failed '{}': the file can't be read", assetPath);
  return std::nullopt;
}

std::optional<std::vector<SkinWeight>> QelItemGlb::ReadWeights(std::string_view glb) {
  constexpr int kUnsignedShort = 5123;
  constexpr int kFloat = 5126;
  const auto chunks = SplitChunks(glb);
  if (!chunks) return std::nullopt;
  const std::string_view data = chunks->data;
  const auto joints = FindAttribute(chunks->json, "JOINTS_0", kUnsignedShort, 4 * sizeof(uint16_t));
  const auto shares = FindAttribute(chunks->json, "WEIGHTS_0", kFloat, 4 * sizeof(float));
  if (!joints || !shares || joints->count != shares->count) return std::nullopt;
  // This must come before the loop, whose reads trust the offsets.
  if (!joints->FitsInto(data) || !shares->FitsInto(data)) return std::nullopt;

  std::vector<SkinWeight> weights(joints->count);
  for (size_t vertex = 0; vertex < weights.size(); ++vertex) {
    const uint64_t jointsAt = joints->offset + vertex * joints->stride;
    const uint64_t sharesAt = shares->offset + vertex * shares->stride;
    for (size_t i = 0; i < 4; ++i) {
      // Shares that aren't floats are read as 16-bit fractions: 65535 is 1 and 13107 is 0.2. One
      // infinite or NaN share rejects the whole file.
      const float share =
          shares->wide ? ValueAt<float>(data, sharesAt, i) : float(ValueAt<uint16_t>(data, sharesAt, i)) / 65535;
      if (!std::isfinite(share)) return std::nullopt;
      weights[vertex].weight[i] = share;
      weights[vertex].bone[i] =
          joints->wide ? ValueAt<uint16_t>(data, jointsAt, i) : ValueAt<uint8_t>(data, jointsAt, i);
    }
  }
  return weights;
}
