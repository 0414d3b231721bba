// Stands in for src/skills/skill_pattern.h until it is built.
#include "skills/skill_pattern.h"

#include "kit/unbuilt.h"

void QelSkillPattern::Apply(int32_t, int8_t, uint8_t, double) { Unbuilt("QelSkillPattern::Apply"); }
