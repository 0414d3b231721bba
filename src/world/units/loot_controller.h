#pragma once
#include "engine/scene/component.h"
#include "engine/base/math.h"
#include "kit/engine.h"

struct QelBundleOpenPacket;

// Opens chests for the own character, on its object.
class QelLootController : public Component {
 public:
  void OnBundleOpen(const QelBundleOpenPacket& bundle);
};
