// EscapeKey: Escape, or a phone's back button, takes the way out of the last window that was opened, which is the
// button that closes it. So every window with a WindowFrame has it. One sits on the root of the game's interface.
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
