/*
 * Keeps the game time at which each skill is ready again. Arm writes that time and Remaining
 * subtracts the present time from it, stopping at 0, so an expired entry reads like a missing one
 * and can stay until Arm needs the space.
 */
#include "model/skills/skill_cooldowns.h"

#include "engine/base/clock.h"
#include "net/records/game_scope.h"

static std::unordered_map<uint32_t, double> readyAt;
static const EndsWith connection{GameScope::Connection, QelSkillCooldowns::ClearAll};  // the server tells them again

float QelSkillCooldowns::Remaining(uint32_t skillId) {
  const auto found = readyAt.find(skillId);
  return found == readyAt.end() ? 0 : static_cast<float>(std::max(found->second - Clock::Game(), 0.0));
}

// The server may name any number of skills.
void QelSkillCooldowns::Arm(uint32_t skillId, double seconds) {
  constexpr size_t kMostSkills = 4096;
  // The negated comparison also turns away NaN, which `seconds <= 0` would let through.
  if (skillId == 0 || !(seconds > 0)) return;
  const double now = Clock::Game();
  if (readyAt.size() >= kMostSkills) std::erase_if(readyAt, [now](const auto& skill) { return skill.second <= now; });
  if (readyAt.size() < kMostSkills) readyAt[skillId] = now + seconds;
}

void QelSkillCooldowns::Clear(uint32_t skillId) { readyAt.erase(skillId); }
void QelSkillCooldowns::ClearAll() { readyAt.clear(); }
