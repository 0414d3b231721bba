// QelSkillPattern: the combination of skills that the server sees the own character in.
//
//   QelSkillPattern::Apply(patternId, step, QelSkillPattern::SkillSuccess, 2.5);
#pragma once

namespace QelSkillPattern {

inline constexpr uint8_t Fail = 2, SkillSuccess = 4, PatternSuccess = 8;

inline int32_t Id = 0;  // 0: none
inline int32_t Index = 0;
inline uint8_t Bits = 0;
inline double Until = 0;  // game time

void Apply(int32_t patternId, int8_t index, uint8_t bits, double seconds);
bool Active();

}  // namespace QelSkillPattern
