#pragma once
#include "engine/base/math.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

struct QelSkillRow;

// What a skill looks and sounds like.
namespace QelSkillDirector {
void PlayEffecting(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place = {});
void PlayTarget(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place = {});
}  // namespace QelSkillDirector
