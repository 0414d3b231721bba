#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelWarpInfo;

// The destinations of a warp gate.
class QelWarpScreen : public Component, public Singleton<QelWarpScreen> {
 public:
  void Show(const std::vector<QelWarpInfo>& destinations);
  void HandleResult(uint8_t reason, uint8_t minLevel);
};
