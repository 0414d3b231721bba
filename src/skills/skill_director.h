#pragma once
#include "engine/base/math.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelFxBundle;
class QelPlayerAnimDriver;
struct QelSkillRow;

// What a skill looks and sounds like.
namespace QelSkillDirector {
void PlayCastFx(const QelSkillRow& skill, Node* caster);
bool PlayCastAnim(const QelSkillRow& skill, QelPlayerAnimDriver* anim, float castSec);
bool PlayType1Act(const QelSkillRow& skill, QelPlayerAnimDriver* anim, float castSec);
QelFxBundle* PlayFlying(const QelSkillRow& skill, Node* caster, Node* target);
void PlayEffecting(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place = {});
void PlayTarget(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place = {});
}  // namespace QelSkillDirector
