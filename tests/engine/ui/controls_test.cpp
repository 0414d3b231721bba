/*
 * Feeds posted key, text and touch events through the input and UI steps of a frame and checks how
 * text fields, toggles, sliders and scroll views respond. Desk holds two fields whose listeners
 * write into one string, so a test can compare which events came and in what order. Events only
 * take effect when Frame runs, and some need several frames, because input that would hide an
 * earlier change is held back. The toggle, slider and scroll view cases use a bare Stage and call
 * the controls directly.
 */
#include "engine/ui/controls.h"

#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "engine/platform/input.h"
#include "support/ui_stage.h"

using namespace engine;

namespace {

struct Desk : Stage {
  Desk() { Clock::Skip(1); }  // so that a tap isn't the second one after the last case's

  // One mark for each event: ~ for a change, = for the end of editing, ! for a submit, each
  // followed by the value and a space. It stands before the fields because their initializers call
  // MakeField, whose listeners write here.
  std::string heard;
  InputField& field = MakeField({0, 0});
  InputField& other = MakeField({0, 100});

  InputField& MakeField(Vec2 pos) {
    auto& made = Add<InputField>(pos, {200, 40});
    made.node().Add<Image>();
    // The text lies 5 units inside the 200 by 40 field, which leaves it 190 wide; the test of long
    // texts checks against that width.
    made.text = Add<Text>({5, 5}, {190, 30}, &made.node());
    made.onChange.Add(made, [this](const std::string& s) { heard += "~" + s + " "; });
    made.onEndEdit.Add(made, [this](const std::string& s) { heard += "=" + s + " "; });
    made.onSubmit.Add(made, [this](const std::string& s) { heard += "!" + s + " "; });
    return made;
  }
  // The order matters: the clock moves on, the posted input is taken in, the UI hands it out, late
  // updates run and the result is painted.
  void Frame() {
    Clock::NextFrame();
    BeginInputFrame();
    ui::Dispatch();
    Lifecycle::RunLateUpdates();
    ui::Paint();
  }
  // The text is posted before the key, so the key acts on what was just typed. The release goes
  // into a second frame, and the events of both frames are returned.
  std::string Type(std::string text, Key key = Key::None) {
    heard.clear();
    if (!text.empty()) PostInput({.kind = InputEvent::Kind::Text, .text = text});
    if (key != Key::None) PostInput({.kind = InputEvent::Kind::Key, .down = true, .key = key});
    Frame();
    if (key != Key::None) PostInput({.kind = InputEvent::Kind::Key, .down = false, .key = key});
    Frame();
    return heard;
  }
  void Tap(Vec2 at) {
    // Static, so each tap has a new finger number, also across Desks. The touch and its lift are
    // posted together, and the two frames leave room to handle them one after the other.
    static int finger = 5000;
    PostInput({InputEvent::Kind::Touch, {++finger, at}});
    PostInput({InputEvent::Kind::Touch, {finger, at, Vec2(0), TouchPhase::Ended}});
    Frame();
    Frame();
  }
};

}  // namespace

TEST_CASE("an input field's events") {
  Desk d;
  d.Frame();
  // No field has the focus yet, so the text goes nowhere.
  CHECK(d.Type("nobody listens") == "");
  d.Tap({50, 20});
  CHECK(ui::Focused() == &d.field);
  CHECK(d.Type("Iğ") == "~Iğ ");
  // Backspace takes away the whole last letter, though it is two bytes in UTF-8.
  CHECK(d.Type("", Key::Backspace) == "~I ");
  // Return ends the editing first, then submits, and the field loses the focus.
  CHECK(d.Type("", Key::Return) == "=I !I ");
  CHECK_FALSE(ui::Typing());

  // Sent by an update: emptied, then left; the Return of that frame finds no field.
  d.field.Focus();
  d.heard.clear();
  d.field.Set("");
  d.field.Deactivate();
  CHECK(d.heard == "~ = ");

  // Focused again by a listener: that stands, and this frame's keys are not its own.
  bool again = true;
  d.field.onEndEdit.Add(d.field, [&] {
    if (again) d.field.Focus();
  });
  d.field.Focus();
  d.Frame();
  CHECK(d.Type("a", Key::Return) == "~a =a !a ");
  CHECK(ui::Focused() == &d.field);

  // Without this the listener would take the focus back as soon as the other field is tapped.
  again = false;
  d.heard.clear();
  d.Tap({50, 120});  // another field
  // Leaving for another field ends the editing but submits nothing.
  CHECK(d.heard == "=a ");
  CHECK(ui::Focused() == &d.other);
  d.other.SetSilently("half a message");
  d.heard.clear();
  // Switching off the focused node drops the focus without an end event, and a field that is off
  // cannot be focused again.
  d.other.node().SetActive(false);
  CHECK(d.heard == "");
  CHECK_FALSE(ui::Typing());
  d.other.Focus();
  CHECK_FALSE(ui::Typing());
}

TEST_CASE("keys and text that come within one frame keep their order, and Tab leads to the next field") {
  Desk d;
  d.field.Focus();
  d.Frame();
  // Traced: "ax" and Backspace leave "a"; another "a" and Left put the caret between the two; "d"
  // gives "ada". Tab leads to the other field and the next Tab back, where the "!" lands at the
  // end rather than at the old caret.
  const std::pair<const char*, Key> kTyped[] = {
      {"ax", Key::Backspace}, {"a", Key::Left}, {"d", Key::Tab}, {"secret", Key::Tab}, {"!", Key::End}};
  for (const auto& [text, key] : kTyped) {
    PostInput({.kind = InputEvent::Kind::Text, .text = text});
    for (const bool down : {true, false}) PostInput({.kind = InputEvent::Kind::Key, .down = down, .key = key});
  }
  // Fifteen events were posted at once; ten frames give those that must wait time to come through.
  for (int frame = 0; frame < 10; ++frame) d.Frame();
  CHECK(d.field.Value() == "ada!");
  CHECK(d.other.Value() == "secret");
}

TEST_CASE("letters that are typed faster than the frames come all at once, except a letter's second time") {
  Desk d;
  d.field.Focus();
  const auto press = [](Key key, bool down) { PostInput({.kind = InputEvent::Kind::Key, .down = down, .key = key}); };
  for (const char letter : std::string_view("wasda")) {
    // Relies on the letter keys having consecutive values from Key::A on.
    const auto key = Key(int(Key::A) + letter - 'a');
    press(key, true);
    PostInput({.kind = InputEvent::Kind::Text, .text = {letter}});
    press(key, false);
  }
  d.Frame();
  // The first four letters arrive in one frame as a single change. The second "a" waits, since its
  // key would otherwise go down twice in that frame. W counts as down here although its release is
  // already posted.
  CHECK(d.heard == "~wasd ");
  CHECK(Input::Down(Key::W));
  d.Frame();
  CHECK(Input::Released(Key::W));
  d.Frame();
  CHECK(d.heard == "~wasd ~wasda ");
  d.Frame();
  CHECK(Input::Released(Key::A));
}

TEST_CASE("a held key that the system repeats keeps no other one waiting") {
  Desk d;
  const auto press = [](Key key, bool down) { PostInput({.kind = InputEvent::Kind::Key, .down = down, .key = key}); };
  // Thirty downs without a release between them stand for one held key. If each took a frame of
  // its own, W would not be down after two.
  for (int repeat = 0; repeat < 30; ++repeat) press(Key::Left, true);
  press(Key::W, true);
  d.Frame();
  d.Frame();
  CHECK((Input::Down(Key::Left) && Input::Down(Key::W)));
  // Input is global, so the keys are let go before the next test.
  for (const Key key : {Key::Left, Key::W}) press(key, false);
  d.Frame();
}

TEST_CASE("what is written right after a tap on a field is the field's") {
  Desk d;
  d.Frame();
  for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) PostTouch(77, {50, 20}, phase);
  PostInput({.kind = InputEvent::Kind::Key, .down = true, .key = Key::W});
  PostInput({.kind = InputEvent::Kind::Text, .text = "w"});
  for (int frame = 0; frame < 3; ++frame) {
    // W must not be seen as pressed while no field is being typed in, or an update could take the
    // letter for a command.
    CHECK((!Input::Down(Key::W) || ui::Typing()));
    d.Frame();
  }
  CHECK(d.field.Value() == "w");
  PostInput({.kind = InputEvent::Kind::Key, .down = false, .key = Key::W});
  d.Frame();
}

TEST_CASE("a value that the program has set is replaced, a line that the player has half written goes on") {
  Desk d;
  d.field.Set("1");
  d.Frame();
  d.Tap({50, 20});
  d.Type("50");
  // The program's "1" is replaced, so this is not "150". In the other field "Hel" was typed by
  // hand, and "lo" goes on from it even after the focus has been elsewhere.
  CHECK(d.field.Value() == "50");
  d.Tap({50, 120});
  d.Type("Hel");
  d.Tap({50, 20});
  d.Tap({50, 120});
  d.Type("lo");
  CHECK(d.other.Value() == "Hello");
  for (const bool shown : {false, true}) d.other.node().SetActive(shown);  // as behind a window
  d.Tap({50, 120});
  d.Type("!");
  CHECK(d.other.Value() == "Hello!");

  // A number begins anew whoever wrote it. A tap on the field that a window has opened with changes nothing.
  d.other.content = InputField::Content::Whole;
  d.other.Set("1");
  d.other.Focus();
  d.Frame();
  d.Tap({50, 120});
  d.Type("15");
  CHECK(d.other.Value() == "15");
  d.field.Focus();
  d.other.Focus();
  d.Frame();
  // On return the whole number is up for replacement, although the player typed it: one Backspace
  // clears "15" instead of leaving "1".
  d.Type("", Key::Backspace);
  CHECK(d.other.Value() == "");
}

TEST_CASE("an amount has commas, which nobody has to type or to erase") {
  Desk d;
  d.field.content = InputField::Content::Amount;
  d.field.Focus();
  d.Frame();
  struct Row {
    const char* typed;
    Key key;
    const char* value;
  };
  // The dot and the x are dropped. Three steps left put the caret before 567, so Backspace takes
  // the 4 and leaves 123,567; the 9 goes in there and Delete takes the 5. From Home, four steps
  // right pass 1, 2, 3 and 9, and Backspace takes the 9. The caret counts digits, never commas.
  constexpr Row kRows[] = {
      {"1.234x567", Key::None, "1,234,567"}, {"", Key::Left, "1,234,567"},    {"", Key::Left, "1,234,567"},
      {"", Key::Left, "1,234,567"},          {"", Key::Backspace, "123,567"}, {"9", Key::None, "1,239,567"},
      {"", Key::Delete, "123,967"},          {"", Key::Home, "123,967"},      {"", Key::Right, "123,967"},
      {"", Key::Right, "123,967"},           {"", Key::Right, "123,967"},     {"", Key::Right, "123,967"},
      {"", Key::Backspace, "12,367"},
  };
  for (const Row& row : kRows) {
    d.Type(row.typed, row.key);
    CHECK(d.field.Value() == row.value);
  }
}

TEST_CASE("what an input field takes and shows") {
  Desk d;
  struct Row {
    InputField::Content content;
    int limit;
    const char *typed, *value, *shown;
  };
  // The limit counts letters, not bytes, and 0 means no limit. A whole number keeps a minus only
  // at its front, so the second one in "-1,5-0x" is dropped. Masked kinds show one star for each
  // letter while Value keeps the real text.
  constexpr Row kRows[] = {
      {InputField::Content::Any, 3, "çok<b>", "çok", "çok"},
      {InputField::Content::Whole, 0, "-1,5-0x", "-150", "-150"},
      {InputField::Content::MaskedDigits, 4, "1a2345", "1234", "****"},
      {InputField::Content::Password, 0, "gül", "gül", "***"},
  };
  for (auto& row : kRows) {
    d.field.SetSilently("");
    d.field.content = row.content;
    d.field.limit = row.limit;
    d.field.Focus();
    d.Frame();
    d.Type(row.typed);
    CHECK(d.field.Value() == row.value);
    CHECK(d.field.text->Get() == row.shown);
  }
  // The shown part of a long text holds the caret.
  d.field.content = InputField::Content::Any;
  // The field still has the focus from the loop, so the "!" is added to this text instead of
  // replacing it.
  d.field.SetSilently("a long text that does not fit into the field.");
  d.Type("!");
  CHECK(d.field.text->Get().ends_with("field.!"));
  CHECK(d.field.text->Preferred().x <= 190);
  d.Type("", Key::Home);
  CHECK(d.field.text->Get().starts_with("a long"));
  d.Type("", Key::End);
  while (d.field.Value().size() > 12) d.Type("", Key::Backspace);
  // Once the text is short enough to fit, it is shown from its start again.
  CHECK(d.field.text->Get() == "a long text ");
}

TEST_CASE("toggles of a group, and a slider") {
  Stage stage;
  std::string heard;
  auto& group = stage.root.Add<ToggleGroup>();
  std::array<Toggle*, 2> toggles;
  for (int i : {0, 1}) {
    toggles[size_t(i)] = &stage.Add<Toggle>({0, 0}, {10, 10});
    toggles[size_t(i)]->group = group;
    toggles[size_t(i)]->onChange.Add(group, [&heard, i](bool on) { heard += fmt::format("{}{} ", i, on ? '+' : '-'); });
  }
  toggles[0]->Set(true);
  toggles[1]->Set(true);
  toggles[1]->Set(false);
  // Switching the second one on first switches the first one off. Switching off the last one that
  // is on is refused without an event.
  CHECK(heard == "0+ 0- 1+ ");

  auto& slider = stage.Add<Slider>({0, 0}, {100, 10});
  slider.max = 10;
  slider.whole = true;
  PointerEvent e;
  e.pos = {25, 5};
  slider.OnPointerDown(e);
  CHECK(slider.Value() == 2);  // halves go to the even neighbour
}

TEST_CASE("a scroll view keeps its content in bounds") {
  Stage stage;
  auto& view = stage.Add<ScrollView>({0, 0}, {100, 100});
  auto& content = stage.Add<Image>({0, 0}, {100, 300}, &view.node());
  // Anchored and pivoted at the top left, so Pos().y is how far the content is scrolled up: 0 at
  // the top, and 300 - 100 = 200 at the bottom.
  content.node().rect->SetAnchors({0, 1}, {0, 1}).SetPivot({0, 1});
  view.content = content.node().rect;
  auto top = [&] { return content.node().rect->Pos().y; };
  view.SetPosition(0);
  CHECK(top() == 200);
  content.node().rect->SetSize({100, 250});  // shorter: stays where it is as far as it can
  // No frames run here, so the late update that keeps the bounds is called by hand. At 250 high
  // the most is 150, so 200 is pulled back to it; at 500 high the 150 may stay; at 50 high the
  // content is smaller than the view and goes to 0.
  view.LateUpdate();
  CHECK(top() == 150);
  CHECK(view.Position() == 0);
  content.node().rect->SetSize({100, 500});
  view.LateUpdate();
  CHECK(top() == 150);
  content.node().rect->SetSize({100, 50});
  view.LateUpdate();
  CHECK(top() == 0);
  CHECK(view.Position() == 1);
}
