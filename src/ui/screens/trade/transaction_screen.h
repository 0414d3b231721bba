#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

// The shop of an NPC.
class QelTransactionScreen : public Component, public Singleton<QelTransactionScreen> {
 public:
  void ApplyRepairResult(bool done);
};
