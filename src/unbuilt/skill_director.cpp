// Stands in for src/skills/skill_director.h until it is built.
#include "skills/skill_director.h"

#include "kit/engine.h"
#include "kit/unbuilt.h"

// Skill playback calls ignore the row, nodes and position, and pass their names to Unbuilt with
// false or null where a result is due. PlayEffecting and PlayTarget are also defined in
// skills.cpp, so one program cannot link both files.
void QelSkillDirector::PlayEffecting(const QelSkillRow&, Node*, Node*, std::optional<Vec3>) {
  Unbuilt("QelSkillDirector::PlayEffecting");
}
void QelSkillDirector::PlayTarget(const QelSkillRow&, Node*, Node*, std::optional<Vec3>) {
  Unbuilt("QelSkillDirector::PlayTarget");
}
void QelSkillDirector::PlayCastFx(const QelSkillRow&, Node*) { Unbuilt("QelSkillDirector::PlayCastFx"); }
// The driver is a pointer and is not dereferenced here, so null is accepted.
bool QelSkillDirector::PlayCastAnim(const QelSkillRow&, QelPlayerAnimDriver*, float) {
  return Unbuilt("QelSkillDirector::PlayCastAnim", false);
}
bool QelSkillDirector::PlayType1Act(const QelSkillRow&, QelPlayerAnimDriver*, float) {
  return Unbuilt("QelSkillDirector::PlayType1Act", false);
}
// Null is offered as the bundle, so check the result before using it.
QelFxBundle* QelSkillDirector::PlayFlying(const QelSkillRow&, Node*, Node*) {
  return Unbuilt("QelSkillDirector::PlayFlying", nullptr);
}
