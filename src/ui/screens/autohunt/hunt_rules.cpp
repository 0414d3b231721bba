/*
 * Holds the arithmetic of the hunt, free of game state: percentages, lock times, the plan for a
 * fight, and Deadlines, which keeps an end time per id. Callers pass in the clock's time.
 */
#include "ui/screens/autohunt/hunt_rules.h"

namespace HuntRules {

// An unknown maximum counts as full. The product is taken in 64 bits, so large values don't
// overflow.
int Percent(int32_t value, int32_t maximum) {
  return maximum < 1 ? 100 : int(std::clamp<int64_t>(int64_t{value} * 100 / maximum, 0, INT32_MAX));
}

// Values above 100 are read as hundredths of a percent: 4200 gives 42.
int SatisfactionPercent(int satisfaction) { return satisfaction <= 100 ? satisfaction : satisfaction / 100; }

bool IsHungry(int satisfaction) { return satisfaction <= (satisfaction <= 100 ? 50 : 5000); }

bool WantsSpirit(double secondsLeft) {
  constexpr double kTooLate = 30, kLastHour = 3600;
  return secondsLeft > kTooLate && secondsLeft <= kLastHour;
}

float RecoveryLock(SkillTimes skill) { return std::max({1.2f, skill.recast, skill.cast + 0.35f}); }

float AttackLock(SkillTimes skill) { return std::max({0.55f, skill.recast, skill.cast + 0.2f}); }

float AttackGap(SkillTimes skill) { return std::max(0.45f, skill.cast + 0.25f); }

float SupportLock(SkillTimes skill) { return std::max(2.5f, skill.recast); }

// A duration of 7 s or less is replaced: with a recast of 3 s the hold is 16 s.
float SupportHold(SkillTimes skill) { return skill.duration > 7 ? skill.duration : std::max(16.f, skill.recast + 4); }

// Remainders of 0.3, 3 and 9 give 3; a lone 1 gives 1.5; none give 5.
float SupportSleep(std::span<const float> remainders) {
  constexpr float kIgnored = 0.4f, kShortest = 1.5f, kLongest = 5;
  float sleep = kLongest;
  for (const float left : remainders)
    if (left > kIgnored) sleep = std::min(sleep, left);
  return std::max(sleep, kShortest);
}

Plan PlanFight(const Fight& fight) {
  constexpr float kHysteresis = 0.5f, kStrikeMargin = 0.8f, kReachMargin = 1.2f, kClosestToCast = 2;
  const bool ranged = fight.skillReach > 1;
  Plan plan{.strikes = fight.basicAttack && fight.distance <= fight.attackRange + kStrikeMargin,
            .casts = fight.distance <= (ranged ? fight.skillReach + kReachMargin : fight.activityRange)};
  if (!fight.basicAttack && !ranged) return plan;
  const float stand = fight.basicAttack ? fight.attackRange : std::max(fight.skillReach - kReachMargin, kClosestToCast);
  // With an attack range of 2 it strikes up to 2.8 m but walks closer only beyond 2.5 m, which
  // prevents jitter.
  if (fight.distance > stand + kHysteresis) plan.approachTo = stand;
  return plan;
}

// Height is left out of the direction, and the result keeps the target's.
Vec3 PointBefore(Vec3 target, Vec3 from, float distance) {
  constexpr float kSameSpot = 0.1f;
  const Vec3 way(target.x - from.x, 0, target.z - from.z);
  return glm::length(way) <= kSameSpot ? target : target - glm::normalize(way) * distance;
}

void Deadlines::Extend(uint32_t id, double now, float seconds) {
  if (id == 0) return;
  double& until = _until[id];
  // A deadline is never brought forward, and short times are raised to _shortest.
  until = std::max(until, now + std::max(seconds, _shortest));
}

double Deadlines::Left(uint32_t id, double now) const {
  const auto found = _until.find(id);
  return found == _until.end() ? 0 : std::max(found->second - now, 0.0);
}

std::vector<float> Deadlines::AllLeft(double now) const {
  std::vector<float> left;
  // Expired entries come out negative; SupportSleep ignores them.
  for (const auto& [id, until] : _until) left.push_back(float(until - now));
  return left;
}

}  // namespace HuntRules
