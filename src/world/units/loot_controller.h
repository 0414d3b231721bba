#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

struct QelBundleOpenPacket;

// Opens chests for the own character, on its object.
class QelLootController : public Component {
 public:
  void OnBundleOpen(const QelBundleOpenPacket& bundle);
};
