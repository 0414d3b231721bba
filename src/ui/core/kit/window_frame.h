// WindowFrame: marks the outermost element of a window, which is as large as the window is drawn. The HUD makes room
// for those that are open, and Escape closes the last one.
//
//   _root->Need<WindowFrame>();
//   _root->rect->SetScale(Vec2(LargestScale(*_root->rect, 1.2f)));
#pragma once
#include "engine/ui/rect.h"
#include "kit/engine.h"
#include "ui/core/kit/pixel_box.h"

class WindowFrame : public Component {
 public:
  using Needs = UiRect;
  std::function<void()> dismiss;  // for Escape, where no button closes the window
  Ref<Node> dimmer;               // what darkens everything behind it, if anything does
  Ref<UiRect> annex;              // a panel at its side, which is a part of it
  bool isQuestion = false;        // it lies over the other windows, which stay as they are
  bool covered = false;           // a later window has its place, and this one can't be seen until that closes

  void Enabled() { _opened = ++_last; }
  uint64_t Opened() const { return _opened; }  // rises from window to window
  PixelBox Bounds() const;
  static bool IsSeen(const Node* window);  // it is open, and not behind a later one
  // Shows a window again that is open behind a later one; false when it isn't.
  static bool ComeBack(const Node* window);

 private:
  inline static uint64_t _last = 0;
  uint64_t _opened = 0;
};

// Marks a part of the HUD that fades out while a window covers some of it.
class HudPart : public Component {
 public:
  using Needs = UiRect;
};

// The order of what lies above every window: the box to revive, invitations and questions.
inline constexpr int kAboveWindows = 8700;

// The command bar, which no window covers.
inline Ref<UiRect> windowFoot;

// The wanted scale, or less where the screen lacks the room for a window at this place.
float LargestScale(const UiRect& window, float wanted, Vec2 pos = {0, 0});
