// Stands in for src/ui/screens/autohunt/model until it is built.
#include "kit/unbuilt.h"
#include "ui/screens/autohunt/model/genie_options.h"

// The classifiers ignore the item or skill they are given and offer false to Unbuilt.
bool QelGenieOptions::IsPotionItem(uint32_t) { return Unbuilt("QelGenieOptions::IsPotionItem", false); }
// The fallback is -1 because 0 would be a valid position in a zero-based index.
int QelGenieOptions::VitalWireIndex(uint32_t) { return Unbuilt("QelGenieOptions::VitalWireIndex", -1); }
bool QelGenieOptions::IsAttackSkill(const QelSkillRow&) { return Unbuilt("QelGenieOptions::IsAttackSkill", false); }
bool QelGenieOptions::IsSupportBuff(const QelSkillRow&) { return Unbuilt("QelGenieOptions::IsSupportBuff", false); }
