// WindowFrame: marks the outermost element of a window, which is as large as the window is drawn. The HUD makes room
// for those that are open, and Escape closes the uppermost one.
//
//   _root->Need<WindowFrame>();
//   _root->rect->SetScale(Vec2(LargestScale(*_root->rect, 1.2f)));
#pragma once
#include "engine/ui/rect.h"
#include "kit/engine.h"

class WindowFrame : public Component {
 public:
  using Needs = UiRect;
  std::function<void()> dismiss;  // for Escape, where no button closes the window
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
