// A small image of the 3D world, for tests: 64 x 64 pixels that show x and y from -1 to 1 at z = 0, in plain colours.
#pragma once
#include "engine/gpu/gpu.h"
#include "engine/gpu/texture.h"
#include "engine/render/camera.h"
#include "engine/render/render.h"
#include "engine/scene/lifecycle.h"

struct Stage3d {
  Stage3d() {
    using namespace engine;
    Gpu::OpenHeadless(64, 64);
    environment = {.skyLight = kWhite, .sideLight = kWhite, .groundLight = kWhite, .lightIntensity = 1};
    Node& eye = Node::Create("Eye");
    eye.SetPos({0, 0, -1});
    eye.Add<Camera>().fov = 90;
  }
  ~Stage3d() {
    engine::Lifecycle::DestroyEverything();
    engine::environment = {};
  }
  std::vector<engine::Pixel> Draw() {
    engine::Scene3d::Draw();
    return engine::Gpu::ReadScreen();
  }
  // The colour that is seen at a point: "FF0000".
  std::string At(engine::Vec2 point) {
    engine::Pixel p = Draw()[size_t((point.y + 1) * 32) * 64 + size_t((point.x + 1) * 32)];
    return fmt::format("{:02X}{:02X}{:02X}", p.r, p.g, p.b);
  }
};
