// What one camera sees, in drawing order, with the data of all programs in one buffer.
#pragma once
#include "engine/render/camera.h"
#include "engine/render/mesh_buffers.h"
#include "engine/render/renderer.h"
#include "engine/render/shaders.h"
#include "engine/render/skin_matrices.h"
#include "engine/render/uniform_data.h"
#include "engine/scene/node.h"

namespace engine {

class DrawList {
 public:
  void Build(const Camera&, int frame);  // marks what is seen
  void Draw();                           // into the target that is set
  size_t Size() const { return _items.size(); }

 private:
  struct Light {
    uint32_t layers;
    Vec4 toLight, color;
  };
  struct Item {
    uint64_t order;
    const MeshBuffers* mesh;
    MeshBuffers::Part part;
    const Material* material;
    const Texture* picture;
    GpuState state;
    unsigned features;
    size_t object, lights, bones;
  };

  void AddView(const Camera&);
  bool InView(const Box&) const;
  void GatherLights();
  size_t LightsFor(uint8_t layer);
  void Add(Renderer&, const SkinnedRenderer*);
  void AddPart(const Renderer&, size_t slot, const Material&, Item);

  Vec3 _eye{0}, _forward{0};
  std::array<Vec4, 6> _planes;
  std::vector<Light> _lights;
  std::array<size_t, 32> _lightsOfLayer;
  size_t _view = 0;
  std::vector<Item> _items;
  UniformData _data;
  SkinMatrices _skins;
};

}  // namespace engine
