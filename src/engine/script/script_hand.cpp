/*
 * Turns input events into xdotool's command lines and tells when their effect has come back
 * through Input. Do writes one event and remembers it, and HasCome compares that event with the
 * mouse, the keys or the typed text. Since one event is remembered at a time, each should have
 * come before the next is done.
 */
#include "engine/script/script_hand.h"

#include "engine/platform/device.h"
#include "engine/script/script_word.h"

namespace engine {

namespace {

std::string NameOf(Key key) {
  // The order must be that of the first values of Key, since the value is the index. Later keys
  // are counted from the start of their range: A + 2 is "c", F1 + 4 is "F5".
  constexpr std::string_view kFirst[] = {"",      "Return", "Escape", "space", "Tab", "BackSpace", "Delete", "Left",
                                         "Right", "Up",     "Down",   "Home",  "End", "shift",     "ctrl",   "alt"};
  const int index = int(key);
  if (index < std::ssize(kFirst)) return std::string(kFirst[index]);
  if (key >= Key::A && key <= Key::Z) return {char('a' + index - int(Key::A))};
  if (key >= Key::D0 && key <= Key::D9) return {char('0' + index - int(Key::D0))};
  if (key >= Key::F1 && key <= Key::F12) return fmt::format("F{}", index - int(Key::F1) + 1);
  throw ScriptError("the outside hand doesn't know that key");
}

// The engine counts y from the bottom and the desktop from the top: on a screen 1080 high, 1000
// becomes 80.
std::string PointAt(Vec2 at) { return fmt::format("mousemove {:.0f} {:.0f}", at.x, Device::ScreenSize().y - at.y); }

std::string CommandFor(const InputEvent& event) {
  const Touch& touch = event.touch;
  switch (event.kind) {
    case InputEvent::Kind::Touch:
      if (touch.finger != 0) throw ScriptError("there is only one mouse");
      // The mouse must be there before the button goes down, or the press would land at the old
      // place.
      if (touch.phase == TouchPhase::Began) return PointAt(touch.pos) + " mousedown 1";
      return touch.phase == TouchPhase::Moved ? PointAt(touch.pos) : PointAt(touch.pos) + " mouseup 1";
    case InputEvent::Kind::MouseMove: return PointAt(touch.pos);
    case InputEvent::Kind::MouseButton:
      // X numbers the left, middle and right buttons 1, 2 and 3, and the wheel 4 for up and 5 for
      // down.
      return fmt::format("{} {}", event.down ? "mousedown" : "mouseup",
                         event.button == 0   ? 1
                         : event.button == 1 ? 3
                                             : 2);
    case InputEvent::Kind::Wheel: return fmt::format("click {}", event.wheel > 0 ? 4 : 5);
    case InputEvent::Kind::Key: return fmt::format("{} {}", event.down ? "keydown" : "keyup", NameOf(event.key));
    case InputEvent::Kind::Text: return fmt::format("type \"{}\"", event.text);
    case InputEvent::Kind::Done: break;
  }
  throw ScriptError("the outside hand can't do that");
}

}  // namespace

ScriptHand::ScriptHand(const std::string& file) : _commands(file) {
  if (!_commands) throw ScriptError(fmt::format("{} can't be written", file));
}

void ScriptHand::Do(const InputEvent& event) {
  _done = event;
  _typed.clear();
  // endl flushes; otherwise the command could stay in the buffer while HasCome waits for its
  // effect.
  _commands << CommandFor(event) << std::endl;
}

bool ScriptHand::HasCome() {
  // PointAt rounds to whole pixels, so an exact match can't be asked for.
  const auto isThere = [&] { return glm::distance(Input::MousePos(), _done.touch.pos) < 2; };
  switch (_done.kind) {
    case InputEvent::Kind::Touch: {
      const bool lifted = _done.touch.phase == TouchPhase::Ended || _done.touch.phase == TouchPhase::Cancelled;
      return isThere() && Input::MouseDown(0) != lifted;
    }
    case InputEvent::Kind::MouseMove: return isThere();
    case InputEvent::Kind::MouseButton: return Input::MouseDown(_done.button) == _done.down;
    case InputEvent::Kind::Key: return Input::Down(_done.key) == _done.down;
    // Letters may come over several frames, so they are gathered. Asking twice in one frame would
    // add the same ones twice.
    case InputEvent::Kind::Text: _typed += Input::Typed(); return _typed == _done.text;
    default: return true;
  }
}

}  // namespace engine
