// QelSkillTransform: the disguises of players, and what the own one forbids.
//
//   QelSkillTransform::TryApplyFromEffect(magic.SkillId, magic.CasterId, magic.RemainingSec());
//   if (QelSkillTransform::BlocksOtherSkills()) Refuse();
#pragma once

namespace engine {
class Node;
}

namespace QelSkillTransform {

inline uint32_t ActiveSkillId = 0;  // of the own character; 0 for none
bool BlocksOtherSkills();

void OpenList(uint32_t skillId);  // to choose one
void Apply(uint32_t skillId);     // to the own character, without an end
// Does nothing for a skill that is no transformation. Below a second it has no end.
void TryApplyFromEffect(uint32_t skillId, int16_t casterId, float durationSec);
void ShowLocal();  // on a new body
void ClearLocal();

engine::Node* FindBody(int16_t casterId);  // of the own character or another player

}  // namespace QelSkillTransform
