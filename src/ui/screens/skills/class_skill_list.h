// The skills that a skill window lists for the character, by tab: the common ones, three trees and the master's.
//
//   const SkillTabs tabs = ClassSkillList::ForBook(QelPlayerState::Current());
//   for (const ListedSkill& listed : tabs[0]) AddRow(listed.skill->szName, listed.usable);
//
// Each of the three windows has rules of its own for what it lists.
#pragma once

struct QelPlayerState;
struct QelSkillRow;

struct ListedSkill {
  const QelSkillRow* skill = nullptr;  // none: an empty place
  bool usable = false;
};

inline constexpr int kSkillTabs = 5;
using SkillTabs = std::array<std::vector<ListedSkill>, kSkillTabs>;

namespace ClassSkillList {

SkillTabs ForBook(const QelPlayerState&);
SkillTabs ForTree(const QelPlayerState&);
SkillTabs ForPanel(const QelPlayerState&);

ListedSkill EntryAt(const std::vector<ListedSkill>& tab, int index);  // empty behind the last one
int LastPage(const std::vector<ListedSkill>& tab, int pageSize);

uint16_t BaseJobClass(uint16_t classId);                      // the class that it has begun as
std::array<std::string_view, 4> TreeNames(uint16_t classId);  // the last is "Master"

}  // namespace ClassSkillList
