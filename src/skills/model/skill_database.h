/*
 * Declares the lookup of a skill's row by its id.
 */
#pragma once

struct QelSkillRow;

class QelSkillDatabase {
 public:
  static const QelSkillRow* Find(uint32_t skillId);
};
