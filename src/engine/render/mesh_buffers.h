// A mesh as the GPU has it.
#pragma once
#include "engine/gpu/gpu.h"
#include "engine/render/mesh.h"

namespace engine {

struct MeshBuffers {
  static constexpr uint16_t kMostBones = 341;  // as many matrices as a uniform block holds

  struct Part {
    size_t first, count;  // indices
  };
  explicit MeshBuffers(bool skinned);
  const bool skinned;
  uint64_t vertices = 0, triangles = 0;  // stamps of the content that they were made from
  std::vector<Part> parts;
  uint16_t bones = 0;  // highest bone index in use + 1; 0 without weights
  GpuMesh gpu;
};

const MeshBuffers& BuffersOf(const Mesh&);  // filled anew when the mesh has changed

}  // namespace engine
