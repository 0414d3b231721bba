/*
 * Gives renderers their materials, overrides, bounds and draws. The draw list gets a mesh from
 * Submit, with the node's matrix, and for a skinned mesh also the renderer that supplies the
 * bones. Culling uses a box of its own, since an animated body can leave its rest pose.
 */
#include "engine/render/renderer.h"

#include "engine/assets/fields.h"
#include "engine/render/cloth.h"
#include "engine/render/draw_list.h"
#include "engine/render/render.h"
#include "engine/scene/node.h"

namespace engine {

// A negative slot counts as 0, and both lists grow to hold the slot. An empty slot gets a new
// "Standard" material.
Material& Renderer::Own(int slot) {
  auto at = size_t(std::max(slot, 0));
  if (shared.size() <= at) shared.resize(at + 1);
  if (_owned.size() <= at) _owned.resize(at + 1);
  // The copy is remembered in _owned. If someone has since put another material into the slot, the
  // two differ and that one is copied in turn.
  auto& material = shared[at];
  if (!material || material != _owned[at])
    _owned[at] = material = material ? material->Copy() : Material::Make("Standard");
  return *material;
}

// Keeps at most one entry per slot; a second call replaces all values of the first, also those it
// leaves unset.
void Renderer::SetOverride(const Override& values, int slot) {
  auto known = std::ranges::find(_overrides, slot, &std::pair<int, Override>::first);
  if (known == _overrides.end())
    _overrides.emplace_back(slot, values);
  else
    known->second = values;
}

void Renderer::ClearOverride(int slot) {
  std::erase_if(_overrides, [&](auto& o) { return o.first == slot; });
}

Box Renderer::Bounds() const {
  Mesh* mesh = GetMesh();
  return mesh ? mesh->bounds.Moved(node().World()) : Box{node().WorldPos(), node().WorldPos()};
}

Box Renderer::CullBounds() const { return Bounds(); }
// _seenFrame starts at -1 and the count at 0, so nothing counts as seen before the first frame.
bool Renderer::Seen() const { return _seenFrame == Scene3d::DrawnFrames(); }

void Renderer::Submit(DrawList& list) {
  if (const Mesh* mesh = GetMesh()) list.AddMesh(*this, *mesh, &node().World());
}

void KeepWhole(Node& node) {
  node.Each<Renderer>([](Renderer& part) { part.givesWay = false; });
}

void SkinnedRenderer::Submit(DrawList& list) {
  if (!mesh) return;
  // A simulated cloth mesh replaces the skinned one and is passed with neither a matrix nor bones.
  if (auto cloth = node().Get<Cloth>(); cloth && cloth->Simulated())
    list.AddMesh(*this, *cloth->Simulated(), nullptr);
  else
    list.AddMesh(*this, *mesh, &node().World(), this);
}

// The bind pose takes a vertex into the bone's space, the bone's matrix from there into the world.
// A missing bone uses the node's matrix, which leaves its vertices in the rest pose.
Mat4 SkinnedRenderer::SkinMatrix(size_t bone) const {
  if (bone >= bones.size() || !bones[bone]) return node().World();
  return mesh && bone < mesh->bindPoses.size() ? bones[bone]->World() * mesh->bindPoses[bone] : bones[bone]->World();
}

Box SkinnedRenderer::CullBounds() const {
  const Node& root = rootBone ? *rootBone : node();
  if (cullSize != Vec3(0)) return Box{cullCenter - cullSize * 0.5f, cullCenter + cullSize * 0.5f}.Moved(root.World());
  // Limbs leave the box of the rest pose, at most by its length.
  Box rest = Bounds();
  // Half the diagonal in every direction: a rest box of 2 x 2 x 1 has a diagonal of 3 and becomes
  // a cube of 3 around the same centre.
  Vec3 reach(glm::length(rest.Size()) * 0.5f);
  return {rest.Center() - reach, rest.Center() + reach};
}

void Renderer::Fields(FieldList& f) {
  f("materials", &Renderer::shared)("forcedOff", &Renderer::forcedOff);
  f("castShadows", &Renderer::castShadows)("receiveShadows", &Renderer::receiveShadows);
  f("lightMapped", &Renderer::lightMapped);
}

void MeshRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("mesh", &MeshRenderer::mesh);
}

void SkinnedRenderer::Fields(FieldList& f) {
  Renderer::Fields(f);
  f("mesh", &SkinnedRenderer::mesh)("bones", &SkinnedRenderer::bones)("rootBone", &SkinnedRenderer::rootBone);
  f("cullCenter", &SkinnedRenderer::cullCenter)("cullSize", &SkinnedRenderer::cullSize);
}

}  // namespace engine
