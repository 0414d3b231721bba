// Whom the automatic hunt attacks, and where it aims.
//
//   if (QelTargetable* prey = HuntTargets::Choose({.anchor = start, .range = 25}, player.WorldPos(), false)) ...
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

class QelTargetable;
struct QelSkillRow;

namespace HuntTargets {

struct Camp {
  Vec3 anchor{0};
  float range = 0;
};

// The party leader's target, the present one or the nearest monster of the camp. It is selected afterwards.
QelTargetable* Choose(const Camp& camp, Vec3 player, bool followsLeader);
Vec3 AimPoint(const QelSkillRow& areaSkill);

}  // namespace HuntTargets
