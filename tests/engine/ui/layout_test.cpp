/*
 * Checks the numbers that stacks, grids and fitters give to their children, against places worked
 * out by hand. Shelf supplies a 300 by 200 box with three children and prints where they lie after
 * a layout pass. A pass runs through ui::UpdateNow, which handles what has changed, or
 * ui::Rebuild, which lays out the given rect regardless.
 */
#include "engine/ui/layout.h"

#include <doctest/doctest.h>

#include "support/ui_stage.h"

using namespace engine;

namespace {

// A box with three children, and where they come to lie: "left,top widthxheight" each.
struct Shelf : Stage {
  Node& box = Add<UiRect>({100, 100}, {300, 200}).node();
  // Needs box to be set up before it. The calls in the braces run from left to right, so items has
  // the order of the children.
  std::array<LayoutItem*, 3> items{&Child(), &Child(), &Child()};

  LayoutItem& Child() {
    auto& item = Node::Create("child", &box).Add<LayoutItem>();
    item.node().rect->SetSize({40, 20});
    return item;
  }
  std::string Places() {
    std::string all;
    // Corner 0 is the bottom left, 1 the top left and 2 the top right. As y grows upwards, the
    // distance from the top is the box's y minus the child's.
    Vec2 corner = box.rect->Corners()[1];
    for (auto* item : items) {
      auto c = item->node().rect->Corners();
      if (item->node().ActiveSelf())
        all += fmt::format("{:.0f},{:.0f} {:.0f}x{:.0f} ", c[1].x - corner.x, corner.y - c[1].y, c[2].x - c[0].x,
                           c[2].y - c[0].y);
    }
    return all;
  }
};

}  // namespace

TEST_CASE("stacks") {
  Shelf b;
  auto& stack = b.box.Add<Stack>();
  stack.spacing = 10;
  stack.padding = {5, 0, 5, 7};
  ui::UpdateNow();
  // Each top is the last one plus 20 of height and 10 of spacing: 7, 37, 67.
  CHECK(b.Places() == "5,7 40x20 5,37 40x20 5,67 40x20 ");
  stack.align = {0.5f, 0};
  ui::UpdateNow();
  // Centred: 5 + (290 - 40) / 2 = 130. An align of 0 in y means the bottom: the stack is 80 high,
  // so it starts at 120.
  CHECK(b.Places() == "130,120 40x20 130,150 40x20 130,180 40x20 ");

  stack.controlWidth = stack.expandWidth = stack.controlHeight = true;
  b.items[0]->minimum.y = 10;
  b.items[0]->preferred.y = 50;
  b.items[1]->preferred.y = 30;
  b.items[2]->flexible.y = 1;
  ui::UpdateNow();
  // Of the 193 below the padding, 20 go to spacing; the preferred 50 and 30 leave 93 for the
  // flexible child.
  CHECK(b.Places() == "5,7 290x50 5,67 290x30 5,107 290x93 ");
  b.items[0]->preferred.y = 240;  // too high: all give in alike, down to their least
  ui::UpdateNow();
  // Now 270 are wanted and 173 are there. Above the minimum of 10, each gets 163 / 260 of its
  // wish: 10 + 230 * 0.627 = 154 and 30 * 0.627 = 19.
  CHECK(b.Places() == "5,7 290x154 5,171 290x19 5,200 290x0 ");

  b.items[1]->node().SetActive(false);
  b.items[0]->ignore = true;
  ui::UpdateNow();
  // Only the last child still takes part and gets the full 193. The ignored one is still printed,
  // hence the check of the ending.
  CHECK(b.Places().ends_with("5,7 290x193 "));

  // What code moves stays where it is until something changes; switched off for good.
  b.items[2]->node().rect->SetPos({0, 0});
  ui::UpdateNow();
  CHECK(b.items[2]->node().rect->Pos() == Vec2(0));
  ui::Rebuild(*b.box.rect);
  CHECK(b.items[2]->node().rect->Pos() != Vec2(0));
}

TEST_CASE("a grid, and a fitter around it") {
  Shelf b;
  auto& grid = b.box.Add<Grid>();
  grid.columns = 2;
  grid.cell = {50, 30};
  grid.spacing = {4, 6};
  b.box.Add<Fitter>().height = true;
  ui::UpdateNow();
  CHECK(b.Places() == "0,0 50x30 54,0 50x30 0,36 50x30 ");
  // Two rows of 30 and a gap of 6 make 66; the width is not fitted and stays 300.
  CHECK(b.box.rect->Local().size == Vec2(300, 66));
}

TEST_CASE("a panel grows with wrapped texts, also while it is hidden") {
  Stage stage;
  Node& window = stage.Add<UiRect>({0, 0}, {500, 500}).node();
  window.SetActive(false);
  auto& list = stage.Add<Stack>({0, 0}, {100, 0}, &window);
  list.controlWidth = list.expandWidth = list.controlHeight = true;
  list.node().Add<Fitter>().height = true;
  auto& text = Node::Create("text", &list.node()).Add<Text>();
  text.Set("some words that need three lines");
  auto& inner = Node::Create("row", &list.node()).Add<Stack>();
  inner.vertical = false;
  inner.controlHeight = true;
  Node::Create("text", &inner.node()).Add<Text>().Set("x");
  // The row passes its text's height on to the list, so the list has three wrapped lines plus one.
  ui::Rebuild(*list.node().rect);
  CHECK(text.Preferred(100).y == doctest::Approx(3 * text.Preferred().y));
  CHECK(list.node().rect->Local().size.y == doctest::Approx(4 * text.Preferred().y));
  CHECK(inner.node().rect->Local().size.y == doctest::Approx(text.Preferred().y));
}
