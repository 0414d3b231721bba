#pragma once

struct QelSkillRow;

// The player's wishes for the automatic hunt.
class QelGenieOptions {
 public:
  static inline bool Running = false;  // the hunt's runtime steers the character

  static bool IsPotionItem(uint32_t itemId);
  static int VitalWireIndex(uint32_t itemId);  // which of the three kinds of potion; -1 for anything else
  static bool IsAttackSkill(const QelSkillRow& skill);
  static bool IsSupportBuff(const QelSkillRow& skill);
};
