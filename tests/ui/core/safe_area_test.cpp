/*
 * Checks that canvases keep their content off the notch and that moved elements stay on the
 * screen. QelSafeAreaDriver does its work during a frame, so a change to the tree or the settings
 * is followed by screen.Frame() before it is measured. Pixels turns a node into its rectangle on
 * the screen, which makes elements under different parents comparable.
 */
#include "ui/core/safe_area.h"

#include <doctest/doctest.h>

#include "boot/settings.h"
#include "support/ui_screen.h"
#include "ui/core/kit/drag_move.h"

namespace {

bool Near(Vec2 a, Vec2 b) { return glm::distance(a, b) < 0.01f; }

Rect Pixels(Node& node) {
  auto corners = node.rect->Corners();
  // Corners 0 and 2 lie opposite each other, so their difference is the size as drawn, with any
  // scale in it.
  return {corners[0], corners[2] - corners[0]};
}

struct Tracker : CodeWindow {
  using Base = CodeWindow;
  Tracker()
      : CodeWindow({.name = "Tracker", .place = Pinned({1, 1}, {-8, -8}, 200, 90), .layer = {300}, .inHud = true}) {}
  void Build(Panel window) override { window.AddLabel("Text", Stretched(), "3/10"); }
};

}  // namespace

TEST_CASE("canvases keep off the notch") {
  Screen screen({2400, 1080});
  // The safe part runs from x = 88 to 88 + 2224 = 2312.
  Device::Edit().safeArea = {{88, 0}, {2224, 1080}};
  Node& gameUi = screen.scene;
  Node& hud = Node::Create("Hud", &gameUi);
  hud.Add<Canvas>();
  Node& shop = Node::Create("Shop", &hud);
  shop.Add<UiRect>().SetAnchors({0, 0}, {0, 0}).SetPivot({0, 0}).SetSize({50, 50});
  Node& back = Node::Create("Back", &hud);
  back.Add<UiRect>().Stretch(2, 0, 0, 2);
  Node& plates = Node::Create("NameplateCanvas", &gameUi);
  plates.Add<Canvas>();
  Node::Create("Plate", &plates);
  gameUi.Add<QelSafeAreaDriver>();

  screen.Frame();
  // The canvas has one child left, SafeArea, that took in the others. Find still reaches Shop by
  // its old path, so callers need not know of the move.
  CHECK((hud.Children().size() == 1 && QelSafeArea::Find(hud, "Shop") == &shop &&
         QelSafeArea::Find(hud, "SafeArea/Back") == &back));
  CHECK((!QelSafeArea::Find(hud, "SafeArea/Lost") && !QelSafeArea::Find(hud, "")));
  CHECK(Near(Pixels(shop).pos, {88, 0}));
  // Back sits in SafeArea as well, but it is drawn over the whole canvas, notch included, although
  // it was stretched with gaps of 2.
  CHECK((Near(Pixels(back).pos, {0, 0}) && Near(Pixels(back).size, {2400, 1080})));

  Node& late = Node::Create("Late", &hud);
  screen.Frame();
  CHECK((QelSafeArea::Find(hud, "Late") == &late && late.Parent() != &hud));

  hudCanvas = hud;
  gameUi.Add<Tracker>().Open();
  screen.Frame();
  // The window ends 8 short of the safe corner: 2312 - 8 = 2304 and 1080 - 8 = 1072.
  CHECK(Near(Pixels(*QelSafeArea::Find(hud, "Tracker")).Max(), {2304, 1072}));

  QelSettings::NotchSafe = false;
  screen.Frame();
  CHECK((Near(Pixels(shop).pos, {0, 0}) && Near(Pixels(back).size, {2400, 1080})));
  // The setting is shared by the whole program, so it must be on again for what follows.
  QelSettings::NotchSafe = true;
  screen.Frame();

  shop.rect->SetPivot({0.2f, 1}).SetScale(Vec2(2));
  QelSafeArea::PlaceAtScreenCenter(*shop.rect);
  // The pivot is off the middle and the scale is 2, so this holds only if the drawn rectangle is
  // centred and not the pivot.
  CHECK(Near(Pixels(shop).Center(), {1200, 540}));

  shop.rect->SetPos({-5000, 100});
  KeepInParent(*shop.rect);
  // Centring has also moved anchor and pivot to the middle, so y is 540 + 100 - 50 = 590. That is
  // inside and stays; x is pulled back to 88.
  CHECK((Near(Pixels(shop).pos, {88, 590}) && Pixels(shop).size.x == 100));
}

TEST_CASE("an element follows the finger and stays on the screen") {
  Screen screen;
  auto& moved = screen.Add<Image>({100, 100}, {60, 40});
  auto& goal = screen.Add<UiRect>({500, 300}, {10, 10});
  int released = 0;
  auto& drag = moved.node().Add<DragMove>();
  drag.onReleased.Add(drag, [&] { ++released; });
  screen.Frame();
  screen.Touch({&moved.node(), nullptr, &goal.node()});
  CHECK((Near(Pixels(moved.node()).Center(), Pixels(goal.node()).Center()) && released == 1));
  screen.Touch({&moved.node(), nullptr});
  // The path ends off the elements this time, and the image stops in the corner of the screen.
  CHECK(Near(Pixels(moved.node()).pos, {0, 0}));
}
