// The built-in shapes: made on first use, shared by everybody.
#include "engine/render/mesh.h"

namespace engine {

namespace {

std::shared_ptr<Mesh> Finish(const char* name, Mesh&& mesh, std::vector<uint32_t> triangles) {
  mesh.name = name;
  // The positions must be complete by now, because SetTriangles refuses indices beyond them.
  mesh.SetTriangles(0, std::move(triangles));
  // The capsule brings exact normals. Computed ones would differ along its seam, where two columns
  // of vertices lie on the same spot.
  if (mesh.normals.empty()) mesh.RecalcNormals();
  mesh.RecalcBounds();
  return std::make_shared<Mesh>(std::move(mesh));
}

// A square of width 1 round `center`; seen from the side to which it faces, `right` and `up` are its texture's.
void AddFace(Mesh& mesh, std::vector<uint32_t>& triangles, Vec3 center, Vec3 right, Vec3 up) {
  // Every face gets four vertices of its own. Shared ones would have their normals averaged by
  // RecalcNormals, and the cube's edges would look round.
  auto first = uint32_t(mesh.positions.size());
  for (Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)}) {
    mesh.positions.Edit().push_back(center + right * (corner.x - 0.5f) + up * (corner.y - 0.5f));
    mesh.uvs.Edit().push_back(corner);
  }
  // The corners run bottom left, top left, top right, bottom right, which is clockwise from the
  // front. The normal is therefore up x right.
  for (uint32_t i : {0, 1, 2, 0, 2, 3}) triangles.push_back(first + i);
}

std::shared_ptr<Mesh> MakeFlat(const char* name, Vec3 right, Vec3 up) {
  Mesh mesh;
  std::vector<uint32_t> triangles;
  AddFace(mesh, triangles, Vec3(0), right, up);
  return Finish(name, std::move(mesh), std::move(triangles));
}

std::shared_ptr<Mesh> MakeCube() {
  Mesh mesh;
  std::vector<uint32_t> triangles;
  const Vec3 x(1, 0, 0), y(0, 1, 0), z(0, 0, 1);
  // For each of the six faces up x right points away from the middle; here y x x gives -z, the
  // side on which the center lies.
  AddFace(mesh, triangles, z * -0.5f, x, y);
  AddFace(mesh, triangles, z * 0.5f, -x, y);
  AddFace(mesh, triangles, x * 0.5f, z, y);
  AddFace(mesh, triangles, x * -0.5f, -z, y);
  AddFace(mesh, triangles, y * 0.5f, x, z);
  AddFace(mesh, triangles, y * -0.5f, x, -z);
  return Finish("Cube", std::move(mesh), std::move(triangles));
}

std::shared_ptr<Mesh> MakeCapsule() {
  constexpr int kAround = 24, kRings = 16;  // rings from the bottom to the top, two of them at the cylinder's ends
  Mesh mesh;
  std::vector<uint32_t> triangles;
  // Each ring has 25 vertices for 24 steps: the last repeats the first one's place, but with u = 0
  // instead of 1, so the texture closes without running backwards.
  for (int ring = 0; ring < kRings; ++ring)
    for (int i = 0; i <= kAround; ++i) {
      bool upper = ring >= kRings / 2;
      // Ring 0 gives -90 degrees and ring 15 gives +90. Rings 7 and 8 both give 0, as 7 / 14 - 0.5
      // and (8 - 1) / 14 - 0.5; the cylinder spans the gap between them.
      float tilt = glm::pi<float>() * (float(ring - (upper ? 1 : 0)) / (kRings - 2) - 0.5f);
      float turn = glm::two_pi<float>() * float(i) / kAround;
      Vec3 normal(std::cos(tilt) * std::sin(turn), std::sin(tilt), std::cos(tilt) * std::cos(turn));
      mesh.normals.Edit().push_back(normal);
      // The halves of the ball move apart by 0.5 each, so y runs from -1 to 1, which the next line
      // maps to v from 0 to 1.
      mesh.positions.Edit().push_back(normal * 0.5f + Vec3(0, upper ? 0.5f : -0.5f, 0));
      mesh.uvs.Edit().push_back({1 - float(i) / kAround, (mesh.positions[mesh.positions.size() - 1].y + 1) / 2});
    }
  for (uint32_t ring = 0; ring + 1 < kRings; ++ring)
    for (uint32_t i = 0; i < kAround; ++i) {
      // Ring 1 starts at index 25, so the first square is made of the triangles 0, 1, 25 and 1,
      // 26, 25.
      uint32_t a = ring * (kAround + 1) + i, above = a + kAround + 1;
      for (uint32_t index : {a, a + 1, above, a + 1, above + 1, above}) triangles.push_back(index);
    }
  return Finish("Capsule", std::move(mesh), std::move(triangles));
}

}  // namespace

// A static local is made once, even if several threads ask at the same time. All callers hold the
// same mesh, so whoever wants to change it should take a Copy().
std::shared_ptr<Mesh> Mesh::Cube() {
  static const auto shape = MakeCube();
  return shape;
}

std::shared_ptr<Mesh> Mesh::Capsule() {
  static const auto shape = MakeCapsule();
  return shape;
}

std::shared_ptr<Mesh> Mesh::Plane() {
  // AddFace multiplies by these, so vectors of length 10 make the square 10 m wide; z x x gives +Y
  // as its normal.
  static const auto shape = MakeFlat("Plane", Vec3(10, 0, 0), Vec3(0, 0, 10));
  return shape;
}

std::shared_ptr<Mesh> Mesh::Quad() {
  static const auto shape = MakeFlat("Quad", Vec3(1, 0, 0), Vec3(0, 1, 0));
  return shape;
}

}  // namespace engine
