/*
 * Tries the window kit on a sample settings window, and a log's scroll bar on elements put
 * together by hand. The window's option rows read and write its fields through pairs of functions,
 * so the first test can change a control and look at the field, then change the field and look at
 * the control. The second test lets the scroll code find its bar, handle and arrows among the
 * panel's children.
 */
#include <doctest/doctest.h>

#include "support/ui_screen.h"
#include "ui/core/kit/find_element.h"
#include "ui/core/kit/option_rows.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/uif/ui_element.h"
#include "ui/core/uif/uif_log_scroll.h"

namespace {

// All that windows are made of, on one of them.
struct Settings : public CodeWindow {
  using Base = CodeWindow;
  Settings()
      : CodeWindow({.name = "Settings", .place = Centred(960, 580), .frame = look::kWindow, .behind = Behind::Dimmed}) {
  }

  // The option rows hold functions that capture this window, so these fields must live as long as
  // the rows are used.
  bool music = true;
  float range = 12;
  int party = 7;
  OptionRows options;
  Panel letters;

  // Sets letters and fills options, so the window has to be built before Fill or Refresh is
  // called.
  void Build(Panel window) override {
    window.AddBox("Title", Centred(320, 56, {0, 290}), look::kTitlePlate)
        .AddLabel("Text", Stretched(), "Settings", look::kCaption);
    window.AddButton("Close", Pinned({1, 1}, {6, 6}, 40, 40), "", look::kClose, [this] { Close(); });
    Panel page = window.AddList("Options", At(40, 60, 420, 300), 8, 12);
    options.AddCheckbox(
        page, Tall(40), "Music", [this] { return music; }, [this](bool on) { music = on; });
    // The limits bind the slider, not the field: a range set from outside may lie beyond 50.
    options.AddSlider(
        page, Tall(40), "Attack range", {1, 50}, [this] { return range; }, [this](float to) { range = to; });
    options.AddNumber(
        page, Tall(40), "Party password", [this] { return party; }, [this](int to) { party = to; });
    letters = window.AddList("Letters", At(500, 60, 420, 300));
    window.AddButton("Locked", At(40, 400, 200, 60), "Locked", [] {}).interactable = false;
    window.AddButton("Free", At(260, 400, 200, 60), "Free", look::kMainButton, [] {});
    window.AddInput("Search", At(500, 400, 420, 50), "Search");
    window.AddParagraph("Note", At(40, 480, 420, 60), "What is chosen here holds for this device, whoever plays on it.",
                        look::kNote);
    AddSlots(window, {"s", 7, 7, {500, 470}, {60, 60}, 54}, _slots, *this, 0);
  }
  void Fill(std::vector<std::string> names) {
    // The rows from an earlier call are replaced. With no names, the list shows the text instead.
    letters.Fill(names, "No mail.",
                 [](Panel list, auto& name, int) { list.AddButton(name, Tall(44), name, look::kRow, [] {}); });
  }

 private:
  SlotHost _slots;
};

}  // namespace

TEST_CASE("options show and change what they stand for") {
  Screen screen;
  auto& window = screen.scene.Add<Settings>();
  window.Open();
  window.Fill({"Ada", "Brann", "Captain Ysolt", "Dorrek", "Eli", "Maud", "Sela", "Tavin"});
  screen.Save("kit");
  auto toggle = screen.scene.Below<Toggle>();
  auto slider = screen.scene.Below<Slider>();
  // These are found by the names that the rows give to their parts: "Number" is the input field
  // and "Value" the label beside the slider.
  auto number = FindElement<InputField>(screen.scene, "Number", {.by = By::Name});
  auto value = FindElement<Text>(screen.scene, "Value", {.by = By::Name});
  CHECK((toggle->IsOn() && slider->Value() == 12 && number->Value() == "7" && value->Get() == "12"));
  toggle->Set(false);
  // The slider keeps whole numbers, so 30.4 arrives in the field as 30.
  slider->Set(30.4f);
  // Calls the handler directly, as if typing had just ended.
  number->onEndEdit("41");
  CHECK((!window.music && window.range == 30 && window.party == 41 && value->Get() == "30"));
  window.music = true;
  // Out of the slider's range on purpose. After Refresh the slider stands at its limit of 50 while
  // the field keeps 99, which shows that refreshing does not write back.
  window.range = 99;
  window.options.Refresh();
  CHECK((toggle->IsOn() && slider->Value() == 50 && window.range == 99));

  window.Fill({});
  // The one child left is the message; the eight rows are gone.
  CHECK((window.letters.node().Children().size() == 1 && window.letters.node().Below<Text>()->Get() == "No mail."));
}

TEST_CASE("a layout's log scrolls with its own bar") {
  Stage stage;
  Node& panel = stage.Add<UiRect>({0, 0}, {300, 142}).node();
  auto& log = stage.Add<Text>({0, 0}, {10, 10}, &panel);
  Node& bar = stage.Add<TexImage>({280, 0}, {16, 100}, &panel).node();
  // Ensure gets only the panel and the text, so the bar has to be recognised among the children by
  // this setting.
  bar.Add<QelUiElement>().Set("scroll", "trackbar");
  auto& up = stage.Add<Button>({0, 90}, {16, 10}, &bar);
  auto& handle = stage.Add<TexImage>({0, 40}, {16, 30}, &bar);
  stage.Add<Button>({0, 20}, {16, 10}, &bar);  // no arrow: those are the first and the last
  auto& down = stage.Add<Button>({0, 0}, {16, 10}, &bar);

  auto& scroll = QelUifLogScroll::Ensure(panel, log, "SCROLL", 40, 6);
  // A second call returns the scroll that is already there, so it may be repeated freely.
  CHECK((&scroll == &QelUifLogScroll::Ensure(panel, log, "SCROLL", 40, 6) && scroll.bar->handle == handle.node().rect));
  QelUifLogScroll::RefreshContentHeight(log, scroll, true);
  CHECK(scroll.content->Size().y == 24);
  log.Set(std::string(40, '\n'));
  QelUifLogScroll::RefreshContentHeight(log, scroll, true);
  // The content grows with the text: its height is that of the log laid out 288 wide, and 4 more.
  CHECK((scroll.content->Size().y == log.Preferred(288).y + 4 && scroll.Position() == 0));
  scroll.bar->Set(0);
  up.Click();
  up.Click();
  down.Click();
  // The three clicks together leave the bar one step of 0.12 from where it was set.
  CHECK(scroll.bar->Value() == doctest::Approx(0.12f));
}
