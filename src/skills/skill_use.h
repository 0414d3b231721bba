#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"
#include "kit/singleton.h"

class QelLocalPlayer;
class QelPlayerAnimDriver;
struct QelMagicPacket;
struct QelSkillRow;

// The own character's casting.
class QelSkillUse : public Component, public Singleton<QelSkillUse> {
 public:
  void Bind(QelLocalPlayer& player, QelPlayerAnimDriver* anim);
  bool IsSpellMagic() const;  // a cast runs
  bool IsAimingRegion() const;
  bool CancelForMove();  // true when it has ended a cast
  bool UseRangedBasicAttack();

  bool Use(const QelSkillRow& skill);
  void HandleMagicIncoming(const QelMagicPacket& magic);
  void HandleMagicFail(const QelMagicPacket& magic);
};
