#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

// The own character in the world.
class QelLocalPlayer : public Component {
 public:
  void ApplyRegeneTeleport(Vec3 point);  // where it lives again
};
