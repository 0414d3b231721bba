// What floats over the world, or near the screen's edge.
#include <doctest/doctest.h>

#include "support/ui_screen.h"
#include "ui/core/ui_groups.h"
#include "ui/core/ui_keep_in_screen.h"
#include "ui/core/world_open_button.h"

TEST_CASE("a button over the world counts as held until the finger is lifted, or the button gone") {
  Screen screen;
  int opened = 0;
  Node& gate = QelWorldOpenButton::Create(screen.root, "", screen.canvas, [&] { ++opened; });
  Node& shop = QelWorldOpenButton::Create(screen.root, "Open", screen.canvas, nullptr, QelWorldOpenButton::Tone::Red);
  gate.rect->SetPos({-200, 0});
  CHECK(gate.Below<Text>()->Get() == "Open");
  screen.Frame();
  screen.Touch({&gate}, "open_buttons");
  CHECK(opened == 1);
  CHECK(QelWorldOpenButton::Held() == 0);

  // Touch numbers its fingers upwards from 1, so 99 stays apart from them.
  PostTouch(99, gate.rect->WorldPos(), TouchPhase::Began);
  screen.Frame();
  // Sliding off the button without lifting does not end the hold.
  PostTouch(99, Vec2(5), TouchPhase::Moved);
  screen.Frame();
  CHECK(QelWorldOpenButton::Held() == 1);
  // Hiding the button ends the hold at once. The lift that follows must neither open anything nor
  // count the same finger down again.
  gate.SetActive(false);
  CHECK(QelWorldOpenButton::Held() == 0);
  PostTouch(99, Vec2(5), TouchPhase::Ended);
  screen.Frame();
  CHECK((opened == 1 && QelWorldOpenButton::Held() == 0));
  Destroy(shop);
}

TEST_CASE("a window slides back into the screen") {
  Screen screen({1024, 768});
  // Positions are those of the window's centre, from the middle of the screen. A margin of 16
  // remains: 512 - 100 - 16 = 396 across and 384 - 50 - 16 = 318 down. The window of 1100 is too
  // wide, so its right edge keeps the margin (-54 + 550 = 496) and the left one sticks out.
  const struct {
    Vec2 pos, size, shown;
  } cases[] = {{{0, 0}, {200, 100}, {0, 0}},
               {{500, 0}, {200, 100}, {396, 0}},
               {{-500, -380}, {200, 100}, {-396, -318}},
               {{0, 0}, {1100, 100}, {-54, 0}}};
  for (auto& each : cases) {
    auto& window = screen.Add<Image>({}, each.size);
    window.node().rect->SetAnchors(Vec2(0.5f), Vec2(0.5f)).SetPivot(Vec2(0.5f)).SetPos(each.pos);
    auto& keep = window.node().Need<QelUiKeepInScreen>();
    keep.SlideSeconds = 0;
    keep.PlayIn();
    // Twelve frames of 0.02 seconds give the window time to settle before it is measured.
    for (int i = 0; i < 12; ++i) {
      Clock::Skip(0.02);
      screen.Frame();
      Steps::Run();
    }
    CHECK(glm::distance(window.node().rect->Pos(), each.shown) < 0.1f);
    Destroy(window.node());
  }
}

TEST_CASE("which variant of a group a nation sees") {
  // The numbers are not shared between the functions: 0 is Ka for Warp but El for CharacterSelect.
  CHECK(QelUiGroups::Warp(0) == "Group_Ka_Warp");
  CHECK(QelUiGroups::Warp(2) == "Group_El_Warp");
  CHECK(QelUiGroups::CharacterSelect(0) == "Group_El_CharacterSelect");
  CHECK(QelUiGroups::CharacterSelect(1) == "Group_Ka_CharacterSelect");
  CHECK(QelUiGroups::StateBar(1) == "Group_El_StateBar");
}
