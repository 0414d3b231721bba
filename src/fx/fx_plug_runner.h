#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"

// Keeps the effects going that belong to a look.
class QelFxPlugRunner : public Component {
 public:
  static void ApplyForLook(Node& character, int32_t lookId);
};
