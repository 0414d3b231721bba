// The thresholds, distances and waits by which the automatic hunt decides. Times are seconds, distances metres.
//
//   const auto plan = HuntRules::PlanFight({.basicAttack = true, .attackRange = 3, .activityRange = 25, .distance = 9});
//   if (plan.approachTo) RunTo(HuntRules::PointBefore(target, player, *plan.approachTo));
#pragma once
#include "engine/base/math.h"
#include "kit/engine.h"

namespace HuntRules {

int Percent(int32_t value, int32_t maximum);

// Servers count a familiar's satisfaction either to 100 or to 10000.
int SatisfactionPercent(int satisfaction);
bool IsHungry(int satisfaction);

bool WantsSpirit(double secondsLeft);

// How long a skill that was accepted is left alone.
struct SkillTimes {
  float cast = 0;
  float recast = 0;
  float duration = 0;
};
float RecoveryLock(SkillTimes);
float AttackLock(SkillTimes);
float AttackGap(SkillTimes);  // before any other attack skill
float SupportLock(SkillTimes);
float SupportHold(SkillTimes);  // its buff is taken to be there

// How long the buffs need no looking after, when these are the times that are left of them.
float SupportSleep(std::span<const float> remainders);

struct Fight {
  bool basicAttack = false;
  float attackRange = 0;
  float activityRange = 0;
  float skillReach = 0;  // the longest
  float distance = 0;    // to the target
};
struct Plan {
  std::optional<float> approachTo;  // the distance from the target at which to stand
  bool strikes = false;
  bool casts = false;
};
Plan PlanFight(const Fight&);
Vec3 PointBefore(Vec3 target, Vec3 from, float distance);

// A time for each skill or item, which can only become later.
class Deadlines {
 public:
  explicit Deadlines(float shortest) : _shortest(shortest) {}
  void Extend(uint32_t id, double now, float seconds);
  double Left(uint32_t id, double now) const;
  bool Running(uint32_t id, double now) const { return Left(id, now) > 0; }
  std::vector<float> AllLeft(double now) const;
  void Clear() { _until.clear(); }

 private:
  float _shortest;
  std::map<uint32_t, double> _until;
};

}  // namespace HuntRules
