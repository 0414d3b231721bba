// A .glb file as the engine's own things: mirrored into its space, with shared meshes, materials and clips, and as a
// tree of nodes.
#pragma once
#include "engine/assets/asset.h"
#include "engine/render/animation.h"
#include "engine/render/gltf_file.h"
#include "engine/render/material.h"
#include "engine/render/mesh.h"

namespace engine {

class GltfModel {
 public:
  explicit GltfModel(const AssetSource&);  // throws GltfError with the reason
  // Decides for clips whose file says nothing of it. None: they don't loop.
  static inline bool (*loopsByName)(std::string_view name) = nullptr;

  std::vector<std::shared_ptr<Mesh>> Meshes();
  std::vector<std::shared_ptr<Material>> Materials();
  std::vector<std::shared_ptr<Clip>> Clips() const;
  // A loose tree (lifecycle.h): the file's nodes under one that is named after the file.
  Node& MakeNodes();

 private:
  std::shared_ptr<Mesh> MakeMesh(const GltfFile::Mesh&);
  void AddVertices(Mesh&, const GltfFile::Attributes&);
  void Bind(Mesh&, int skin);
  std::shared_ptr<Mesh> MeshOf(const GltfFile::Node&);
  std::shared_ptr<Material> MaterialOf(int index);
  std::shared_ptr<Material> MakeMaterial(const GltfFile::Material&);
  std::shared_ptr<Texture> TextureOf(int index);
  Mat4 RestPlace(int node) const;  // below the model's root
  ClipTrack MakeTrack(const GltfFile::Channel&) const;
  const std::string& PathOf(int node) const;
  void Hang(int index, Node& parent, std::vector<Ref<Node>>& made);
  void Dress(const GltfFile::Node&, Node&, std::span<const Ref<Node>> made);
  void Spend(size_t values) const;

  AssetSource _source;
  GltfFile _file;
  std::vector<std::shared_ptr<Mesh>> _meshes;
  std::vector<std::shared_ptr<Material>> _materials;  // the last is for parts without one
  std::vector<std::shared_ptr<Texture>> _textures;
  std::vector<Stream<Mat4>> _bindPoses;     // by skin
  mutable std::vector<std::string> _paths;  // by node
  mutable size_t _spent = 0;
};

}  // namespace engine
