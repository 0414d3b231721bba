// QelSkillDirector: what a skill looks and sounds like, whoever casts it. It keeps no state.
//
//   QelSkillDirector::PlayCast(skill, &mage, anim, castSec);
//   QelSkillDirector::PlayFlying(skill, &mage, &boar);
//   QelSkillDirector::PlayEffecting(skill, &mage, &boar);
//
// A step for which something is missing (a unit, an effect, an animation) is left out without a word.
#pragma once
#include "engine/base/math.h"
#include "engine/scene/node.h"
#include "kit/engine.h"

class QelFxBundle;
class QelPlayerAnimDriver;
struct QelAnimPlayInfo;
struct QelSkillRow;

namespace QelSkillDirector {

// The slots of a caster's effects, by which exactly these are stopped again.
inline constexpr int32_t IdxCast1 = -1, IdxCast2 = -2, IdxFinish = -3;

// ---- The cast. True when the body has begun to move; `play` is told how.
bool PlayCast(const QelSkillRow& skill, Node* caster, QelPlayerAnimDriver* anim, float castSec,
              QelAnimPlayInfo* play = nullptr);
void PlayCastFx(const QelSkillRow& skill, Node* caster);
bool PlayCastAnim(const QelSkillRow& skill, QelPlayerAnimDriver* anim, float castSec, QelAnimPlayInfo* play = nullptr);
bool PlayType1Act(const QelSkillRow& skill, QelPlayerAnimDriver* anim, float castSec, QelAnimPlayInfo* play = nullptr);
void StopCast(const QelSkillRow& skill, Node* caster);

// How long the body takes: the cast time, or a swing of its weapon for an instant skill.
float BodyFitSeconds(const QelSkillRow& skill, const QelPlayerAnimDriver* anim, float castSec);
std::string_view ResolveCastState(const QelSkillRow& skill, const QelPlayerAnimDriver* anim);  // empty: none
std::string_view ResolveShootState(const QelSkillRow& skill, const QelPlayerAnimDriver* anim);
int32_t RemapSelfFx(const QelSkillRow& skill, int32_t fxId);  // the effect that is really shown; 0 for none

// ---- The flight
QelFxBundle* PlayFlying(const QelSkillRow& skill, Node* caster, Node* target);
// The point that is aimed at, then pairs to both sides of it. The last arrow of an even number has no point.
std::vector<Vec3> ArrowLandings(Node* caster, Node* target, int arrows);
Vec3 FlatForward(const Node* unit);

// ---- The outcome
void PlayEffecting(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place = {});
void PlayFinish(const QelSkillRow& skill, Node* caster);
void PlayTarget(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place = {});
void PlayHitSound(const QelSkillRow& skill, Node* caster, Node* target, std::optional<Vec3> place = {});

bool IsHealSkill(const QelSkillRow& skill);
bool IsAbilityTargetFx(int32_t fxId);
bool IsHealTargetFx(int32_t fxId);

}  // namespace QelSkillDirector
