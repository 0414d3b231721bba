// Loading models and images against the bare library calls, and the cost of a crowd of skinned figures.
#include <benchmark/benchmark.h>
#include <png.h>

#include "benchmarks/limits.h"
#include "engine/gpu/gpu.h"
#include "engine/gpu/image_file.h"
#include "engine/physics/collider.h"
#include "engine/render/cloth.h"
#include "engine/render/draw_list.h"
#include "engine/render/gltf_model.h"
#include "engine/render/particle_system.h"
#include "engine/render/render.h"
#include "engine/scene/lifecycle.h"
#include "support/figure.h"
#include "support/glb_maker.h"

#if __has_include(<tiny_gltf.h>)  // package libtinygltf-dev: only for comparison
#define TINYGLTF_IMPLEMENTATION
#define TINYGLTF_NO_STB_IMAGE
#define TINYGLTF_NO_STB_IMAGE_WRITE
#include <tiny_gltf.h>
#endif

using namespace engine;

namespace {

// 100 figures in rows, each playing its clip from another moment on.
void DrawCrowd(benchmark::State& state) {
  Gpu::OpenHeadless(64, 64);
  Node& eye = Node::Create("Eye");
  eye.SetPos({0, 8, -30});
  eye.SetEuler({12, 0, 0});
  auto& camera = eye.Add<Camera>();
  Figure figure;
  auto clip = figure.Breath();
  for (int i = 0; i < 100; ++i) {
    Node& body = figure.Make("Body");
    // Ten figures to a row, 1.5 apart, with i / 10 a whole division on purpose. Figure 37 stands
    // in column 7 of row 3, at x = 3.5 and z = 4.5.
    body.SetPos({float(i % 10) * 1.5f - 7, 0, float(i / 10) * 1.5f});
    auto& animator = body.Add<Animator>();
    // The starts are 0.03 apart, up to 2.97 for the last figure, so the crowd never shares one
    // pose.
    animator.mixer.Set(0, clip, float(i) * 0.03f, 1, true);
    animator.mixer.SetWeight(0, 1);
  }
  DrawList list;
  for (auto _ : state) {
    // The poses come before the list, as in a frame of the game, so that Build works on figures
    // that have just moved.
    All<Animator>([](Animator& a) { a.Evaluate(0.016f); });
    list.Build(RenderView(camera), 1);
  }
  // Shows that the camera did see the crowd. If culling dropped the figures, the time would look
  // good for the wrong reason.
  state.counters["drawn"] = double(list.Size());
  // Nodes outlive this function, and the library may call it several times to find its number of
  // iterations. Figures left behind would be found by the next All<Animator>.
  Lifecycle::DestroyEverything();
}
BENCHMARK(DrawCrowd)->Unit(benchmark::kMillisecond);
const Limits crowd{{"DrawCrowd", 1.5ms}};

// ---- The cloth and particles of a crowd: 20 capes of 63 vertices, and 80 emitters of 30 particles.
std::shared_ptr<Mesh> CapeMesh() {
  constexpr uint32_t kColumns = 7;
  constexpr uint32_t kRows = 9;
  auto mesh = std::make_shared<Mesh>();
  std::vector<uint32_t> indices;
  for (uint32_t i = 0; i < kColumns * kRows; ++i) {
    // Points run along a row and then down: i % 7 is the column and i / 7 the row. The height
    // falls from 9 * 0.12 = 1.08 to 0.12, and the unsigned subtraction can't wrap because the row
    // is at most 8.
    mesh->positions.Edit().push_back(Vec3(i % kColumns, kRows - i / kColumns, 0) * 0.12f);
    // The last column and the last row start no cell. That leaves 6 x 8 cells of two triangles,
    // 288 indices in all. Point 0 gives the triangles 0, 1, 7 and 1, 8, 7.
    if (i % kColumns + 1 < kColumns && i / kColumns + 1 < kRows)
      indices.insert(indices.end(), {i, i + 1, i + kColumns, i + 1, i + kColumns + 1, i + kColumns});
  }
  mesh->SetTriangles(0, indices);
  mesh->RecalcBounds();
  return mesh;
}

void ClothAndParticles(benchmark::State& state) {
  constexpr float kFrame = 1.f / 60;
  Gpu::OpenHeadless(64, 64);
  auto& camera = Node::Create("Eye").Add<Camera>();
  camera.node().SetPos({0, 0, -10});
  for (int i = 0; i < 20; ++i) {
    auto& cape = Node::Create("Cape").Add<SkinnedRenderer>();
    cape.mesh = CapeMesh();
    cape.shared = {Material::Make("Custom/QEL_Cloak")};
    auto& cloth = cape.node().Add<Cloth>();
    // One coefficient for each vertex, in the order of the mesh. Only the rows at 1.08 and 0.96
    // lie above 0.9, so the upper 14 points get a distance of 0 and the other 49 get 0.3.
    for (Vec3 at : cape.mesh->positions) cloth.coefficients.push_back({.maxDistance = at.y > 0.9f ? 0 : 0.3f});
    // The argument is evaluated once, so one collider is added and listed three times. The cloth
    // has three capsules to deal with while the scene holds just one for each cape.
    cloth.capsules.assign(3, cape.node().Add<CapsuleCollider>());
    cloth.randomAcceleration = Vec3(1);
  }
  for (int i = 0; i < 80; ++i) {
    auto& system = Node::Create("Emitter").Add<ParticleSystem>();
    system.shared = {Material::Make("Qel/FxAdditive")};
    system.rate = 30;
    system.colorOverLife = {{.t = 0, .color = kWhite}, {.t = 1, .color = kClear}};
  }
  DrawList list;
  for (auto _ : state) {
    // Cloth and particles move on before the list is built, so each Build meets changed vertices
    // and can't profit from a scene at rest.
    All<Cloth>([](Cloth& cloth) { cloth.Advance(kFrame); });
    All<ParticleSystem>([](ParticleSystem& system) { system.Advance(kFrame); });
    list.Build(RenderView(camera), Scene3d::DrawnFrames());
  }
  state.counters["drawn"] = double(list.Size());
  Lifecycle::DestroyEverything();
}
BENCHMARK(ClothAndParticles)->Unit(benchmark::kMillisecond);
const Limits clothAndParticles{{"ClothAndParticles", 1ms}};

// ---- Images: 512 x 512 pixels with some detail.
const std::string& Png() {
  // Encoded once, at the first call, so that both readers decode the very same bytes.
  static const std::string file = [] {
    std::vector<Pixel> pixels;
    // Red is the column xor the row, cut to a byte, green changes every 16 pixels and blue rises
    // along the row. Pixel 1000, in row 1 and column 488, becomes 233, 62, 162. A single colour
    // would compress too well to be a fair picture.
    for (int i = 0; i < 512 * 512; ++i)
      pixels.push_back({uint8_t(i ^ i >> 9), uint8_t(i >> 4), uint8_t(i % 512 / 3), 255});
    png_image image{.version = PNG_IMAGE_VERSION, .width = 512, .height = 512, .format = PNG_FORMAT_RGBA};
    png_alloc_size_t size = 0;
    // Without a buffer libpng only reports the size it needs. The second call then writes into a
    // string of that size.
    png_image_write_to_memory(&image, nullptr, &size, 0, pixels.data(), 0, nullptr);
    std::string made(size, 0);
    png_image_write_to_memory(&image, made.data(), &size, 0, pixels.data(), 0, nullptr);
    return made;
  }();
  return file;
}

void LoadPng(benchmark::State& state) {
  for (auto _ : state) benchmark::DoNotOptimize(Texture::Load(SourceOf(Png(), "a.png"))->Pixels().data());
}
void LoadPngBare(benchmark::State& state) {
  for (auto _ : state) {
    png_image image{.version = PNG_IMAGE_VERSION};
    png_image_begin_read_from_memory(&image, Png().data(), Png().size());
    // The format has to be set between the two calls: the first one fills it in from the file's
    // header, and the second converts to whatever stands here. The buffer below relies on four
    // bytes a pixel and on the size that Png() uses.
    image.format = PNG_FORMAT_RGBA;
    std::vector<Pixel> pixels(512 * 512);
    png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr);
    benchmark::DoNotOptimize(pixels.data());
  }
}
BENCHMARK(LoadPng)->Unit(benchmark::kMicrosecond);
BENCHMARK(LoadPngBare)->Unit(benchmark::kMicrosecond);
const Limits images{{"LoadPng", 1.33, "LoadPngBare"}};

// ---- Models: a body of 5,000 points on 20 bones with 10 clips.
const std::string& Glb() {
  static const std::string file = [] {
    constexpr size_t kPoints = 5000;
    GlbMaker glb;
    std::string nodes, joints, clips;
    for (int i = 0; i < 20; ++i) {
      // The bones form one chain, each the parent of the next, and the last has no child. They are
      // nodes 0 to 19, so a bone's number is also its node index in the joints and channels. Each
      // ends in a comma because the Body node follows.
      nodes += fmt::format(R"({{"name":"Bone{}","translation":[0,0.1,0],"children":[{}]}},)", i,
                           i < 19 ? std::to_string(i + 1) : "");
      joints += fmt::format("{}{}", i ? "," : "", i);
    }
    std::vector<Mat4> poses;
    // The inverse of each bone's place at rest. Every bone adds 0.1 to the height of its parent,
    // so bone 4 stands at 0.5 and its matrix moves points down by 0.5.
    for (int i = 0; i < 20; ++i) poses.push_back(glm::translate(Mat4(1), {0, -0.1f * float(i + 1), 0}));
    std::vector<uint16_t> corners;
    // This makes 30,000 corners, or 10,000 triangles. As 7 and 5000 share no factor, every run of
    // 5000 corners uses each point once, in steps of 7. All indices fit 16 bits.
    for (size_t i = 0; i < kPoints * 6; ++i) corners.push_back(uint16_t(i * 7 % kPoints));
    // Add returns the index by which the JSON below refers to the data.
    int points = glb.Add(std::vector<Vec3>(kPoints, {1, 2, 3}), "VEC3"),
        normals = glb.Add(std::vector<Vec3>(kPoints, {0, 1, 0}), "VEC3");
    int uvs = glb.Add(std::vector<Vec2>(kPoints), "VEC2"), triangles = glb.Add(corners, "SCALAR", 5123);
    int bones = glb.Add(std::vector<std::array<uint8_t, 4>>(kPoints, {1, 2, 3, 4}), "VEC4", 5121);
    // Four weights of a quarter, since the weights of a point have to sum to 1.
    int weights = glb.Add(std::vector<Vec4>(kPoints, Vec4(0.25f)), "VEC4"), bind = glb.Add(poses, "MAT4");
    int times = glb.Add(std::vector<float>(30), "SCALAR"), turns = glb.Add(std::vector<Vec4>(30, {0, 0, 0, 1}), "VEC4");
    // Each clip has a single sampler, shared by its 20 channels, one for each bone. The ten clips
    // in turn share the same times and rotations.
    for (int clip = 0; clip < 10; ++clip) {
      std::string channels;
      for (int i = 0; i < 20; ++i)
        channels += fmt::format(R"({}{{"sampler":0,"target":{{"node":{},"path":"rotation"}}}})", i ? "," : "", i);
      clips += fmt::format(R"({}{{"name":"clip{}","samplers":[{{"input":{},"output":{}}}],"channels":[{}]}})",
                           clip ? "," : "", clip, times, turns, channels);
    }
    return glb.Make(fmt::format(
        R"("nodes":[{}{{"name":"Body","mesh":0,"skin":0}}],"skins":[{{"joints":[{}],"inverseBindMatrices":{}}}],"animations":[{}],
           "meshes":[{{"name":"Body","primitives":[{{"attributes":{{"POSITION":{},"NORMAL":{},"TEXCOORD_0":{},"JOINTS_0":{},"WEIGHTS_0":{}}},
           "indices":{}}}]}}])",
        nodes, joints, bind, clips, points, normals, uvs, bones, weights, triangles));
  }();
  return file;
}

void LoadGlb(benchmark::State& state) {
  for (auto _ : state) {
    GltfModel model(SourceOf(Glb()));
    benchmark::DoNotOptimize(model.Clips().size());
    // The nodes are discarded in every iteration, or they would pile up in the scene. Their
    // removal is part of the measured time.
    Lifecycle::Discard(model.MakeNodes());
  }
}
BENCHMARK(LoadGlb)->Unit(benchmark::kMicrosecond);

#ifdef TINYGLTF_IMPLEMENTATION
// A library's reader, which leaves meshes, clips and nodes to be made from what it read.
void LoadGlbBare(benchmark::State& state) {
  for (auto _ : state) {
    tinygltf::Model model;
    tinygltf::TinyGLTF reader;
    std::string errors, warnings;
    auto* bytes = reinterpret_cast<const unsigned char*>(Glb().data());
    if (!reader.LoadBinaryFromMemory(&model, &errors, &warnings, bytes, unsigned(Glb().size())))
      state.SkipWithError(errors.c_str());
  }
}
BENCHMARK(LoadGlbBare)->Unit(benchmark::kMicrosecond);
// This limit needs LoadGlbBare as its peer, so it exists only where the library is installed.
const Limits models{{"LoadGlb", 1.33, "LoadGlbBare"}};
#endif

}  // namespace
