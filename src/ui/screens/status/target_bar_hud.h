#pragma once
#include "engine/scene/node.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelTargetHpPacket;

// What the player has selected, with its points.
class QelTargetBarHud : public Component, public Singleton<QelTargetBarHud> {
 public:
  void ApplyTargetHp(const QelTargetHpPacket& points);
};
