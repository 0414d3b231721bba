/*
 * Checks materials by their values first and then by the picture they give. The middle case
 * changes one renderer step by step, and each picture builds on the state left by the step before,
 * so its order matters. The last case ties a camera's arithmetic to the image it really draws.
 */
#include "engine/render/material.h"

#include <doctest/doctest.h>

#include "engine/render/renderer.h"
#include "support/stage3d.h"

using namespace engine;

TEST_CASE("a material keeps what its shader lists; several names mean one value") {
  auto m = Material::Make("Qel/Character");
  // Another name for "_Color", under which it is read back below.
  m->Set("baseColorFactor", Color{1, 0, 0, 1});
  // This shader doesn't list "_Cull", so the value is dropped and Number falls back to the 7 it is
  // given.
  m->Set("_Cull", 0.f);
  CHECK(m->Tint("_Color") == Color{1, 0, 0, 1});
  CHECK(m->Has("_BaseMap"));
  CHECK_FALSE(m->Has("_Cull"));
  CHECK(m->Number("_Cull", 7) == 7);
  auto copy = m->Copy();
  copy->Set("_Tint", kWhite);
  CHECK(m->Tint("_Color").g == 0);
  CHECK(copy->Id() != m->Id());

  std::string_view text =
      R"({"shader": "Qel/FxAdditive", "queue": 3100, "values": {"_Color": [0, 0, 1, 0.5], "_SrcBlend": 1}})";
  AssetSource file;
  file.path = "Fx/glow.mat";
  // The bytes are a view of the text, which has to outlive the load; a literal does.
  file.bytes = std::as_bytes(std::span(text));
  auto glow = Material::Load(file);
  CHECK(glow->queue == 3100);
  CHECK(glow->Tint("_TintColor") == Color{0, 0, 1, 0.5f});
  CHECK(glow->Number("_SrcBlend") == 1);
}

TEST_CASE("renderers: own materials, features, layers; meshes: shared until written, drawn without their CPU copy") {
  Stage3d stage;
  Node& board = Node::Create("Board");
  auto& renderer = board.Add<MeshRenderer>();
  auto shared = Material::Make("Sprites/Default");
  renderer.mesh = Mesh::Quad()->Copy();
  renderer.shared = {shared};
  CHECK(stage.At({0, 0}) == "FFFFFF");

  renderer.Own().Set("_Color", Color{0, 1, 0, 1});
  // The first Own put a copy into the renderer's slot; the second has to find that copy and not
  // make another.
  CHECK(&renderer.Own() == renderer.shared[0].get());
  CHECK(shared->Tint("_Color") == kWhite);
  CHECK(stage.At({0, 0}) == "00FF00");
  // An unknown shader still has to draw, and with the colour it is given.
  renderer.shared[0] = Material::Make("No such shader");
  renderer.shared[0]->Set("_Color", Color{0, 1, 1, 1});
  CHECK(stage.At({0, 0}) == "00FFFF");
  renderer.shared = {shared};

  // The board reached from -0.5 to 0.5 and now goes from 0.2 to 1.2, which uncovers the middle.
  // The common quad must not move with it.
  for (Vec3& p : renderer.mesh->positions.Edit()) p.x += 0.7f;
  CHECK(stage.At({0, 0}) == "000000");
  CHECK(stage.At({0.7f, 0}) == "FFFFFF");
  CHECK(Mesh::Quad()->positions[0].x == -0.5f);
  // Four corners are numbered 0 to 3, so 4 is refused, and the picture below shows that the old
  // triangles stay.
  CHECK_FALSE(renderer.mesh->SetTriangles(0, {0, 1, 4}));
  renderer.mesh->DropCpuCopy();
  CHECK(stage.At({0.7f, 0}) == "FFFFFF");

  CHECK(renderer.Seen());
  renderer.forcedOff = true;
  CHECK(stage.At({0.7f, 0}) == "000000");
  CHECK_FALSE(renderer.Seen());
  renderer.forcedOff = false;
  board.layer = 30;
  // All layers but the board's own.
  First<Camera>()->layers = ~(1u << 30);
  CHECK(stage.At({0.7f, 0}) == "000000");
}

TEST_CASE("a camera's points, rays and image agree; what it doesn't paint stays transparent") {
  Stage3d stage;
  Node& eye = Node::Create("Portrait");
  eye.SetPos({1, 2, 3});
  eye.SetEuler({20, 70, 0});
  auto& camera = eye.Add<Camera>();
  camera.target = RenderTexture::Make(40, 20);
  camera.background = kClear;
  camera.order = -20;
  // A point straight ahead falls on the middle of the 40 by 20 image, with its distance, 4, as z.
  Vec3 ahead = eye.WorldPos() + eye.Forward() * 4.f;
  Vec3 seen = camera.WorldToScreen(ahead);
  CHECK(seen.x == doctest::Approx(20));
  CHECK(seen.y == doctest::Approx(10));
  CHECK(seen.z == doctest::Approx(4));
  Ray ray = camera.ScreenRay({33, 4});
  // Any point along the ray has to come back to the pixel the ray was made for.
  seen = camera.WorldToScreen(ray.from + ray.dir * 5.f);
  CHECK(seen.x == doctest::Approx(33));
  CHECK(seen.y == doctest::Approx(4));
  // One step back from the ray's start lies behind the camera, which a negative z tells.
  CHECK(camera.WorldToScreen(ray.from - ray.dir).z < 0);

  Node& ball = Node::Create("Ball");
  ball.SetPos(ahead);
  auto& renderer = ball.Add<MeshRenderer>();
  renderer.mesh = Mesh::Capsule();
  renderer.shared = {Material::Make("Standard")};
  stage.Draw();
  auto pixels = camera.target->Read();
  // Row 10, column 20, the middle of the image; pixel 0 is a corner that the ball doesn't reach.
  CHECK(pixels[10 * 40 + 20] == Pixel{255, 255, 255, 255});
  CHECK(pixels[0] == Pixel{0, 0, 0, 0});
}
