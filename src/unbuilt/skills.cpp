// Stands in for src/skills until it is built.
#include "kit/engine.h"
#include "kit/unbuilt.h"
#include "skills/skill_director.h"
#include "skills/skill_pattern.h"
#include "skills/skill_transform.h"
#include "skills/skill_use.h"

// Seven methods from four skill classes are gathered here, each ignoring its arguments and passing
// its name to Unbuilt. All seven are also defined in skill_director.cpp, skill_pattern.cpp,
// skill_transform.cpp or skill_use.cpp, so a program that links this file must leave those four
// out.
void QelSkillDirector::PlayEffecting(const QelSkillRow&, Node*, Node*, std::optional<Vec3>) {
  Unbuilt("QelSkillDirector::PlayEffecting");
}
void QelSkillDirector::PlayTarget(const QelSkillRow&, Node*, Node*, std::optional<Vec3>) {
  Unbuilt("QelSkillDirector::PlayTarget");
}
void QelSkillPattern::Apply(int32_t, int8_t, uint8_t, double) { Unbuilt("QelSkillPattern::Apply"); }
void QelSkillTransform::OpenList(uint32_t) { Unbuilt("QelSkillTransform::OpenList"); }
void QelSkillTransform::ClearLocal() { Unbuilt("QelSkillTransform::ClearLocal"); }
void QelSkillUse::HandleMagicIncoming(const QelMagicPacket&) { Unbuilt("QelSkillUse::HandleMagicIncoming"); }
void QelSkillUse::HandleMagicFail(const QelMagicPacket&) { Unbuilt("QelSkillUse::HandleMagicFail"); }
