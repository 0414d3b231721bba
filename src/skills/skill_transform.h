#pragma once

// The own character's disguise.
namespace QelSkillTransform {
void OpenList(uint32_t skillId);  // to choose one
void ClearLocal();
}  // namespace QelSkillTransform
