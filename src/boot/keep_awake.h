#pragma once
#include "engine/scene/component.h"

/// Keeps the phone's screen on for as long as the game runs.
class QelKeepAwake : public engine::Component {
 public:
  static void Install();  // at start-up, before the first scene
  static void Apply();

  void Created();
  void AppFocus(bool focused);
  void AppPaused(bool paused);
  void AppQuit();

 private:
  int _previous = 0;  // the system's own time-out
};
