// Stands in for src/skills/skill_director.h until it is built.
#include "skills/skill_director.h"

#include "kit/engine.h"
#include "kit/unbuilt.h"

void QelSkillDirector::PlayEffecting(const QelSkillRow&, Node*, Node*, std::optional<Vec3>) {
  Unbuilt("QelSkillDirector::PlayEffecting");
}
void QelSkillDirector::PlayTarget(const QelSkillRow&, Node*, Node*, std::optional<Vec3>) {
  Unbuilt("QelSkillDirector::PlayTarget");
}
