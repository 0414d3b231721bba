/*
 * Takes over the latest state of the skill combination and lets it run out on the game clock; the
 * Fail bit ends it at once and tells the player.
 */
#include "skills/skill_pattern.h"

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "model/chat/msg_bus.h"
#include "model/texts/ui_text.h"

void QelSkillPattern::Apply(int32_t patternId, int8_t index, uint8_t bits, double seconds) {
  Id = patternId;
  Index = index;
  Bits = bits;
  Until = Clock::Game() + std::max(0.0, seconds);
  LogInfo("[Skill] Pattern id={} index={} type={} t={:.2f}", Id, Index, Bits, seconds);
  if (!(bits & Fail)) return;
  Id = 0;
  Until = 0;
  QelMsgBus::SkillFail(QelText::SkillFailEndCombo());
}

bool QelSkillPattern::Active() { return Id != 0 && Clock::Game() < Until; }
