// Terrain, shadows, particles, cloth and the post pass, judged by their pixels.
#include <doctest/doctest.h>

#include "engine/physics/collider.h"
#include "engine/render/cloth.h"
#include "engine/render/particle_system.h"
#include "engine/render/quality.h"
#include "engine/render/sky.h"
#include "engine/render/terrain.h"
#include "support/glb_maker.h"
#include "support/stage3d.h"
#include "support/ui_stage.h"

using namespace engine;

namespace {

const Pixel kRed{255, 0, 0, 255};
const Pixel kGreen{0, 255, 0, 255};
const Pixel kBlue{0, 0, 255, 255};

// The height follows from the count: 256 pixels at width 16 make 16 rows, 3 at width 1 make 3.
// Rows are given from the bottom up. Nearest filtering hands each colour on unmixed, so the cases
// can compare exact values.
std::shared_ptr<Texture> TextureOf(int width, std::vector<Pixel> pixels) {
  return Texture::Make(width, int(pixels.size()) / width, pixels, Filter::Nearest);
}

// A flat terrain that fills the stage, seen from above: x to the right, z upwards.
struct Ground : Stage3d {
  Terrain& terrain = Node::Create("Ground").Add<Terrain>();

  Ground() {
    // With a size of 2 by 2 this corner puts the ground over -1 to 1 in x and z, so a point on the
    // stage is also the world's x and z.
    terrain.node().SetPos({-1, 0, -1});
    terrain.size = {2, 1, 2};
    terrain.heights = HeightMap::Make(std::vector<float>(41 * 41));  // a whole chunk and a part of one
    First<Camera>()->node().SetPos({0, 1, 0});
    First<Camera>()->node().SetEuler({90, 0, 0});
  }
  // The quality settings outlive a case, so whatever one case changed is put back here for the
  // next.
  ~Ground() { quality = {}; }
  // Each call puts a fresh material in place, so nothing set for an earlier shader carries over.
  // The reference is to the very material the terrain draws with.
  Material& Use(std::string_view shader) { return *(terrain.material = Material::Make(shader)); }
  // The first two hex digits are the red part: "4C4C4C" gives 76.
  int RedAt(Vec2 point) { return std::stoi(At(point).substr(0, 2), nullptr, 16); }
};

// Without speed and radius each particle stays where it was born, so its place on the stage is
// known. The rate keeps its default, on which the counts in the emission case rest.
ParticleSystem& StillEmitter(Node* parent = nullptr) {
  auto& system = Node::Create("Emitter", parent).Add<ParticleSystem>();
  system.shared = {Material::Make("Qel/FxAdditive")};
  system.speed = Vec2(0);
  system.radius = 0;
  return system;
}

// Advances the one object by fixed steps of 1/50 s, with no engine frame around it: 100 frames are
// 2 s.
void Run(auto& simulated, int frames) {
  while (frames--) simulated.Advance(1.f / 50);
}

}  // namespace

TEST_CASE("terrain heights follow the diagonal that is drawn, and leave out the terrain's own height") {
  Stage3d stage;
  auto& terrain = Node::Create("Ground").Add<Terrain>();
  terrain.node().SetPos({10, 5, 20});
  terrain.size = {4, 8, 4};
  // Four 16-bit samples make a map of 2 by 2. The length is given because the text holds zero
  // bytes. The raised corner lies at x 14, z 20 and is 8 high; the node's own 5 is not added.
  terrain.heights = HeightMap::Load(SourceOf(std::string("\0\0\xFF\xFF\0\0\0\0", 8)));  // only (1, 0) is raised
  CHECK(terrain.SampleHeight(14, 20) == 8);
  // The cell is cut from (0, 0) to (1, 1). This point lies at 0.75 and 0.25 of it, so the height
  // is (0.75 - 0.25) * 8 = 4; mixing all four corners would give 4.5. The next point is on the cut
  // itself, where both ends are 0.
  CHECK(terrain.SampleHeight(13, 21) == 4);
  CHECK(terrain.SampleHeight(12, 22) == 0);
  // Only the raised corner gives 8, so infinity must end at the far edge in x and NaN at the near
  // edge in z.
  CHECK(terrain.SampleHeight(INFINITY, NAN) == 8);
  CHECK(terrain.SampleNormal(1, 0).x < 0);
  CHECK(terrain.Contains(14, 24));
  CHECK_FALSE(terrain.Contains(14.01f, 24));
  // In turn: nothing, a single sample that spans no cell, half a sample too many, and five
  // samples, which form no square.
  for (size_t size : {0, 2, 7, 10}) CHECK_THROWS(HeightMap::Load(SourceOf(std::string(size, 'x'))));
}

TEST_CASE("each terrain shader puts its textures where the map says") {
  Ground ground;
  const Vec2 southWest(-0.9f, -0.9f);
  const Vec2 southEast(0.9f, -0.9f);
  const Vec2 northEast(0.9f, 0.9f);
  SUBCASE("layers by their weights") {
    Material& m = ground.Use("Custom/Terrain_Shader_Custom");
    // The layers count from the top row down: red is the ground where no weight is set, green
    // follows the red channel and blue the green one. The weights, from the bottom row up, are
    // none in the south-west, red in the south-east and green in the north-east.
    m.Set("_sTerrain", TextureOf(1, {kBlue, kGreen, kRed}));
    m.Set("_sWeight1", TextureOf(2, {{0, 0, 0, 0}, {255, 0, 0, 0}, {0, 0, 0, 0}, {0, 255, 0, 0}}));
  }
  SUBCASE("tiles by their indices") {
    Material& m = ground.Use("Custom/QEL_Mix");
    std::vector<Pixel> atlas(256);
    // Tiles count from the top left, 16 to a row: tile 0 is column 0 of the top row, tile 17 is
    // column 1 of the row below it.
    atlas[15 * 16] = kRed;
    atlas[14 * 16 + 1] = kGreen;
    m.Set("_Texture1", TextureOf(16, atlas));
    m.Set("_Texture2", TextureOf(1, {kBlue}));
    m.Set("_TileMap", TextureOf(2, {{0}, {17}, {0}, {0}}));
    // The full green channel in the north-east brings in the second texture there, which is blue.
    m.Set("_TileMap2", TextureOf(2, {{0}, {0}, {0}, {0, 255}}));
    m.Set("_TileWorldSize", 1.f);
    // The map starts at the terrain's corner with cells of 1: x 0.9 falls into cell (0.9 + 1) / 1
    // = 1, x -0.9 into cell 0.
    m.Set("_TileOrigin", Vec4(-1, -1, 0, 0));
  }
  SUBCASE("a colour map") {
    ground.Use("Qel/TerrainColormapDetail").Set("_ColorMap", TextureOf(2, {kRed, kGreen, kRed, kBlue}));
  }
  CHECK(ground.At(southWest) == "FF0000");
  CHECK(ground.At(southEast) == "00FF00");
  CHECK(ground.At(northEast) == "0000FF");
}

TEST_CASE("what stands out of view still casts its shadow away from the sun, unless something forbids it") {
  Ground ground;
  environment.lightIntensity = 0.2f;
  auto& sun = Node::Create("Sun").Add<Light>();
  sun.node().SetEuler({45, 90, 0});
  sun.shadows = true;
  auto& box = Node::Create("Box").Add<MeshRenderer>();
  box.mesh = Mesh::Cube();
  box.shared = {Material::Make("Standard")};
  // The sun shines along +x and down at 45 degrees, so from a height of 3 the shadow moves 3 along
  // x and lands at 0.5. The box itself is above the camera, which looks down from 1.
  box.node().SetPos({-2.5f, 3, 0});
  box.node().SetScale(Vec3(0.4f));
  bool shadow = false;
  SUBCASE("as it stands") { shadow = true; }
  SUBCASE("the quality") { quality.shadows = Quality::Shadows::Off; }
  SUBCASE("the sun") { sun.shadows = false; }
  SUBCASE("the renderer") { box.castShadows = false; }
  SUBCASE("a cut-out material") {
    box.Own().SetKeyword("_ALPHATEST_ON", true);
    // With the cut-out on, a clear colour drops every pixel of the box, in the shadow too.
    box.Own().Set("_Color", kClear);
  }
  int lit = ground.RedAt({-0.5f, 0});
  CHECK(lit > 50);
  CHECK((ground.RedAt({0.5f, 0}) < lit - 25) == shadow);
  CHECK_FALSE(box.Seen());
}

TEST_CASE(
    "the sky stays round the camera and behind everything; what stands in the fog takes its haze and melts into it") {
  Stage3d stage;
  auto& sky = Node::Create("Sky").Add<Sky>();
  sky.mesh = Mesh::Cube();
  sky.Own().SetShader("Qel/Sky");
  sky.Own().Set("_Color", Rgb(0x0000FF));
  // The sky comes after the tower, whose queue is 2000, so drawing order alone would paint it over
  // the tower.
  sky.Own().queue = 2900;
  sky.haze = sky.sunwardHaze = Rgb(0x00FF00);
  Node& eye = First<Camera>()->node();
  eye.SetPos({0, 0, 5000});
  auto& tower = Node::Create("Tower").Add<MeshRenderer>();
  tower.mesh = Mesh::Quad();
  tower.node().SetPos({0, 0, 5900});
  tower.node().SetScale(Vec3(100));
  tower.Own().SetShader("Qel/FxAdditive");
  // These settings make the additive shader solid: its own colour counts in full, what is behind
  // counts for nothing, and depth is written.
  for (const char* solid : {"_SrcBlend", "_ZWrite"}) tower.Own().Set(solid, 1.f);
  tower.Own().Set("_DstBlend", 0.f);
  tower.Own().Set("_Color", Rgb(0xFF0000));
  tower.Own().queue = 2000;
  CHECK(stage.At({0, 0}) == "FF0000");
  CHECK(stage.At({0.8f, 0}) == "0000FF");
  environment.fog = true;
  environment.fogStart = 0;
  // The tower is 900 away, three quarters of the way to the fog's end: a quarter of the red stays
  // (40) and three quarters of the haze come in (BF). The sky beside it takes no fog.
  environment.fogEnd = 900 / 0.75f;
  CHECK(stage.At({0, 0}) == "40BF00");
  CHECK(stage.At({0.8f, 0}) == "0000FF");
  // At 0.9 of the way the haze leaves 0.1 red and 0.9 green. Then 0.6 of the sky's blue is mixed
  // in, which is (0.9 - 0.75) / (1 - 0.75): red 10, green 92, blue 153.
  environment.fogEnd = 900 / 0.9f;
  CHECK(stage.At({0, 0}) == "0A5C99");
  environment.fogEnd = 900;
  CHECK(stage.At({0, 0}) == "0000FF");
}

TEST_CASE("land that reaches beyond the fog's end is left out there") {
  Ground ground;
  First<Camera>()->background = Rgb(0x0000FF);
  environment.fog = true;
  environment.fogStart = 1.1f;
  // From a height of 1 the point at 0.6 is 1.17 away and the one at 0.7 is 1.22, so the end falls
  // between them. Blue is the background, seen only where no land is drawn.
  environment.fogEnd = 1.2f;
  for (const char* shader : {"Diffuse", "Qel/TerrainColormapDetail"}) {
    ground.Use(shader);
    CHECK(ground.At({0.6f, 0}) != "0000FF");
    CHECK(ground.At({0.7f, 0}) == "0000FF");
  }
}

TEST_CASE("the post effect grades the world, which is drawn at the render scale") {
  Ground ground;
  std::vector<Pixel> stripes(64, kRed);
  for (size_t i = 0; i < stripes.size(); i += 2) stripes[i] = {};
  ground.Use("Qel/TerrainColormapDetail").Set("_ColorMap", TextureOf(64, stripes));
  // A stripe is 2 / 64 = 0.031 wide, so 0.01 falls into stripe 32, which is black, and 0.04 into
  // stripe 33, which is red. A coarser picture blends the two.
  auto contrast = [&] { return std::abs(ground.RedAt({0.01f, 0}) - ground.RedAt({0.04f, 0})); };
  CHECK(contrast() == 255);
  quality.renderScale = 0.25f;
  CHECK(contrast() < 100);
  ground.terrain.material->Set("_ColorMap", TextureOf(1, {kRed}));
  First<Camera>()->node().Add<PostEffect>().saturation = 0;
  // Full red weighs 0.299 in the grey: 0.299 * 255 is 76, or 4C.
  CHECK(ground.At({0, 0}) == "4C4C4C");
}

TEST_CASE("an image shows what a camera drew into its target, upright and with a clear background") {
  Stage3d stage;
  Stage interface({64, 64});
  auto& camera = *First<Camera>();
  camera.target = RenderTexture::Make(16, 16);
  camera.background = kClear;
  auto& roof = Node::Create("Roof").Add<MeshRenderer>();
  roof.mesh = Mesh::Quad();
  roof.node().SetPos({0, 0.5f, 0});
  roof.Own().SetShader("Sprites/Default");
  roof.Own().Set("_Color", Rgb(0xFF0000));
  interface.Add<TexImage>({0, 0}, {64, 64}).color = Rgb(0x0000FF);
  interface.Add<TexImage>({0, 0}, {64, 64}).texture = camera.target;
  // The target must be filled before the interface shows it. Screenshot rows count from the
  // bottom, so row 48 is in the upper half, where the roof is; through the clear lower half the
  // blue image shows.
  stage.Draw();
  auto pixels = interface.Screenshot();
  CHECK(pixels[48 * 64 + 32] == kRed);
  CHECK(pixels[16 * 64 + 32] == kBlue);
}

TEST_CASE("particles are drawn with the colour, size and frame of their age, and live on while hidden") {
  Stage3d stage;
  auto& system = StillEmitter();
  system.rate = 0;
  system.burst = 1;
  system.lifetime = Vec2(100);
  system.duration = 1000;
  system.size = Vec2(0.5f);
  // Before its first key and after its last a curve holds that key's value. At age 0 the size is
  // 0.5 * 1, which doesn't reach 0.4; after 60 of 100 seconds it is 0.5 * 2, which does.
  system.sizeOverLife = {{.t = 0.1f, .value = 1}, {.t = 0.5f, .value = 2}};
  system.colorOverLife = {{.t = 0.1f, .color = kWhite}, {.t = 0.5f, .color = {0, 1, 1, 1}}};
  system.frameRows = 2;
  // Frames count from the top, so the red row is first and the yellow one second. At 0.6 of its
  // life the particle shows yellow times cyan, which is green.
  system.Own().Set("_MainTex", TextureOf(1, {{255, 255, 0, 255}, kRed}));
  CHECK(stage.At({0, 0}) == "FF0000");
  CHECK(stage.At({0.4f, 0}) == "000000");
  system.SetEnabled(false);
  system.Advance(60);
  CHECK(stage.At({0, 0}) == "000000");
  system.SetEnabled(true);
  CHECK(stage.At({0.4f, 0}) == "00FF00");
}

TEST_CASE("emission goes by time and by distance, within the cap, and is stopped with the systems below") {
  Stage3d stage;
  auto& system = StillEmitter();
  auto& child = StillEmitter(&system.node());
  system.lifetime = Vec2(10);
  SUBCASE("a system that does not loop plays until its last particle has died") {
    system.loop = false;
    system.duration = 1.05f;
    // The 2 s run past the duration, yet the particles live for 10 s, so the system still counts
    // as playing. Another 10 s outlast the last of them.
    Run(system, 100);
    CHECK(system.Count() == 10);
    CHECK(system.IsPlaying());
    Run(system, 500);
    CHECK_FALSE(system.IsPlaying());
  }
  SUBCASE("a trail stays behind in the world") {
    system.rate = 0;
    system.ratePerMetre = 2;
    system.space = ParticleSystem::Space::World;
    Run(system, 1);
    // The move of 3 m lies between two steps and owes 3 * 2 particles. They are spread along the
    // way, so the first ones lie near the start.
    system.node().SetPos({3, 0, 0});
    Run(system, 1);
    CHECK(system.Count() == 6);
    CHECK(system.Bounds().min.x < 0.6f);
  }
  SUBCASE("the cap holds against any rate") {
    // One step owes 2e28 particles, more than any 64-bit integer holds.
    system.rate = 1e30f;
    system.maxParticles = 7;
    Run(system, 3);
    CHECK(system.Count() == 7);
  }
  SUBCASE("a stop holds against a start that is still due") {
    // The child hasn't had its first step yet, so its own start is still ahead when the parent's
    // stop reaches it.
    system.Stop();
    Run(child, 20);
    CHECK(child.Count() == 0);
    system.Play();
    Run(child, 22);
    CHECK(child.Count() == 4);
    system.Stop(ParticleSystem::Live::Clear);
    CHECK_FALSE(child.IsPlaying());
  }
}

TEST_CASE("cloth swings within its limits, keeps out of capsules, and is drawn where it hangs") {
  Stage3d stage;
  auto& renderer = Node::Create("Cape").Add<SkinnedRenderer>();
  renderer.mesh = Mesh::Quad();
  renderer.shared = {Material::Make("Custom/QEL_Cloak")};
  auto& cloth = renderer.node().Add<Cloth>();
  const auto& rest = renderer.mesh->positions;
  // One entry for each point of the mesh: the upper edge is pinned, the lower one may move 0.6
  // from its rest.
  for (Vec3 position : rest) cloth.coefficients.push_back({.maxDistance = position.y > 0 ? 0 : 0.6f});
  cloth.damping = 1;
  auto hem = size_t(std::ranges::min_element(rest, {}, [](Vec3 p) { return p.y; }) - rest.begin());
  auto top = size_t(std::ranges::max_element(rest, {}, [](Vec3 p) { return p.y; }) - rest.begin());
  Run(cloth, 1);
  CHECK_FALSE(cloth.Simulated());  // not seen yet
  // This drawing also makes the cloth seen, without which the steps below would simulate nothing.
  CHECK(stage.At({0, -0.4f}) != "000000");

  SUBCASE("in the wind") {
    cloth.externalAcceleration = {0, 0, 50};
    Run(cloth, 100);
    CHECK(cloth.Simulated()->positions[top] == rest[top]);
    CHECK(glm::distance(cloth.Simulated()->positions[hem], rest[hem]) == doctest::Approx(0.6));
    CHECK(stage.At({0, -0.4f}) == "000000");
    cloth.SetEnabled(false);
    CHECK(stage.At({0, -0.4f}) != "000000");
  }
  SUBCASE("behind a runner") {
    for (int frame = 0; frame < 100; ++frame) {
      // 0.1 for each step of 1/50 s is a run at 5 m/s.
      renderer.node().SetPos({0, 0, float(frame) * 0.1f});
      Run(cloth, 1);
    }
    CHECK(cloth.Simulated()->positions[hem].z < renderer.node().Pos().z - 0.3f);
  }
  SUBCASE("against a body") {
    auto& body = Node::Create("Body").Add<CapsuleCollider>();
    body.radius = 0.3f;
    body.node().SetEuler({0, 0, 90});
    // Turned by 90 degrees the capsule lies along x, at the hem's height and 0.05 behind it. The
    // offset gives the hem a side to be pushed to, and the check measures from the axis, with 0.01
    // to spare on the radius.
    body.node().SetPos({0, -0.5f, 0.05f});
    cloth.capsules = {body};
    Run(cloth, 100);
    CHECK(glm::distance(cloth.Simulated()->positions[hem], rest[hem] + Vec3(0, 0, 0.05f)) > 0.29f);
  }
}
