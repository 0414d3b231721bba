/*
 * Shows the character hall from a pack of a tiny layout and nearly empty prefabs, and checks its
 * camera, its seats, the texts and the entry into the game. The throne room holds the camera and
 * the focused seat, the avatars play the entry, and the screen ties both to the layout's buttons.
 * The first two, the fade and the notices are shared objects got through Ensure, so the fixture
 * has to destroy them after each test. Time moves only through Frames.
 */
#include <doctest/doctest.h>

#include "boot/pack.h"
#include "engine/base/clock.h"
#include "engine/render/camera.h"
#include "engine/scene/step.h"
#include "support/pack_maker.h"
#include "support/ui_stage.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/notify.h"
#include "ui/core/screen_fade.h"
#include "ui/screens/login/character_select_screen.h"
#include "ui/screens/login/chr_select_avatars.h"
#include "ui/screens/login/chr_select_throne_room.h"

namespace {

// The text's colour isn't white here, so the later check for white proves that the screen sets it.
constexpr const char* kLayout = R"({"root": {"type": "base", "region": {"width": 1024, "height": 600}, "children": [
  {"type": "string", "id": "text00", "color": 4278190080, "region": {"width": 220, "height": 70}},
  {"type": "button", "id": "btn_left"}, {"type": "button", "id": "btn_right"}, {"type": "button", "id": "btn_hair"},
  {"type": "button", "id": "btn_delete", "region": {"left": 700, "top": 450, "width": 200, "height": 46}}]}})";

// A scene in which a camera films the login, and a hall and bodies of nothing but names.
struct LoginScene {
  // The members, and so the screen, are made before this body runs; the pack has to be in place
  // only by the first Show. Clearing the cache keeps prefabs loaded by an earlier test from being
  // used in place of these.
  LoginScene() {
    SetBuiltIn(OpenPack({{"UI/ElCharacterSelect/el_characterselect.json", kLayout},
                         {"ChrSelect/Chairs/ka_chairs.prefab", R"({"name": "hall"})"},
                         {"ChrSelect/Zuroru/upc_ka_at.prefab", R"({"name": "body"})"},
                         {"ChrSelect/Zuroru/upc_ka_tu.prefab", R"({"name": "body"})"}}));
    QelPack::ClearLoadCache();
    stage.root.SetName("GameCanvas");
    loginCamera.node().mainCamera = true;
  }
  // Ensure makes an object that isn't there yet, so every entry of the list is valid, whichever
  // parts the test used. They have to go before the pack and the stage do.
  ~LoginScene() {
    for (Node* made :
         {&QelChrSelectThroneRoom::Ensure().node(), &QelChrSelectAvatars::Ensure().node(),
          &QelScreenFade::Ensure().node(), &QelNotify::Ensure().node(), &loginCamera.node(), &screen.node()})
      Destroy(*made);
    Lifecycle::FreeDestroyed();
    SetBuiltIn(nullptr);
  }
  // A frame is 0.05 seconds, so the usual ten are half a second. Steps run between the updates and
  // the late updates.
  void Frames(int count = 10) {
    for (; count > 0; --count) {
      Clock::NextFrame(0.05);
      Lifecycle::RunUpdates();
      Steps::Run();
      Lifecycle::RunLateUpdates();
    }
  }
  std::string Info() { return FindElement<Text>(stage.root, "text00")->Get(); }
  // Also by name, because the area on the text that can be tapped has a name and no id in the
  // layout.
  void Tap(std::string_view id) { FindElement<Button>(stage.root, id, {.by = By::IdOrName})->Click(); }
  // Which of the two main buttons is there.
  std::string Offered() {
    std::string shown;
    for (const char* id : {"btn_create", "btn_start"})
      if (FindElement(stage.root, id)->Active()) shown += id;
    return shown;
  }

  Stage stage;
  Camera& loginCamera = Node::Create("Kamera").Add<Camera>();
  QelCharacterSelectScreen& screen = Node::Create("Login").Add<QelCharacterSelectScreen>();
};

QelCharSelectInfo Character(const char* name, uint8_t race, uint16_t classId, uint8_t level) {
  QelCharSelectInfo made;
  made.Name = name;
  made.Race = race;
  made.ClassId = classId;
  made.Level = level;
  made.Zone = 21;
  return made;
}

}  // namespace

TEST_CASE_FIXTURE(LoginScene,
                  "the hall's camera films from the first showing to the hiding, and the login's comes back") {
  auto& hall = QelChrSelectThroneRoom::Ensure();
  for (int shows = 0; shows < 2; ++shows) {
    REQUIRE(hall.Show(1));
    // Showing a hall that is already shown must not take its own camera for the one to give back:
    // Hide would then leave the login without a picture.
    REQUIRE(hall.Show(1));
    CHECK(Camera::Main()->node().Named("ThroneCamera"));
    hall.Hide();
    CHECK(Camera::Main() == &loginCamera);
  }
  REQUIRE(hall.Show(1));
  // A hall that can't be loaded also ends the one shown before, so the login's camera films again
  // without a call to Hide.
  CHECK_FALSE(hall.Show(2));  // the packs lack it
  CHECK(Camera::Main() == &loginCamera);
}

TEST_CASE_FIXTURE(LoginScene, "the middle seat lies between the outer ones, and the camera turns to them") {
  auto& hall = QelChrSelectThroneRoom::Ensure();
  REQUIRE(hall.Show(1));
  const float middle = Camera::Main()->node().Pos().x;
  // From left to right the seats are 1, 0, 2. Stepping beyond an outer seat stays there and
  // doesn't wrap round.
  CHECK(hall.StepLeft() == 1);
  CHECK(hall.StepLeft() == 1);
  Frames(20);
  CHECK(Camera::Main()->node().Pos().x > middle + 1);
  CHECK(hall.StepRight() == 0);
  CHECK(hall.StepRight() == 2);
  CHECK(hall.StepRight() == 2);
  CHECK(hall.StepLeft() == 0);
  // A seat that is too high becomes the last one, 2. With true the camera jumps there at once: no
  // frame runs before its position is read.
  hall.FocusSlot(7, true);
  CHECK(hall.FocusedSlot() == 2);
  CHECK(Camera::Main()->node().Pos().x < middle - 1);
}

TEST_CASE_FIXTURE(LoginScene,
                  "where the hall's model would bring the camera too near, it stands at its usual distance") {
  // Replaces the fixture's pack with one whose hall stands 8 units nearer. The cache has to be
  // cleared again, or the prefab already loaded could be used.
  SetBuiltIn(OpenPack({{"ChrSelect/Chairs/ka_chairs.prefab", R"({"name": "hall", "pos": [0, 0, 8]})"}}));
  QelPack::ClearLoadCache();
  REQUIRE(QelChrSelectThroneRoom::Ensure().Show(1));
  CHECK(glm::distance(Camera::Main()->node().WorldPos(), Vec3(0, -0.2f, 15.4f)) < 0.001f);
}

TEST_CASE_FIXTURE(LoginScene, "characters are looked at one after the other; an empty seat offers a new one") {
  std::string called;
  screen.OnStart = [&] { called += "start "; };
  screen.OnCreate = [&] { called += "create "; };
  // There are three seats: the second is empty here, and the fourth character has none. Race 5 and
  // class 300 have no names, so their numbers are shown instead.
  screen.SetNetworkCharacters(
      {Character(" Osmond ", 1, 106, 60), {}, Character("Ysolt", 5, 300, 1), Character("Fourth", 1, 101, 1)});
  REQUIRE(screen.Show(1));
  // The text waits for the first frames; the name that follows has lost the spaces around it.
  CHECK(Info() == "Loading...");
  Frames();
  CHECK(Info() == "Osmond\nLv.60\nArk Torvak / Warrior");
  CHECK(FindElement<Text>(stage.root, "text00")->color == kWhite);  // whatever the layout says
  CHECK(Offered() == "btn_start");
  CHECK(screen.SelectedZoneId() == 21);
  Tap("btn_start");
  // Moves to seat 1, the empty one. Nothing is selected there, so the hair button answers with a
  // hint.
  Tap("btn_left");
  CHECK(Info() == "Empty Slot");
  CHECK(Offered() == "btn_create");
  CHECK(screen.SelectedNetworkCharacter() == nullptr);
  Tap("btn_hair");
  CHECK(Info() == "Select a character to change hair.");
  Tap("btn_create");
  // Twice, because the way from seat 1 to seat 2 leads over seat 0.
  Tap("btn_right");
  Tap("btn_right");
  CHECK(Info() == "Ysolt\nLv.1\nRace 5 / Class 300");
  Tap("Tap");  // on the text
  CHECK(called == "start create start ");

  // The next visit begins at the first seat, before its hall is there.
  screen.Hide();
  // Ysolt sits again where the last visit ended, so a selection carried over would offer
  // btn_start. The empty first seat offers btn_create, and this holds before any frame has run.
  screen.SetNetworkCharacters({{}, {}, Character("Ysolt", 1, 101, 1)});
  REQUIRE(screen.Show(1));
  CHECK((screen.SelectedSlotIndex() == 0 && Offered() == "btn_create"));
}

TEST_CASE_FIXTURE(LoginScene, "a name is refused before it is sent when it is too short") {
  REQUIRE(screen.Show(1));
  screen.PromptRename("Osmond");
  const auto name = FindElement<InputField>(stage.root, "Name", {.by = By::Name});
  // The spaces don't count, which leaves two characters, one fewer than the least allowed.
  name->Set("  Al  ");
  FindElement<Button>(stage.root, "Ok", {.by = By::Name})->Click();
  CHECK(Info() == "Name must be 3–20 characters.");
  CHECK(FindElement<Text>(stage.root, "text00")->smallest == 0);  // it breaks into lines; only names are drawn smaller
  // The field itself stops at twenty characters, so a name that is too long is cut while it is
  // entered and not refused afterwards.
  name->Set("Albrecht the Very Long");
  CHECK(name->Value() == "Albrecht the Very Lo");
}

TEST_CASE_FIXTURE(LoginScene,
                  "one entry at a time: the screen is black when it calls, and the hall may be gone afterwards") {
  int entered = 0;
  auto& avatars = QelChrSelectAvatars::Ensure();
  const auto enter = [&] {
    // The callback hides the screen that is calling it, so the entry must not need the hall or its
    // bodies after this call.
    CHECK(QelScreenFade::Ensure().IsBlack());
    ++entered;
    screen.Hide();
  };
  REQUIRE(screen.Show(1));  // without an account: two characters
  Frames();
  avatars.BeginEnterGame(2, enter);
  // Comes while the first entry is running and is dropped, not queued: the count below stays at 1.
  avatars.BeginEnterGame(0, enter);
  // Forty frames are two seconds, which isn't enough for the walk and the fade. Thirty more make
  // three and a half.
  Frames(40);
  CHECK(entered == 0);  // it still moves
  Frames(30);
  CHECK(entered == 1);
  // With no one to step forward there is nothing to wait for, so the callback runs within the
  // call, before another frame.
  avatars.BeginEnterGame(1, [&] { ++entered; });  // nobody there
  CHECK(entered == 2);
}
