/*
 * Draws a bar bent by two bones and compares whole pictures with the one of its rest pose, or
 * single pixels once a bone has moved. The bar builds its own mesh, weights, bones and bind poses.
 * The sub-cases then spoil or reorder the bones, which must leave the picture as it was, or move
 * one beside a second bar.
 */
#include <doctest/doctest.h>

#include "support/figure.h"
#include "support/stage3d.h"

using namespace engine;

namespace {

// A flat bar along x, from -0.8 to 0.8: its left half hangs on one bone, its right half on another, both set off from
// it.
struct Bar {
  Bar() {
    auto mesh = std::make_shared<Mesh>();
    mesh->positions = {{-0.8f, -0.2f, 0}, {-0.8f, 0.2f, 0}, {0, 0.2f, 0},
                       {0, -0.2f, 0},     {0.8f, 0.2f, 0},  {0.8f, -0.2f, 0}};
    mesh->SetTriangles(0, {0, 1, 2, 0, 2, 3, 3, 2, 4, 3, 4, 5});
    // The last one names a bone that doesn't exist, but with all weights at zero that number must
    // not matter.
    SkinWeight left{{0}}, right{{1}}, none{{7}, {0, 0, 0, 0}};
    mesh->weights = {left, left, left, none, right, right};  // without a weight a point belongs to the first bone
    mesh->RecalcBounds();
    renderer.mesh = mesh;
    renderer.shared = {Material::Make("Sprites/Default")};
    for (float x : {-0.4f, 0.4f}) {
      Node& bone = Node::Create("Bone", &root);
      bone.SetPos({x, 0.3f, 0});
      renderer.bones.push_back(bone);
      // The bind pose undoes the bone's place, so at rest both cancel: a point at x 0.8 is 0.4
      // from its bone at 0.4 and lands at 0.8 again.
      mesh->bindPoses.Edit().push_back(glm::translate(Mat4(1), -bone.Pos()));
    }
  }
  Node& root = Node::Create("Bar");
  SkinnedRenderer& renderer = root.Add<SkinnedRenderer>();
};

}  // namespace

TEST_CASE("a skinned mesh stays put in its rest pose, whatever its list of bones") {
  Stage3d stage;
  Bar bar;
  auto rest = stage.Draw();
  CHECK(stage.At({-0.5f, 0}) == "FFFFFF");
  CHECK(stage.At({0.5f, 0.5f}) == "000000");

  SUBCASE("a missing and a destroyed bone") {
    bar.renderer.bones[0] = nullptr;
    Destroy(*bar.renderer.bones[1]);
    CHECK(stage.Draw() == rest);
    bar.renderer.bones.clear();
    CHECK(stage.Draw() == rest);
  }
  SUBCASE("the same bones in another order, on a copy that shares the rest") {
    auto turned = bar.renderer.mesh->Copy();
    std::swap(bar.renderer.bones[0], bar.renderer.bones[1]);
    std::swap(turned->bindPoses.Edit()[0], turned->bindPoses.Edit()[1]);
    for (SkinWeight& w : turned->weights.Edit()) w.bone[0] = w.bone[0] == 1 ? 0 : 1;
    // This point has no weight and would go with the first bone, which is now the right one, so it
    // is tied to the left bone by name.
    turned->weights.Edit()[3] = {{1}};
    bar.renderer.mesh = turned;
    CHECK(stage.Draw() == rest);
  }
  SUBCASE("a moved bone takes its half along, two bodies don't mix") {
    Bar other;
    other.root.SetPos({0, -0.7f, 0});
    // The bone rises by 0.5. The middle points hang on the left bone, so the right half slants: at
    // x 0.7 it rises by 0.44 and covers 0.5.
    bar.renderer.bones[1]->SetPos({0.4f, 0.8f, 0});
    CHECK(stage.At({0.7f, 0.5f}) == "FFFFFF");
    CHECK(stage.At({-0.5f, 0}) == "FFFFFF");
    CHECK(stage.At({0.7f, -0.7f}) == "FFFFFF");
  }
}
