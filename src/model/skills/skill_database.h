// All skills of the game's tables:
//
//   if (const QelSkillRow* skill = QelSkillDatabase::Find(id)) label = skill->szName;
//
// A row stays where it is for the whole run; other tables change its values.
#pragma once
#include "model/skills/skill_row.h"

class QelSkillDatabase {
 public:
  static constexpr uint32_t UsableItemSkillIdMin = kFirstItemSkillId;
  static constexpr int MaxKindOf = 5, MaxPageNum = 7, MaxInPage = 6;  // of the skill book

  static const QelSkillRow* Find(uint32_t skillId);
  /// The skill that an item triggers. Some items have several: then the one that restores hit points, or mana.
  static const QelSkillRow* FindByExhaustItem(uint32_t itemId, bool preferHp);

  // By their place: the skills stand in the order of their ids. -1 and none for what isn't there.
  static std::span<const QelSkillRow* const> Ordered();
  static const QelSkillRow* GetIndexed(int index);
  static int IdToIndex(uint32_t skillId);
  static int IndexOfPrefix(uint32_t prefix);  // the first skill of a class

  static bool TickLoad();      // loads for about a millisecond; true when all is done
  static void EnsureLoaded();  // loads the rest
  static void Invalidate();

 private:
  friend class QelSkillOverlays;
  static QelSkillRow* Edit(uint32_t skillId);
};
