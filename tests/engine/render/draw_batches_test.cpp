/*
 * Checks that drawing things together saves draw calls without changing the picture. Each case
 * builds a scene, compares the number of calls with the one expected, and then reads the colours
 * at chosen points. Both halves are needed: a wrong batch can have the right count and the wrong
 * colours, and the other way round.
 */
#include <doctest/doctest.h>

#include <numeric>

#include "engine/render/renderer.h"
#include "support/stage3d.h"

using namespace engine;

namespace {

// Each channel is either full or empty, so the colours read back can be compared as exact text.
const std::array<Color, 6> kColors{Rgb(0xFF0000), Rgb(0x00FF00), Rgb(0x0000FF),
                                   Rgb(0xFFFF00), Rgb(0x00FFFF), Rgb(0xFF00FF)};

std::string Hex(Color color) {
  const Pixel p = ToPixel(color);
  return fmt::format("{:02X}{:02X}{:02X}", p.r, p.g, p.b);
}

// The colour sits in a texture of one pixel, so two materials painted apart also differ in their
// texture, not just in a number.
std::shared_ptr<Material> Painted(std::string_view shader, Color color) {
  auto material = Material::Make(shader);
  material->Set("_MainTex", Texture::Make(1, 1, std::array{ToPixel(color)}));
  return material;
}

struct CountingStage : Stage3d {
  // Clears the counters, draws once and adds up all kinds of calls but Other.
  size_t Calls() {
    Gpu::drawCalls = {};
    Draw();
    return std::reduce(Gpu::drawCalls.begin(), Gpu::drawCalls.end()) - Gpu::drawCalls[size_t(DrawKind::Other)];
  }
};

}  // namespace

TEST_CASE("boards that are drawn together keep their places, colours and order") {
  struct Case {
    std::string_view shader;
    bool ownTextures;
    size_t calls;
  };
  constexpr int kBoards = 12;  // each covers a part of the one on its left
  // With one common material, 12 boards take a single call. With a texture each, Standard needs 12
  // calls, but Sprites/Default still only 2.
  for (const Case& c : {Case{"Standard", false, 1}, Case{"Standard", true, 12}, Case{"Sprites/Default", false, 1},
                        Case{"Sprites/Default", true, 2}}) {
    CAPTURE(c.shader);
    CAPTURE(c.ownTextures);
    CountingStage stage;
    const auto common = Painted(c.shader, kWhite);
    const auto colorOf = [](int i) { return kColors[size_t(i) % kColors.size()]; };
    const auto placeOf = [](int i) { return -0.9f + 0.15f * float(i); };
    // Made from right to left, the opposite of the order in which they cover each other, so
    // drawing in order of creation would show up in the colours.
    for (int i = kBoards - 1; i >= 0; --i) {
      Node& board = Node::Create("Board");
      board.SetPos({placeOf(i), 0, -0.001f * float(i)});
      board.SetScale(Vec3(0.25f));
      auto& renderer = board.Add<MeshRenderer>();
      renderer.mesh = Mesh::Quad();
      renderer.shared = {c.ownTextures ? Painted(c.shader, colorOf(i)) : common};
      // The colour belongs to the renderer, so the common material stays common and the boards can
      // share a call.
      if (!c.ownTextures) renderer.SetOverride({.color = colorOf(i)});
    }
    CHECK(stage.Calls() == c.calls);
    // Boards are 0.25 wide and 0.15 apart. At 0.05 left of its centre board i overlaps board i -
    // 1, which ends 0.025 left of that centre, so the covering one must be seen.
    for (int i = 0; i < kBoards; ++i) CHECK(stage.At({placeOf(i) - 0.05f, 0}) == Hex(colorOf(i)));
  }
}

TEST_CASE("the parts of a mesh are drawn at once, each with its material, unless they share vertices") {
  CountingStage stage;
  auto mesh = std::make_shared<Mesh>();
  for (const float left : {-0.9f, -0.3f, 0.3f})
    for (const Vec2 corner : {Vec2(0, 0), Vec2(0, 1), Vec2(1, 1), Vec2(1, 0)})
      mesh->positions.Edit().push_back({left + corner.x * 0.6f, corner.y - 0.5f, 0});
  for (uint32_t part = 0; part < 3; ++part) {
    // Part 1 uses vertices 4 to 7, so no part touches the vertices of another.
    const uint32_t first = part * 4;
    mesh->SetTriangles(part, {first, first + 1, first + 2, first, first + 2, first + 3});
  }
  mesh->RecalcNormals();
  mesh->RecalcBounds();
  auto& renderer = Node::Create("Flag").Add<MeshRenderer>();
  renderer.mesh = mesh;
  for (size_t i = 0; i < 3; ++i) renderer.shared.push_back(Painted("Standard", kColors[i]));
  // A switch that only one part has on must not cost a call of its own.
  renderer.shared[1]->SetKeyword("_ALPHATEST_ON", true);
  const auto seen = [&] { return stage.At({-0.6f, 0}) + " " + stage.At({0, 0}) + " " + stage.At({0.6f, 0}); };
  CHECK(stage.Calls() == 1);
  CHECK(seen() == "FF0000 00FF00 0000FF");

  // A part without a material isn't drawn: the middle turns black, and the parts on both sides
  // take a call each.
  renderer.shared[1] = nullptr;
  CHECK(stage.Calls() == 2);
  CHECK(seen() == "FF0000 000000 0000FF");

  renderer.shared[1] = Painted("Standard", kColors[1]);
  // The added triangle 0, 4, 7 has all its corners at y = -0.5 and so covers nothing, but it
  // borrows vertex 0 from part 0. That alone ends the joint call and makes three.
  mesh->SetTriangles(1, {4, 5, 6, 4, 6, 7, 0, 4, 7});
  CHECK(stage.Calls() == 3);
  CHECK(seen() == "FF0000 00FF00 0000FF");
}

TEST_CASE("only walls between the eye and the body that the camera follows give way, and are drawn by themselves") {
  CountingStage stage;
  Node& hero = Node::Create("Hero");
  hero.SetPos({0, -1, 10});
  First<Camera>()->subject = hero;
  const auto build = [](Vec3 at, float size, Color color) -> MeshRenderer& {
    Node& wall = Node::Create("Wall");
    wall.SetPos(at);
    wall.SetScale(Vec3(size));
    auto& renderer = wall.Add<MeshRenderer>();
    renderer.mesh = Mesh::Quad();
    renderer.shared = {Material::Make("Standard")};
    renderer.SetOverride({.color = color});
    return renderer;
  };
  // Red stands right between eye and body and yellow is in the way near the eye; green stands
  // aside and blue behind the body, so these two stay.
  build({0, 0, 5}, 1.5f, Rgb(0xFF0000));
  build({4.2f, 0, 5}, 1.5f, Rgb(0x00FF00));
  build({-0.7f, 0, 0}, 0.25f, Rgb(0xFFFF00));  // the opening is wider near the eye
  build({0, 0, 20}, 50, Rgb(0x0000FF));
  CHECK(stage.Calls() == 2);
  CHECK(stage.At({0, 0}) == "0000FF");
  CHECK(stage.At({-0.7f, 0}) == "0000FF");
  CHECK(stage.At({0.7f, 0}) == "00FF00");

  // A lit window behind him, seen from inside its house.
  MeshRenderer& window = build({0, 0, 12}, 1.5f, kWhite);
  window.shared = {Painted("Qel/FxAdditive", kWhite)};
  window.shared[0]->Set("_SrcBlend", 1);
  window.shared[0]->Set("_DstBlend", 0);
  CHECK(stage.At({0, 0}) == "FFFFFF");
  // A negative scale turns the order of the corners round, which must not make the front count as
  // the back.
  window.node().SetScale({-1.5f, 1.5f, 1.5f});  // of a mirrored house
  CHECK(stage.At({0, 0}) == "FFFFFF");
  // Now its back faces the eye and isn't drawn, so the blue wall behind it shows.
  window.node().SetRot(Yaw(180));
  CHECK(stage.At({0, 0}) == "0000FF");
}
