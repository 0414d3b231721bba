#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

// The panel at the top right of the screen.
class QelSagUstYeniHud : public Component, public Singleton<QelSagUstYeniHud> {
 public:
  void Refresh();
};
