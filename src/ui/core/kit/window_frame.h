// WindowFrame: marks the outermost element of a window, which is as large as the window is drawn. The HUD makes room
// for those that are open, and Escape closes the last one.
//
//   _root->Need<WindowFrame>();
//   _root->Get<WindowFrame>()->FitToScreen();
#pragma once
#include "engine/ui/rect.h"
#include "kit/engine.h"
#include "ui/core/kit/pixel_box.h"

class WindowFrame : public Component {
 public:
  using Needs = UiRect;
  std::function<void()> dismiss;  // what Escape does, if not the same as the X of the window's layout
  Ref<Node> dimmer;               // what darkens everything behind it, if anything does
  Ref<UiRect> annex;              // a panel at its side, which is a part of it
  bool isQuestion = false;        // it lies over the other windows, which stay as they are
  bool takesRoom = true;          // the HUD makes room for it
  bool covered = false;           // a later window has its place, and this one can't be seen until that closes

  void Enabled() { _opened = ++_last; }
  uint64_t Opened() const { return _opened; }  // rises from window to window
  PixelBox Bounds() const;
  // Draws the window at its own scale and place, or smaller and further in where the screen lacks the room; from now on
  // also when that changes.
  void FitToScreen();
  void LateUpdate() {
    if (_fitted > 0) FitToScreen();
  }
  static bool IsSeen(const Node* window);  // it is open, and not behind a later one
  // Shows a window again that is open behind a later one; false when it isn't.
  static bool ComeBack(const Node* window);

 private:
  inline static uint64_t _last = 0;
  uint64_t _opened = 0;
  float _own = 0, _fitted = 0;  // scales
  Vec2 _home{0}, _kept{0};      // places: its own, and the one on the screen
};

// Marks a question, or another box that lies over the windows. `no` is its harmless answer, which Escape gives.
void MarkQuestion(Node& box, std::function<void()> no);

// Marks a part of the HUD that fades out while a window covers some of it.
class HudPart : public Component {
 public:
  using Needs = UiRect;
};

// The order of what lies above every window: invitations and questions.
inline constexpr int kAboveWindows = 8700;

// The command bar, which no window covers.
inline Ref<UiRect> windowFoot;

// How far a window is from the edge that it hangs by, or from the middle. Its anchor may be anywhere.
float HeightTaken(const UiRect& window);

// The wanted scale, or less where the screen lacks the room for a window at this place.
float LargestScale(const UiRect& window, float wanted, Vec2 pos = {0, 0});
