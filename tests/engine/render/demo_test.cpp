// A small scene to look at: set QEL_IMAGES to a folder and open demo3d.png there.
#include <doctest/doctest.h>

#include "engine/render/label3d.h"
#include "support/figure.h"
#include "support/stage3d.h"
#include "support/ui_stage.h"

using namespace engine;

namespace {

// Without a parent the shape stands at the top of the scene; otherwise place, yaw and size count
// from the parent, as for the parts of the arrow.
MeshRenderer& AddShape(std::shared_ptr<Mesh> mesh, Node* parent, Vec3 at, Vec3 size, Color color, float yaw = 0) {
  Node& node = Node::Create("Shape", parent);
  node.SetPos(at);
  node.SetScale(size);
  node.SetEuler({0, yaw, 0});
  auto& renderer = node.Add<MeshRenderer>();
  renderer.mesh = std::move(mesh);
  renderer.shared = {Material::Make("Standard")};
  renderer.shared[0]->Set("_Color", color);
  return renderer;
}

// Its left half is red, its right half green.
void AddArrow(Vec3 at, float yaw) {
  Node& arrow = Node::Create("Arrow");
  arrow.SetPos(at);
  arrow.SetEuler({0, yaw, 0});
  // The shaft, 0.6 long around z = -0.15, reaches from -0.45 to 0.15, where the two slanted halves
  // of the head take over.
  AddShape(Mesh::Cube(), &arrow, {0, 0, -0.15f}, {0.13f, 0.12f, 0.6f}, Rgb(0xB0703A));
  AddShape(Mesh::Cube(), &arrow, {0.13f, 0, 0.2f}, {0.14f, 0.13f, 0.45f}, Rgb(0x4F8A4B), -45);
  // The three heights 0.12, 0.13 and 0.14 differ, so overlapping tops don't lie in one plane and
  // flicker.
  AddShape(Mesh::Cube(), &arrow, {-0.13f, 0, 0.2f}, {0.14f, 0.14f, 0.45f}, Rgb(0xB23B32), 45);
}

void AddFloor() {
  std::vector<Pixel> tiles;
  // Column plus row decides the shade: tile 1 is light, and so is tile 20, the first of the second
  // row. The column alone would give stripes.
  for (int i = 0; i < 400; ++i)
    tiles.push_back((i % 20 + i / 20) % 2 ? Pixel{158, 146, 122, 255} : Pixel{142, 130, 108, 255});
  auto& floor = AddShape(Mesh::Plane(), nullptr, {}, Vec3(1), kWhite);
  floor.shared[0]->Set("_MainTex", Texture::Make(20, 20, tiles, Filter::Nearest));
}

}  // namespace

TEST_CASE("a figure breathes beside an arrow") {
  Stage3d stage;
  environment = {};
  Gpu::OpenHeadless(800, 600);
  Font::standard = TestFont;
  Camera& camera = *First<Camera>();
  camera.background = Rgb(0x8FA3AD);
  camera.fov = 32;
  camera.node().SetPos({0.9f, 1.6f, 4.2f});
  // Needs the place set above, since the direction is taken from there to the point looked at.
  camera.node().SetRot(LookRotation(Vec3(-0.25f, 0.95f, 0) - camera.node().Pos()));
  Node& sun = Node::Create("Sun");
  sun.SetEuler({40, 150, 0});
  sun.Add<Light>().color = {1, 0.96f, 0.88f};
  AddFloor();
  AddArrow({-1.1f, 0.4f, 0.3f}, 200);

  Figure figure;
  Node& body = figure.Make("Figure");
  auto& animator = body.Add<Animator>();
  animator.mixer.Set(0, figure.Breath(), 0, 1, true);
  animator.mixer.SetWeight(0, 1);
  Node& name = Node::Create("Name", &body);
  name.SetPos({0, 1.98f, 0});
  name.Add<Label3d>().text = "Osmond";

  animator.Evaluate(0);
  auto out = stage.Draw();
  animator.Evaluate(1.5f);
  auto in = stage.Draw();
  // The breath is at 3 s now and has to look as it did at 0, so the clip must come round in that
  // time.
  animator.Evaluate(1.5f);
  CHECK(out != in);
  CHECK(stage.Draw() == out);
  // The font is shared by the whole program; a later test must not find this one.
  Font::standard = nullptr;
  // Writes the picture taken at 1.5 s, whose size has to match the one given to OpenHeadless.
  if (const char* folder = std::getenv("QEL_IMAGES")) WritePng(std::string(folder) + "/demo3d.png", 800, 600, in);
}
