#pragma once
#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "kit/engine.h"

struct QelAttackPacket;
struct QelRegenePacket;

// Takes part in fights for the own character, on its object.
class QelCombatSync : public Component {
 public:
  void HandleAttack(const QelAttackPacket& attack);
  void HandleDead(int16_t serverId);  // anybody
  void HandleRegene(const QelRegenePacket& point);
};
