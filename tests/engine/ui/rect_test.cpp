/*
 * Checks how a UiRect turns anchors, pivot, position and size into corners on the screen, and back
 * again. The first case runs a table of placements on a plain stage; the second adds a scaled
 * canvas, a turned element and a node without a rect in between. Expected corners are pixels with
 * y going up, on a screen of 1600 x 900.
 */
#include "engine/ui/rect.h"

#include <doctest/doctest.h>

#include "support/ui_stage.h"

using namespace engine;

namespace {

bool Near(Vec2 a, Vec2 b) { return glm::distance(a, b) < 0.01f; }

}  // namespace

TEST_CASE("an element's corners on the screen") {
  struct Row {
    const char* what;
    Vec2 anchorMin, anchorMax, pivot, pos, size;
    Vec2 min, max;  // pixels
  };
  // In the stretched row the size is added to the span between the anchors: 1600 - 40 = 1560,
  // centred, gives 20 to 1580, and the top lies 10 below 900.
  constexpr Row kRows[] = {
      {"in the middle", {0.5f, 0.5f}, {0.5f, 0.5f}, {0.5f, 0.5f}, {0, 0}, {100, 50}, {750, 425}, {850, 475}},
      {"lower right", {1, 0}, {1, 0}, {1, 0}, {-40, 28}, {220, 52}, {1340, 28}, {1560, 80}},
      {"stretched across, fixed height at the top",
       {0, 1},
       {1, 1},
       {0.5f, 1},
       {0, -10},
       {-40, 30},
       {20, 860},
       {1580, 890}},
      {"the pivot lies between the anchors", {0.25f, 0}, {0.75f, 1}, {0, 0.5f}, {0, 0}, {0, 0}, {400, 0}, {1200, 900}},
  };
  Stage scene;
  for (auto& row : kRows) {
    INFO(row.what);
    Node& n = Node::Create("n", &scene.root);
    n.SetActive(false);
    n.Add<UiRect>().SetAnchors(row.anchorMin, row.anchorMax).SetPivot(row.pivot).SetPos(row.pos).SetSize(row.size);
    auto corners = n.rect->Corners();
    CHECK(Near(corners[0], row.min));
    CHECK(Near(corners[2], row.max));
    // Offsets that are read and written back must leave the position as it was.
    Vec2 offsetMin = n.rect->OffsetMin(), offsetMax = n.rect->OffsetMax();
    n.rect->SetOffsets(offsetMin, offsetMax);
    CHECK(Near(n.rect->Pos(), row.pos));
    n.rect->SetLength(Axis::X, 77);
    CHECK(n.rect->Local().size.x == doctest::Approx(77));
    n.rect->SetWorldPos({300, 200});
    CHECK(Near(n.rect->WorldPos(), {300, 200}));
  }
}

TEST_CASE("scale, turn and plain objects between") {
  Stage scene;
  scene.canvas.fitScreen = true;
  scene.canvas.reference = {800, 450};
  scene.canvas.match = 0.5f;
  CHECK(scene.canvas.Scale() == doctest::Approx(2));
  CHECK(Near(scene.root.rect->Local().pos, {-400, -225}));

  // This node has no UiRect, so the arrow is placed as if it stood right below the root: 800 + 10
  // * 2 = 820.
  Node& plain = Node::Create("plain", &scene.root);
  Node& arrow = Node::Create("arrow", &plain);
  arrow.Add<UiRect>().SetPivot({0, 0}).SetPos({10, 0}).SetSize({20, 10}).SetScale({1, 2}).SetTurn(90);
  auto corners = arrow.rect->Corners();  // a quarter turn to the left: its width goes up, its height to the left
  CHECK(Near(corners[0], {820, 450}));
  CHECK(Near(corners[1], {780, 450}));
  CHECK(Near(corners[3], {820, 490}));
  CHECK(arrow.rect->Contains({800, 470}));
  CHECK_FALSE(arrow.rect->Contains({830, 455}));
  CHECK(Near(arrow.rect->ToLocal(arrow.rect->ToScreen({3, 4})), {3, 4}));

  Node& inner = Node::Create("inner", &arrow);
  // A new rect is 100 x 100 in the middle of its parent: (10, 5) - 50 gives (-40, -45).
  CHECK(Near(inner.Add<UiRect>().Corners()[0], arrow.rect->ToScreen({-40, -45})));
}
