#include "engine/render/mesh_buffers.h"

#include "engine/gpu/texture.h"

namespace engine {

namespace {

using Shorts = std::array<int16_t, 4>;

struct Vertex {
  Vec3 position;
  Shorts normal;
  Vec2 uv;
  Pixel color;
};
struct SkinVertex : Vertex {
  std::array<uint16_t, 4> bone;
  Shorts weight;
};

// NaN fails the comparison and becomes the lowest value.
int16_t ToShort(float v) { return v > -1 ? int16_t(std::min(v, 1.f) * 32767 + std::copysign(0.5f, v)) : -32767; }
uint8_t ToByte(float v) { return v > 0 ? uint8_t(std::min(v, 1.f) * 255 + 0.5f) : 0; }

std::vector<VertexPart> Layout(bool skinned) {
  std::vector<VertexPart> parts{{0, 3, offsetof(Vertex, position)},
                                {1, 4, offsetof(Vertex, normal), GpuType::Short},
                                {2, 2, offsetof(Vertex, uv)},
                                {3, 4, offsetof(Vertex, color), GpuType::Byte}};
  if (skinned) {
    parts.push_back({4, 4, sizeof(Vertex), GpuType::Integer16});
    parts.push_back({5, 4, sizeof(Vertex) + sizeof(SkinVertex::bone), GpuType::Short});
  }
  return parts;
}

Vertex MakeVertex(const Mesh& mesh, size_t i) {
  Vec3 normal = i < mesh.normals.size() ? mesh.normals[i] : Vec3(0, 1, 0);
  Color c = i < mesh.colors.size() ? mesh.colors[i] : kWhite;
  return {mesh.positions[i],
          {ToShort(normal.x), ToShort(normal.y), ToShort(normal.z), 0},
          i < mesh.uvs.size() ? mesh.uvs[i] : Vec2(0),
          {ToByte(c.r), ToByte(c.g), ToByte(c.b), ToByte(c.a)}};
}

// A vertex without any weight hangs on the first bone; it would fly to the origin otherwise.
void SetWeights(SkinVertex& vertex, const SkinWeight& from, uint16_t& bones) {
  bool none = from.weight[0] + from.weight[1] + from.weight[2] + from.weight[3] <= 0;
  for (size_t i = 0; i < 4; ++i) {
    float weight = none ? float(i == 0) : from.weight[i];
    vertex.weight[i] = ToShort(weight);
    vertex.bone[i] = none || weight == 0 ? uint16_t(0) : std::min<uint16_t>(from.bone[i], MeshBuffers::kMostBones - 1);
    bones = std::max<uint16_t>(bones, vertex.bone[i] + 1);
  }
}

void AddTo(uint64_t& stamp, uint32_t version) {
  stamp = (stamp ^ version) * 0x9E3779B97F4A7C15u;
  stamp ^= stamp >> 29;
}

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
  static std::vector<T> list;
  list.clear();
  return list;
}

void FillVertices(MeshBuffers& to, const Mesh& mesh) {
  to.bones = 0;
  size_t count = mesh.positions.size();
  if (mesh.weights.empty()) {
    auto& vertices = Scratch<Vertex>();
    vertices.reserve(count);
    for (size_t i = 0; i < count; ++i) vertices.push_back(MakeVertex(mesh, i));
    return to.gpu.SetVertices<Vertex>(vertices);
  }
  auto& vertices = Scratch<SkinVertex>();
  vertices.resize(count);
  for (size_t i = 0; i < count; ++i) {
    static_cast<Vertex&>(vertices[i]) = MakeVertex(mesh, i);
    SetWeights(vertices[i], i < mesh.weights.size() ? mesh.weights[i] : SkinWeight(), to.bones);
  }
  to.gpu.SetVertices<SkinVertex>(vertices);
}

void FillTriangles(MeshBuffers& to, const Mesh& mesh) {
  to.parts.clear();
  auto& all = Scratch<uint32_t>();
  for (auto& part : mesh.triangles) {
    bool sound = std::ranges::all_of(part, [&](uint32_t i) { return i < mesh.positions.size(); });
    to.parts.push_back({all.size(), sound ? part.size() : 0});
    if (sound) all.insert(all.end(), part.begin(), part.end());
  }
  if (mesh.positions.size() > 65535) return to.gpu.SetIndices(std::span<const uint32_t>(all));
  auto& narrow = Scratch<uint16_t>();
  narrow.assign(all.begin(), all.end());
  to.gpu.SetIndices(std::span<const uint16_t>(narrow));
}

}  // namespace

MeshBuffers::MeshBuffers(bool isSkinned)
    : skinned(isSkinned), gpu(skinned ? sizeof(SkinVertex) : sizeof(Vertex), Layout(skinned)) {}

const MeshBuffers& BuffersOf(const Mesh& mesh) {
  auto& buffers = mesh._buffers;
  if (!mesh._readable) return *buffers;
  const uint64_t vertices = VerticesStamp(mesh), triangles = TrianglesStamp(mesh);
  if (buffers && buffers->vertices == vertices && buffers->triangles == triangles) return *buffers;
  bool skinned = !mesh.weights.empty();
  if (!buffers || buffers.use_count() > 1 || buffers->skinned != skinned)
    buffers = std::make_shared<MeshBuffers>(skinned);
  // Cloth and what lies on the ground move their vertices in every frame, but keep their triangles.
  if (std::exchange(buffers->vertices, vertices) != vertices) FillVertices(*buffers, mesh);
  if (std::exchange(buffers->triangles, triangles) != triangles) FillTriangles(*buffers, mesh);
  return *buffers;
}

}  // namespace engine
