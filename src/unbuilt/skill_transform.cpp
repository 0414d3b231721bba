// Stands in for src/skills/skill_transform.h until it is built.
#include "skills/skill_transform.h"

#include "kit/unbuilt.h"

void QelSkillTransform::OpenList(uint32_t) { Unbuilt("QelSkillTransform::OpenList"); }
void QelSkillTransform::ClearLocal() { Unbuilt("QelSkillTransform::ClearLocal"); }
