// Stands in for src/skills/model until it is built.
#include "kit/unbuilt.h"
#include "skills/model/skill_database.h"
#include "skills/model/skill_row.h"
#include "skills/model/skill_timing.h"

// Lookups offer a typed null and the row predicates offer false, so callers must handle a skill id
// with no row.
const QelSkillRow* QelSkillDatabase::Find(uint32_t) { return Unbuilt("QelSkillDatabase::Find", static_cast<const QelSkillRow*>(nullptr)); }
bool QelSkillRow::IsHpVitalSkill() const { return Unbuilt("QelSkillRow::IsHpVitalSkill", false); }
bool QelSkillRow::IsMpVitalSkill() const { return Unbuilt("QelSkillRow::IsMpVitalSkill", false); }
// No bytes are consumed, so a later read from this buffer starts at the same place.
void QelSkillTiming::ReadRecast(QelByteBuffer&) { Unbuilt("QelSkillTiming::ReadRecast"); }
