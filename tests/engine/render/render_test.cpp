/*
 * Draws a glTF model built in memory and a textured board in front of the camera and compares
 * single pixels, so that any flip of sides, rows or triangles shows as a wrong colour. The helpers
 * make a PNG and pack it with coloured quads into a binary model, which the case loads, attaches
 * to the scene and looks at. The board is then laid over the model, and the sub-cases turn, mirror
 * or fade one of the two.
 */
#include <doctest/doctest.h>

#include "engine/platform/files.h"
#include "engine/render/gltf_model.h"
#include "engine/render/renderer.h"
#include "support/glb_maker.h"
#include "support/stage3d.h"
#include "support/temp_folder.h"

using namespace engine;

namespace {

const Pixel kRed{255, 0, 0, 255}, kGreen{0, 255, 0, 255}, kBlue{0, 0, 255, 255}, kPlain{255, 255, 255, 255},
    kYellow{255, 255, 0, 255};

std::string PngOf(int width, int height, const std::vector<Pixel>& pixels) {
  TempFolder folder;
  // The encoder writes to disk, so the bytes take a round trip through a folder that lives as long
  // as this call. REQUIRE ends the case if nothing was written, before the read is relied on.
  REQUIRE(WritePng(folder / "image.png", width, height, pixels));
  return *Files::Read(folder / "image.png");
}

// Seen from behind: a red left and a green right hand below, above them an image with a corner of each colour.
std::string ArrowModel() {
  GlbMaker glb;
  // The file's space is right-handed: for who looks along +z, right is -x.
  auto quad = [&](float left, float right, float bottom, float top) {
    // Corners run from lower left round to upper left as the viewer sees them. All three quads
    // share this order, so one list of triangles serves them all.
    return glb.Add(std::vector<Vec3>{{left, bottom, 0}, {right, bottom, 0}, {right, top, 0}, {left, top, 0}}, "VEC3");
  };
  int leftHand = quad(1, 0, -1, 0), rightHand = quad(0, -1, -1, 0), sign = quad(1, -1, 0, 1);
  int red = glb.Add(std::vector<Vec4>(4, {1, 0, 0, 1}), "VEC4"),
      green = glb.Add(std::vector<Vec4>(4, {0, 1, 0, 1}), "VEC4");
  // In glTF the image's v runs downwards, so the lower corners get 1.
  int uv = glb.Add(std::vector<Vec2>{{0, 1}, {1, 1}, {1, 0}, {0, 0}}, "VEC2");
  int triangles = glb.Add(std::vector<uint16_t>{0, 1, 2, 0, 2, 3}, "SCALAR", 5123);
  int image = glb.AddView(PngOf(2, 2, {kYellow, kPlain, kBlue, kRed}));  // blue and red above
  // Doubled braces are plain ones to the formatter. Each single pair takes the next argument:
  // numbers of accessors, but for the last, which is the image's buffer view.
  return glb.Make(fmt::format(
      R"("nodes":[{{"name":"Arrow","mesh":0}}],
         "meshes":[{{"name":"Hands","primitives":[
           {{"attributes":{{"POSITION":{},"COLOR_0":{}}},"indices":{}}},
           {{"attributes":{{"POSITION":{},"COLOR_0":{}}},"indices":{}}},
           {{"attributes":{{"POSITION":{},"TEXCOORD_0":{}}},"indices":{},"material":0}}]}}],
         "materials":[{{"name":"Sign","pbrMetallicRoughness":{{"baseColorTexture":{{"index":0}}}}}}],
         "textures":[{{"source":0,"sampler":0}}],"samplers":[{{"magFilter":9728}}],"images":[{{"bufferView":{}}}])",
      leftHand, red, triangles, rightHand, green, triangles, sign, uv, triangles, image));
}

}  // namespace

TEST_CASE("nothing is mirrored: a model's hands, its image and an image made in code") {
  Stage3d stage;
  std::string file = ArrowModel();
  Node& arrow = GltfModel(SourceOf(file)).MakeNodes();
  // The made nodes belong to no scene until they are attached; without a parent the arrow becomes
  // a root.
  Lifecycle::Attach(arrow, nullptr);
  CHECK(arrow.Name() == "arrow");
  CHECK(stage.At({-0.5f, -0.5f}) == "FF0000");
  CHECK(stage.At({0.5f, -0.5f}) == "00FF00");
  CHECK(stage.At({-0.5f, 0.75f}) == "0000FF");
  CHECK(stage.At({0.5f, 0.75f}) == "FF0000");
  CHECK(stage.At({-0.5f, 0.25f}) == "FFFF00");
  CHECK(stage.At({0.5f, 0.25f}) == "FFFFFF");

  Node& board = Node::Create("Board");
  auto& renderer = board.Add<MeshRenderer>();
  renderer.mesh = Mesh::Quad();
  renderer.shared = {Material::Make("Sprites/Default")};
  // Pixels made in code also start at the bottom left: red and green below, blue and yellow above.
  renderer.shared[0]->Set("_MainTex",
                          Texture::Make(2, 2, std::vector<Pixel>{kRed, kGreen, kBlue, kYellow}, Filter::Nearest));
  CHECK(stage.At({-0.2f, -0.2f}) == "FF0000");
  CHECK(stage.At({0.2f, -0.2f}) == "00FF00");
  CHECK(stage.At({-0.2f, 0.2f}) == "0000FF");
  CHECK(stage.At({0.2f, 0.2f}) == "FFFF00");

  SUBCASE("seen from the front its hands change sides, and its back isn't drawn") {
    board.SetActive(false);
    // The half turn brings red to the right but shows the back, which is left out. Mirroring z
    // then reverses the winding, so the same side is drawn.
    arrow.SetEuler({0, 180, 0});
    CHECK(stage.At({0.5f, -0.5f}) == "000000");
    arrow.SetScale({1, 1, -1});  // mirrored: the triangles turn over with it
    CHECK(stage.At({0.5f, -0.5f}) == "FF0000");
  }
  SUBCASE("an override shows on one renderer, a fade on all its materials") {
    renderer.SetOverride({.color = Color{0, 0, 0, 1}});
    CHECK(stage.At({-0.2f, -0.2f}) == "000000");
    renderer.ClearOverride();
    // A fade of 0 takes the board away, and the model behind it shows: the red hand, and the white
    // corner of its sign where the board was yellow.
    renderer.SetFade(0);
    CHECK(stage.At({-0.2f, -0.2f}) == "FF0000");
    CHECK(stage.At({0.2f, 0.2f}) == "FFFFFF");
  }
}
