/*
 * Builds ground and lake meshes from small inputs and measures their triangles from above, where
 * the sign of the area tells whether a triangle faces up. The expected areas are worked out by
 * hand from the outlines.
 */
#include <doctest/doctest.h>

#include <numeric>

#include "engine/assets/fields.h"
#include "engine/render/renderer.h"
#include "world/map_collision.h"
#include "world/mesh_builder.h"

namespace {

// Twice the area of each triangle, as seen from above; negative for one that faces down.
std::vector<float> UpwardAreas(const Mesh& mesh) {
  std::vector<float> areas;
  const auto& indices = mesh.triangles[0];
  for (size_t i = 0; i < indices.size(); i += 3) {
    const Vec3 corner = mesh.positions[indices[i]];
    areas.push_back(glm::cross(mesh.positions[indices[i + 1]] - corner, mesh.positions[indices[i + 2]] - corner).y);
  }
  return areas;
}

}  // namespace

TEST_CASE("a collision file gives the triangles that can be walked on") {
  const auto read = [](std::string_view tris) {
    // The first three vertices span a floor whose doubled area is 2 * 2 = 4. The fourth lies 900
    // up and makes a triangle too high to walk on.
    const auto json = fmt::format(R"({{"verts":[0,0,0, 0,0,2, 2,0,0, 0,900,0],"tris":[{}]}})", tris);
    const auto mesh = QelMapCollision::ReadCollisionMesh(json, "test");
    return mesh ? UpwardAreas(*mesh) : std::vector<float>();
  };
  CHECK(read("0,1,2, 0,2,1") == std::vector<float>{4, 4});                   // a floor is turned up
  CHECK(read("0,1,2, 0,1,3, 0,1,4, 0,1,-1, 0,1") == std::vector<float>{4});  // too high, no vertex, cut short
  CHECK(read("0,1,9").empty());
  CHECK(!QelMapCollision::ReadCollisionMesh(R"({"verts":[0,0,0, 0,0,2, 2,0)", "test"));
}

TEST_CASE("a lake's surface fills its outline, and not its bays") {
  Node& node = Node::Create("Lake");
  auto& lake = node.Add<MeshBuilder>();
  lake.points = {{0, 2, 0}, {40, 2, 0}, {40, 2, 10}, {10, 2, 10}, {10, 2, 40}, {0, 2, 40}};
  lake.maximumArea = 20;
  SUBCASE("anticlockwise") {}
  // The test runs once for each subcase, so both directions of the outline must give triangles
  // that face up.
  SUBCASE("clockwise") { std::ranges::reverse(lake.points); }
  lake.GenerateMesh();
  const std::vector<float> areas = UpwardAreas(*node.Get<MeshRenderer>()->mesh);
  // The L shape covers 40 * 10 + 10 * 30 = 700, and the areas are doubled. A filled bay would add
  // to that.
  CHECK(std::accumulate(areas.begin(), areas.end(), 0.f) == doctest::Approx(2 * 700));
  CHECK(std::ranges::min(areas) > 0);
  CHECK(std::ranges::max(areas) <= 2 * lake.maximumArea);
  Destroy(node);
}
