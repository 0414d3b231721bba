// The draws of one pass in their order, with the data of all programs in one buffer. Renderers and terrains that are
// in view submit themselves.
//
//   list.Build(RenderView(camera), frame);
//   Gpu::SetTarget(&target);
//   list.Draw();
#pragma once
#include "engine/render/camera.h"
#include "engine/render/draw_batches.h"
#include "engine/render/render_view.h"
#include "engine/render/renderer.h"
#include "engine/render/skin_matrices.h"
#include "engine/render/uniform_data.h"
#include "engine/scene/node.h"

namespace engine {

// A finished shadow map, for the pass that receives its shadows.
struct Shadow {
  const Light* light = nullptr;
  const Texture* depths = nullptr;
  RenderView view;
  float texelSize = 0;   // metres
  float depthRange = 1;  // metres
};

// One sub-mesh with its material.
struct MeshPart {
  const MeshBuffers* mesh = nullptr;
  const Mesh* small = nullptr;  // instead of it, see DrawItem
  size_t part = 0;
  const Material* material = nullptr;
  const Mat4* world = nullptr;  // none: the vertices are in world space
  Box bounds;
  uint8_t layer = 0;
  bool receiveShadows = true;
  bool givesWay = true;
  float fade = 1;
  const Override* values = nullptr;
  std::optional<size_t> bones;  // where its skin matrices lie in the list's data
};

class DrawList {
 public:
  void Build(const RenderView&, int frame, const Shadow* = nullptr);  // marks what is seen
  void BuildCasters(const RenderView&);                               // only the depths of what casts shadows
  void Draw();                                                        // into the target that is set
  size_t Size() const { return _batches.ObjectCount(); }

  bool waitsForTextures = true;  // else what has a texture that is still being decoded is left out

  // For those who submit.
  const RenderView& View() const { return _view; }
  bool CastersOnly() const { return _castersOnly; }
  void Add(const MeshPart&);
  void AddMesh(const Renderer&, const Mesh&, const Mat4* world, const SkinnedRenderer* skin = nullptr);

 private:
  struct Lights {
    size_t place = 0;  // in the data; 0 = not made yet
    size_t count = 0;
  };

  void Begin(const RenderView&, const Shadow*, bool castersOnly);
  bool InView(const Renderer&) const;
  const Lights& LightsFor(uint8_t layer);
  size_t PlaceOf(const MaterialBlock&);
  ObjectBlock ObjectOf(const MeshPart&, const Mat4& world) const;
  void AddLighting(const MeshPart&, DrawItem&);

  RenderView _view;
  std::optional<RenderView> _wayToSubject;  // what it sees may hide the body that the camera follows
  const Shadow* _shadow = nullptr;
  bool _castersOnly = false;
  size_t _viewBlock = 0;
  std::array<Lights, 32> _lightsOfLayer;
  std::vector<std::pair<MaterialBlock, size_t>> _looks;  // with their places in the data
  DrawBatches _batches;
  UniformData _data;
  SkinMatrices _skins;
};

}  // namespace engine
