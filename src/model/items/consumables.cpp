/*
 * Finds the skill that a consumable casts and guesses from its texts whether it restores HP or MP.
 * The item's own skill is taken first; when it contradicts the texts, the skill table is searched
 * for one that uses up this item. An item is usable when the id that comes out reaches the lowest
 * id for item skills.
 */
#include "model/items/consumables.h"

#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "model/items/item_database.h"
#include "model/skills/skill_database.h"

namespace {

// The option's skill goes before the two effects of the base row. Smaller ids are passed over, not
// returned.
uint32_t OwnSkillId(const QelItemResolved& item) {
  if (!item.Basic) return 0;
  for (const uint32_t id : {item.OpSkillId, item.Basic->DwEffectID1, item.Basic->DwEffectID2})
    if (id >= QelSkillDatabase::UsableItemSkillIdMin) return id;
  return 0;
}

// The tables give some potions the skill of the other kind.
bool Agrees(const QelSkillRow& skill, QelConsumables::Vital kind) {
  // Only a skill that is purely of the other kind fails; one that is both or neither passes.
  return kind == QelConsumables::Hp ? skill.IsHpVitalSkill() || !skill.IsMpVitalSkill()
                                    : skill.IsMpVitalSkill() || !skill.IsHpVitalSkill();
}

}  // namespace

uint32_t QelConsumables::ResolveConsumableSkillId(const QelItemResolved& item) {
  const uint32_t id = OwnSkillId(item);
  const Vital kind = id ? InferConsumableVitalKind(item) : None;
  if (kind == None) return id;
  const QelSkillRow* skill = QelSkillDatabase::Find(id);
  if (skill && Agrees(*skill, kind)) return id;
  const QelSkillRow* better = QelSkillDatabase::FindByExhaustItem(item.ItemId, kind == Hp);
  // Without a fitting replacement the item keeps its own skill, even a contradicting one, and so
  // stays usable.
  if (!better || better->dwID < QelSkillDatabase::UsableItemSkillIdMin) return id;
  LogInfo("[Item] Consumable '{}' skill remapped {} → {} ({})", item.DisplayName(), id, better->dwID,
          kind == Hp ? "HP" : "MP");
  return better->dwID;
}

bool QelConsumables::IsUsableConsumable(const QelItemResolved& item) {
  return ResolveConsumableSkillId(item) >= QelSkillDatabase::UsableItemSkillIdMin;
}

QelConsumables::Vital QelConsumables::InferConsumableVitalKind(const QelItemResolved& item) {
  const std::string text = Lower(fmt::format("{} {}", item.DisplayName(), item.Basic ? item.Basic->SzRemark : ""));
  const auto has = [&text](std::initializer_list<std::string_view> words) {
    return std::ranges::any_of(words, [&](std::string_view word) { return text.find(word) != text.npos; });
  };
  const bool hp = has({"hp"}), mp = has({"mp", "mana", " msp"});
  // Texts that name both settle nothing, and the caller then leaves the skill alone.
  if (hp && mp) return None;
  if (mp ||
      has({"potion of spirit", "potion of soul", "potion of wisdom", "potion of sagacity", "potion of intelligence"}))
    return Mp;
  const bool water =
      has({"holy water", "water of life", "water of love", "water of grace", "water of favors", "water of bless"});
  return hp || water ? Hp : None;
}
