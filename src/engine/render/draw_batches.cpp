/*
 * Gathers the draws of a pass and merges them into as few calls as their order and state allow.
 * Add appends a part to the batch before it when their index ranges touch; Finish then sorts the
 * batches, turns equal solid meshes into instances, copies small meshes together and writes the
 * object blocks. Each batch holds its objects as a chain through `_objects`, which Join extends.
 * `_drawn` points into `_batches`, so nothing may be added between Finish and the next Clear. Draw
 * walks `_drawn` and skips much of the state that the previous batch has already set.
 */
#include "engine/render/draw_batches.h"

#include <bit>

#include "engine/gpu/texture.h"
#include "engine/render/material.h"
#include "engine/render/quality.h"

namespace engine {

namespace {

DrawKind KindOf(const DrawItem& item) {
  // The order of the tests counts: a skinned body in a depth pass is a shadow, and a skinned cloak
  // is a cape.
  if (item.source == ShaderSource::Depth) return DrawKind::Shadows;
  if (item.source == ShaderSource::Effect) return DrawKind::Effects;
  if (item.source != ShaderSource::Surface) return DrawKind::Ground;
  if (item.features & ShaderFeature::Cloak) return DrawKind::Capes;
  return item.features & ShaderFeature::Skinned ? DrawKind::Bodies : DrawKind::Things;
}

}  // namespace

void DrawBatches::Clear() {
  _objects.clear();
  _batches.clear();
  _drawn.clear();
  _smallMeshes.Clear();
}

// Blended draws go from far to near. Solid ones go by program and texture, so that little changes between draws, and
// within those from near to far, so that hidden pixels are not shaded.
uint64_t DrawBatches::OrderOf(const Batch& batch) {
  // The queue fills the top 16 bits. Below it solid draws have the source from bit 45, the
  // features from 36, the texture from 16 and the distance in the last 16, so a source must stay
  // below 8 and the features below 512.
  const uint64_t first = uint64_t(glm::clamp(batch.queue, 0, 65535)) << 48;
  // The bits of floats that are not negative sort like the numbers themselves. Solid draws keep
  // only the upper half, in which 10 and 10.05 are equal.
  const auto distance = std::bit_cast<uint32_t>(std::max(batch.depth, 0.f));
  if (batch.queue >= kBlendedQueue) return first | ~distance;
  const uint64_t textureId = batch.mainTexture ? batch.mainTexture->Id() & 0xFFFFF : 0;
  return first | uint64_t(batch.source) << 45 | uint64_t(batch.features) << 36 | textureId << 16 | distance >> 16;
}

bool DrawBatches::DrawnAlike(const Batch& a, const Batch& b) {
  // Different materials can share a draw when each has a single texture, as Join gives every
  // object the number of its image. Their other values must lie in the same block, which `look`
  // compares.
  const bool sameTextures =
      a.material == b.material || (a.material->Role().textures.size() == 1 && b.material->Role().textures.size() == 1);
  return sameTextures && a.state == b.state && a.source == b.source && a.look == b.look && a.lights == b.lights &&
         a.bones == b.bones;
}

// Those without cut-out parts may be drawn with the program for them.
bool DrawBatches::IsNextPart(const Batch& last, const Batch& next) {
  using namespace ShaderFeature;
  const unsigned different = (last.features ^ next.features) & ~unsigned(SeveralTextures | Cutout);
  // A part with indices 0 to 299 and object 0 is followed by one that starts at index 300 with
  // object 1. Any gap would draw indices that belong to neither.
  return next.mesh && last.mesh == next.mesh && last.queue == next.queue &&
         last.part.first + last.part.count == next.part.first &&
         last.part.object + last.objectCount == next.part.object && DrawnAlike(last, next) && different == 0;
}

// False when that would need too many textures or objects.
bool DrawBatches::Join(Batch& batch, const Batch& other) {
  // The tests come before the first change, so a false leaves both batches as they were. Only the
  // first object of `other` is taken over, so it must have just one.
  if (batch.part.object + batch.objectCount >= MeshBuffers::kMostObjects) return false;
  const auto images = std::span(batch.images).first(batch.imageCount);
  const auto image = size_t(std::ranges::find(images, other.mainTexture) - images.begin());
  // Neither found nor any room left. An image equal to imageCount is new and gets the next place.
  if (image == batch.images.size()) return false;
  if (image == batch.imageCount) batch.images[batch.imageCount++] = other.mainTexture;
  _objects[other.firstObject].block.image = float(image);
  _objects[batch.lastObject].next = other.firstObject;
  batch.lastObject = other.firstObject;
  ++batch.objectCount;
  return true;
}

void DrawBatches::Add(const DrawItem& item, const ObjectBlock& object) {
  const auto number = uint32_t(_objects.size());
  _objects.push_back({object});
  Batch batch{item};
  batch.images[0] = item.mainTexture;
  batch.firstObject = batch.lastObject = number;
  // Only the latest batch is tried, so the parts of a mesh must be added in a row and in index
  // order.
  if (!_batches.empty() && IsNextPart(_batches.back(), batch) && Join(_batches.back(), batch)) {
    Batch& whole = _batches.back();
    whole.part.count += batch.part.count;
    whole.features |= batch.features;
    if (whole.imageCount > 1) whole.features |= ShaderFeature::SeveralTextures;
    return;
  }
  // Small meshes join only after sorting, when the features are already part of the order, so the
  // program for several textures is chosen in advance.
  if (batch.small) batch.features |= ShaderFeature::SeveralTextures;
  _batches.push_back(batch);
}

// Among those with the same program and texture.
DrawBatches::Batch* DrawBatches::FindSameMesh(const Batch& batch, uint64_t order) {
  constexpr int kDistanceBits = 16;
  // Blended draws must keep their order, skinned ones have bones of their own, and a batch of
  // several parts can't be an instance.
  if (batch.queue >= kBlendedQueue || batch.features & ShaderFeature::Skinned || batch.objectCount > 1) return nullptr;
  for (auto other = _drawn.rbegin(); other != _drawn.rend(); ++other) {
    // Batches that differ only in distance lie side by side in the sorted list, so the search back
    // ends at the first other program or texture. kDistanceBits must match OrderOf.
    if (other->first >> kDistanceBits != order >> kDistanceBits) return nullptr;
    Batch& known = *other->second;
    // One object for each instance: this rules out batches that were joined from several parts.
    if (known.mesh == batch.mesh && known.part.first == batch.part.first && known.objectCount == known.instances &&
        known.mainTexture == batch.mainTexture && DrawnAlike(known, batch))
      return &known;
  }
  return nullptr;
}

void DrawBatches::CopySmallMesh(Batch& into, const Mesh& mesh) {
  // Join has counted the new object already, so its number is one less than the count; the first
  // mesh of a batch gets 0.
  into.part.count += _smallMeshes.Add(mesh, into.objectCount - 1);
}

void DrawBatches::Combine() {
  for (const auto& [order, index] : _sorted) {
    Batch& batch = _batches[index];
    if (batch.small) {
      // Only the draw directly before may take the mesh in; joining an earlier one would change
      // what lies above what.
      Batch* last = _drawn.empty() ? nullptr : _drawn.back().second;
      if (last && last->small && last->features == batch.features && DrawnAlike(*last, batch) && Join(*last, batch)) {
        CopySmallMesh(*last, *batch.small);
        continue;
      }
      batch.mesh = &_smallMeshes.Buffers();
      // Read before the copy, as the mesh is appended at this index.
      batch.part.first = _smallMeshes.IndexCount();
      CopySmallMesh(batch, *batch.small);
    } else if (Batch* known = FindSameMesh(batch, order); known && Join(*known, batch)) {
      ++known->instances;
      continue;
    }
    _drawn.emplace_back(order, &batch);
  }
}

// Their numbers begin with that of the first part's vertices.
void DrawBatches::PlaceObjects(Batch& batch, UniformData& data) {
  const size_t first = batch.part.object;
  auto [place, memory] = data.Room((first + batch.objectCount) * sizeof(ObjectBlock));
  batch.objects = place;
  // Vertices whose numbers start at 2 need their blocks from place 2 on: three objects take room
  // for five, and the first two stay unwritten.
  auto* block = reinterpret_cast<ObjectBlock*>(memory) + first;
  uint32_t object = batch.firstObject;
  for (size_t i = 0; i < batch.objectCount; ++i, object = _objects[object].next) *block++ = _objects[object].block;
}

void DrawBatches::Finish(UniformData& data) {
  _sorted.clear();
  // The index settles ties, so batches with equal order keep the sequence in which they were
  // added.
  for (uint32_t i = 0; i < _batches.size(); ++i) _sorted.emplace_back(OrderOf(_batches[i]), i);
  std::ranges::sort(_sorted);
  Combine();
  // The chains are complete only after Combine.
  for (const auto& [order, batch] : _drawn) PlaceObjects(*batch, data);
  _smallMeshes.Send();
}

void DrawBatches::BindTextures(const Batch& batch, BoundTextures& bound) {
  const std::span<const TextureSlot> slots = batch.material->Role().textures;
  const auto bind = [&](size_t unit, const Texture* texture, TextureSlot::Kind kind) {
    // An empty optional means that the unit's content is unknown, so even a null texture is set
    // the first time.
    if (std::exchange(bound[unit], texture) == texture) return;
    const int mipLimit = kind == TextureSlot::Map ? 0 : quality.textureMipLimit;
    if (kind == TextureSlot::Layers)
      Gpu::SetTextureLayers(int(unit), texture, mipLimit);
    else
      Gpu::SetTexture(int(unit), texture, mipLimit);
  };
  if (batch.imageCount > 1) {
    // The units follow the numbers that Join wrote into the object blocks.
    for (size_t unit = 0; unit < batch.imageCount; ++unit) bind(unit, batch.images[unit], slots[0].kind);
    return;
  }
  for (size_t unit = 0; unit < slots.size(); ++unit) {
    const bool main = slots[unit].property == Property::MainTexture;
    bind(unit, main ? batch.mainTexture : batch.material->GetTexture(slots[unit].property).get(), slots[unit].kind);
  }
}

void DrawBatches::Draw(const UniformData& data) const {
  const Batch* last = nullptr;
  BoundTextures bound;
  for (const auto& [order, batch] : _drawn) {
    // `bound` remembers textures but not their kind, which may differ for another source, so each
    // unit is set anew.
    if (!last || last->source != batch->source) bound = {};
    if (!last || last->source != batch->source || last->features != batch->features)
      ProgramFor(batch->source, batch->features).Use();
    BindTextures(*batch, bound);
    Gpu::SetState(batch->state);
    if (!last || last->look != batch->look) data.Bind(BlockBinding::Material, batch->look, sizeof(MaterialBlock));
    // A place of 0 means that the batch has no lights block.
    if (batch->lights && (!last || last->lights != batch->lights))
      data.Bind(BlockBinding::Lights, batch->lights, sizeof(LightsBlock));
    // Bound at full size however many objects were written; kLongestBlock is asserted to be no
    // shorter.
    data.Bind(BlockBinding::Objects, batch->objects, MeshBuffers::kMostObjects * sizeof(ObjectBlock));
    if (batch->features & ShaderFeature::Skinned) data.Bind(BlockBinding::Bones, batch->bones, kLongestBlock);
    Gpu::drawKind = KindOf(*batch);
    batch->mesh->gpu.Draw(batch->part.first, batch->part.count, batch->instances);
    last = batch;
  }
}

}  // namespace engine
