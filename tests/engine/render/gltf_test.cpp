/*
 * Builds small glTF files in memory and checks what the loader makes of them. The expected numbers
 * show a change of handedness: x is mirrored, which also turns triangles round and flips two parts
 * of each rotation. The last case damages the same skinned model that the first one loads, so each
 * refusal comes from the damage alone.
 */
#include <doctest/doctest.h>

#include "engine/render/gltf_model.h"
#include "engine/render/renderer.h"
#include "engine/scene/lifecycle.h"
#include "support/glb_maker.h"

using namespace engine;

namespace {

// A triangle on one bone that stands 2 to the side of an armature twice as large, with a clip that moves the bone.
std::string Skinned() {
  GlbMaker glb;
  // Add returns the number by which the JSON below refers to the data.
  int points = glb.Add(std::vector<Vec3>{{1, 0, 0}, {2, 0, 0}, {1, 1, 0}}, "VEC3");
  int bones = glb.Add(std::vector<std::array<uint8_t, 4>>(3), "VEC4", 5121);
  int weights = glb.Add(std::vector<Vec4>(3, {1, 0, 0, 0}), "VEC4");
  int bind = glb.Add(std::vector<Mat4>{glm::translate(Mat4(1), {-1, 0, 0})}, "MAT4");
  int times = glb.Add(std::vector<float>{0, 1, 2}, "SCALAR");
  int moves = glb.Add(std::vector<Vec3>{{1, 0, 0}, {2, 0, 0}, {1, 0, 0}}, "VEC3");
  // A cubic spline stores three values per key, a tangent on either side of the value itself, so 3
  // keys need 9.
  int turns = glb.Add(std::vector<Vec4>(9, {0.1f, 0.2f, 0.3f, 0.9f}), "VEC4");
  // Also holds three oddities that the test looks at: a second part without bones or weights, a
  // channel that moves the skinned mesh's own node, and a clip without tracks.
  return glb.Make(fmt::format(
      R"("nodes":[{{"name":"Armature","scale":[2,2,2],"children":[1,2]}},{{"name":"Hip","translation":[1,0,0]}},
                  {{"name":"Body","mesh":0,"skin":0}}],
         "skins":[{{"joints":[1],"inverseBindMatrices":{}}}],
         "meshes":[{{"name":"Body.001","primitives":[{{"attributes":{{"POSITION":{},"JOINTS_0":{},"WEIGHTS_0":{}}}}},
                                                {{"attributes":{{"POSITION":{}}}}}]}}],
         "animations":[{{"name":"1_walk","samplers":[{{"input":{},"output":{}}},{{"input":{},"output":{},"interpolation":"CUBICSPLINE"}}],
           "channels":[{{"sampler":0,"target":{{"node":1,"path":"translation"}}}},{{"sampler":1,"target":{{"node":1,"path":"rotation"}}}},
                       {{"sampler":0,"target":{{"node":2,"path":"translation"}}}}],
           "extras":{{"events":[{{"t":0.4,"name":"OnSound_0"}}]}}}},{{"name":"attack","extras":{{"loop":true}}}}])",
      bind, points, bones, weights, points, times, moves, times, turns));
}

}  // namespace

TEST_CASE("a skinned model: bones in order, its box at rest, clips with their events") {
  std::string file = Skinned();
  GltfModel model(SourceOf(file));
  Node& root = model.MakeNodes();
  // Puts the new nodes into the scene, from which DestroyEverything removes them at the end.
  Lifecycle::Attach(root, nullptr);
  auto renderer = root.Below<SkinnedRenderer>();
  REQUIRE(renderer);
  CHECK(renderer->bones == std::vector<Ref<Node>>{root.Child("Armature/Hip")});
  CHECK(renderer->mesh->name == "Body.001");
  CHECK(renderer->node().World() == Mat4(1));  // its own place means nothing
  CHECK(renderer->mesh->weights.size() == 6);  // the second part has none of its own
  // The bind matrix takes 1 off x, the bone adds it again and the armature doubles the result: x
  // from 1 to 2 becomes 2 to 4, mirrored -4 to -2, and y from 0 to 1 becomes 0 to 2.
  Box box = renderer->Bounds();
  CHECK(box.min == Vec3(-4, 0, 0));
  CHECK(box.max == Vec3(-2, 2, 0));

  // Has to be set before Clips reads the animations, and is cleared after it because all models
  // share it.
  GltfModel::loopsByName = [](std::string_view name) { return name == "1_walk"; };
  auto clips = model.Clips();
  GltfModel::loopsByName = nullptr;
  REQUIRE(clips.size() == 2);
  CHECK(clips[0]->loop);  // by its name
  CHECK(clips[1]->loop);  // by its own word
  CHECK(clips[0]->length == 2);
  CHECK(clips[0]->events.at(0).name == "OnSound_0");
  REQUIRE(clips[0]->tracks.size() == 2);  // the skinned mesh itself doesn't move
  CHECK(clips[0]->tracks[0].path == "Armature/Hip");
  // The file says 2 for the second key; mirrored it is -2. The track keeps the bone's own place,
  // without the armature's scale.
  CHECK(clips[0]->tracks[0].values[1] == Vec4(-2, 0, 0, 0));
  // Mirroring x keeps x and w of a rotation and changes the sign of y and z.
  CHECK(clips[0]->tracks[1].values[2] == Vec4(0.1f, -0.2f, -0.3f, 0.9f));
  Lifecycle::DestroyEverything();
}

TEST_CASE("a model of another tool: nameless nodes, strips and fans, and wrapping that differs by axis") {
  GlbMaker glb;
  int points = glb.Add(std::vector<Vec3>{{0, 0, 0}, {1, 0, 0}, {0, 1, 0}, {1, 1, 0}}, "VEC3");
  int times = glb.Add(std::vector<float>{0}, "SCALAR");
  int image = glb.AddView(std::string_view("\0\0\2\0\0\0\0\0\0\0\0\0\1\0\1\0\x18\0\0\0\0", 21));  // one pixel as TGA
  std::string file = glb.Make(fmt::format(
      R"("nodes":[{{"children":[1,2]}},{{"mesh":0}},{{}}],
         "meshes":[{{"primitives":[{{"mode":5,"attributes":{{"POSITION":{0}}}}},{{"mode":6,"attributes":{{"POSITION":{0}}}}}]}}],
         "images":[{{"bufferView":{2}}}],"samplers":[{{"wrapS":33648,"wrapT":33071}}],"textures":[{{"source":0,"sampler":0}}],
         "materials":[{{"pbrMetallicRoughness":{{"baseColorTexture":{{"index":0}}}}}}],
         "animations":[{{"samplers":[{{"input":{1},"output":{0}}}],
                        "channels":[{{"sampler":0,"target":{{"node":2,"path":"translation"}}}}]}}])",
      points, times, image));
  GltfModel model(SourceOf(file));
  Node& root = model.MakeNodes();
  Lifecycle::Attach(root, nullptr);
  // The node that moves has no name, yet the path of its track has to lead to it, the second child
  // of the first node.
  CHECK(root.Child(model.Clips().at(0)->tracks.at(0).path) == root.Children()[0]->Children()[1]);
  auto& parts = model.Meshes().at(0)->triangles;
  // The strip 0 1 2 3 stands for the triangles 0 1 2 and 1 3 2, here turned round for the mirrored
  // x.
  CHECK(std::ranges::equal(parts.at(0), std::array{0u, 2u, 1u, 1u, 2u, 3u}));
  // The fan keeps corner 0: 0 1 2 and 0 2 3, turned round as well.
  CHECK(std::ranges::equal(parts.at(1), std::array{0u, 2u, 1u, 0u, 3u, 2u}));
  auto texture = model.Materials().at(0)->GetTexture("_MainTex");
  CHECK(texture->wrap == Wrap::Mirror);
  CHECK(texture->wrapV == Wrap::Clamp);
  Lifecycle::DestroyEverything();
}

TEST_CASE("a broken model is refused with a reason") {
  // Gives the message of the exception, or nothing if all went well. Meshes and clips are asked
  // for too, so that a fault found only while reading them counts.
  auto reason = [](const std::string& file) -> std::string {
    try {
      GltfModel model(SourceOf(file));
      model.Meshes();
      model.Clips();
      return "";
    } catch (const std::exception& e) {
      return e.what();
    }
  };
  std::string sound = Skinned();
  CHECK(reason(sound) == "");
  // Cuts at the very start, early on and further into the file; any reason will do.
  for (size_t size : {0, 11, 25, 300}) CHECK(reason(sound.substr(0, size)) != "");
  CHECK(reason(sound.substr(0, sound.size() - 60)) == "cut short");

  struct Row {
    // Equal length keeps the sizes and offsets in the file right, so the loader meets just the one
    // fault. It also lets the replacement below use the new text's length for the old one.
    std::string was, is, reason;  // of one length
  } rows[] = {
      {R"("joints":[1])", R"("joints":[3])", "\"joints\" 3 of 3"},
      {R"("children":[1,2])", R"("children":[0,2])", "nodes that hold each other"},
      {R"("children":[1,2])", R"("children":[1,1])", "a node with two parents"},
      {R"("count":9,)", R"("count":1,)", "an animation with too few values"},
      {R"("count":9,)", R"("count":9e)", "Problem while parsing a number"},
      {R"("count":1,)", R"("count":2,)", "values beyond their data"},
      {R"("bufferView":0)", R"("sparse":{}   )", "sparse accessors are not supported"},
      {R"("asset":{"version":"2.0"})", R"("extensionsRequired":[77])", "needs the extension 77"},
  };
  for (auto& row : rows) {
    std::string broken = sound;
    // Changes the first place that matches and leaves later ones alone.
    broken.replace(broken.find(row.was), row.is.size(), row.is);
    CHECK(reason(broken) == row.reason);
  }
}
