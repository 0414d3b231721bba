// EscapeKey: Escape, or a phone's back button, closes the last window that was opened: by its `dismiss`, or else by the
// X in its corner. What has neither, such as an invitation, stays. One sits on the root of the game's interface.
//
//   node().Need<EscapeKey>();
//   _panel.node().Need<HearsEscape>();      // a tooltip, which ends by itself
#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"

class EscapeKey : public Component {
 public:
  void Update();
};

// Marks an element that listens to Escape itself. The windows below it stay open.
class HearsEscape : public Component {};
