/*
 * Sorts rows of the ordered skill table into tabs, under a set of Rules that differs from window
 * to window. The three entry points hand a Collector the base class, the own or promoted class and
 * the master class, in that order, which is also the order of the skills within a tab. For each
 * class RowsOf finds its stretch of the table, IsListed filters it, and Add marks whether the
 * character can use the skill yet.
 */
#include "ui/screens/skills/class_skill_list.h"

#include "model/skills/skill_class_gate.h"
#include "model/skills/skill_database.h"
#include "model/units/player_state.h"

namespace {

using ClassGate = QelSkillClassGate;
using Rows = std::span<const QelSkillRow* const>;

constexpr int kCommonTab = 0, kMasterTab = 4, kNoTab = -1;
constexpr int kCategoryOfTab = 4;  // a tree's points are those of its tab plus this
constexpr uint32_t kSkillsOfAClass = 1000;

enum class Tabs : uint8_t { All, TreesOnly, MasterOnly };

int FindAnySkill(uint32_t classId) { return QelSkillDatabase::IndexOfPrefix(classId); }
int FindFirstSkill(uint32_t classId) { return QelSkillDatabase::IdToIndex(classId * kSkillsOfAClass + 1); }

int TabOfRow(const QelSkillRow& skill) { return skill.TreeTab(); }

// Takes the tab from the last digit of iNeedSkill: 0 is the common tab and 5 to 8 are tabs 1 to 4,
// so a value ending in 7 goes to tab 3. Other digits give kNoTab, which IsListed turns away.
int TabOfLastDigit(const QelSkillRow& skill) {
  const int digit = skill.iNeedSkill % 10;
  if (digit == 0) return kCommonTab;
  return digit >= 5 && digit <= 8 ? digit - kCategoryOfTab : kNoTab;
}

// What the windows differ in.
struct Rules {
  int (*findClass)(uint32_t classId);
  int (*tabOf)(const QelSkillRow&);
  bool hidesCommanderSkills;
};

// A class of the second nation that has no skills borrows those of the first.
Rows RowsOf(uint32_t classId, const Rules& rules) {
  int start = rules.findClass(classId);
  if (start < 0 && classId >= 200) {
    // Class 205, for example, falls back to 105. The new id is kept, because the cut below
    // compares rows with it.
    classId = classId % 100 + 100;
    start = rules.findClass(classId);
  }
  if (start < 0) return {};
  const Rows rest = QelSkillDatabase::Ordered().subspan(size_t(start));
  // From 300 up the stretch isn't cut where the class ends but runs on to the end of the table,
  // which leaves the choice to IsListed. Below that, the first empty row or row of another class
  // ends it.
  if (classId >= 300) return rest;
  const auto ofAnother = [&](const QelSkillRow* row) { return !row || row->dwID / kSkillsOfAClass != classId; };
  return {rest.begin(), std::ranges::find_if(rest, ofAnother)};
}

class Collector {
 public:
  Collector(const QelPlayerState& player, const Rules& rules) : _player(player), _rules(rules) {
    QelSkillDatabase::EnsureLoaded();
  }

  // `classId` chooses the rows, `gate` is the class they are tested against. The two differ when a
  // character is shown the skills of his base class.
  void AddClass(uint16_t classId, uint16_t gate, Tabs which) {
    for (const QelSkillRow* row : RowsOf(classId, _rules))
      if (row && IsListed(*row, gate, which)) Add(*row);
  }

  SkillTabs Take() { return std::move(_tabs); }

 private:
  bool IsListed(const QelSkillRow& skill, uint16_t gate, Tabs which) const {
    const int tab = _rules.tabOf(skill);
    if (skill.dwID >= QelSkillDatabase::UsableItemSkillIdMin || !skill.IsDisplayableName()) return false;
    if (tab < 0 || tab >= kSkillTabs || (which == Tabs::TreesOnly && tab == kCommonTab)) return false;
    // Master rows are taken by their tab alone, without asking the class gate.
    if (which == Tabs::MasterOnly ? tab != kMasterTab : !ClassGate::Passes(skill, gate)) return false;
    return !_rules.hidesCommanderSkills || !ClassGate::IsCommanderSkill(skill) || ClassGate::IsWarCommander(_player);
  }

  void Add(const QelSkillRow& skill) {
    const int tab = _rules.tabOf(skill);
    // Common skills are measured against the character's level, the others against the points in
    // their tree: tab 1 reads Skills[5], tab 4 reads Skills[8].
    const int reached = tab == kCommonTab ? _player.Level : _player.Skills[size_t(tab + kCategoryOfTab)];
    const bool usable = skill.iNeedLevel <= reached;
    std::vector<ListedSkill>& list = _tabs[size_t(tab)];
    // Stretches can overlap, as when one runs to the end of the table, so a row that is already in
    // the tab isn't added again.
    const bool known = std::ranges::count(list, &skill, &ListedSkill::skill) > 0;
    if (!known && ClassGate::ShownDuringMadClass(skill, usable)) list.push_back({&skill, usable});
  }

  const QelPlayerState& _player;
  Rules _rules;
  SkillTabs _tabs;
};

SkillTabs OwnAndMasterSkills(const QelPlayerState& player, const Rules& rules) {
  const uint16_t own = ClassGate::EventClassId(player.ClassId);
  const uint16_t base = ClassSkillList::BaseJobClass(own), master = ClassGate::MasterClassId(own);
  Collector collector(player, rules);
  collector.AddClass(base, own, Tabs::All);
  if (own != base) collector.AddClass(own, own, Tabs::All);
  if (master != own && master != base) collector.AddClass(master, own, Tabs::MasterOnly);
  return collector.Take();
}

}  // namespace

SkillTabs ClassSkillList::ForBook(const QelPlayerState& player) {
  return OwnAndMasterSkills(player, {.findClass = FindAnySkill, .tabOf = TabOfRow, .hidesCommanderSkills = true});
}

SkillTabs ClassSkillList::ForTree(const QelPlayerState& player) {
  return OwnAndMasterSkills(player, {.findClass = FindFirstSkill, .tabOf = TabOfRow, .hidesCommanderSkills = true});
}

// A beginner sees the trees of the class that he will be promoted to.
SkillTabs ClassSkillList::ForPanel(const QelPlayerState& player) {
  const uint16_t own = ClassGate::EventClassId(player.ClassId);
  const int job = own % 100;
  const bool beginner = job >= 1 && job <= 4;
  const uint16_t base = BaseJobClass(own), master = ClassGate::MasterClassId(own);
  // Jobs 1 to 4 lead to 5, 7, 9 and 11: class 103 gives 103 + 3 + 3 = 109.
  const uint16_t promoted = beginner ? uint16_t(own + job + 3) : own;
  Collector collector(player, {.findClass = FindAnySkill, .tabOf = TabOfLastDigit, .hidesCommanderSkills = false});
  collector.AddClass(base, own, Tabs::All);
  // The promoted class is its own gate here, as a beginner's class is not the one whose trees are
  // shown. His common skills come from the base class alone.
  if (promoted != base) collector.AddClass(promoted, promoted, beginner ? Tabs::TreesOnly : Tabs::All);
  if (master != base && master != own && master != promoted) collector.AddClass(master, own, Tabs::MasterOnly);
  return collector.Take();
}

ListedSkill ClassSkillList::EntryAt(const std::vector<ListedSkill>& tab, int index) {
  return index < std::ssize(tab) ? tab[size_t(index)] : ListedSkill{};
}

// Pages count from 0: with ten to a page, 20 skills end on page 1 and 21 on page 2. An empty tab
// still has page 0. `pageSize` must not be 0.
int ClassSkillList::LastPage(const std::vector<ListedSkill>& tab, int pageSize) {
  return std::max((int(tab.size()) - 1) / pageSize, 0);
}

uint16_t ClassSkillList::BaseJobClass(uint16_t classId) {
  const ClassGate::JobFamily family = ClassGate::GetJobFamily(classId);
  if (classId % 100 < 5 || family == ClassGate::JobFamily::Unknown) return classId;
  return uint16_t(ClassGate::NationBase(classId) + int(family));
}

std::array<std::string_view, 4> ClassSkillList::TreeNames(uint16_t classId) {
  using enum ClassGate::JobFamily;
  const bool firstNation = classId < 200;
  if (classId % 100 == 0) return {"Tree 1", "Tree 2", "Tree 3", "Master"};
  switch (ClassGate::GetJobFamily(classId)) {
    case Warrior: return {"Attack", "Defense", firstNation ? "Berserking" : "Passion", "Master"};
    case Rogue: return {"Archery", "Assassin", "Explore", "Master"};
    case Mage: return {"Flame", "Glacier", "Lightning", "Master"};
    default: return {"Heal", firstNation ? "Ecstasy" : "Aura", firstNation ? "Talisman" : "Holy Spirit", "Master"};
  }
}
