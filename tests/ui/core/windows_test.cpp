// Three windows as their authors write them.
#include <doctest/doctest.h>

#include "support/ui_screen.h"
#include "ui/core/kit/code_window.h"
#include "ui/core/kit/layout_screen.h"
#include "ui/core/kit/line_text.h"
#include "ui/core/kit/slot_cell.h"
#include "ui/core/notify.h"
#include "ui/core/text_prompt.h"
#include "ui/core/uif/uif_json.h"

namespace {

// ---- A list with tabs, built in code

class RankBoard : public CodeWindow {
 public:
  using Base = CodeWindow;
  RankBoard() : CodeWindow({"RankBoard", Centred(620, 440), {8411, {1151, 876}, 0.5f}}) {}

  void Select(std::string_view tab) {
    _title->Set(tab);
    // A tab button carries its tab as the name of its node, which is what is compared here.
    // "Varevad" from the Nation button matches none, so no tab is marked then.
    for (auto& button : _tabs) ShowChosen(*button, button->node().Name() == tab);
    // Escaped keeps the angle brackets as text, since the paragraph would otherwise take <Gulls>
    // for markup.
    _body->Set(fmt::format("1. Brann {}  kills 31\n2. Sela  kills 12", Escaped("<Gulls>")));
  }

 private:
  void Build(Panel window) override {
    _title = window.AddLabel("Title", At(20, 8, 400, 28), "", look::kTitle);
    window.AddButton("Nation", At(484, 8, 84, 28), "Nation", [this] { Select("Varevad"); });
    window.AddButton("Close", At(576, 6, 32, 32), "", look::kClose, [this] { Close(); });
    float x = 18;
    for (const char* tab : {"Bulletin", "Clans", "Clan Race", "Users"}) {
      // The function keeps a copy of the pointer tab. That holds because it points to a string
      // literal, which outlives the window.
      _tabs.push_back(window.AddButton(tab, At(x, 40, 140, 28), tab, look::kTab, [=, this] { Select(tab); }));
      // 140 for the button and 6 for the gap: the tabs start at 18, 164, 310 and 456.
      x += 146;
    }
    _body = window.AddBox("List", At(12, 68, 596, 360), look::kList).AddParagraph("Body", Stretched(14, 12, 14, 12));
  }

  // Build fills these, and Select writes through them without a test, so it can run only after the
  // window is built.
  Ref<Text> _title, _body;
  std::vector<Ref<Button>> _tabs;
};

// ---- A layout of two nations with slots

class Warehouse : public Component, public SlotHost {
 public:
  enum Kind { kStored, kBag };

  void Bind(const QelUifBuilder::BuildResult& hud) {
    _window.Bind(hud, "Group_Ka_Store", "Group_El_Store");
    _window.OnClick("btn_close", *this, [this] { _window.Hide(); });
    _window.OnClick("btn_page_up", *this, [this] { Turn(-1); });
    _window.OnClick("btn_page_down", *this, [this] { Turn(1); });
    // This runs for the groups of both nations, so slot 1 exists twice with the same kind and
    // index. Each group must hold elements "0", "1" and "2", as the result of the search is used
    // untested.
    _window.Each([this](Node& root) {
      for (int i = 0; i < 3; ++i) MakeSlot(*FindElement(root, std::to_string(i)), *this, kStored, i);
    });
  }
  void Open(int nation) {
    _window.Show(nation);
    // A turn by 0 keeps the page but writes its number, which would otherwise stay empty until the
    // first tap on an arrow.
    Turn(0);
  }
  bool IsVisible() const { return _window.IsVisible(); }

  void OnTap(SlotCell& slot, PointerEvent&) override { did += fmt::format("tap {} ", slot.index); }
  bool OnHold(SlotCell& slot) override {
    did += fmt::format("hold {} ", slot.index);
    // The hold is taken as handled, and lifting the finger afterwards adds no tap.
    return true;
  }
  std::shared_ptr<Texture> IconOf(const SlotCell& slot) override {
    // Slot 0 has no icon and counts as empty, which is why it can be tapped but not dragged. The
    // others get 9 * 9 = 81 pixels of one colour.
    return slot.index ? Texture::Make(9, 9, std::vector<Pixel>(81, Pixel{200, 90, 30, 255})) : nullptr;
  }
  void OnPut(SlotCell& from, SlotCell* to) override {
    // A drag that ends outside the slots comes without a target and is written as -1.
    did += fmt::format("{} to {} ", from.index, to ? to->index : -1);
  }
  std::string did;

 private:
  void Turn(int by) {
    // Pages run from 0 to 7 and are shown as 1 to 8. Turning past either end stays on the last
    // valid page.
    _page = glm::clamp(_page + by, 0, 7);
    _window.SetText("string_page", fmt::format("{}/8", _page + 1));
  }
  LayoutScreen _window;
  int _page = 0;
};

}  // namespace

TEST_CASE("a window built in code") {
  Screen screen;
  auto& board = screen.scene.Add<RankBoard>();
  CHECK(!board.IsOpen());
  board.Open();
  // Both are looked up once and used across closing and opening again. The last check relies on
  // this: the window is hidden and shown, not built anew, so clans still refers to a living node.
  auto close = FindElement(screen.scene, "Close", {.by = By::Name}),
       clans = FindElement(screen.scene, "Clans", {.by = By::Name});
  clans->Get<Button>()->Click();
  CHECK(FindElement<Text>(screen.scene, "Title", {.by = By::Name})->Get() == "Clans");
  screen.Save("rank_board");
  close->Get<Button>()->Click();
  CHECK(!board.IsOpen());
  board.ToggleOpen();
  CHECK((board.IsOpen() && clans));
}

TEST_CASE("an open window shrinks and grows with the screen") {
  Screen screen({4000, 600});
  auto& board = screen.scene.Add<RankBoard>();
  board.Open();
  const auto height = [&](Vec2 size) {
    Device::Edit().screenSize = size;
    // The window follows the new size during a frame, so measuring before it would give the old
    // height.
    screen.Frame();
    const auto corners = screen.scene.Find("Window")->rect->Corners();
    // The corners include the scale, so this is the height as seen on the screen.
    return corners[2].y - corners[0].y;
  };
  CHECK(height({4000, 600}) <= 600);
  const float full = height({1920, 1080});
  // The window was opened on a screen 600 high, so it must be able to grow again and not just
  // shrink.
  CHECK(full > 600);
  board.SetScale(3);
  // The user's scale of 3 is cut down to what fits on the screen.
  CHECK(height({1920, 1080}) <= 1080);
  board.SetScale(1);
  // An exact match shows that the scale is worked out from the original size each time.
  // Multiplying the old result would let errors add up.
  CHECK(height({1920, 1080}) == full);
}

TEST_CASE("a layout for two nations with slots") {
  Screen screen;
  // btn_close is an image and string_page a button with a text inside. The window must still make
  // the first one clickable and find the text in the second.
  constexpr const char* kLayout = R"({"root":{"type":"base","region":{"width":300,"height":200},"children":[
      {"type":"button","id":"btn_page_up"},{"type":"button","id":"btn_page_down"},{"type":"image","id":"btn_close"},
      {"type":"button","id":"string_page","children":[{"type":"string"}]},
      {"type":"area","id":"0","region":{"top":9,"width":40,"height":40}},
      {"type":"area","id":"1","region":{"top":9,"left":50,"width":40,"height":40}},
      {"type":"area","id":"2","region":{"top":9,"left":100,"width":40,"height":40}}]}})";
  QelUifBuilder::BuildResult hud;
  for (auto group : {"Group_Ka_Store", "Group_El_Store"})
    QelUifBuilder::AppendScreenGroup(*QelUifJson::ParseFile(kLayout), screen.root, hud, group, true);
  auto& store = screen.scene.Add<Warehouse>();
  store.Bind(hud);
  store.Open(2);
  Node& root = hud.ById["Group_El_Store"]->node();
  // Nation 2 opens the El group, and the Ka group stays hidden.
  CHECK((root.Active() && !hud.ById["Group_Ka_Store"]->node().Active()));
  // The first page is open, so paging up leaves 1/8.
  FindElement<Button>(root, "btn_page_up")->Click();
  CHECK(root.Below<Text>()->Get() == "1/8");
  FindElement<Button>(root, "btn_page_down")->Click();
  CHECK(root.Below<Text>()->Get() == "2/8");

  std::array<Node*, 3> slot;
  for (int i = 0; i < 3; ++i) slot[size_t(i)] = FindElement(root, std::to_string(i)).get();
  screen.Frame();
  screen.Touch({slot[0]});
  screen.Touch({slot[0], slot[1]});  // nothing to drag there
  screen.Touch({slot[1], slot[2]}, "drag");
  // The group itself is no slot, and the finger leaves it before it is lifted, so the drop has no
  // target.
  screen.Touch({slot[2], &root, nullptr});
  // The path goes over slot 1 but ends where it began, and a slot put on itself is not reported.
  screen.Touch({slot[2], slot[1], slot[2]});
  CHECK(store.did == "tap 0 1 to 2 2 to -1 ");

  // A second finger takes the drag over, and lifting the first one drops nothing.
  store.did.clear();
  // Each step posts one event at the middle of an element and runs one frame, so the phases arrive
  // one after the other.
  const auto touch = [&](int finger, Node* element, TouchPhase phase) {
    PostTouch(finger, element->rect->ToScreen(element->rect->Local().Center()), phase);
    screen.Frame();
  };
  touch(101, slot[1], TouchPhase::Began);
  touch(101, slot[0], TouchPhase::Moved);
  touch(102, slot[2], TouchPhase::Began);
  touch(102, slot[1], TouchPhase::Moved);
  touch(101, slot[0], TouchPhase::Ended);
  touch(102, slot[1], TouchPhase::Ended);
  CHECK(store.did == "2 to 1 ");

  // A tap in a long frame is none that holds.
  store.did.clear();
  touch(103, slot[0], TouchPhase::Began);
  // The time jumps without a frame in between, so the finger is lifted in the same frame that
  // first sees the 0.6 seconds.
  Clock::Skip(0.6);
  touch(103, slot[0], TouchPhase::Ended);
  touch(103, slot[1], TouchPhase::Began);
  Clock::Skip(0.6);
  // Here a frame passes with the finger still down, and that is what makes it a hold.
  screen.Frame();
  touch(103, slot[1], TouchPhase::Ended);
  CHECK(store.did == "tap 0 hold 1 ");

  FindElement<Button>(root, "btn_close")->Click();
  CHECK(!store.IsVisible());
}

TEST_CASE("the notice box and the text prompt") {
  Screen screen;
  auto shown = [](std::string_view text) {
    bool found = false;
    // A text counts only if its node is active together with its parents, so closed boxes are not
    // found.
    All<Text>([&](Text& t) { found |= t.node().Active() && t.Get() == text; });
    return found;
  };
  QelNotify::Ok("Clan", "", "no reason");
  // An empty message opens nothing, but the box itself has been made.
  CHECK((!shown("Clan") && QelNotify::Instance()));
  QelNotify::Ok("Clan", "The name is taken. Try another one, or ask its owner.");
  screen.Save("notice");
  QelNotify::Wait("Entering...");
  CHECK((shown("Entering...") && !shown("Clan")));
  // The reference is kept over the change from Wait to Busy, as both use the same box.
  auto dim = FindElement<Button>(QelNotify::Instance()->node(), "Dim", {.by = By::Name});
  dim->Click();
  // A tap beside the box does not end Wait, while the same tap closes Busy.
  CHECK(shown("Entering..."));
  QelNotify::Busy("Login", "Logging in...");
  dim->Click();
  CHECK(!shown("Logging in..."));
  Destroy(QelNotify::Instance()->node());

  std::string heard;
  auto* prompt = QelTextPrompt::Ensure(nullptr);
  REQUIRE(prompt);
  auto tap = [&](const char* name) { FindElement<Button>(prompt->node(), name, {.by = By::Name})->Click(); };
  auto field = [&] { return prompt->node().Below<InputField>(); };
  // The second Show replaces this one, and its function is not called: "first" is missing from
  // what was heard.
  prompt->Show("Whisper", "Name", [&](const std::string& text) { heard += "first " + text; });
  prompt->Show(
      "Whisper", "Name of the player", [&](const std::string& text) { heard += "[" + text + "]"; },
      [&] { heard += "no"; });
  CHECK((field()->Focused() && QelTextPrompt::Ensure(nullptr) == prompt));
  screen.Save("text_prompt");
  field()->Set("  Sela ");
  tap("OK");
  // The text is passed on without the spaces around it, and the prompt closes.
  CHECK((heard == "[Sela]" && !prompt->IsOpen()));
  prompt->Show("Duel", "", nullptr, [&] { heard += "no"; });
  // Show empties the field, so the name from the last question is gone.
  CHECK(field()->Value() == "");
  tap("Dim");
  // Neither the tap on Dim nor this new question calls the waiting cancel function, so "no" is not
  // heard. The Cancel button calls the current one.
  prompt->Show("Duel", "", nullptr, [&] { heard += " cancelled"; });
  tap("Cancel");
  CHECK(heard == "[Sela] cancelled");
}
