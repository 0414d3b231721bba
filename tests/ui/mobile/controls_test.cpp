/*
 * Drives the on-screen stick, the docked windows and the skill slots of the phone HUD through
 * simulated touches and frames, then reads back positions, sort orders and opacity. PhoneHud
 * builds a HUD canvas and a flat overlay with the stick's nodes, and binds the controls to them;
 * the cases then move a finger or place a window. Results are read after a frame wherever the
 * controls work by polling. TouchClaims and the layout's editing flag are static, so a case has to
 * leave them as it found them.
 */
#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "support/ui_screen.h"
#include "ui/core/touch_claims.h"
#include "ui/mobile/export_overlay.h"
#include "ui/mobile/hud_room.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/mobile/mobile_touch_controls.h"
#include "ui/mobile/ornate_hud.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"

namespace {

Node& Element(Node& parent, std::string_view name, const Place& place = Centred(100, 100)) {
  Node& made = Node::Create(name, &parent);
  place.Put(made.Add<UiRect>());
  made.Add<Image>();
  return made;
}

bool Near(Vec2 a, Vec2 b) { return glm::distance(a, b) < 0.01f; }

// One unit is one pixel. The stick's layout is flat, as a pack may have it.
struct PhoneHud : Screen {
  Node& hud = AddLayer(scene, "HudCanvas", {.order = 100});
  Node& overlay = AddLayer(scene, "MoveController", {});
  // These members are initialised in the order of their declaration, so the overlay has to stand
  // above the nodes that are created in it.
  Node& area = Element(overlay, "joystickarea");
  Node& ring = Element(overlay, "JoystickBack");
  Node& knob = Element(overlay, "MobileJoystick");

  PhoneHud() {
    AddLayer(scene, "Controls", {});
    QelMobileTouchControls::Ensure(&scene).Bind(hud);
    Frame();
  }
  int StickOrder() { return overlay.Get<Canvas>()->order; }
  // The whole test uses one finger, number 3, and runs a frame after each touch so that the
  // controls have handled it before the next check.
  void Finger(Vec2 at, TouchPhase phase) {
    PostTouch(3, at, phase);
    Frame();
  }
};

}  // namespace

TEST_CASE_FIXTURE(PhoneHud, "the stick floats under a finger and keeps it, except while the HUD is arranged") {
  Finger({400, 700}, TouchPhase::Began);
  Finger({450, 700}, TouchPhase::Moved);
  CHECK(Near(knob.rect->WorldPos(), {450, 700}));
  // The stick's centre is where the finger came down, x 400. A pull to 1500 is 1100 units long,
  // but the knob stops 100 units out, at 500.
  Finger({1500, 700}, TouchPhase::Moved);
  CHECK(Near(knob.rect->WorldPos(), {500, 700}));
  CHECK(ui::IsOver(3));
  Finger({1500, 700}, TouchPhase::Cancelled);
  CHECK_FALSE(TouchClaims::stick.active);
  // A cancelled touch counts as a release: the knob goes back to its resting place.
  CHECK(Near(knob.rect->WorldPos(), {276, 590}));

  QelHudLayout::Editing = true;
  Finger({276, 590}, TouchPhase::Began);
  Finger({300, 590}, TouchPhase::Moved);
  CHECK_FALSE(TouchClaims::stick.held);
  Finger({300, 590}, TouchPhase::Ended);
  // The flag outlives the fixture, and left on it would keep the stick from working in later
  // cases.
  QelHudLayout::Editing = false;
}

TEST_CASE_FIXTURE(PhoneHud, "the stick stands aside for a panel") {
  struct Row {
    float panelBottom;
    Vec2 stick;
  };
  // The stick's centre needs 128 units of clearance. Under a bottom edge at 500 it drops to 372.
  // Under one at 100 it would land at -28, so it goes to the right instead: 400 + 128 = 528.
  for (Row row : {Row{800, {276, 590}}, Row{500, {276, 372}}, Row{100, {528, 200}}}) {
    Node& panel = Element(hud, "Panel", Pinned({0, 0}, {0, row.panelBottom}, 400, 900));
    QelMobileTouchControls::NudgeClearOf(panel.rect);
    CHECK(Near(ring.rect->WorldPos(), row.stick));
    CHECK(Near(area.rect->WorldPos(), row.stick));
    CHECK(StickOrder() == 360);
    // Panels of earlier rows stay in the HUD, yet null sends the stick home: only the rect that is
    // handed over counts.
    QelMobileTouchControls::NudgeClearOf(nullptr);
    CHECK(Near(ring.rect->WorldPos(), {276, 590}));
    CHECK(StickOrder() == 220);
  }

  // It follows a panel that is dragged to the side, and returns when that leaves it room.
  Node& panel = Element(hud, "Panel", Pinned({0, 0}, {300, 100}, 400, 900));
  // The panel is 400 wide, so with its left at 300 the stick stands at 300 + 400 + 128 = 828. The
  // step from 100 to 110 is too small to move it, which keeps it from trembling along with a slow
  // drag.
  for (auto [left, stick] : {std::pair{300.f, 828.f}, {100.f, 628.f}, {110.f, 628.f}, {900.f, 276.f}}) {
    panel.rect->SetPos({left, 100});
    QelMobileTouchControls::NudgeClearOf(panel.rect);
    CHECK(ring.rect->WorldPos().x == doctest::Approx(stick));
  }
}

TEST_CASE_FIXTURE(PhoneHud, "docked windows lie above the HUD, and the stick below them until they close") {
  QelHudRoom::Ensure(&scene);
  Node& tooltip = Element(hud, "ItemTooltipHost");
  Node& sheet = Element(hud, "group_el_variousframe");
  Node& bag = Element(hud, "Group_El_Inventory");
  QelMobilePanelLayout::PinRight(*bag.rect);
  CHECK(Near(bag.rect->Corners()[2], {1912, 1072}));
  // The tooltip host was created before the bag, so it would be drawn beneath it had pinning not
  // changed the order of the siblings.
  CHECK(tooltip.Index() > bag.Index());
  QelMobilePanelLayout::PinLeft(*sheet.rect);
  CHECK(Near(sheet.rect->Corners()[1], {8, 1072}));
  REQUIRE(sheet.Get<Canvas>());
  CHECK(sheet.Get<Canvas>()->order == 240);
  Frame();
  // 80 is below the HUD canvas at 100, whereas the usual 220 is above it.
  CHECK(StickOrder() == 80);

  sheet.SetActive(false);
  bag.SetActive(false);
  Frame();
  CHECK(StickOrder() == 220);
}

TEST_CASE_FIXTURE(PhoneHud,
                  "a stick that a window would cut fades out, and a thumb beside the window steers all the same") {
  QelHudRoom::Ensure(&scene);
  // The window spans x from 276 to 1076, and the resting ring from 226 to 326, so its edge runs
  // through the ring's middle.
  Node& window = Element(hud, "Map", Pinned({0, 0}, {276, 100}, 800, 900));
  window.Add<WindowFrame>();
  // The first frame lets the controls notice the window, the skipped time covers the fade, and the
  // second frame applies its end.
  const auto later = [this] {
    Frame();
    Clock::Skip(1);
    Frame();
    return ring.Get<CanvasGroup>()->alpha;
  };
  CHECK(later() == 0);
  // x 200 lies left of both the window and the faded ring.
  Finger({200, 590}, TouchPhase::Began);
  CHECK(TouchClaims::stick.held);
  Finger({200, 590}, TouchPhase::Ended);
  window.SetActive(false);
  CHECK(later() == 1);
}

TEST_CASE_FIXTURE(PhoneHud, "skill slots become square, with a round icon under frame and count") {
  Node& bar = Element(hud, "SkillBars", Centred(300, 60));
  Element(bar, "Cerceve");
  Node& slot = Element(bar, "Skill0", Centred(80, 64));
  slot.rect->SetScale({0.8f, 0.9f});
  Node& count = Element(slot, "Count");
  Node& stackCount = Element(slot, "StackCount");
  Node& frame = Element(slot, "Cerceve");
  auto& icon = Node::Create("Icon", &Element(slot, "SkillIc")).Add<TexImage>();
  Node& extra = Element(bar, "ExtraSkill1", Centred(60, 64));
  // The second pass must change nothing, so neither scales nor added nodes may pile up.
  for (int pass = 0; pass < 2; ++pass) {
    QelOrnateHud::SquareSkillSlots(hud);
    CHECK(Near(bar.rect->Size(), {300, 60}));
    CHECK(Near(extra.rect->Size(), {72, 72}));
    // The icon's 80 units at scale 0.9 give 72, the same as the extra slot's size at full scale.
    CHECK(Near(slot.rect->Scale(), {0.9f, 0.9f}));
    CHECK(Near(icon.node().rect->Local().size, {80, 80}));
    CHECK(icon.round);
    // Later siblings are drawn on top. The slot began as count, stack count, frame, icon, which
    // would have put the icon over everything.
    CHECK(icon.node().Parent()->Index() == 1);
    CHECK(frame.Index() == 2);
    CHECK(count.Index() == 3);
    CHECK(stackCount.Index() == 4);
  }
}
