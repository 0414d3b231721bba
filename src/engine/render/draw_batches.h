// The draw calls of one pass, in their order. Each costs a phone's driver much time, so one shows as many objects as it
// can: all swords of a kind, the parts of a body, or the small blended meshes that lie one above the other.
//
//   batches.Clear();
//   batches.Add(item, object);
//   batches.Finish(data);
//   data.Send(DrawBatches::kLongestBlock);
//   batches.Draw(data);
#pragma once
#include "engine/render/mesh_buffers.h"
#include "engine/render/shaders.h"
#include "engine/render/uniform_data.h"

namespace engine {

// One object, or one of its materials, and how it is drawn.
struct DrawItem {
  int queue = 0;
  float depth = 0;
  const MeshBuffers* mesh = nullptr;
  MeshBuffers::Part part{};
  const Mesh* small = nullptr;  // instead of these two, when its first part may be copied
  const Material* material = nullptr;
  const Texture* mainTexture = nullptr;
  GpuState state;
  ShaderSource source = ShaderSource::Surface;
  unsigned features = 0;
  size_t look = 0;  // where its blocks lie in the data
  size_t lights = 0;
  size_t bones = 0;
};

class DrawBatches {
 public:
  static constexpr int kBlendedQueue = 3000;  // from here on drawn from far to near
  static constexpr size_t kLongestBlock = size_t(MeshBuffers::kMostBones) * 3 * sizeof(Vec4);
  static_assert(kLongestBlock >= MeshBuffers::kMostObjects * sizeof(ObjectBlock));

  void Clear();
  void Add(const DrawItem&, const ObjectBlock&);
  void Finish(UniformData&);  // nothing is added from here on
  void Draw(const UniformData&) const;
  bool Empty() const { return _batches.empty(); }
  size_t ObjectCount() const { return _objects.size(); }

 private:
  struct Object {
    ObjectBlock block;
    uint32_t next = 0;  // in the same batch
  };
  struct Batch : DrawItem {
    std::array<const Texture*, ShaderRole::kMostTextures> images{};  // the main textures of its objects
    size_t imageCount = 1;
    size_t instances = 1;
    uint32_t firstObject = 0;
    uint32_t lastObject = 0;
    size_t objectCount = 1;
    size_t objects = 0;  // where they lie in the data
  };
  using BoundTextures = std::array<std::optional<const Texture*>, ShaderRole::kMostTextures>;

  static uint64_t OrderOf(const Batch&);
  static bool DrawnAlike(const Batch&, const Batch&);
  static bool IsNextPart(const Batch& last, const Batch& next);
  bool Join(Batch&, const Batch& other);
  Batch* FindSameMesh(const Batch&, uint64_t order);
  void Combine();
  void CopySmallMesh(Batch& into, const Mesh&);
  void PlaceObjects(Batch&, UniformData&);
  static void BindTextures(const Batch&, BoundTextures&);

  std::vector<Object> _objects;
  std::vector<Batch> _batches;
  std::vector<std::pair<uint64_t, uint32_t>> _sorted;  // order and index of each batch
  std::vector<std::pair<uint64_t, Batch*>> _drawn;     // those that others have not joined
  MeshCollection _smallMeshes;
};

}  // namespace engine
