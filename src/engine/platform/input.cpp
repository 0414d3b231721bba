#include "engine/platform/input.h"

namespace engine {

namespace {

struct ButtonState {  // a key or a mouse button
  bool down = false, pressed = false, released = false;
  bool releaseDue = false;  // a key that was pressed and let go within one frame
  double at = 0;            // when that was
  bool Changed() const { return pressed || released; }
  void Set(bool now) {
    pressed = now && !down;
    released = !now && down;
    down = now;
  }
};

struct Snapshot {
  std::vector<Touch> touches;
  std::array<ButtonState, 3> buttons;
  std::array<ButtonState, size_t(Key::Count)> keys;
  bool hasMouse = false, done = false;
  bool turned = false;  // something has happened that may change what the keys after it are for
  Vec2 mouse{0}, mouseDelta{0};
  float wheel = 0;
  std::string typed;
} now;

std::deque<InputEvent> waiting;

bool Over(const Touch& t) { return t.phase == TouchPhase::Ended || t.phase == TouchPhase::Cancelled; }

// Each returns false when this frame has seen a change already that the event would undo: then it is the next frame's.
bool Take(const Touch& t) {
  auto known = std::ranges::find(now.touches, t.finger, &Touch::finger);
  if (known == now.touches.end()) {
    if (t.phase != TouchPhase::Began) return true;
    now.touches.push_back(t);
    now.turned = true;
    return true;
  }
  if (known->phase == TouchPhase::Began || Over(*known)) return false;
  known->delta += t.pos - known->pos;
  known->pos = t.pos;
  known->phase = t.phase;
  known->at = t.at;
  now.turned |= Over(t);
  return true;
}
bool Take(ButtonState& s, bool down) {
  if (s.Changed()) return false;
  s.Set(down);
  return true;
}

// A click belongs to where the mouse was then.
bool TakeMove(Vec2 to) {
  if (now.hasMouse && to != now.mouse && std::ranges::any_of(now.buttons, &ButtonState::Changed)) return false;
  if (now.hasMouse) now.mouseDelta += to - now.mouse;
  now.hasMouse = true;
  now.mouse = to;
  return true;
}

bool TakeButton(int button, bool down, double at) {
  now.hasMouse = true;
  if (button < 0 || button > 2) return true;
  if (!Take(now.buttons[size_t(button)], down)) return false;
  now.buttons[size_t(button)].at = at;
  now.turned = true;
  return true;
}

// A frame holds keys and text, then at most one editing key, and then touches and clicks. So a field that takes them in
// this order keeps the player's, and what is written after a tap on a field waits until that has the focus.
bool TakeKey(Key key, bool down) {
  constexpr Key kEditing[] = {Key::Return, Key::Tab, Key::Backspace, Key::Delete, Key::Left,
                              Key::Right,  Key::Up,  Key::Down,      Key::Home,   Key::End};
  ButtonState& state = now.keys[size_t(key)];
  if (down && state.down && !state.releaseDue) return true;  // the system repeats what is held
  if (now.turned) return false;
  // Whoever types faster than the frames follow each other doesn't wait for his letters.
  if (!down && state.pressed && !state.releaseDue) return state.releaseDue = true;
  if (!Take(state, down)) return false;
  now.turned = down && std::ranges::count(kEditing, key) > 0;
  return true;
}

bool TakeText(const std::string& text) {
  if (!now.turned) now.typed += text;
  return !now.turned;
}

bool Take(const InputEvent& e) {
  switch (e.kind) {
    case InputEvent::Kind::Touch: return Take(e.touch);
    case InputEvent::Kind::MouseMove: return TakeMove(e.touch.pos);
    case InputEvent::Kind::MouseButton: return TakeButton(e.button, e.down, e.touch.at);
    case InputEvent::Kind::Wheel: now.wheel += e.wheel; return true;
    case InputEvent::Kind::Key: return TakeKey(e.key, e.down);
    case InputEvent::Kind::Text: return TakeText(e.text);
    case InputEvent::Kind::Done: now.done |= !now.turned; return !now.turned;
  }
  return true;
}

}  // namespace

void PostInput(InputEvent event) { waiting.push_back(std::move(event)); }

// A tap shorter than a frame is spread over two, so that everybody sees it begin and end.
void BeginInputFrame() {
  std::erase_if(now.touches, Over);
  for (Touch& t : now.touches) {
    t.phase = TouchPhase::Still;
    t.delta = Vec2(0);
  }
  for (ButtonState& s : now.buttons) s.pressed = s.released = false;
  for (ButtonState& s : now.keys) s.Set(s.down && !std::exchange(s.releaseDue, false));
  now.done = now.turned = false;
  now.wheel = 0;
  now.mouseDelta = Vec2(0);
  now.typed.clear();
  while (!waiting.empty() && Take(waiting.front())) waiting.pop_front();
}

std::span<const Touch> Input::Touches() { return now.touches; }
bool Input::HasMouse() { return now.hasMouse; }
Vec2 Input::MousePos() { return now.mouse; }
float Input::Wheel() { return now.wheel; }
Vec2 Input::MouseAxes() { return now.mouseDelta * 0.1f; }
float Input::ScrollAxis() { return now.wheel * 0.1f; }
Vec2 Input::MoveAxes() {
  const auto held = [](Key letter, Key arrow) { return float(Down(letter) || Down(arrow)); };
  return {held(Key::D, Key::Right) - held(Key::A, Key::Left), held(Key::W, Key::Up) - held(Key::S, Key::Down)};
}
bool Input::MouseDown(int button) { return now.buttons.at(size_t(button)).down; }
bool Input::MousePressed(int button) { return now.buttons.at(size_t(button)).pressed; }
bool Input::MouseReleased(int button) { return now.buttons.at(size_t(button)).released; }
double Input::MouseChangedAt(int button) { return now.buttons.at(size_t(button)).at; }
bool Input::Down(Key key) { return now.keys.at(size_t(key)).down; }
bool Input::Pressed(Key key) { return now.keys.at(size_t(key)).pressed; }
bool Input::Released(Key key) { return now.keys.at(size_t(key)).released; }
const std::string& Input::Typed() { return now.typed; }
bool Input::Done() { return now.done; }

}  // namespace engine
