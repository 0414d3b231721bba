// QelUiKeepInScreen: slides a window that reaches over the screen's edge back into view.
//
//   tip.node().Need<QelUiKeepInScreen>().PlayIn();
#pragma once
#include "engine/scene/step.h"
#include "engine/ui/rect.h"
#include "kit/engine.h"

class QelUiKeepInScreen : public Component {
 public:
  using Needs = UiRect;
  float Margin = 16, SlideSeconds = 0.28f;
  void PlayIn();  // from where the window stood the first time

 private:
  Step CoSlide();
  Vec2 Clamped() const;

  std::optional<Vec2> _home;
  StepHandle _slide;
};
