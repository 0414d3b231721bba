// What the player does, as one snapshot a frame: touches, mouse, keys. Pixels from the bottom left.
#pragma once
#include "engine/base/clock.h"
#include "engine/base/math.h"

namespace engine {

enum class Key : uint8_t {
  None,
  Return,
  Escape,
  Space,
  Tab,
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  Shift,
  Control,
  Alt,
  A,
  B,
  C,
  D,
  E,
  F,
  G,
  H,
  I,
  J,
  K,
  L,
  M,
  N,
  O,
  P,
  Q,
  R,
  S,
  T,
  U,
  V,
  W,
  X,
  Y,
  Z,
  D0,
  D1,
  D2,
  D3,
  D4,
  D5,
  D6,
  D7,
  D8,
  D9,
  F1,
  F2,
  F3,
  F4,
  F5,
  F6,
  F7,
  F8,
  F9,
  F10,
  F11,
  F12,
  Keypad1,
  Keypad2,
  Keypad3,
  Keypad4,
  Keypad5,
  Keypad6,
  Keypad7,
  Keypad8,
  Keypad9,
  KeypadPeriod,
  Colon,
  Equals,
  Plus,
  Minus,
  Count
};
enum class TouchPhase : uint8_t { Began, Moved, Still, Ended, Cancelled };

struct Touch {
  int finger = 0;
  Vec2 pos{0}, delta{0};
  TouchPhase phase = TouchPhase::Began;
  double at = Clock::Real();  // when the finger did that, which may be long before a slow frame hears of it
};
constexpr int MouseFinger(int button) { return -1 - button; }  // the mouse's buttons, where fingers are told apart

namespace Input {
std::span<const Touch> Touches();
bool HasMouse();
Vec2 MousePos();
float Wheel();  // notches, up is positive
// Axes, in the units that speeds of turning and zooming are given in.
Vec2 MouseAxes();    // this frame's movement: 0.1 a pixel
float ScrollAxis();  // 0.1 a notch
Vec2 MoveAxes();     // W A S D and the arrows: -1, 0 or 1 to the right, and forward
bool MouseDown(int button);
bool MousePressed(int button);
bool MouseReleased(int button);     // held, this frame, this frame
double MouseChangedAt(int button);  // as Touch::at
bool Down(Key);
bool Pressed(Key);
bool Released(Key);
const std::string& Typed();  // text entered in this frame
bool Done();                 // "done" on the on-screen keyboard
}  // namespace Input

// Where input comes from: the window, or a script. Events are applied at the start of the next frame.
struct InputEvent {
  enum class Kind : uint8_t { Touch, MouseMove, MouseButton, Wheel, Key, Text, Done } kind;
  Touch touch;
  int button = 0;
  bool down = false;
  Key key = Key::None;
  std::string text;
  float wheel = 0;
};
void PostInput(InputEvent);
inline void PostTouch(int finger, Vec2 pos, TouchPhase phase) {
  PostInput({.kind = InputEvent::Kind::Touch, .touch = {.finger = finger, .pos = pos, .phase = phase}});
}
void BeginInputFrame();  // the loop's first step

}  // namespace engine
