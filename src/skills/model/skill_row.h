#pragma once

// A skill of the tables.
struct QelSkillRow {
  uint32_t Id = 0;
  bool IsHpVitalSkill() const;  // restores hit points
  bool IsMpVitalSkill() const;  // restores mana
};
