/*
 * Decides which skills a class may learn, see or put on the bar, mostly by arithmetic on ids. The
 * last two digits of a class id pick a row of kClasses, which gives family, stage and the related
 * novice and master numbers; a skill's id carries its class in the thousands. Passes judges a
 * skill by stage, and the Resolve methods use it to swap a skill for the class's own counterpart.
 * While the event lends a class, the last methods judge by that class instead of the player's.
 */
#include "model/skills/skill_class_gate.h"

#include "model/skills/skill_database.h"
#include "model/units/player_state.h"
#include "net/records/ingress_state.h"

using Gate = QelSkillClassGate;

namespace {

struct ClassRow {
  Gate::JobFamily family;
  Gate::Stage stage;
  uint8_t novice, master;  // the numbers of the same family
};

// By the number of the class. Each family began with four classes and later got three more.
constexpr auto kClasses = [] {
  using enum Gate::Stage;
  std::array<ClassRow, 25> classes{};
  for (uint8_t i = 0; i < 4; ++i) {
    const auto family = static_cast<Gate::JobFamily>(i + 1);
    // The first family gets 1, 5, 6 and later 13, 14, 15; the second 2, 7, 8 and later 16, 17, 18.
    // The later classes share the old novice number but have a master of their own: 13 leads to
    // novice 5 and master 15.
    const uint8_t novice = 5 + i * 2, master = novice + 1, later = 13 + i * 3;
    classes[i + 1] = {family, Beginner, novice, master};
    classes[novice] = {family, Novice, novice, master};
    classes[master] = {family, Master, novice, master};
    classes[later] = classes[later + 1] = {family, Novice, novice, static_cast<uint8_t>(later + 2)};
    classes[later + 2] = {family, Master, novice, static_cast<uint8_t>(later + 2)};
  }
  return classes;
}();

ClassRow RowOf(int classId) {
  // The number must not be negative, as only the upper end is checked. From 25 on there is no
  // novice, so NoviceClassId gives such an id back unchanged.
  const int number = classId % 100;
  return number < std::ssize(kClasses) ? kClasses[number] : ClassRow{.master = 24};
}

// The class lent by the event, or 0.
uint16_t LentClass() {
  const QelIngressState& state = QelIngressState::Current();
  return state.MadClassGearLocked ? state.MadClassSelectedClass : 0;
}

}  // namespace

Gate::JobFamily Gate::GetJobFamily(uint16_t classId) { return RowOf(classId).family; }
Gate::Stage Gate::GetStage(uint16_t classId) { return RowOf(classId).stage; }

uint16_t Gate::NoviceClassId(uint16_t classId) {
  const uint8_t novice = RowOf(classId).novice;
  return novice ? NationBase(classId) + novice : classId;
}

uint16_t Gate::MasterClassId(uint16_t classId) {
  const uint8_t master = RowOf(classId).master;
  return master ? NationBase(classId) + master : classId;
}

bool Gate::ShowMasterTab(const QelPlayerState& player) {
  const int number = player.ClassId % 100;
  return IsMasterJob(number) || number >= 13 || player.Level >= 60 || player.Skills[8] != 0;
}

std::vector<uint16_t> Gate::TreePrefixes(uint16_t classId, bool includeMaster) {
  std::vector<uint16_t> prefixes;
  auto add = [&](uint16_t prefix) {
    if (prefix && std::ranges::find(prefixes, prefix) == prefixes.end()) prefixes.push_back(prefix);
  };
  // For number 14 with the master this gives 14, 5, 15; for number 6 just 6 and 5, since repeats
  // are dropped.
  add(classId);
  if (classId % 100 > 4) add(NoviceClassId(classId));
  if (includeMaster) add(MasterClassId(classId));
  return prefixes;
}

bool Gate::OnlyMasterTabForPrefix(uint16_t playerClass, uint16_t prefix) {
  // True for the player's master tree as long as he isn't of that class himself.
  return prefix == MasterClassId(playerClass) && prefix % 100 != playerClass % 100;
}

// Looks at the stage alone: a tree's family was chosen by the class of the skill's id.
bool Gate::Passes(const QelSkillRow& skill, uint16_t classId) {
  if (skill.iNeedSkill < 10) return true;
  const Stage stage = GetStage(classId);
  // The last digit is the tab and the two before it the class number: 1055 means tree 5, tab 5.
  const int tree = skill.iNeedSkill / 10 % 100;
  if (tree < 5) return stage == Stage::Beginner;
  // Trees 13, 16, 19 and 22, the first of each family's later classes, are open to every stage.
  const bool openToAll = tree > 24 || (tree >= 13 && tree % 3 == 1);
  if (openToAll || GetStage(static_cast<uint16_t>(tree)) == stage) return true;
  // Novices of the higher levels already learn from the last tab of the masters.
  const QelPlayerState& player = QelPlayerState::Current();
  // ShowMasterTab looks at the local player, so the exception holds only when his own class is
  // asked about.
  return IsMasterJob(tree) && stage == Stage::Novice && skill.iNeedSkill % 10 == 8 && classId == player.ClassId &&
         ShowMasterTab(player);
}

// Drops the tab digit, so 1055 gives 105. Negative values become 0, which keeps RowOf's index in
// range.
int Gate::NeedClassKey(const QelSkillRow& skill) { return std::max(skill.iNeedSkill, 0) / 10; }

bool Gate::IsRogueSkill(const QelSkillRow& skill) { return RowOf(NeedClassKey(skill)).family == JobFamily::Rogue; }

uint32_t Gate::ResolveArcheryBasicId(uint16_t classId) {
  const int number = classId % 100;
  // Numbers 16 and 17 use the skill of 7, and 18 that of 8; other classes fall back to 2. On a
  // nation base of 100, number 17 gives 107003.
  const int archer = number == 7 || number == 16 || number == 17 ? 7 : number == 8 || number == 18 ? 8 : 2;
  return (NationBase(classId) + archer) * 1000 + 3;
}

const QelSkillRow* Gate::ResolveForClass(const QelSkillRow& skill, uint16_t classId) {
  if (!classId || !skill.dwID || Passes(skill, classId)) return &skill;
  // The counterpart has the same last three digits: 105520 becomes 106520 for class 106. Null
  // means that the class has none it may use. The result can also point to the argument, which
  // must then outlive it.
  const QelSkillRow* own = QelSkillDatabase::Find(skill.dwID % 1000 + classId * 1000);
  return own && own->dwID != skill.dwID && Passes(*own, classId) ? own : nullptr;
}

const QelSkillRow* Gate::ResolveForLocalPlayer(const QelSkillRow& skill) {
  return ResolveForClass(skill, QelPlayerState::Current().ClassId);
}

uint32_t Gate::RemapIdForLocalPlayer(uint32_t skillId) {
  const QelSkillRow* skill = QelSkillDatabase::Find(skillId);
  const QelSkillRow* own = skill ? ResolveForLocalPlayer(*skill) : nullptr;
  return own ? own->dwID : 0;
}

bool Gate::IsCommanderSkill(const QelSkillRow& skill) { return skill.iNeedSkill > 0 && skill.iNeedSkill % 10 == 9; }

bool Gate::IsWarCommander(const QelPlayerState& player) {
  // Must stay sorted for the binary search.
  static constexpr uint8_t kZones[] = {30, 36, 61, 62, 63, 71, 72, 73, 84, 87};
  return player.TovriksId > 0 && player.Fame == 1 && std::ranges::binary_search(kZones, player.Zone);
}

uint16_t Gate::EventClassId(uint16_t fallback) { return LentClass() ? LentClass() : fallback; }

bool Gate::SharesJob(uint32_t skillId, uint16_t classId) {
  if (skillId >= QelSkillDatabase::UsableItemSkillIdMin) return false;
  const JobFamily family = GetJobFamily(static_cast<uint16_t>(skillId / 1000));
  // Without the check for Unknown, two ids of no known family would count as the same job.
  return family != JobFamily::Unknown && family == GetJobFamily(classId);
}

bool Gate::ShownDuringMadClass(const QelSkillRow& skill, bool usable) {
  return !LentClass() || (usable && SharesJob(skill.dwID, LentClass()));
}

bool Gate::AllowedOnBar(uint32_t skillId) {
  const uint16_t lent = LentClass();
  if (!lent || skillId >= QelSkillDatabase::UsableItemSkillIdMin) return true;
  const int job = static_cast<int>(skillId / 1000 % 100), own = lent % 100, master = MasterClassId(lent) % 100;
  // A family's value is also the number of its beginner class, so those skills stay allowed.
  if (job == own || job == master || job == static_cast<int>(GetJobFamily(lent))) return true;
  // A later class may use its whole group of three: lent 14 has master 15 and allows 13 to 15. An
  // old master also gets the novice just below, so 6 allows 5.
  if (own > 12) return job >= master - 2 && job <= master;
  return own == master && own >= 6 && job == own - 1;
}
