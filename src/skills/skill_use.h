#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelMagicPacket;

// The own character's casting.
class QelSkillUse : public Component, public Singleton<QelSkillUse> {
 public:
  void HandleMagicIncoming(const QelMagicPacket& magic);
  void HandleMagicFail(const QelMagicPacket& magic);
};
