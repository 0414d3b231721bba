// Renderers: draw meshes where their object stands.
#pragma once
#include "engine/component.h"
#include "engine/scene3d/material.h"
#include "engine/scene3d/mesh.h"

namespace engine {

using MaterialList = std::vector<std::shared_ptr<Material>>;  // one per sub-mesh; entries may be empty

// Values that replace the material's for one renderer, without copying the material.
struct Override {
  std::optional<Color> color;
  std::optional<Vec2> uvOffset;
  std::shared_ptr<Texture> texture;
};

class Renderer : public Component {
 public:
  MaterialList shared;
  Material& Own(int slot = 0);                       // copies the shared one once, then returns the same copy
  void SetOverride(const Override&, int slot = -1);  // -1 = every slot; a slot's own wins
  void ClearOverride(int slot = -1);
  void SetFade(float alpha) { _fade = alpha; }  // below 1: drawn blended, whatever the material says

  bool visible = true, forcedOff = false;  // two switches: one the owner's, one of whoever hides it against the owner's will
  bool castShadows = true, receiveShadows = true, lightMapped = false;

  virtual Mesh* GetMesh() const = 0;
  Box Bounds() const;  // world box of the mesh at its object; never the animated pose
  bool Seen() const;   // inside some camera's view in the last drawn frame
  static void Fields(FieldList&);

 protected:
  friend class SceneDrawer;
  float _fade = 1;
  uint32_t _seenFrame = 0;
  std::vector<std::pair<int, Override>> _overrides;
  std::vector<std::shared_ptr<Material>> _owned;
};

class MeshRenderer : public Renderer {
 public:
  using Base = Renderer;
  std::shared_ptr<Mesh> mesh;  // may be none
  Mesh* GetMesh() const override { return mesh.get(); }
  static void Fields(FieldList&);
};

class SkinnedRenderer : public Renderer {
 public:
  using Base = Renderer;
  std::shared_ptr<Mesh> mesh;
  std::vector<Ref<Node>> bones;  // as the mesh's weights count them; a missing one rests in its bind position
  Ref<Node> rootBone;
  Box cullBox;  // in the root bone's space; empty: the mesh's
  Mesh* GetMesh() const override { return mesh.get(); }
  static void Fields(FieldList&);
};

}  // namespace engine
