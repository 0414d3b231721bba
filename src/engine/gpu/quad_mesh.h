// Quads that are written anew in every frame: four vertices each, in their order around it.
//
//   QuadMesh quads(sizeof(Vertex), {{0, 3, offsetof(Vertex, at)}});
//   quads.SetVertices<Vertex>(vertices);
//   quads.Draw(0, vertices.size() / 4);
#pragma once
#include "engine/gpu/gpu.h"

namespace engine {

class QuadMesh {
 public:
  QuadMesh(size_t stride, std::vector<VertexPart> parts) : _mesh(stride, std::move(parts)) {}

  template <class V>
  void SetVertices(std::span<const V> vertices) {
    _mesh.SetVertices(vertices);
    IndexUpTo(vertices.size() / 4);
  }
  void Draw(size_t first, size_t count) const { _mesh.Draw(first * kIndices, count * kIndices); }

 private:
  static constexpr size_t kIndices = 6;  // of the two triangles of a quad
  void IndexUpTo(size_t quads);

  GpuMesh _mesh;
  size_t _indexed = 0;
};

}  // namespace engine
