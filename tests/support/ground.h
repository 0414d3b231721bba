// Ground for queries and walkers, on the map's layer. It goes with the object.
//
//   TestGround ground;
//   ground.Quads({Level({-9, -9}, {9, 9}, 0), Wall(-9, 9, 5, 3)});
#pragma once
#include "engine/physics/collider.h"
#include "engine/render/terrain.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

using TestQuad = std::array<Vec3, 4>;

// These face up, or toward -Z. Corners are (x, z).
inline TestQuad Ramp(Vec2 near, Vec2 far, float nearY, float farY) {
  // The order is near left, far left, far right, near right, and it decides which way the quad
  // faces. Turned reverses it to face the other way.
  return {Vec3(near.x, nearY, near.y), Vec3(near.x, farY, far.y), Vec3(far.x, farY, far.y), Vec3(far.x, nearY, near.y)};
}
inline TestQuad Level(Vec2 near, Vec2 far, float y) { return Ramp(near, far, y, y); }
// Both edges lie at the same z, so the ramp stands upright: Wall(-9, 9, 5, 3) rises from y 0 to 3
// at z 5.
inline TestQuad Wall(float left, float right, float z, float height) { return Ramp({left, z}, {right, z}, 0, height); }
inline TestQuad Turned(TestQuad quad) { return {quad[3], quad[2], quad[1], quad[0]}; }

// Each piece hangs below `root`, so the references handed out are good only as long as this object
// lives.
struct TestGround {
  Node& root = Node::Create("Ground");
  ~TestGround() { Destroy(root); }

  Node& Part() {
    Node& node = Node::Create("Part", &root);
    node.layer = 8;
    return node;
  }

  Node& Block(Vec3 min, Vec3 max) {
    Node& node = Part();
    node.SetPos((min + max) * 0.5f);
    node.Add<BoxCollider>().size = max - min;
    return node;
  }

  Node& Quads(const std::vector<TestQuad>& quads) {  // one mesh
    auto mesh = std::make_shared<Mesh>();
    std::vector<uint32_t> indices;
    for (const TestQuad& quad : quads) {
      // Read before the quad's own corners are appended, the size is the number of its first
      // corner: the second quad gets 4, 5, 6 and 4, 6, 7.
      for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(uint32_t(mesh->positions.size()) + corner);
      auto& positions = mesh->positions.Edit();
      positions.insert(positions.end(), quad.begin(), quad.end());
    }
    mesh->SetTriangles(0, indices);
    Node& node = Part();
    node.Add<MeshCollider>().mesh = mesh;
    return node;
  }

  Terrain& Hills(Vec3 origin, Vec3 size, std::vector<float> heights) {
    Node& node = Part();
    node.SetPos(origin);
    auto& terrain = node.Add<Terrain>();
    terrain.heights = HeightMap::Make(std::move(heights));
    terrain.size = size;
    node.Add<TerrainCollider>();
    return terrain;
  }
};
