#pragma once

struct QelItemResolved;

// What an item does when it is used up.
namespace QelConsumables {
enum Vital : int { None, Hp, Mp };

uint32_t ResolveConsumableSkillId(const QelItemResolved& item);  // the skill that it casts, 0 for none
Vital InferConsumableVitalKind(const QelItemResolved& item);     // what it restores, by its name and remark
bool IsUsableConsumable(const QelItemResolved& item);
}  // namespace QelConsumables
