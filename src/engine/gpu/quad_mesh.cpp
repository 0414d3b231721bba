#include "engine/gpu/quad_mesh.h"

namespace engine {

// The indices never change, so they are only sent again when there are more quads than ever before.
void QuadMesh::IndexUpTo(size_t quads) {
  if (quads <= _indexed) return;
  _indexed = quads * 2;
  std::vector<uint32_t> indices;
  indices.reserve(_indexed * kIndices);
  for (uint32_t quad = 0; quad < _indexed; ++quad)
    for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(quad * 4 + corner);
  _mesh.SetIndices(indices);
}

}  // namespace engine
