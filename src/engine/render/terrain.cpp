/*
 * Holds height maps and draws terrain from them in square chunks, whose meshes are made when they
 * first come into view. Heights are shares of 0 to 1 that `size` scales, and Vertex is the common
 * source of positions for meshes, bounds and normals. Submit cuts the chunks anew when the height
 * map or the size changes; a mere move needs no new mesh, as chunks are kept relative to the
 * origin.
 */
#include "engine/render/terrain.h"

#include "engine/assets/fields.h"
#include "engine/render/draw_list.h"

namespace engine {

namespace {

constexpr int kChunkQuads = 32;
constexpr size_t kMostPoints = 4097;

size_t SideOf(size_t count) {
  // Rounding finds the candidate and the product proves it: 10 heights give a side of 3, and 9 is
  // not 10, so they are refused.
  auto side = size_t(std::lround(std::sqrt(double(count))));
  if (side < 2 || side > kMostPoints || side * side != count)
    throw std::runtime_error(fmt::format("{} heights are no square of 2 to {} points a side", count, kMostPoints));
  return side;
}

// Also brings NaN into the range.
float Clamp01(float value) { return value > 0 ? std::min(value, 1.f) : 0; }

// The quad that a point lies in, and where in it.
struct GridPoint {
  glm::ivec2 quad;
  Vec2 within;
};

GridPoint Locate(float u, float v, int resolution) {
  Vec2 at = Vec2(Clamp01(u), Clamp01(v)) * float(resolution - 1);
  // The far edge belongs to the last quad: with 5 points a side, u = 1 gives 4, which becomes quad
  // 3 with 1 within it. So quad + 1 is always a point of the grid.
  glm::ivec2 quad = glm::min(glm::ivec2(at), resolution - 2);
  return {quad, at - Vec2(quad)};
}

const Material& PlainGround() {
  static const auto plain = [] {
    auto made = Material::Make("Diffuse");
    made->Set("_Color", Rgb(0x808080));
    return made;
  }();
  return *plain;
}

}  // namespace

std::shared_ptr<HeightMap> HeightMap::Load(const AssetSource& source) {
  if (source.bytes.size() % 2) throw std::runtime_error("ends within a height");
  size_t side = SideOf(source.bytes.size() / 2);
  std::vector<float> heights(side * side);
  for (size_t i = 0; i < heights.size(); ++i)
    heights[i] = float(int(source.bytes[i * 2]) | int(source.bytes[i * 2 + 1]) << 8) / 65535;
  return Make(std::move(heights));
}

std::shared_ptr<HeightMap> HeightMap::Make(std::vector<float> heights) {
  auto made = std::make_shared<HeightMap>();
  made->_resolution = int(SideOf(heights.size()));
  made->_heights = std::move(heights);
  return made;
}

float HeightMap::At(int x, int z) const {
  return _heights[size_t(std::clamp(z, 0, _resolution - 1) * _resolution + std::clamp(x, 0, _resolution - 1))];
}

Ref<Terrain> Terrain::Main() {
  for (Component* c : ClassOf<Terrain>().live)
    if (c->Running()) return static_cast<Terrain&>(*c);
  return nullptr;
}

std::vector<Ref<Terrain>> Terrain::Active() {
  std::vector<Ref<Terrain>> active;
  for (Component* c : ClassOf<Terrain>().live)
    if (c->Running()) active.push_back(static_cast<Terrain&>(*c));
  return active;
}

Vec3 Terrain::Origin() const { return node().WorldPos(); }
Box Terrain::Bounds() const { return {Origin(), Origin() + size}; }

bool Terrain::Contains(float x, float z) const {
  Box box = Bounds();
  return x >= box.min.x && x <= box.max.x && z >= box.min.z && z <= box.max.z;
}

float Terrain::SampleHeight(float x, float z) const {
  if (!heights) return 0;
  Vec3 origin = Origin();
  auto [quad, within] = Locate((x - origin.x) / size.x, (z - origin.z) / size.z, heights->Resolution());
  float start = heights->At(quad.x, quad.y);
  float end = heights->At(quad.x + 1, quad.y + 1);
  // Follows the triangles of MeshOf, whose diagonal runs from start to end, so that things stand
  // on the drawn ground. Within (0.75, 0.25) the point lies on the side of x + 1, and the height
  // is 0.25 start + 0.5 side + 0.25 end.
  float side = within.x > within.y ? heights->At(quad.x + 1, quad.y) : heights->At(quad.x, quad.y + 1);
  auto [less, more] = std::minmax(within.x, within.y);
  return (start + (side - start) * more + (end - side) * less) * size.y;
}

Vec3 Terrain::SampleNormal(float u, float v) const {
  if (!heights) return {0, 1, 0};
  // Takes shares of the terrain, not world coordinates as SampleHeight does.
  auto [quad, within] = Locate(u, v, heights->Resolution());
  Vec3 front = glm::mix(NormalAt(quad.x, quad.y), NormalAt(quad.x + 1, quad.y), within.x);
  Vec3 back = glm::mix(NormalAt(quad.x, quad.y + 1), NormalAt(quad.x + 1, quad.y + 1), within.x);
  return glm::normalize(glm::mix(front, back, within.y));
}

Vec3 Terrain::Vertex(int x, int z) const {
  if (!heights) return Vec3(0);
  int last = heights->Resolution() - 1;
  Vec2 share = Vec2(std::clamp(x, 0, last), std::clamp(z, 0, last)) / float(last);
  return Vec3(share.x, heights->At(x, z), share.y) * size;
}

Vec3 Terrain::NormalAt(int x, int z) const {
  // Along z first, then x, so that the normal points up. At the border Vertex clamps the outer
  // neighbour to the point itself, which leaves a slope over one quad.
  Vec3 normal = glm::cross(Vertex(x, z + 1) - Vertex(x, z - 1), Vertex(x + 1, z) - Vertex(x - 1, z));
  return glm::length(normal) > 0 ? glm::normalize(normal) : Vec3(0, 1, 0);
}

void Terrain::CutIntoChunks() {
  _chunks.clear();
  _chunkedHeights = heights->Id();
  _chunkedSize = size;
  int quads = heights->Resolution() - 1;
  // 40 quads a side give chunks of 32 and 8. The loops over points include the far border, so
  // neighbours share their edge points and no gap opens.
  for (int z = 0; z < quads; z += kChunkQuads)
    for (int x = 0; x < quads; x += kChunkQuads) {
      Chunk chunk{.x = x, .z = z};
      for (int row = z; row <= std::min(z + kChunkQuads, quads); ++row)
        for (int column = x; column <= std::min(x + kChunkQuads, quads); ++column)
          chunk.bounds.Add(Vertex(column, row));
      _chunks.push_back(chunk);
    }
}

std::shared_ptr<Mesh> Terrain::MeshOf(const Chunk& chunk) const {
  int quads = heights->Resolution() - 1;
  auto columns = uint32_t(std::min(kChunkQuads, quads - chunk.x) + 1);
  auto rows = uint32_t(std::min(kChunkQuads, quads - chunk.z) + 1);
  auto mesh = std::make_shared<Mesh>();
  auto& positions = mesh->positions.Edit();
  auto& normals = mesh->normals.Edit();
  auto& uvs = mesh->uvs.Edit();
  std::vector<uint32_t> indices;
  for (uint32_t i = 0; i < columns * rows; ++i) {
    int x = chunk.x + int(i % columns);
    int z = chunk.z + int(i / columns);
    positions.push_back(Vertex(x, z));
    normals.push_back(NormalAt(x, z));
    uvs.push_back(Vec2(x, z) / float(quads));
    // The last column and row start no quad. Both triangles contain i and the point diagonally
    // across, the split that SampleHeight relies on.
    if (i % columns + 1 < columns && i / columns + 1 < rows)
      indices.insert(indices.end(), {i, i + columns, i + columns + 1, i, i + columns + 1, i + 1});
  }
  mesh->SetTriangles(0, std::move(indices));
  mesh->DropCpuCopy();
  return mesh;
}

void Terrain::Submit(DrawList& list) {
  if (!heights) return;
  if (_chunkedHeights != heights->Id() || _chunkedSize != size) CutIntoChunks();
  Vec3 origin = Origin();
  Mat4 world = glm::translate(Mat4(1), origin);
  MeshPart part{.material = material ? material.get() : &PlainGround(), .world = &world, .layer = node().layer};
  for (Chunk& chunk : _chunks) {
    part.bounds = {chunk.bounds.min + origin, chunk.bounds.max + origin};
    if (!list.View().Sees(part.bounds)) continue;
    // Kept until the chunks are cut again, so only the first sight of a chunk costs time.
    if (!chunk.mesh) chunk.mesh = MeshOf(chunk);
    part.mesh = &BuffersOf(*chunk.mesh);
    list.Add(part);
  }
}

void Terrain::Fields(FieldList& f) {
  f("heights", &Terrain::heights)("size", &Terrain::size)("material", &Terrain::material);
  f("baseMapDistance", &Terrain::baseMapDistance);
}

}  // namespace engine
