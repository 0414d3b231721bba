// Terrain: a square grid of heights. Its object's position is the lowest corner; rotation and scale are ignored.
//
//   if (auto terrain = Terrain::Main(); terrain && terrain->Contains(at.x, at.z))
//     at.y = terrain->SampleHeight(at.x, at.z) + terrain->Origin().y;
//
// In a scene or template:
//   {"type": "Terrain", "heights": "Maps/town/heights", "size": [256, 40, 256], "material": "Maps/town/Terrain"}
#pragma once
#include "engine/render/material.h"
#include "engine/render/mesh.h"
#include "engine/scene/component.h"

namespace engine {

class DrawList;

// As a file: N * N little-endian 16-bit numbers, x fastest, the first row at z = 0.
class HeightMap : public Asset {
 public:
  static constexpr std::string_view kEndings = ".bytes";
  static std::shared_ptr<HeightMap> Load(const AssetSource&);
  static std::shared_ptr<HeightMap> Make(std::vector<float> heights);  // throws unless they fill a square

  int Resolution() const { return _resolution; }              // points along a side, at least 2
  std::span<const float> Values() const { return _heights; }  // 0 to 1, row by row
  float At(int x, int z) const;                               // beyond the border: the border's

 private:
  int _resolution = 0;
  std::vector<float> _heights;
};

// Drawing, sampling and colliders all split a quad along the diagonal from (x, z) to (x + 1, z + 1).
class Terrain : public Component {
 public:
  std::shared_ptr<HeightMap> heights;  // none: flat, and not drawn
  Vec3 size{1};                        // metres; y is the height of the value 1
  std::shared_ptr<Material> material;  // none: plain grey
  float baseMapDistance = 1000;        // only stored: the far plane is too near for levels of detail

  static Ref<Terrain> Main();                 // the first running one
  static std::vector<Ref<Terrain>> Active();  // all running ones, oldest first

  Vec3 Origin() const;
  Box Bounds() const;
  bool Contains(float x, float z) const;       // world coordinates, borders included
  float SampleHeight(float x, float z) const;  // at world coordinates, without the terrain's own y
  Vec3 SampleNormal(float u, float v) const;   // u and v run from 0 to 1 across the terrain
  Vec3 Vertex(int x, int z) const;             // a point of the grid, relative to the origin

  void Submit(DrawList&);
  static void Fields(FieldList&);

 private:
  struct Chunk {
    Box bounds;
    int x = 0;
    int z = 0;
    std::shared_ptr<Mesh> mesh;  // made when it first comes into view
  };
  Vec3 NormalAt(int x, int z) const;
  void CutIntoChunks();
  std::shared_ptr<Mesh> MeshOf(const Chunk&) const;

  std::vector<Chunk> _chunks;
  uint32_t _chunkedHeights = 0;
  Vec3 _chunkedSize{0};
};

}  // namespace engine
