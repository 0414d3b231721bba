/*
 * Writes the bone matrices of skinned renderers into the uniform data and hands out their place,
 * reusing an earlier list where body and bones agree. The lists hold places and renderer pointers,
 * so Clear has to come before either goes stale.
 */
#include "engine/render/skin_matrices.h"

#include "engine/render/mesh_buffers.h"
#include "engine/scene/node.h"

namespace engine {

namespace {

bool SameBody(const SkinnedRenderer& a, const SkinnedRenderer& b) {
  return a.mesh->bindPoses.Version() == b.mesh->bindPoses.Version() && a.bones.size() == b.bones.size() &&
         std::ranges::equal(a.bones, b.bones);
}

}  // namespace

size_t SkinMatrices::Place(const SkinnedRenderer& renderer, size_t count, UniformData& data) {
  const Node* firstBone = renderer.bones.empty() ? nullptr : renderer.bones[0].get();
  auto fits = [&](const List& list) {
    return list.firstBone == firstBone && list.count >= count && SameBody(*list.first, renderer) &&
           (!list.rests || &list.first->node() == &renderer.node());
  };
  auto known = std::find_if(_lists.rbegin(), _lists.rend(), fits);  // renderers of one body come one after the other
  if (known != _lists.rend()) return known->place;
  // Covers all bones even if fewer are asked for, so that later renderers can reuse the list, up
  // to what the shader's block holds.
  count = std::min<size_t>(std::max(count, renderer.bones.size()), MeshBuffers::kMostBones);
  auto [place, memory] = data.Room(count * sizeof(Vec4) * 3);
  auto* rows = reinterpret_cast<Vec4*>(memory);
  bool rests = false;
  for (size_t i = 0; i < count; ++i, rows += 3) {
    rests |= i >= renderer.bones.size() || !renderer.bones[i];
    Mat4 m = renderer.SkinMatrix(i);
    // glm stores columns, so this picks out rows; the fourth is left out.
    for (int row = 0; row < 3; ++row) rows[row] = {m[0][row], m[1][row], m[2][row], m[3][row]};
  }
  _lists.push_back({&renderer, firstBone, count, place, rests});
  return place;
}

}  // namespace engine
