// Stands in for src/skills/skill_use.h until it is built.
#include "skills/skill_use.h"

#include "kit/unbuilt.h"

void QelSkillUse::HandleMagicIncoming(const QelMagicPacket&) { Unbuilt("QelSkillUse::HandleMagicIncoming"); }
void QelSkillUse::HandleMagicFail(const QelMagicPacket&) { Unbuilt("QelSkillUse::HandleMagicFail"); }
