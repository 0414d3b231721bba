#include "model/skills/skill_cooldowns.h"

#include "engine/base/clock.h"
#include "net/records/game_scope.h"

static std::unordered_map<uint32_t, double> readyAt;
static const Token scope = OnScopeEnded.Listen(QelSkillCooldowns::ClearAll);  // the server tells them again

float QelSkillCooldowns::Remaining(uint32_t skillId) {
  const auto found = readyAt.find(skillId);
  return found == readyAt.end() ? 0 : static_cast<float>(std::max(found->second - Clock::Game(), 0.0));
}

void QelSkillCooldowns::Arm(uint32_t skillId, double seconds) {
  if (skillId && seconds > 0) readyAt[skillId] = Clock::Game() + seconds;
}

void QelSkillCooldowns::Clear(uint32_t skillId) { readyAt.erase(skillId); }
void QelSkillCooldowns::ClearAll() { readyAt.clear(); }
