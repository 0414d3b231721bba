// Touches and the mouse, as the interface sees them. Order within one gesture:
// enter, down, prepare drag; moves: begin drag, drag; release: up, click, drop, end drag, exit.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"

namespace engine {

class InputField;
class Node;
enum class PointerButton : uint8_t { Left, Right, Middle };

struct PointerEvent {
  int id = 0;  // finger; mouse buttons are -1, -2, -3
  PointerButton button = PointerButton::Left;
  int clicks = 1;                      // 2 = double
  double pressedAt = 0;                // as Touch::at
  Vec2 pos{0}, delta{0}, pressPos{0};  // pixels from the bottom left
  Ref<Node> hit;                       // under the pointer now
  bool dragging = false;
  bool cancelled = false;  // an "up" that is no release: the gesture became another element's drag, or was taken away

  void NoThreshold() { threshold = false; }  // only while a drag is prepared: it begins with the first movement
  void Decline() { declined = true; }        // only while a drag is prepared: the next element above may take it
  bool threshold = true, declined = false;
};

// Only classes derived from it receive pointers, by having any of these, public:
//   OnPointerEnter OnPointerExit OnPointerDown OnPointerUp OnPointerClick
//   OnInitializePotentialDrag OnBeginDrag OnDrag OnEndDrag OnDrop      (PointerEvent&)
class PointerComponent : public Component {
 public:
  using Base = PointerComponent;  // classes derived from it need not name it
};

enum class PointerKind : uint8_t { Enter, Exit, Down, Up, Click, PrepareDrag, BeginDrag, Drag, EndDrag, Drop };

namespace ui {
float TapSlack();            // so many pixels may a finger move in a tap
bool IsOver(int pointerId);  // an element was hit where this press began; a mouse button that is up: is hit now
// The second tap of a hasty player was meant for what the first one hit. By now a window may have opened in that place,
// or closed and uncovered something, which he hasn't seen yet: that doesn't hear of it. What takes taps on the world
// has to ask. A finger that stays there may turn the camera. The same holds for a tap in a long frame, and for what has
// appeared since the finger came down.
bool IsHasty(Vec2 screen, double at);        // of a tap that began there at that time
std::vector<Ref<Node>> HitAll(Vec2 screen);  // topmost first
Ref<Node> HandlerAbove(Node&, PointerKind);  // the nearest object, itself included, that hears it
Ref<InputField> Focused();
bool Typing();  // an input field has the focus
}  // namespace ui

}  // namespace engine
