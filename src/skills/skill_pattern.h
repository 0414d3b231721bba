#pragma once

// The combination of skills that the server sees the own character in.
namespace QelSkillPattern {
void Apply(int32_t patternId, int8_t index, uint8_t bits, double seconds);
}
