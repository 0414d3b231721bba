#pragma once
#include "engine/scene/component.h"
#include "kit/engine.h"
#include "kit/singleton.h"

struct QelSkillRow;

// The buffs and curses on the own character.
class QelBuffRuntime : public Component, public Singleton<QelBuffRuntime> {
 public:
  static bool IsTrackableBuff(const QelSkillRow& skill);
  static void ApplyType4OrQueue(const QelSkillRow& skill,
                                float remainingSec);  // queued until there is a character to carry it
  static void ClearPending();

  enum class By { Player, Server };  // only the server lifts curses
  void CancelSkill(uint32_t skillId, By by = By::Player);
  void Extend(uint32_t skillId);
  void ExpireWire(uint8_t code);  // as the server names what has ended
};
