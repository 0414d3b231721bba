// The commands of scripts that do something: fingers and keys, the device, the time, and the server.
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/loop.h"
#include "engine/platform/device.h"
#include "engine/platform/input.h"
#include "engine/scene/node.h"
#include "engine/script/script.h"
#include "engine/ui/controls.h"

namespace engine {
namespace {

// ---- Fingers and keys

std::array<Vec2, 10> fingers{};  // where each was last

float NumberOr(ScriptWords words, size_t index, float otherwise) {
  return index < words.size() ? words[index].Number() : otherwise;
}

// Without the word it is finger 0. The range is checked because the result indexes `fingers`.
int FingerAt(ScriptWords words, size_t index) {
  const int finger = ToInt(NumberOr(words, index, 0));
  if (finger < 0 || finger >= std::ssize(fingers)) throw ScriptError("the fingers are 0 to 9");
  return finger;
}

// The place is remembered for LiftFinger, which is given none.
void Touch(Script& script, Vec2 at, TouchPhase phase, int finger = 0) {
  fingers[finger] = at;
  script.Do({.kind = InputEvent::Kind::Touch, .touch = {.finger = finger, .pos = at, .phase = phase}});
}

// Fingers hit what was last drawn, and no player could aim at a button that has appeared since.
Vec2 AimAt(Script& script, const ScriptWord& place) {
  const Spot spot = script.Find(place);
  // The button is whatever takes the click for the spot, which may be a node above the one that
  // was found. A place without a node or a rect has none, and then the test of what is hit is
  // skipped.
  const Ref<Node> button = spot.node && spot.node->rect ? ui::HandlerAbove(*spot.node, PointerKind::Click) : nullptr;
  const auto isOfButton = [&](const Ref<Node>& hit) { return ui::HandlerAbove(*hit, PointerKind::Click) == button; };
  // One more frame is run if nothing that is hit at the spot leads to the same button. The loop
  // after it looks for the place anew each time, as it may move while frames pass.
  if (button && std::ranges::none_of(ui::HitAll(spot.at), isOfButton)) script.Frame();
  while (ui::IsHasty(script.Find(place).at, Clock::Real())) script.Frame();
  // Found once more, since the frames above may have moved it.
  return script.Find(place).at;
}

void Tap(Script& script, ScriptWords words) {
  // Aimed once for all the taps, so they land on one point even if the first moves the button.
  // With TIMES 0 it still waits for the place, but doesn't touch it.
  const Vec2 at = AimAt(script, words[0]);
  for (int i = ToInt(NumberOr(words, 1, 1)); i > 0; --i) {
    Touch(script, at, TouchPhase::Began);
    Touch(script, at, TouchPhase::Ended);
  }
}

void Hold(Script& script, ScriptWords words) {
  const Vec2 at = AimAt(script, words[0]);
  Touch(script, at, TouchPhase::Began);
  script.Pass(words[1].Number());
  Touch(script, at, TouchPhase::Ended);
}

void Drag(Script& script, ScriptWords words) {
  // Both places are waited for before the finger goes down, so a missing target fails without
  // leaving it pressed.
  const Vec2 from = script.Find(words[0]).at;
  const Vec2 to = script.Find(words[1]).at;
  const double seconds = NumberOr(words, 2, 0.2f);
  const double begin = Clock::Real();
  Touch(script, from, TouchPhase::Began);
  // The finger's way follows the clock and not the number of frames: 0.15 s into a drag of 0.2 s
  // it is at 0.75 of the way. With 0 seconds the loop is skipped, and so is the division.
  for (double now = begin; now < begin + seconds; now = Clock::Real())
    Touch(script, glm::mix(from, to, float((now - begin) / seconds)), TouchPhase::Moved);
  // The loop stops short of the whole way, so this brings the finger exactly to the target before
  // it lifts.
  Touch(script, to, TouchPhase::Moved);
  Touch(script, to, TouchPhase::Ended);
}

void PointMouse(Script& script, ScriptWords words) {
  script.Do({.kind = InputEvent::Kind::MouseMove, .touch = {.pos = script.Find(words[0]).at}});
}

template <int button>
void Click(Script& script, ScriptWords words) {
  // The button event carries no position, so the pointer has to be there first. The same goes for
  // Wheel.
  PointMouse(script, words);
  for (bool down : {true, false}) script.Do({.kind = InputEvent::Kind::MouseButton, .button = button, .down = down});
}

void Wheel(Script& script, ScriptWords words) {
  PointMouse(script, words);
  script.Do({.kind = InputEvent::Kind::Wheel, .wheel = words[1].Number()});
}

template <TouchPhase phase>
void PutFinger(Script& script, ScriptWords words) {
  Touch(script, script.Find(words[0]).at, phase, FingerAt(words, 1));
}

// It lifts where Touch last put this finger, so no place is needed.
void LiftFinger(Script& script, ScriptWords words) {
  const int finger = FingerAt(words, 0);
  Touch(script, fingers[finger], TouchPhase::Ended, finger);
}

void Type(Script& script, ScriptWords words) {
  // Only the first word is passed on, or Tap would read the text as its number of times.
  Tap(script, words.first(1));
  const Ref<InputField> field = ui::Focused();
  if (!field) throw ScriptError("it takes no text");
  // Set reaches into the client, which a hand outside can't do, so there the old text stays.
  if (!script.ActsOutside() && !field->Value().empty()) field->Set("");
  script.Do({.kind = InputEvent::Kind::Text, .text = words[1].text});
}

// Press, release and text all arrive in one frame, so the field gets the text in the same frame as
// the tap that gives it the focus. Unlike Type, it neither clears the field nor checks the focus.
void Hurry(Script& script, ScriptWords words) {
  const Vec2 at = AimAt(script, words[0]);
  const InputEvent events[] = {
      {.kind = InputEvent::Kind::Touch, .touch = {.pos = at, .phase = TouchPhase::Began}},
      {.kind = InputEvent::Kind::Touch, .touch = {.pos = at, .phase = TouchPhase::Ended}},
      {.kind = InputEvent::Kind::Text, .text = words[1].text},
  };
  script.DoInOneFrame(events);
}

Key KeyNamed(std::string_view name) {
  // The index of a name is the value of its Key, so the order must be that of the enum. Index 0 is
  // skipped, which keeps an empty name from matching.
  constexpr std::string_view kFirst[] = {"",      "Return", "Escape", "Space", "Tab", "Backspace", "Delete",  "Left",
                                         "Right", "Up",     "Down",   "Home",  "End", "Shift",     "Control", "Alt"};
  for (size_t i = 1; i < std::size(kFirst); ++i)
    if (EqualFold(name, kFirst[i])) return Key(i);
  if (name == "Plus") return Key::Plus;
  if (name == "Minus") return Key::Minus;
  // The number after the first letter, as 12 in "F12"; the min keeps substr within an empty name.
  // Single letters are tested first, so "D" is the letter and "D5" the digit. "F12" gives F1 + 11,
  // while "F13" falls through to the error.
  auto number = Parse<int>(name.substr(std::min<size_t>(name.size(), 1)));
  if (name.size() == 1 && name[0] >= 'A' && name[0] <= 'Z') return Key(int(Key::A) + name[0] - 'A');
  if (name.starts_with('D') && number && *number >= 0 && *number <= 9) return Key(int(Key::D0) + *number);
  if (name.starts_with('F') && number && *number >= 1 && *number <= 12) return Key(int(Key::F1) + *number - 1);
  throw ScriptError(fmt::format("there is no key \"{}\"", name));
}

void PressKey(Script& script, ScriptWords words) {
  const Key key = KeyNamed(words[0].text);
  script.Do({.kind = InputEvent::Kind::Key, .down = true, .key = key});
  // By default no time passes here, yet press and release still come in different frames, because
  // each Do runs one.
  script.Pass(NumberOr(words, 1, 0));
  script.Do({.kind = InputEvent::Kind::Key, .down = false, .key = key});
}

// ---- The device

void Size(Script& script, ScriptWords words) {
  Loop::Resize(ToInt(words[0].Number()), ToInt(words[1].Number()));
  script.Frame();
}

void Safe(Script& script, ScriptWords words) {
  // The words are margins, while the area is a corner and a size. On a screen of 800 by 400, "40 0
  // 20 10" gives the corner (40, 10) and the size 740 by 390.
  const Vec2 lowerLeft(words[0].Number(), words[3].Number());
  const Vec2 upperRight(words[2].Number(), words[1].Number());
  Device::Edit().safeArea = {lowerLeft, Device::ScreenSize() - lowerLeft - upperRight};
  script.Frame();
}

void Pause(Script& script, ScriptWords words) {
  Loop::Pause(true);
  // The clock jumps while the loop is paused, so the client meets the whole absence at once when
  // it goes on.
  Clock::Skip(words[0].Number());
  Loop::Pause(false);
  script.Frame();
}

// ---- Time

void Skip(Script& script, ScriptWords words) {
  // A jump in one go, where "wait" would run frames all along.
  Clock::Skip(words[0].Number());
  script.Frame();
}

void Repeat(Script& script, ScriptWords words) {
  // Each round goes through Include, so the file is read anew and its path is taken from the
  // folder of the file that repeats it.
  for (int left = ToInt(words[0].Number()); left > 0; --left) script.Include(words[1].text);
}

void RunAll(Script& script, ScriptWords words) {
  // Only a semicolon with a space after it separates. A $ in a quoted word is left alone until its
  // command is run, so a later command sees what an earlier one has kept.
  for (const std::string& command : Split(words[0].text, "; ")) script.Run(command);
}

// It asks before each frame, because a frame after the client has quit would throw.
void Stay(Script& script, ScriptWords) {
  while (!script.ClientHasQuit()) script.Frame();
}

void Frames(Script& script, ScriptWords words) {
  // The exchange starts the next stretch at once, and the old one is told from the copy.
  const FrameProfile profile = std::exchange(script.profile, {});
  if (!words.empty()) profile.TellFigures(words[0].text);
  profile.Tell();
}

std::string Written(ScriptWords words) {
  std::string line;
  for (const ScriptWord& word : words) line += (line.empty() ? "" : " ") + word.Written();
  return line;
}

// The frames count from the command until a little after the place is shown, since the server's answer fills a window.
void Opening(Script& script, ScriptWords words) {
  constexpr double kSettling = 0.3;
  const std::string name = "client/window/" + words[0].text;
  // The variable is only a mark: try_emplace succeeds the first time, so the figures end in
  // ".first" and those of later openings in ".again".
  const bool first = script.variables.try_emplace(name).second;
  script.Pass(kSettling);
  script.Run("no " + words[1].Written());
  // Emptied only now, so that the frames of settling and of the check don't count.
  script.profile = {};
  script.Run(Written(words.subspan(2)));
  script.Find(words[1]);
  script.Pass(kSettling);
  script.profile.TellFigures(name + (first ? ".first" : ".again"));
  script.profile.Tell();
}

// ---- The server

void Server(Script& script, ScriptWords words) {
  // What follows "=>" is the answer that is wanted, and "ok" if there is none. Its beginning is
  // enough: "ok" also accepts "ok 5".
  const auto arrow = std::ranges::find(words, "=>", &ScriptWord::Written);
  const std::string wanted = arrow == words.end() ? "ok" : Written({arrow + 1, words.end()});
  const std::string answer = script.AskServer(Written({words.begin(), arrow}));
  if (!answer.starts_with(wanted)) throw ScriptError(fmt::format("the server answers \"{}\"", answer));
  script.Frame();
  // What the command causes reaches the client that much later, so the next line of the script
  // finds it there. With no distance set, no more frames are run.
  script.Pass(script.serverDistance);
}

void SetDistance(Script& script, ScriptWords words) {
  script.AskServer("distance " + words[0].text);
  // The server is told milliseconds, and the script counts seconds: 250 becomes 0.25.
  script.serverDistance = words[0].Number() / 1000;
}

void Expect(Script& script, ScriptWords words) {
  std::string answer;
  // The server is asked again after each frame until it says "ok". `answer` is also the reason
  // that Await gives, so a timeout shows the last answer.
  script.Await(answer, [&] {
    answer = script.AskServer("expect " + Written(words));
    return answer == "ok";
  });
}

// Building the entries registers them. Each usage sets how many words a function gets, so needed
// words are indexed without a check, while optional ones go through NumberOr or a test for empty;
// a change to one calls for a change to the other.
const ScriptCommand kCommands[] = {
    {"distance", "MS", SetDistance},
    {"tap", "PLACE [TIMES]", Tap},
    {"hold", "PLACE SECONDS", Hold},
    {"drag", "FROM TO [SECONDS]", Drag},
    {"point", "PLACE", PointMouse},
    {"click", "PLACE", Click<0>},
    {"right-click", "PLACE", Click<1>},
    {"wheel", "PLACE NOTCHES", Wheel},
    {"down", "PLACE [FINGER]", PutFinger<TouchPhase::Began>},
    {"move", "PLACE [FINGER]", PutFinger<TouchPhase::Moved>},
    {"up", "[FINGER]", LiftFinger},
    {"type", "FIELD TEXT", Type},
    {"hurry", "FIELD TEXT", Hurry},
    {"key", "NAME [SECONDS]", PressKey},
    {"outside", "FILE", [](Script& script, ScriptWords words) { script.DoOutside(words[0].text); }},
    {"size", "WIDTH HEIGHT", Size},
    {"safe", "LEFT TOP RIGHT BOTTOM", Safe},
    {"pause", "SECONDS", Pause},
    {"wait", "SECONDS", [](Script& script, ScriptWords words) { script.Pass(words[0].Number()); }},
    {"skip", "SECONDS", Skip},
    {"timeout", "SECONDS", [](Script& script, ScriptWords words) { script.timeout = words[0].Number(); }},
    {"stay", "", Stay},
    {"frames", "[NAME]", Frames},
    {"opening", "WINDOW PLACE COMMAND...", Opening},
    {"server", "WORDS...", Server},
    {"expect", "OPCODE [PATTERN...]", Expect},
    {"screenshot", "NAME", [](Script& script, ScriptWords words) { script.Screenshot(words[0].text); }},
    {"rasterize", "on|off", [](Script& script, ScriptWords words) { script.rasterizesAll = words[0].text == "on"; }},
    {"repeat", "TIMES FILE", Repeat},
    {"include", "FILE [WORDS...]",
     [](Script& script, ScriptWords words) { script.Include(words[0].text, words.subspan(1)); }},
    {"run", "COMMANDS", RunAll},
};

}  // namespace
}  // namespace engine
