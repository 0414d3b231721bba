/*
 * Joins each skill's main row with its rows from the nine type tables into one QelSkillRow and
 * finds these by id, place, class or item. TickLoad first lists the table rows by id, then turns
 * them into skills a share at a time; the lookups call EnsureLoaded, which runs it to the end. The
 * loaded skills stand in order of id, and the binary searches rest on that. Lookups go through
 * that list and not through the store of rows behind it, so Invalidate can hide all skills without
 * taking a row from its holder.
 */
#include "model/skills/skill_database.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/character_rows.h"
#include "data/rows/skill_rows.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace {

constexpr size_t kRowsPerStep = 3000;

OrderedTable<uint32_t, QelSkillRow> rows;                          // never emptied: somebody may hold one
std::vector<const TABLE_SKILL_MAGIC_MAIN*> tableRows;              // what to load, by id
std::vector<const QelSkillRow*> skills;                            // what is loaded of it
std::unordered_multimap<uint32_t, const QelSkillRow*> itemSkills;  // by the item that they use up
bool loaded = false;

// ---- What the tables of its types say about a skill.

void Add(QelSkillRow& s, const TABLE_SKILL_MAGIC_TYPE_1& t) {
  // Assigning the tuple compiles only while the table has exactly three actions.
  std::tie(s.iAct1, s.iAct2, s.iAct3) = std::tuple_cat(t.sActionID);
  // 1 when there is a first action, else 0. OverlaySkillActs can put a longer combo here.
  s.iNumCombo = s.iAct1 != 0;
  s.iAct4 = t.bNeedBuffType;
  s.iValidAngle = t.bValidAngle;
}

void Add(QelSkillRow& s, const TABLE_SKILL_MAGIC_TYPE_2& t) {
  s.iSuccessType = t.bSuccessType;
  s.iAddDist = t.bAddDist;
  s.iNumArrow = t.bNumArrow;
}

void Add(QelSkillRow& s, const TABLE_SKILL_MAGIC_TYPE_3& t) {
  s.iDDType = t.bDirectType;
  s.iStartDamage = t.sStartDamage;
  s.iDuraDamage = t.sDurationDamage;
  s.iAttribute = t.bAttribute;
  s.iType3Duration = t.bDurationTime;
  s.iType3Radius = t.bRadius;
}

void Add(QelSkillRow& s, const TABLE_SKILL_MAGIC_TYPE_4& t) {
  s.iBuffType = t.bBuffType;
  s.iType4Duration = t.iDuration;
  s.iType4Radius = t.bRadius;
  s.iMoveSpeed = t.bMoveSpeed;
  s.iAttackSpeed = t.bAttackSpeed;
  s.iMaxHP = t.sMaxHP;
  s.iMaxMP = t.sMaxMP;
  s.iMaxHPPct = t.sMaxHPPct;
  s.iMaxMPPct = t.sMaxMPPct;
  s.iAC = t.sAC;
  s.iACPct = t.sACPct;
  s.iAttack = t.bAttack;
  s.iMagicAttack = t.bMagicAttack;
  s.iHitRate = t.bHitRate;
  s.iAvoidRate = t.sAvoidRate;
  s.iExpPct = t.sExpPct;
  s.iSpecialAmount = t.sSpecialAmount;
  std::tie(s.iBonusStr, s.iBonusSta, s.iBonusDex, s.iBonusInt, s.iBonusCha) = std::tuple_cat(t.iBonusStat);
  // The fifth value is curse and the sixth poison, while QelSkillRow declares poison first. Keep
  // this order when editing.
  std::tie(s.iResistFire, s.iResistCold, s.iResistLightning, s.iResistMagic, s.iResistCurse, s.iResistPoison) =
      std::tuple_cat(t.iBonusResistance);
}

void Add(QelSkillRow& s, const TABLE_SKILL_MAGIC_TYPE_5& t) {
  s.iType5 = t.bType;
  s.iNeedStone = t.sNeedStone;
}

void Add(QelSkillRow& s, const TABLE_SKILL_MAGIC_TYPE_6& t) {
  s.iTransformID = t.sTransformID;
  s.iTransformSize = t.sSize;
  s.iTransformSpeed = t.bSpeed;
  s.iUserSkillUse = static_cast<int32_t>(t.bUserSkillUse);
  s.iTransformNeedItem = t.bNeedItem;
}

void Add(QelSkillRow& s, const TABLE_SKILL_MAGIC_TYPE_7& t) {
  s.iType7Radius = t.bRadius;
  s.iType7TargetChange = t.bTargetChange;
}

void Add(QelSkillRow& s, const TABLE_SKILL_MAGIC_TYPE_8& t) {
  s.iType8Radius = t.iRadius;
  s.iWarpType = t.bWarpType;
  s.iKickDistance = t.iKickDistance;
}

void Add(QelSkillRow& s, const TABLE_SKILL_MAGIC_TYPE_9& t) {
  s.iType9Duration = t.sDuration;
  s.iType9TargetChange = t.bTargetChange;
  s.iStateChange = t.bStateChange;
}

// ---- The whole skill.

int32_t Tenths(float seconds) { return ToInt(RoundEven(seconds * 10)); }

QelSkillRow MainPart(const TABLE_SKILL_MAGIC_MAIN& main) {
  // The names must follow the order in which QelSkillRow declares them, or this doesn't compile.
  // Fields left out keep their defaults, such as 100 for iTransformSize, until an Add sets them.
  return {
      .dwID = main.nSkillID,
      .szName = main.strName,
      .szDesc = main.strDescription,
      .dwIconID = main.iIconID,
      .iTarget = main.bTarget,
      .iNeedLevel = main.sNeedLevel,
      .iNeedSkill = main.sNeedSkill,
      .dw1stTableType = main.bType1,
      .dw2ndTableType = main.bType2,
      .iQuestID = main.sQuestID,
      .iExhaustMSP = main.sExhaustMSP,
      .iExhaustHP = main.sExhaustHP,
      .iExhaustSP = main.sExhaustSP,
      .dwNeedItem = main.bNeedItem,
      .dwExhaustItem = main.nExhaustItem[0],
      .dwExhaustItem2 = main.nExhaustItem[1],
      .iExhaustItemCount1 = static_cast<int32_t>(main.nExhaustItemCount[0]),
      .iExhaustItemCount2 = static_cast<int32_t>(main.nExhaustItemCount[1]),
      .iCastTime = Tenths(main.nCastTime),
      .iReCastTime = Tenths(main.nReCastTime),
      .iPercentSuccess = main.bPercentSuccess,
      .iTypeCancelDuration = static_cast<int32_t>(main.nTypeCancelDuration),
      .iSoulGemCount = main.bSoulCount,
      .iValidDist = main.sValidDist,
      .iSelfAnimID1 = main.iSelfAnimID1,
      .iSelfAnimID2 = main.iAction,
      .iSelfFX1 = main.iSelfFX1,
      .iSelfPart1 = main.iSelfPart1,
      .iSelfFX2 = main.iSelfFX2,
      .iSelfPart2 = main.iSelfPart2,
      .iFlyingFX = main.iFlyingFX,
      .iTargetFX = main.iTargetFX,
      .iTargetPart = main.bTargetPart,
      .Table = &main,
  };
}

// What several types have: the first type's own counts, else the second's, else the first there is.
int32_t Shared(const QelSkillRow& skill, std::initializer_list<std::pair<uint32_t, int32_t>> ofTypes) {
  // The skill's own types decide the order here, not the list. With first type 4, second type 3
  // and durations of 60 for type 4 and 10 for type 3, the result is 60; were type 4's 0, it would
  // be 10.
  for (uint32_t wanted : {skill.dw1stTableType, skill.dw2ndTableType})
    for (auto [type, value] : ofTypes)
      if (type == wanted && value > 0) return value;
  // Reached when neither of its own types has a value above 0. Now the order of the list decides,
  // and a negative value counts as well.
  for (auto [type, value] : ofTypes)
    if (value) return value;
  return 0;
}

QelSkillRow SkillFrom(const TABLE_SKILL_MAGIC_MAIN& main) {
  QelSkillRow skill = MainPart(main);
  auto add = [&](const auto*... types) { ((types ? Add(skill, *types) : void()), ...); };
  // The pointer's type picks the Add, and a null pointer, for a type that the skill lacks, is
  // passed over. Each Add writes fields of its own, so their order doesn't matter.
  add(main.pMagicType1, main.pMagicType2, main.pMagicType3, main.pMagicType4, main.pMagicType5, main.pMagicType6,
      main.pMagicType7, main.pMagicType8, main.pMagicType9);
  // Shared reads what the Adds have just filled in, so both calls must come after them.
  skill.iDuration = Shared(skill, {{3, skill.iType3Duration}, {4, skill.iType4Duration}, {9, skill.iType9Duration}});
  skill.iRadius = Shared(
      skill, {{3, skill.iType3Radius}, {4, skill.iType4Radius}, {7, skill.iType7Radius}, {8, skill.iType8Radius}});
  return skill;
}

void FindTableRows(const CGameDatabase& db) {
  for (const TABLE_SKILL_MAGIC_MAIN& row : db.m_SkillMagicMainArray)
    if (row.nSkillID) tableRows.push_back(&row);
  // TickLoad appends the skills in this order, and lower_bound in IdToIndex and IndexOfPrefix
  // finds nothing reliably without it.
  std::ranges::sort(tableRows, {}, &TABLE_SKILL_MAGIC_MAIN::nSkillID);
}

void LogLoaded(const CGameDatabase& db) {
  if (skills.empty()) return LogError("[SkillDB] CGameDatabase SKILL_MAGIC_MAIN boş");
  LogInfo(
      "[SkillDB] Loaded {} skills from CGameDatabase (type1={} type2={} type3={} type4={} type5={} type6={} type7={} "
      "type8={} type9={})",
      skills.size(), db.m_SkillType1Array.size(), db.m_SkillType2Array.size(), db.m_SkillType3Array.size(),
      db.m_SkillType4Array.size(), db.m_SkillType5Array.size(), db.m_SkillType6Array.size(),
      db.m_SkillType7Array.size(), db.m_SkillType8Array.size(), db.m_SkillType9Array.size());
  // Without settings the gems count as enabled, as they do in QelSkillSoul.
  LogInfo("[SkillDB] Soul gems={} enabled={}", db.m_SkillSoulArray.size(),
          !db.m_pGameSettings || db.m_pGameSettings->m_bSkillSoulStatus);
}

}  // namespace

bool QelSkillDatabase::TickLoad() {
  if (loaded) return true;
  const CGameDatabase* db = QelGameDatabaseLoader::Db();
  // Without a database there is nothing to wait for: true ends the loop in EnsureLoaded, which
  // would otherwise never stop. `loaded` stays false, so a later call tries again.
  if (!db) return true;
  if (tableRows.empty()) FindTableRows(*db);
  // The number of finished skills is also the index of the next table row, so a call goes on where
  // the last one stopped. 7000 rows take three calls: 3000, 3000 and 1000.
  for (size_t i = 0; i < kRowsPerStep && skills.size() < tableRows.size(); ++i) {
    const TABLE_SKILL_MAGIC_MAIN& row = *tableRows[skills.size()];
    const QelSkillRow& skill = rows.Put(row.nSkillID, SkillFrom(row));
    skills.push_back(&skill);
    // Skills of classes stay out, so an item that they use up doesn't lead to them. Just the first
    // of the two items is indexed.
    if (skill.dwID >= UsableItemSkillIdMin && skill.dwExhaustItem) itemSkills.emplace(skill.dwExhaustItem, &skill);
  }
  // Also true for an empty table, 0 of 0. LogLoaded then reports an error, and no further attempt
  // is made until Invalidate.
  loaded = skills.size() == tableRows.size();
  if (loaded) LogLoaded(*db);
  return loaded;
}

void QelSkillDatabase::EnsureLoaded() {
  while (!TickLoad()) {
  }
}

void QelSkillDatabase::Invalidate() {
  // The rows themselves stay, since others may hold pointers to them. With this list empty, the
  // next TickLoad gathers the table rows anew.
  tableRows.clear();
  skills.clear();
  itemSkills.clear();
  loaded = false;
}

// An unknown id becomes index -1, which GetIndexed answers with null.
const QelSkillRow* QelSkillDatabase::Find(uint32_t skillId) { return GetIndexed(IdToIndex(skillId)); }

// Find comes first because it loads the skills, and because `rows` can still hold a skill from
// before Invalidate that is no longer listed.
QelSkillRow* QelSkillDatabase::Edit(uint32_t skillId) { return Find(skillId) ? rows.Find(skillId) : nullptr; }

const QelSkillRow* QelSkillDatabase::FindByExhaustItem(uint32_t itemId, bool preferHp) {
  EnsureLoaded();
  // The smaller pair wins. false sorts before true, so a skill of the wanted kind comes first, and
  // among equals the lowest id. If none is of that kind, the lowest id of the others is still
  // returned.
  auto rank = [&](const QelSkillRow* skill) {
    return std::pair(!(preferHp ? skill->IsHpVitalSkill() : skill->IsMpVitalSkill()), skill->dwID);
  };
  const QelSkillRow* best = nullptr;
  // For 370004015 the second round looks up 370004000. Skills of both compete by rank, so the base
  // item's can win over the variant's own.
  for (uint32_t item : {itemId, itemId / 1000 * 1000})  // a base item stands for all its variants
    for (auto [at, end] = itemSkills.equal_range(item); at != end; ++at)
      if (!best || rank(at->second) < rank(best)) best = at->second;
  return best;
}

// Unlike the lookups this doesn't load, so before the load is done the span is empty or partial.
// Further loading or Invalidate can leave it dangling.
std::span<const QelSkillRow* const> QelSkillDatabase::Ordered() { return skills; }

const QelSkillRow* QelSkillDatabase::GetIndexed(int index) {
  EnsureLoaded();
  return index >= 0 && index < std::ssize(skills) ? skills[index] : nullptr;
}

int QelSkillDatabase::IdToIndex(uint32_t skillId) {
  EnsureLoaded();
  // lower_bound stops at the first id that isn't smaller, so the id must still be compared: with
  // 101001 and 101003 loaded, a search for 101002 lands on 101003 and gives -1.
  const auto found = std::ranges::lower_bound(skills, skillId, {}, &QelSkillRow::dwID);
  return found != skills.end() && (*found)->dwID == skillId ? static_cast<int>(found - skills.begin()) : -1;
}

int QelSkillDatabase::IndexOfPrefix(uint32_t prefix) {
  EnsureLoaded();
  // Dividing by 1000 keeps the order of the ids, so the list is sorted by prefix too: 105003 and
  // 105010 both give 105.
  const auto found =
      std::ranges::lower_bound(skills, prefix, {}, [](const QelSkillRow* skill) { return skill->dwID / 1000; });
  return found != skills.end() && (*found)->dwID / 1000 == prefix ? static_cast<int>(found - skills.begin()) : -1;
}
