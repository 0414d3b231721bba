// Which skills a class may have. A class id is its nation's hundred (100, or 200 for all others) and a number from 1
// to 24.
#pragma once

struct QelPlayerState;
struct QelSkillRow;

class QelSkillClassGate {
 public:
  enum class Stage : uint8_t { Beginner, Novice, Master };
  enum class JobFamily : uint8_t { Unknown, Warrior, Rogue, Mage, Priest };

  static JobFamily GetJobFamily(uint16_t classId);
  static Stage GetStage(uint16_t classId);
  static uint16_t NationBase(uint16_t classId) { return classId < 200 ? 100 : 200; }
  static uint16_t NoviceClassId(uint16_t classId);
  static uint16_t MasterClassId(uint16_t classId);  // of its family
  static bool IsMasterJob(int job) {
    return job > 0 && job < 100 && GetStage(static_cast<uint16_t>(job)) == Stage::Master;
  }
  static bool ShowMasterTab(const QelPlayerState& player);

  // The trees of skills.
  static std::vector<uint16_t> TreePrefixes(uint16_t classId, bool includeMaster);  // the classes whose skills it lists
  static bool OnlyMasterTabForPrefix(uint16_t playerClass, uint16_t prefix);
  static bool Passes(const QelSkillRow& skill, uint16_t classId);
  static int NeedClassKey(const QelSkillRow& skill);  // the class whose tree it is in, or 0
  static bool IsRogueSkill(const QelSkillRow& skill);
  static uint32_t ResolveArcheryBasicId(uint16_t classId);

  /// The skill as the class has it: itself, or that with the same last digits. None when it has neither.
  static const QelSkillRow* ResolveForClass(const QelSkillRow& skill, uint16_t classId);
  static const QelSkillRow* ResolveForLocalPlayer(const QelSkillRow& skill);
  static uint32_t RemapIdForLocalPlayer(uint32_t skillId);  // 0 for none

  // Some skills are for whoever commands in a war.
  static bool IsCommanderSkill(const QelSkillRow& skill);
  static bool IsWarCommander(const QelPlayerState& player);

  // An event lends players another class for a while.
  static uint16_t EventClassId(uint16_t fallback);
  static bool SharesJob(uint32_t skillId, uint16_t classId);
  static bool ShownDuringMadClass(const QelSkillRow& skill, bool usable);
  static bool AllowedOnBar(uint32_t skillId);
};
