// Stands in for src/skills/skill_use.h until it is built.
#include "skills/skill_use.h"

#include "kit/unbuilt.h"

// Every bool query and action offers false to Unbuilt, and no cast or aiming state is held between
// calls. The two packet handlers are also defined in skills.cpp.
bool QelSkillUse::Use(const QelSkillRow&) { return Unbuilt("QelSkillUse::Use", false); }
void QelSkillUse::HandleMagicIncoming(const QelMagicPacket&) { Unbuilt("QelSkillUse::HandleMagicIncoming"); }
void QelSkillUse::HandleMagicFail(const QelMagicPacket&) { Unbuilt("QelSkillUse::HandleMagicFail"); }
// Neither the player nor the driver is stored, so Bind places no lifetime demand on them and later
// calls do not depend on it.
void QelSkillUse::Bind(QelLocalPlayer&, QelPlayerAnimDriver*) { Unbuilt("QelSkillUse::Bind"); }
bool QelSkillUse::IsSpellMagic() const { return Unbuilt("QelSkillUse::IsSpellMagic", false); }
bool QelSkillUse::IsAimingRegion() const { return Unbuilt("QelSkillUse::IsAimingRegion", false); }
bool QelSkillUse::CancelForMove() { return Unbuilt("QelSkillUse::CancelForMove", false); }
bool QelSkillUse::UseRangedBasicAttack() { return Unbuilt("QelSkillUse::UseRangedBasicAttack", false); }
