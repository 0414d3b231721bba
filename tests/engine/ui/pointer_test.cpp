/*
 * Sends touches and mouse events through the UI and compares, as strings, which elements heard
 * what and in which order. The Ear types write their events into one shared string, and Play
 * builds the elements and runs the frames that carry posted input to them. The tests cover drag
 * thresholds, hand-over of a press to a drag, double clicks, taps on elements that have only just
 * appeared, and late input. Time is moved by hand with Clock::Skip, since much of this depends on
 * the pause between taps.
 */
#include "engine/ui/pointer.h"

#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "engine/base/text.h"
#include "engine/platform/input.h"
#include "engine/ui/controls.h"
#include "support/ui_stage.h"

using namespace engine;

namespace {

// Shared by all elements and tests, so each check clears it first.
std::string heard;

// Elements write down what they hear: "row.down".
struct Ear : PointerComponent {
  using Base = PointerComponent;
  // An exclamation mark is added to a cancelled event, as in "row.up!".
  void Hear(const char* what, const PointerEvent& e) {
    heard += fmt::format("{}.{}{} ", node().Name(), what, e.cancelled ? "!" : "");
  }
  void OnPointerEnter(PointerEvent&) {}
};
struct Taps : Ear {
  using Base = Ear;
  void OnPointerDown(PointerEvent& e) { Hear("down", e); }
  void OnPointerUp(PointerEvent& e) { Hear("up", e); }
  // Only the second click in a row is written as "double".
  void OnPointerClick(PointerEvent& e) { Hear(e.clicks == 2 ? "double" : "click", e); }
};
// On its first click another element takes its place.
struct GivesWay : Taps {
  using Base = Taps;
  std::function<void()> then;
  void OnPointerClick(PointerEvent&) {
    // The node is only marked here; Play::Frame frees it after the dispatch, so this component can
    // still call its function.
    Destroy(node());
    then();
  }
};
struct Drags : Ear {
  using Base = Ear;
  // loose asks for dragging without a threshold; decline passes the drag on to the next handler
  // above.
  bool loose = false, decline = false;
  void OnInitializePotentialDrag(PointerEvent& e) {
    if (loose) e.NoThreshold();
    if (decline) e.Decline();
  }
  void OnBeginDrag(PointerEvent& e) { Hear("begin", e); }
  void OnDrag(PointerEvent& e) { Hear("drag", e); }
  void OnEndDrag(PointerEvent& e) { Hear("end", e); }
};
struct Drops : Ear {
  using Base = Ear;
  void OnDrop(PointerEvent& e) { Hear("drop", e); }
};
struct Hovers : Ear {
  using Base = Ear;
  void OnPointerEnter(PointerEvent& e) { Hear("enter", e); }
  void OnPointerExit(PointerEvent& e) { Hear("exit", e); }
};

struct Play : Stage {
  Node& Element(const char* name, Vec2 pos, Node* parent = nullptr) {
    Node& made = Add<Image>(pos, {100, 100}, parent).node();
    made.SetName(name);
    return made;
  }
  void Frame() {
    // Painting comes first, so the dispatch meets the elements as they now are. Destroyed nodes
    // are freed last, when no handler is running any more.
    ui::Paint();
    Clock::NextFrame();
    BeginInputFrame();
    ui::Dispatch();
    Lifecycle::FreeDestroyed();
  }
  // One finger, one word a frame: "50,50" puts it down or moves it, "up" and "up:90,50" lift it, "lost" takes it away.
  std::string Touches(std::string_view gesture) {
    heard.clear();
    static int finger = 0;
    Touch t{++finger, Vec2(0), Vec2(0), TouchPhase::Began};
    for (const std::string& word : Split(gesture, " ")) {
      if (word.starts_with("up")) t.phase = TouchPhase::Ended;
      if (word == "lost") t.phase = TouchPhase::Cancelled;
      // A word without numbers matches nothing, so "up" and "lost" keep the last position;
      // "up:90,50" is read from behind its colon.
      sscanf(word.c_str() + (word.starts_with("up:") ? 3 : 0), "%f,%f", &t.pos.x, &t.pos.y);
      PostInput({InputEvent::Kind::Touch, t});
      t.phase = TouchPhase::Moved;
      Frame();
    }
    // Keeps the next gesture's tap from counting as the second click of this one.
    Clock::Skip(1);
    if (!heard.empty()) heard.pop_back();
    return heard;
  }
};

}  // namespace

TEST_CASE("gestures and their events") {
  Play play;
  Node& list = play.Element("list", {0, 0});  // buttons in a list
  list.Add<Drags>();
  play.Element("row", {0, 0}, &list).Add<Taps>();
  Node& slot = play.Element("slot", {200, 0});  // a slot to drag from, one to drop on
  slot.Add<Taps>();
  slot.Add<Drags>();
  slot.Add<Drops>();
  play.Element("bar", {400, 0}).Add<Drops>();
  Node& loose = play.Element("loose", {600, 0});  // drags at once, taps nevertheless
  loose.Add<Taps>();
  loose.Add<Drags>().loose = true;
  Node& empty = play.Element("empty", {0, 0}, &play.Element("group", {800, 0}));  // has nothing to drag
  empty.Add<Taps>();
  empty.Add<Drags>().decline = true;
  empty.Parent()->Add<Drags>();
  Node& under = play.Element("under", {1000, 0});  // covered by a panel without handlers
  under.Add<Taps>();
  play.Element("panel", {1000, 0}).Get<Image>()->color = kClear;
  play.Element("hover", {1200, 0}).Add<Hovers>();

  struct Row {
    const char *what, *touches, *events;
  };
  // The thumb's tremble is about 18 units and stays a tap; 21 units start a drag, and that first
  // move gives both begin and drag. If another element takes the drag, the press is cancelled, as
  // for the row in the list; if the same one takes it, the press lasts until the lift, but there
  // is no click. On the lift come up, then click or drop, then end. A touch that is lost cancels
  // up and end and drops nothing.
  constexpr Row kRows[] = {
      {"tap", "50,50 up", "row.down row.up row.click"},
      {"the thumb trembles", "50,50 60,65 up", "row.down row.up row.click"},
      {"scrolling is no tap", "50,50 50,71 50,80 up", "row.down row.up! list.begin list.drag list.drag list.end"},
      {"a flick without a move between", "50,50 up:50,90", "row.down row.up! list.begin list.drag list.end"},
      {"off the button and lifted there", "250,50 up:350,50", "slot.down slot.begin slot.drag slot.up slot.end"},
      {"drop", "250,50 450,50 up", "slot.down slot.begin slot.drag slot.up bar.drop slot.end"},
      {"back to its own place", "250,50 290,50 250,50 up",
       "slot.down slot.begin slot.drag slot.drag slot.up slot.drop slot.end"},
      {"without a threshold", "650,50 657,50 up", "loose.down loose.begin loose.drag loose.up loose.click loose.end"},
      {"without a threshold, far", "650,50 671,50 up", "loose.down loose.begin loose.drag loose.up loose.end"},
      {"declined: the next one above", "850,50 880,50 up", "empty.down empty.up! group.begin group.drag group.end"},
      {"taken away", "250,50 280,50 lost", "slot.down slot.begin slot.drag slot.up! slot.end!"},
      {"a see-through panel covers", "1050,50 up", ""},
      {"fingers enter and exit", "1250,50 1350,50 1250,50 up", "hover.enter hover.exit hover.enter hover.exit"},
  };
  for (auto& row : kRows) {
    INFO(row.what);
    CHECK(play.Touches(row.touches) == row.events);
  }
  // The row and the list behind it.
  CHECK(ui::HitAll({50, 50}).size() == 2);
  // Declining happens during a gesture; an element that declines still counts as a handler for the
  // search.
  CHECK(ui::HandlerAbove(empty, PointerKind::BeginDrag) == &empty);
}

TEST_CASE("the mouse: double clicks, and a wheel over a list") {
  Play play;
  play.Element("row", {0, 0}).Add<Taps>();
  auto mouse = [&](bool down) {
    InputEvent e{InputEvent::Kind::MouseMove};
    e.touch.pos = {50, 50};
    PostInput(e);
    e.kind = InputEvent::Kind::MouseButton;
    e.down = down;
    PostInput(e);
    play.Frame();
  };
  heard.clear();
  for (bool down : {true, false, true, false}) mouse(down);
  CHECK(heard == "row.down row.up row.click row.down row.up row.double ");
  // The pointer number -1 stands for the mouse.
  CHECK(ui::IsOver(-1));

  // All within one frame: the click was on the row, though the mouse is elsewhere by then.
  heard.clear();
  // Enough of a pause that the next click is not a second one.
  Clock::Skip(1);
  // Down and up on the row, then a move away with the button already up. The last entry must not
  // bring a further event.
  for (const auto& [x, down] : {std::pair(50, true), {50, false}, {450, false}}) {
    PostInput({.kind = InputEvent::Kind::MouseMove, .touch = {.pos = Vec2(x, 50)}});
    PostInput({.kind = InputEvent::Kind::MouseButton, .down = down});
  }
  for (int frame = 0; frame < 3; ++frame) play.Frame();
  CHECK(heard == "row.down row.up row.click ");
  CHECK_FALSE(ui::IsOver(-1));
}

TEST_CASE("a quick second tap is for what the first one hit") {
  struct Row {
    const char *what, *next, *caption;
    double pause;
    // Counts the frame that handles the lift, so 1 means that no more are drawn before the next
    // tap.
    int frames;  // that are drawn meanwhile
    const char* events;
  };
  // With three frames drawn, 0.1 s is too short for a new element and 0.4 s is enough. With a
  // single frame even 0.9 s do not count, as the player has hardly seen it. An element with the
  // same name and caption is accepted at once, but as a first click, not a double one; another
  // caption makes it a different one.
  constexpr Row kRows[] = {
      {"something else has appeared", "question", "", 0.1, 3, "row.down row.up row.click "},
      {"and took long to open", "question", "", 0.9, 1, "row.down row.up row.click "},
      {"the row was made anew", "row", "", 0.1, 3, "row.down row.up row.click row.down row.up row.click "},
      {"a menu's next page", "row", "Accept", 0.1, 3, "row.down row.up row.click "},
      {"the player has had time to look", "question", "", 0.4, 3,
       "row.down row.up row.click question.down question.up question.click "},
  };
  for (const Row& row : kRows) {
    INFO(row.what);
    Play play;
    auto& first = play.Element("row", {0, 0}).Add<GivesWay>();
    first.then = [&] {
      Node& next = play.Element(row.next, {0, 0});
      next.Add<Taps>();
      play.Add<Text>({0, 0}, {100, 100}, &next).Set(row.caption);
    };
    heard.clear();
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended, TouchPhase::Began, TouchPhase::Ended}) {
      PostTouch(1, {50, 50}, phase);
      play.Frame();
      // The pause belongs after a lift, so a finger that is down goes straight on to its release.
      if (phase == TouchPhase::Began) continue;
      Clock::Skip(row.pause);
      for (int frame = 1; frame < row.frames; ++frame) play.Frame();
    }
    CHECK(heard == row.events);
    Clock::Skip(1);
  }
}

TEST_CASE("taps that a long frame has held up count from when the finger came down") {
  Play play;
  play.Element("row", {0, 0}).Add<Taps>();
  play.Frame();
  // Taken after a frame in which the row was already drawn, so it was there before any of the
  // taps.
  const double now = Clock::Real();
  const auto tap = [&](Vec2 pos, double at) {
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended})
      PostInput({.kind = InputEvent::Kind::Touch, .touch = {.finger = 1, .pos = pos, .phase = phase, .at = at}});
  };
  heard.clear();
  // The tap at 1 s came down before "question" existed, so it is not given to it. The tap at 1.8 s
  // is 1.6 s after the first and counts as a new click; the one at 1.95 s follows by 0.15 s and is
  // a double.
  tap({50, 50}, now + 0.2);
  tap({250, 50}, now + 1);  // where nothing was yet
  tap({50, 50}, now + 1.8);
  tap({50, 50}, now + 1.95);
  Clock::Skip(2);
  play.Element("question", {200, 0}).Add<Taps>();
  // Four taps have eight phases, which are handled one a frame.
  for (int frame = 0; frame < 9; ++frame) play.Frame();
  CHECK(heard == "row.down row.up row.click row.down row.up row.click row.down row.up row.double ");
  tap({250, 50}, Clock::Real());
  play.Frame();
  // Only one frame has run, so the finger is down but not yet lifted.
  CHECK(heard.ends_with("question.down "));
}

TEST_CASE("a touch holds on to what it began on") {
  Play play;
  Node& button = play.Element("button", {0, 0});
  struct Vanishes : PointerComponent {
    // The element switches itself off under the finger, so nothing is left at that point to be
    // hit.
    void OnPointerDown(PointerEvent&) { node().SetActive(false); }
  };
  button.Add<Vanishes>();
  PostInput({InputEvent::Kind::Touch, {900, {50, 50}}});
  ui::Paint();
  BeginInputFrame();
  CHECK(ui::IsOver(900));  // asked by an update, before the dispatch
  ui::Dispatch();
  ui::Paint();
  CHECK(ui::HitAll({50, 50}).empty());
  // The touch began on an element and counts as over the UI until it ends, even though HitAll
  // finds nothing there now.
  CHECK(ui::IsOver(900));
  PostInput({InputEvent::Kind::Touch, {900, {50, 50}, Vec2(0), TouchPhase::Ended}});
  play.Frame();
  play.Frame();
  CHECK_FALSE(ui::IsOver(900));
}
