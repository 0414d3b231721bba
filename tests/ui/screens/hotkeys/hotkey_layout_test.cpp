/*
 * Drives the hotkey bar, its layout editor, the gliding panel and the coach on an otherwise empty
 * HUD layer, and looks at the nodes and the saved layout that result. The bar and the test meet in
 * the preferences: both load and save the same QelHudLayoutFile, so what one writes the other must
 * keep. Time passes only when a test skips the clock and runs a frame. The last case reads the
 * pixels of the drawn art directly.
 */
#include <doctest/doctest.h>

#include "engine/gpu/texture.h"
#include "engine/platform/prefs.h"
#include "support/temp_folder.h"
#include "support/ui_screen.h"
#include "ui/mobile/mobile_hud_factory.h"
#include "ui/screens/hotkeys/hotkey_hud.h"
#include "ui/screens/hotkeys/hud_art.h"
#include "ui/screens/hotkeys/hud_layout_edit.h"
#include "ui/screens/hotkeys/panel_dodge.h"
#include "ui/screens/hotkeys/skill_coach.h"

namespace {

// One unit is one pixel, and the device has saved nothing.
struct BareHud : Screen {
  Node& hud = AddLayer(scene, "HudCanvas", {.order = 100});
  TempFolder device;

  // The preferences are closed before the folder changes, so that what is read next comes from the
  // new, empty folder and not from the test before.
  BareHud() {
    Prefs::Close();
    Files::SetFolders({device.Path()});
  }
  // A destructor's body runs before the members go, so the preferences are closed while their
  // temporary folder still exists.
  ~BareHud() { Prefs::Close(); }
  void Tap(std::string_view name) { hud.Find(name)->Get<Button>()->Click(); }
  void Pass(double seconds) {
    Clock::Skip(seconds);
    Frame();
  }
};

}  // namespace

TEST_CASE_FIXTURE(BareHud, "a saved HUD layout is brought into its ranges, and a broken one is none") {
  const auto load = [](std::string_view json) {
    Prefs::SetText(QelHudLayout::PrefsKey(), json);
    const QelHudLayoutFile file = QelHudLayout::Load();
    return fmt::format("{} {} {} {}", file.slotCount, file.joystickScale, file.hotkeyScale, file.widgets.size());
  };
  CHECK(load("") == "5 1 1 0");
  // Too few slots are raised to 5. A scale of 0.005 counts as not set and becomes 1, while 0.011
  // counts as set and is raised to the smallest scale, 0.65.
  CHECK(load(R"({"slotCount":3,"joystickScale":0.005,"hotkeyScale":0.011})") == "5 1 0.65 0");
  CHECK(load(R"({"slotCount":9,"joystickScale":2,"widgets":[{"id":"chat","x":1e1,"y":2}]})") == "8 1.6 1 1");
  // Text that breaks off is dropped as a whole: the 7 slots that could still be read from it
  // aren't used either.
  CHECK(load(R"({"slotCount":7,"widgets":[{"id":"chat","x":1)") == "5 1 1 0");
  // 1e300 doesn't fit a float. The rest of the file still has to load; how many widgets remain is
  // left open.
  CHECK(load(R"({"slotCount":6,"widgets":[{"id":"chat","x":1e300}]})").starts_with("6 1 1"));
}

TEST_CASE_FIXTURE(BareHud, "without the combat controls the hotkeys stand on a plain bar, which can be arranged") {
  auto& bar = QelHotkeyHud::Ensure(&scene);
  bar.Bind(hud);
  const auto width = [&](std::string_view name) { return hud.Find(name)->rect->Size().x; };
  CHECK(bar.VisibleSlots() == 5);
  CHECK(!QelSkillCoach::Instance());
  // Going back from the page a new bar begins with wraps round to page 7.
  Tap("Prev");
  CHECK(bar.Page() == 7);
  // Five slots and three more make the full eight. The fourth tap finds the bar full and changes
  // nothing.
  for (int taps = 0; taps < 4; ++taps) Tap("AddSlot");
  CHECK(bar.VisibleSlots() == 8);
  CHECK(!hud.Find("AddSlot")->Active());

  // What another widget saves meanwhile isn't lost.
  bar.ToggleLayoutEdit();
  // Saved behind the bar's back while it is being arranged. Done therefore has to merge its own
  // entries into the file as it is then, not write back the one it knew when editing began.
  QelHudLayoutFile file = QelHudLayout::Load();
  file.widgets.push_back({.id = "chat", .x = 12});
  QelHudLayout::Save(file);
  Tap("HotkeyPlus");
  CHECK(width("Hotkey_7") == doctest::Approx(68.88).epsilon(0.001));  // eight don't have room for 85.8
  // One step of HotkeyPlus is a tenth: 110 × 1.1 = 121. The attack button takes it in full, while
  // the eight hotkeys are held to the room they have.
  CHECK(width("Attack") == doctest::Approx(121));
  bar.SkillCluster()->SetPos({-200, 90});
  Tap("Done");
  CHECK(!QelHudLayout::Editing);
  file = QelHudLayout::Load();
  REQUIRE(file.widgets.size() == 3);
  CHECK((file.slotCount == 8 && file.widgets[0].x == 12 && file.widgets[1].id == "cluster" && file.widgets[1].y == 90));

  // A reset empties the whole widget list, the chat's entry included.
  bar.ResetLayout();
  CHECK((bar.VisibleSlots() == 5 && width("Attack") == 110 &&
         bar.SkillCluster()->Pos() == QelMobileHudFactory::kClusterHome));
  CHECK(QelHudLayout::Load().widgets.empty());
}

TEST_CASE_FIXTURE(BareHud, "the controls glide clear of a window, but not while they are arranged") {
  UiRect& panel = Node::Create("ControlsPanel", &hud).Add<UiRect>().Stretch();
  auto& dodge = PanelDodge::Of(panel.node());
  // Gives how far the panel's right edge stands to the left of its home, after 0.3 seconds, which
  // is enough for a whole glide. The panel is stretched, so that offset is 0 at rest.
  const auto shift = [&](float distance) {
    dodge.Shift(distance);
    Pass(0.3);
    return int(std::lround(-panel.OffsetMax().x));
  };
  CHECK(shift(820) == 820);
  CHECK(shift(640) == 640);
  CHECK(shift(0) == 0);

  // Editing that begins on the way home doesn't make that place the new home.
  shift(820);
  dodge.Shift(0);
  Pass(0.1);
  // After 0.1 seconds the panel is still on its way. Suspending puts it at its true home, and
  // shifts asked for until the suspension ends don't move it.
  dodge.Suspend(true);
  CHECK(shift(820) == 0);
  dodge.Suspend(false);
  CHECK(shift(820) == 820);
}

TEST_CASE_FIXTURE(BareHud, "the coach goes on only by the step it asks for, and comes only once") {
  const auto says = [&](std::string_view words) { return hud.Find("Bubble")->Below<Text>()->Get().starts_with(words); };
  // The node for the controls is empty, so the coach finds nothing to put its ring around.
  QelSkillCoach::TryBegin(hud, Node::Create("Empty", &hud), "Pupil");
  QelSkillCoach::NotifyEdit(true);
  // Nothing has been added yet, so this must not carry the coach past the step that asks for it.
  QelSkillCoach::NotifySaved();
  CHECK(says("Add ile"));
  QelSkillCoach::NotifyAdded();
  QelSkillCoach::NotifyEdit(false);
  CHECK(says("Skill bar"));

  // Without its control all is dimmed, and it can still be skipped.
  Pass(0.7);
  CHECK(!hud.Find("Ring")->Active());
  Touch({hud.Find("Skip").get()});
  // The first run was ended by Skip, and that counts as done: a second attempt makes no coach,
  // even with the real HUD as its controls.
  QelSkillCoach::TryBegin(hud, hud, "Pupil");
  CHECK(!QelSkillCoach::Instance());
}

TEST_CASE("the HUD's art is drawn when the packs lack it") {
  const auto alpha = [](const Sprite& sprite, int x, int y) {
    return int(sprite.texture->Pixels()[size_t(y * sprite.texture->Width() + x)].a);
  };
  const Sprite &ring = *QelHudArt::Frame(), &pill = *QelHudArt::Pill();
  // The ring is clear in the middle and in the corner, and solid 49 pixels to the right of the
  // middle.
  CHECK((alpha(ring, 63, 63) == 0 && alpha(ring, 0, 0) == 0 && alpha(ring, 63 + 49, 63) == 255));
  // In the pill's middle row the rim is solid at x = 1, and the half-clear filling has begun by x
  // = 2.
  CHECK((pill.rect.size == Vec2(120, 36) && alpha(pill, 1, 18) == 255 && alpha(pill, 2, 18) < 255));
}
