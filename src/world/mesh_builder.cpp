/*
 * Turns the outline of a lake into a triangle mesh over the x-z plane. GenerateMesh drops the
 * heights, has Triangulation clip the outline into triangles, flip their edges towards Delaunay
 * and add inner points, and then gives each vertex a height through HeightAt. The vertex list of
 * the triangulation only grows, so the indices in its triangles stay valid. Clipping has to come
 * first, because flipping and refining work on the triangles it leaves.
 */
#include "world/mesh_builder.h"

#include <numeric>

#include "engine/assets/fields.h"
#include "engine/base/log.h"
#include "engine/render/renderer.h"
#include "engine/scene/scenes.h"

namespace {

using Triangle = std::array<uint32_t, 3>;  // counter-clockwise

constexpr size_t kMostVertices = 2000;  // ends the refinement of outlines that can't meet the limits

// Twice the signed area of a, b, c: above 0 when they run counter-clockwise, 0 when they lie on
// one line. For (0,0), (1,0), (0,1) it is 1.
float Cross(Vec2 a, Vec2 b, Vec2 c) { return (b.x - a.x) * (c.y - a.y) - (b.y - a.y) * (c.x - a.x); }

// In radians, from 0 to pi. atan2 needs no division by the side lengths, so a side of no length
// can't divide by zero.
float AngleAt(Vec2 tip, Vec2 a, Vec2 b) { return std::atan2(std::abs(Cross(tip, a, b)), glm::dot(a - tip, b - tip)); }

// A constrained Delaunay triangulation of a simple polygon. Edges of the outline have no twin, and so are never
// flipped.
struct Triangulation {
  std::vector<Vec2> vertices;
  std::vector<Triangle> triangles;

  explicit Triangulation(std::vector<Vec2> outline) : vertices(std::move(outline)) {
    ClipEars();
    FlipToDelaunay();
  }

  float Area(const Triangle& t) const { return Cross(vertices[t[0]], vertices[t[1]], vertices[t[2]]) / 2; }

  // How far the point lies inside the triangle's nearest edge, as an area; below 0 outside.
  float Depth(const Triangle& t, Vec2 point) const {
    const auto [a, b, c] = std::array{vertices[t[0]], vertices[t[1]], vertices[t[2]]};
    return std::min({Cross(a, b, point), Cross(b, c, point), Cross(c, a, point)});
  }

  void ClipEars() {
    std::vector<uint32_t> ring(vertices.size());
    std::iota(ring.begin(), ring.end(), 0);
    float area = 0;
    for (uint32_t i = 1; i + 1 < ring.size(); ++i) area += Area({0, i, i + 1});
    // The fan from corner 0 sums to a negative area for a clockwise outline. The ear test below
    // relies on counter-clockwise corners.
    if (area < 0) std::ranges::reverse(ring);
    // Misses counts the corners tried since the last cut. A whole round without an ear ends the
    // loop, which would otherwise never stop on an outline that can't be clipped further.
    for (size_t at = 0, misses = 0; ring.size() >= 3 && misses < ring.size(); at = (at + 1) % ring.size()) {
      const size_t tip = (at + 1) % ring.size();
      const Triangle ear{ring[at], ring[tip], ring[(at + 2) % ring.size()]};
      const auto blocks = [&](uint32_t other) {
        // A corner lying exactly on the ear's edge has depth 0 and blocks it too.
        return !std::ranges::count(ear, other) && Depth(ear, vertices[other]) >= 0;
      };
      ++misses;
      if (Area(ear) <= 0 || std::ranges::any_of(ring, blocks)) continue;
      triangles.push_back(ear);
      ring.erase(ring.begin() + ptrdiff_t(tip));
      misses = 0;
    }
  }

  // One pass over all edges; each triangle takes part in one flip at most.
  bool FlipOnce() {
    // Keyed by directed edge. Neighbours are both counter-clockwise, so they run along their
    // common edge in opposite directions, and {b, a} finds the triangle across {a, b}.
    std::map<std::pair<uint32_t, uint32_t>, std::pair<size_t, uint32_t>> edges;  // to its triangle and opposite vertex
    std::vector<bool> flipped(triangles.size());
    for (size_t t = 0; t < triangles.size(); ++t) {
      for (size_t k = 0; k < 3 && !flipped[t]; ++k) {
        const auto [a, b, c] = Triangle{triangles[t][k], triangles[t][(k + 1) % 3], triangles[t][(k + 2) % 3]};
        edges[{a, b}] = {t, c};
        const auto twin = edges.find({b, a});
        // The entries of a flipped triangle describe its old corners, so they must not be used
        // again in this pass.
        if (twin == edges.end() || flipped[twin->second.first]) continue;
        const auto [other, d] = twin->second;
        const float opposite =
            AngleAt(vertices[c], vertices[a], vertices[b]) + AngleAt(vertices[d], vertices[a], vertices[b]);
        // Angles of 100 and 100 degrees sum to more than 180 and flip the edge. A square's 90 and
        // 90 don't; the slack keeps rounding from flipping its diagonal back and forth.
        if (opposite <= glm::pi<float>() + 1e-3f) continue;
        triangles[t] = {a, d, c};
        triangles[other] = {d, b, c};
        flipped[t] = true;
        flipped[other] = true;
      }
    }
    return std::ranges::count(flipped, true);
  }

  void FlipToDelaunay() {
    // Stops early once a pass flips nothing. The cap on passes ends it even if rounding kept some
    // edges flipping.
    for (size_t pass = 0; pass < vertices.size() && FlipOnce(); ++pass) continue;
  }

  // False for a point outside the outline or on an edge.
  bool Insert(Vec2 point) {
    const auto around = std::ranges::find_if(triangles, [&](const Triangle& t) { return Depth(t, point) > 1e-4f; });
    if (around == triangles.end() || vertices.size() >= kMostVertices) return false;
    const auto [a, b, c] = *around;
    const auto added = uint32_t(vertices.size());
    vertices.push_back(point);
    *around = {a, b, added};
    triangles.insert(triangles.end(), {{b, c, added}, {c, a, added}});
    return true;
  }

  // Splits what is too large, and what is too pointed as long as it isn't small.
  void Refine(float maximumArea, float minimumAngle) {
    for (bool again = true; again;) {
      again = false;
      // Walks a copy, since Insert replaces and appends triangles while the loop runs.
      for (const Triangle& t : std::vector(triangles)) {
        const auto [a, b, c] = std::array{vertices[t[0]], vertices[t[1]], vertices[t[2]]};
        const float sharpest = glm::degrees(std::min({AngleAt(a, b, c), AngleAt(b, c, a), AngleAt(c, a, b)}));
        // With the defaults of 128 and 25 degrees, an area of 40 is split if its sharpest angle is
        // 20, as 40 > 32, but kept if that angle is 30. The centroid cuts a triangle into three of
        // equal area.
        if (Area(t) > (sharpest < minimumAngle ? maximumArea / 4 : maximumArea)) again |= Insert((a + b + c) / 3.f);
      }
      FlipToDelaunay();
    }
  }
};

}  // namespace

// Weighted by the distance to the six nearest points of the shore.
float MeshBuilder::HeightAt(Vec2 place) const {
  const auto distance = [place](Vec3 point) { return glm::distance(Vec2(point.x, point.z), place); };
  // Sorts a copy, because the order of points is the outline itself. It must not be empty, which
  // GenerateMesh has checked.
  std::vector<Vec3> nearest = points;
  std::ranges::sort(nearest, {}, distance);
  // A vertex of the outline takes its own height here; its weight below would divide by zero.
  if (distance(nearest[0]) < 0.001f) return nearest[0].y;
  float sum = 0;
  float weights = 0;
  // The nearest point counts at any distance, so the weights never sum to 0. The others count up
  // to 50 units away.
  for (size_t i = 0; i < std::min<size_t>(nearest.size(), 6) && (i == 0 || distance(nearest[i]) <= 50); ++i) {
    // Heights 10 and 20 at distances 1 and 2 weigh 1 and 0.25, which gives 15 / 1.25 = 12.
    const float weight = 1 / (distance(nearest[i]) * distance(nearest[i]));
    sum += weight * nearest[i].y;
    weights += weight;
  }
  return sum / weights;
}

void MeshBuilder::GenerateMesh(std::shared_ptr<Material> material) {
  if (points.size() < 3) return LogError("En az 3 nokta gerekli.");
  std::vector<Vec2> outline;
  Box extent;
  for (Vec3 point : points) {
    outline.emplace_back(point.x, point.z);
    extent.Add(point);
  }
  Triangulation surface(outline);
  if (maximumArea > 0) surface.Refine(maximumArea, minimumAngle);

  auto mesh = std::make_shared<Mesh>();
  mesh->name = fmt::format("{}_{}", Scenes::Active().Name(), node().Name());
  // The floor keeps the division for the texture coordinates defined when the outline has no
  // extent along an axis.
  const Vec2 span = glm::max(Vec2(extent.Size().x, extent.Size().z), 1e-6f);
  for (Vec2 vertex : surface.vertices) {
    mesh->positions.Edit().emplace_back(vertex.x, HeightAt(vertex), vertex.y);
    mesh->uvs.Edit().push_back((vertex - Vec2(extent.min.x, extent.min.z)) / span);
  }
  std::vector<uint32_t> indices;
  // Counter-clockwise in x and z means a cross product pointing down y, so two corners are swapped
  // to turn it up.
  for (const Triangle& t : surface.triangles) indices.insert(indices.end(), {t[0], t[2], t[1]});
  mesh->SetTriangles(0, std::move(indices));
  mesh->RecalcNormals();
  mesh->RecalcBounds();

  auto& renderer = node().Need<MeshRenderer>();
  renderer.mesh = mesh;
  // Without a material given, one already on the renderer is kept, so building again doesn't undo
  // a choice made there.
  if (material || renderer.shared.empty())
    renderer.shared = {material ? material : Material::Make("Custom/Lake_Shader_Custom")};
}

void MeshBuilder::Fields(FieldList& f) {
  f("points", &MeshBuilder::points);
  f("minimumAngle", &MeshBuilder::minimumAngle);
  f("maximumArea", &MeshBuilder::maximumArea);
}
