#pragma once
#include "net/records/skill_hotkey_message.h"

struct QelSkillRow;
struct TABLE_SKILL_SOUL;

struct QelSkillSoulGem {
  std::string_view Name;
  uint32_t Icon = 0;
  const TABLE_SKILL_SOUL* Table = nullptr;
};

struct QelSkillSoulBonus {
  int32_t CastPercent = 0, RecastPercent = 0, RangePercent = 0, MpPercent = 0, EffectivePercent = 0;  // 0 to 80
};

// The soul gems in the sockets of the own character's skills.
class QelSkillSoul {
 public:
  static QelSkillSoulBonus Bonus(const QelSkillRow& skill);  // of all its gems together
  static std::vector<QelSkillSoulGem> CopySocketGems(const QelSkillRow& skill);

  static inline std::vector<QelSkillSoulEntry> SkillSouls;  // as the server told them on this connection
};
