/*
 * Soul gem bonuses are worked into a skill's base times and reach here, looked up afresh on every
 * call, and the server's recast corrections are handed on to QelSkillCooldowns.
 */
#include "model/skills/skill_timing.h"

#include "model/skills/skill_cooldowns.h"
#include "model/skills/skill_row.h"
#include "model/skills/skill_soul.h"
#include "net/wire/byte_buffer.h"

static float Less(float value, int32_t percent) { return value * (1 - static_cast<float>(percent) / 100); }

namespace QelSkillTiming {

float CastSeconds(const QelSkillRow& skill) { return Less(skill.CastSeconds(), CastData8(skill)); }
float RecastSeconds(const QelSkillRow& skill) {
  return std::max(Less(skill.RecastSeconds(), QelSkillSoul::Bonus(skill).RecastPercent), 0.1f);
}

float Reach(const QelSkillRow& skill) {
  const auto reach = static_cast<float>(skill.Reach());
  // The minus sign turns the reduction into growth: a reach of 10 with 20 percent gives 10 * 1.2 =
  // 12.
  return reach < 1 ? reach : Less(reach, -QelSkillSoul::Bonus(skill).RangePercent);
}

int32_t CastData8(const QelSkillRow& skill) { return QelSkillSoul::Bonus(skill).CastPercent; }

void ReadRecast(QelByteBuffer& body) {
  enum : uint8_t { kSome = 1, kNone, kNotThis };
  const auto kind = body.Opt<uint8_t>();
  if (kind == kNone) QelSkillCooldowns::ClearAll();
  if (kind == kNotThis && body.Has(4)) QelSkillCooldowns::Clear(body.Get<uint32_t>());
  if (kind != kSome || !body.Has(2)) return;
  const auto count = body.Get<uint16_t>();
  // Each row takes 8 bytes: a four-byte skill id, then the seconds as a float.
  body.Rows(count, 8, [&] {
    const auto skillId = body.Get<uint32_t>();
    QelSkillCooldowns::Arm(skillId, body.Get<float>());
  });
}

}  // namespace QelSkillTiming
