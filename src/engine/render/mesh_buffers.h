// A mesh as the GPU has it.
#pragma once
#include "engine/gpu/gpu.h"
#include "engine/gpu/texture.h"
#include "engine/render/mesh.h"

namespace engine {

struct MeshVertex {
  Vec3 position;
  std::array<int16_t, 3> normal;
  int16_t object;  // which of a draw call's objects it belongs to
  Vec2 uv;
  Pixel color;
};

struct MeshBuffers {
  static constexpr uint16_t kMostBones = 341;  // as many matrices as a uniform block holds
  static constexpr size_t kMostObjects = 128;  // of one draw call

  struct Part {
    size_t first, count;  // indices
    size_t object;        // of its vertices: parts that share none are objects of their own
  };
  explicit MeshBuffers(bool skinned);
  const bool skinned;
  uint64_t vertices = 0, triangles = 0;  // stamps of the content that they were made from
  std::vector<Part> parts;
  uint16_t bones = 0;  // highest bone index in use + 1; 0 without weights
  GpuMesh gpu;
};

const MeshBuffers& BuffersOf(const Mesh&);  // filled anew when the mesh has changed

// Copies of small meshes behind each other, written anew for every pass.
class MeshCollection {
 public:
  void Clear();
  size_t Add(const Mesh&, size_t object);  // its first part without weights; how many indices that brought
  size_t IndexCount() const { return _indices.size(); }
  const MeshBuffers& Buffers() const { return _buffers; }
  void Send();

 private:
  std::vector<MeshVertex> _vertices;
  std::vector<uint32_t> _indices;
  MeshBuffers _buffers{false};
};

}  // namespace engine
