// Renderers: draw meshes where their object stands.
//
//   auto& crate = node.Add<MeshRenderer>();
//   crate.mesh = Mesh::Cube();
//   crate.shared = {wood};
//   crate.SetOverride({.color = kHighlight});   // the material stays as it is
#pragma once
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/component.h"

namespace engine {

class DrawList;

using MaterialList = std::vector<std::shared_ptr<Material>>;  // one per sub-mesh; parts without one aren't drawn

// Values that replace the material's for one renderer, without copying the material.
struct Override {
  std::optional<Color> color;
  std::optional<Vec2> uvOffset;
  std::shared_ptr<Texture> texture;
};

class Renderer : public Component {
 public:
  MaterialList shared;                               // read it, or replace it as a whole
  Material& Own(int slot = 0);                       // puts a copy into `shared` once, then returns the same copy
  void SetOverride(const Override&, int slot = -1);  // -1 = every slot; a slot's own wins
  void ClearOverride(int slot = -1);
  void SetFade(float alpha) { _fade = alpha; }  // below 1: drawn blended, whatever the material says

  bool forcedOff = false;  // hidden against the will of whoever enables it
  bool castShadows = true, receiveShadows = true, lightMapped = false;
  bool givesWay = true;  // to a camera's subject that it hides, unless it has bones

  virtual Mesh* GetMesh() const = 0;
  virtual Box Bounds() const;      // world box of the mesh at its object; never the animated pose
  virtual Box CullBounds() const;  // what must be in view for it to be drawn
  bool Seen() const;               // inside some camera's view in the last drawn frame
  virtual void Submit(DrawList&);  // adds its draws; called when it is in view
  static void Fields(FieldList&);

 private:
  friend class DrawList;
  float _fade = 1;
  int _seenFrame = -1;
  std::vector<std::pair<int, Override>> _overrides;
  std::vector<std::shared_ptr<Material>> _owned;
};

void KeepWhole(Node&);  // what belongs to a body: none of its renderers gives way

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
  Vec3 cullCenter{0}, cullSize{0};  // in the root bone's space; without a size the mesh's own
  Mesh* GetMesh() const override { return mesh.get(); }
  Box CullBounds() const override;
  void Submit(DrawList&) override;
  Mat4 SkinMatrix(size_t bone) const;  // from the mesh's space into the world
  static void Fields(FieldList&);
};

}  // namespace engine
