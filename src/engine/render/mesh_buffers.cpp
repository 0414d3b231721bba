/*
 * Turns a mesh into GPU buffers and redoes just what has changed. BuffersOf hashes the streams'
 * versions into two stamps, compares them with those kept in the buffers, and then packs the
 * vertices, joins the sub-meshes' indices, or does both. Copies of a mesh use the same buffers
 * until a changed one needs its own. MeshCollection packs the first parts of several meshes behind
 * each other in the unskinned format; its calls go Clear, Add for each mesh, then Send.
 */
#include "engine/render/mesh_buffers.h"

namespace engine {

namespace {

struct SkinVertex : MeshVertex {
  std::array<uint16_t, 4> bone;
  std::array<int16_t, 4> weight;
};

// NaN fails the comparison and becomes the lowest value.
int16_t ToShort(float v) { return v > -1 ? int16_t(std::min(v, 1.f) * 32767 + std::copysign(0.5f, v)) : -32767; }
// Rounds to the nearest step: 0.5 becomes 128. Negative values and NaN become 0.
uint8_t ToByte(float v) { return v > 0 ? uint8_t(std::min(v, 1.f) * 255 + 0.5f) : 0; }

std::vector<VertexPart> Layout(bool skinned) {
  std::vector<VertexPart> parts{{0, 3, offsetof(MeshVertex, position)},
                                {1, 4, offsetof(MeshVertex, normal), GpuType::Short},
                                {2, 2, offsetof(MeshVertex, uv)},
                                {3, 4, offsetof(MeshVertex, color), GpuType::Byte}};
  if (skinned) {
    // These two offsets count on `bone` following the base directly, and `weight` following
    // `bone`, without a gap.
    parts.push_back({4, 4, sizeof(MeshVertex), GpuType::Integer16});
    parts.push_back({5, 4, sizeof(MeshVertex) + sizeof(SkinVertex::bone), GpuType::Short});
  }
  return parts;
}

// Lists shorter than the positions are filled up with defaults, vertex by vertex. `i` itself has
// to be a valid position.
MeshVertex MakeVertex(const Mesh& mesh, size_t i, size_t object) {
  Vec3 normal = i < mesh.normals.size() ? mesh.normals[i] : Vec3(0, 1, 0);
  Color c = i < mesh.colors.size() ? mesh.colors[i] : kWhite;
  return {mesh.positions[i],
          {ToShort(normal.x), ToShort(normal.y), ToShort(normal.z)},
          int16_t(object),
          i < mesh.uvs.size() ? mesh.uvs[i] : Vec2(0),
          {ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a)}};
}

// A vertex without any weight hangs on the first bone; it would fly to the origin otherwise.
void SetWeights(SkinVertex& vertex, const SkinWeight& from, uint16_t& bones) {
  bool none = from.weight[0] + from.weight[1] + from.weight[2] + from.weight[3] <= 0;
  for (size_t i = 0; i < 4; ++i) {
    float weight = none ? float(i == 0) : from.weight[i];
    vertex.weight[i] = ToShort(weight);
    // A slot without weight gets bone 0, so that a stray index in it does not raise `bones`. The
    // others are capped at 340, the last matrix there is room for.
    vertex.bone[i] = none || weight == 0 ? uint16_t(0) : std::min<uint16_t>(from.bone[i], MeshBuffers::kMostBones - 1);
    bones = std::max<uint16_t>(bones, vertex.bone[i] + 1);
  }
}

void AddTo(uint64_t& stamp, uint32_t version) {
  // The multiplication makes the order count: the same versions on other streams give another
  // stamp.
  stamp = (stamp ^ version) * 0x9E3779B97F4A7C15u;
  stamp ^= stamp >> 29;
}

// A mesh that was never filled gets stamp 0, as new buffers have, so nothing is sent for it.
uint64_t VerticesStamp(const Mesh& mesh) {
  uint64_t stamp = 0;
  for (uint32_t version : {mesh.positions.Version(), mesh.normals.Version(), mesh.uvs.Version(), mesh.colors.Version(),
                           mesh.weights.Version()})
    AddTo(stamp, version);
  return stamp;
}

// The number of vertices decides which triangles are sound.
uint64_t TrianglesStamp(const Mesh& mesh) {
  uint64_t stamp = 0;
  AddTo(stamp, uint32_t(mesh.positions.size()));
  for (auto& part : mesh.triangles) AddTo(stamp, part.Version());
  return stamp;
}

// Particles and cloth are filled anew in every frame, and crowds bring many bodies, so the memory for that is kept.
template <class T>
std::vector<T>& Scratch() {
  // One list for each T, shared by all callers: a result holds until the next call with the same
  // T, and two threads must not fill at once.
  static std::vector<T> list;
  list.clear();
  return list;
}

// The part that each vertex belongs to. Nothing when that is the first one for all, or when parts share vertices.
std::vector<uint8_t> PartsOfVertices(const Mesh& mesh) {
  if (mesh.triangles.size() < 2 || mesh.triangles.size() > MeshBuffers::kMostObjects) return {};
  constexpr uint8_t kNone = 255;
  static_assert(MeshBuffers::kMostObjects < kNone);
  std::vector<uint8_t> parts(mesh.positions.size(), kNone);
  for (uint8_t part = 0; part < mesh.triangles.size(); ++part)
    for (const uint32_t i : mesh.triangles[part]) {
      if (i >= parts.size()) continue;
      // Parts {0, 1, 2} and {2, 3, 4} share vertex 2, which ends the search with nothing; {0, 1,
      // 2} and {3, 4, 5} give 0, 0, 0, 1, 1, 1.
      if (parts[i] != part && parts[i] != kNone) return {};
      parts[i] = part;
    }
  // Vertices that no triangle uses keep 255; no index leads to them.
  return parts;
}

void FillVertices(MeshBuffers& to, const Mesh& mesh, std::span<const uint8_t> parts) {
  to.bones = 0;
  const size_t count = mesh.positions.size();
  const auto partOf = [&](size_t i) { return parts.empty() ? 0 : parts[i]; };
  if (mesh.weights.empty()) {
    auto& vertices = Scratch<MeshVertex>();
    vertices.reserve(count);
    for (size_t i = 0; i < count; ++i) vertices.push_back(MakeVertex(mesh, i, partOf(i)));
    return to.gpu.SetVertices<MeshVertex>(vertices);
  }
  auto& vertices = Scratch<SkinVertex>();
  vertices.resize(count);
  for (size_t i = 0; i < count; ++i) {
    static_cast<MeshVertex&>(vertices[i]) = MakeVertex(mesh, i, partOf(i));
    // A vertex past the end of the weights gets the default, which is full weight on bone 0.
    SetWeights(vertices[i], i < mesh.weights.size() ? mesh.weights[i] : SkinWeight(), to.bones);
  }
  to.gpu.SetVertices<SkinVertex>(vertices);
}

bool IsSound(const Mesh& mesh, const Stream<uint32_t>& part) {
  return std::ranges::all_of(part, [&](uint32_t i) { return i < mesh.positions.size(); });
}

void FillTriangles(MeshBuffers& to, const Mesh& mesh, bool partsAreObjects) {
  to.parts.clear();
  auto& all = Scratch<uint32_t>();
  for (auto& part : mesh.triangles) {
    const bool sound = IsSound(mesh, part);
    // An unsound part keeps its place with count 0, so part numbers still match the sub-meshes.
    // Parts of 6, unsound and 3 indices become {0, 6}, {6, 0} and {6, 3}.
    to.parts.push_back({all.size(), sound ? part.size() : 0, partsAreObjects ? to.parts.size() : 0});
    if (sound) all.insert(all.end(), part.begin(), part.end());
  }
  // With 65535 vertices the highest index is 65534, so 16 bits are enough and halve the memory.
  if (mesh.positions.size() > 65535) return to.gpu.SetIndices(std::span<const uint32_t>(all));
  // Another element type means another scratch list, so `all` is still intact while it is copied.
  auto& narrow = Scratch<uint16_t>();
  narrow.assign(all.begin(), all.end());
  to.gpu.SetIndices(std::span<const uint16_t>(narrow));
}

}  // namespace

// `skinned` is declared before `gpu`, so it is already set when the vertex size and the layout are
// chosen by it.
MeshBuffers::MeshBuffers(bool isSkinned)
    : skinned(isSkinned), gpu(skinned ? sizeof(SkinVertex) : sizeof(MeshVertex), Layout(skinned)) {}

const MeshBuffers& BuffersOf(const Mesh& mesh) {
  auto& buffers = mesh._buffers;
  // DropCpuCopy has emptied the lists, so their stamps would no longer fit; what it filled before
  // is final.
  if (!mesh._readable) return *buffers;
  const uint64_t vertices = VerticesStamp(mesh), triangles = TrianglesStamp(mesh);
  if (buffers && buffers->vertices == vertices && buffers->triangles == triangles) return *buffers;
  bool skinned = !mesh.weights.empty();
  // Buffers that a copy still holds are left to it, since filling them here would change what the
  // copy draws. A change between skinned and unskinned needs new ones too, because vertex size and
  // layout are fixed when they are made.
  if (!buffers || buffers.use_count() > 1 || buffers->skinned != skinned)
    buffers = std::make_shared<MeshBuffers>(skinned);
  const auto parts = PartsOfVertices(mesh);
  // Cloth and what lies on the ground move their vertices in every frame, but keep their triangles.
  const bool newTriangles = std::exchange(buffers->triangles, triangles) != triangles;
  // Each vertex carries the number of its part, so with several parts, now or at the last fill,
  // new triangles call for new vertices as well. Must run before FillTriangles, which replaces the
  // old `parts`.
  const bool newParts = newTriangles && std::max(mesh.triangles.size(), buffers->parts.size()) > 1;
  // The exchange stands left of the || so that the new stamp is stored even when newParts alone
  // would decide.
  if (std::exchange(buffers->vertices, vertices) != vertices || newParts) FillVertices(*buffers, mesh, parts);
  if (newTriangles) FillTriangles(*buffers, mesh, !parts.empty());
  return *buffers;
}

void MeshCollection::Clear() {
  _vertices.clear();
  _indices.clear();
}

// Adds nothing and returns 0 when there is no first part or one of its indices is out of range.
size_t MeshCollection::Add(const Mesh& mesh, size_t object) {
  if (mesh.triangles.empty() || !IsSound(mesh, mesh.triangles[0])) return 0;
  const auto first = uint32_t(_vertices.size());
  for (size_t i = 0; i < mesh.positions.size(); ++i) _vertices.push_back(MakeVertex(mesh, i, object));
  // Indices move past the vertices that were there before: with 4 of them, index 2 becomes 6.
  for (const uint32_t i : mesh.triangles[0]) _indices.push_back(first + i);
  return mesh.triangles[0].size();
}

void MeshCollection::Send() {
  // Without indices the GPU keeps its former content, while IndexCount() is 0.
  if (_indices.empty()) return;
  _buffers.gpu.SetVertices<MeshVertex>(_vertices);
  _buffers.gpu.SetIndices(_indices);
}

}  // namespace engine
