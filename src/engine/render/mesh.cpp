/*
 * Edits a mesh's lists: copying, clearing, new normals, a new box, checked indices. None of it
 * tells the GPU side, which later notices changes by the streams' versions. Positions have to be
 * set first, since the normals, the box and the index check are all worked out from them.
 */
#include "engine/render/mesh.h"

#include "engine/render/mesh_buffers.h"

namespace engine {

std::shared_ptr<Mesh> Mesh::Copy() const { return std::make_shared<Mesh>(*this); }

void Mesh::Clear() {
  positions = normals = {};
  uvs = {};
  colors = {};
  weights = {};
  bindPoses = {};
  triangles.clear();
  bounds = {};
  _readable = true;
  _buffers.reset();
}

void Mesh::RecalcNormals() {
  std::vector<Vec3>& sums = normals.Edit();
  sums.assign(positions.size(), Vec3(0));
  for (auto& part : triangles)
    for (size_t i = 0; i + 2 < part.size(); i += 3) {
      uint32_t a = part[i], b = part[i + 1], c = part[i + 2];
      // Positions may have shrunk since SetTriangles checked the indices, so a triangle that
      // reaches past them is left out.
      if (std::max({a, b, c}) >= sums.size()) continue;
      Vec3 area =
          glm::cross(positions[b] - positions[a], positions[c] - positions[a]);  // large triangles count for more
      sums[a] += area;
      sums[b] += area;
      sums[c] += area;
    }
  for (Vec3& n : sums) n = glm::dot(n, n) > 0 ? glm::normalize(n) : Vec3(0, 1, 0);
}

void Mesh::RecalcBounds() {
  bounds = {};
  for (const Vec3& p : positions) bounds.Add(p);
}

bool Mesh::SetTriangles(size_t part, std::vector<uint32_t> indices) {
  if (indices.size() % 3 || std::ranges::any_of(indices, [&](uint32_t i) { return i >= positions.size(); }))
    return false;
  if (triangles.size() <= part) triangles.resize(part + 1);
  triangles[part] = std::move(indices);
  return true;
}

void Mesh::DropCpuCopy() {
  if (!_readable) return;
  // Has to come before the lists go: once _readable is false, BuffersOf returns what it has
  // without filling it.
  BuffersOf(*this);
  positions = normals = {};
  uvs = {};
  colors = {};
  weights = {};
  triangles.clear();
  _readable = false;
}

}  // namespace engine
