// The kinds of skill that casting tells apart.
#pragma once
#include "model/skills/moral.h"
#include "model/skills/skill_row.h"

// Cast times are stored in tenths of a second, so without soul gems the shortest that isn't 0 is
// 0.1.
inline constexpr float kInstantCastSec = 0.05f;  // a cast this short is none
inline constexpr uint32_t ArrowItemId = 391010000;

inline bool IsItemSkill(const QelSkillRow& skill) { return skill.dwID >= kFirstItemSkillId; }
// Either of the two types counts, so one skill can be both a blow and a shot.
inline bool IsMeleeSkill(const QelSkillRow& skill) { return skill.IsTableType(1); }
inline bool IsShotSkill(const QelSkillRow& skill) { return skill.IsTableType(2); }
inline bool IsTransformSkill(const QelSkillRow& skill) { return skill.IsTableType(6); }
inline bool IsAreaSkill(const QelSkillRow& skill) { return IsRegionMoral(skill.iTarget); }
inline bool IsHostileSkill(const QelSkillRow& skill) {
  return skill.iTarget == MoralEnemy || skill.iTarget == MoralAreaEnemy;
}
// MoralSelfArea isn't included, though IsSelfBuffSkill accepts it.
inline bool IsOnlyForSelf(const QelSkillRow& skill) { return skill.iTarget == 0 || skill.iTarget == MoralSelf; }
