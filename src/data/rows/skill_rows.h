// Rows of the tables about skills and souls.
#pragma once

class Columns;
struct TABLE_EFFECT;
struct TABLE_ITEM_EXTENSION;
struct TABLE_ITEM_ORG;
struct TABLE_SKILL_MAGIC_MAIN;

/// The skills that a pattern runs through. It belongs to the first.
struct TABLE_SKILL_PATTERN {
  int32_t iID = 0;
  std::array<uint32_t, 5> iSkillID{};
  std::array<const TABLE_SKILL_MAGIC_MAIN*, 5> pUIData{};
  int32_t iTriggerType = 0, iTriggerData = 0, iTriggerPercent = 0;
};

// ---- What a skill does, by its types. A skill has its own id in the tables of its types.

/// A blow with the weapon.
struct TABLE_SKILL_MAGIC_TYPE_1 {
  uint32_t nSkillID = 0;
  int32_t bValidAngle = 0;
  std::array<int32_t, 3> sActionID{};
  int32_t bNeedBuffType = 0;
  uint32_t NeedSkill = 0;
  const TABLE_SKILL_MAGIC_MAIN* m_pNeedSkill = nullptr;
};

/// A shot.
struct TABLE_SKILL_MAGIC_TYPE_2 {
  uint32_t nSkillID = 0;
  int32_t bSuccessType = 0, bAddDist = 0, bNumArrow = 0;
};

/// Damage or healing, at once or over time.
struct TABLE_SKILL_MAGIC_TYPE_3 {
  uint32_t nSkillID = 0;
  int32_t bRadius = 0, bDirectType = 0;
  int32_t sStartDamage = 0, sDurationDamage = 0, bDurationTime = 0;
  int32_t bAttribute = 0;
};

/// A change of the target's values for a while.
struct TABLE_SKILL_MAGIC_TYPE_4 {
  uint32_t nSkillID = 0;
  int32_t bBuffType = 0, bRadius = 0, iDuration = 0;
  int32_t bAttackSpeed = 0, bMoveSpeed = 0;
  int32_t sAC = 0, sACPct = 0, bAttack = 0, bMagicAttack = 0;
  int32_t sMaxHP = 0, sMaxHPPct = 0, sMaxMP = 0, sMaxMPPct = 0;
  int32_t bHitRate = 0, sAvoidRate = 0;
  std::array<int32_t, 5> iBonusStat{};
  std::array<int32_t, 6> iBonusResistance{};  // to fire, cold, lightning, magic, diseases, poison
  int32_t sExpPct = 0, sSpecialAmount = 0;
};

struct TABLE_SKILL_MAGIC_TYPE_5 {
  uint32_t nSkillID = 0;
  uint8_t bType = 0;
  uint16_t sNeedStone = 0;
};

enum class TRANSFORMATION_SKILL_USE : int32_t { Siege, Monster, Unknown2, Npc, Special, MovingTower = 6, MamaMagpie };

/// A transformation.
struct TABLE_SKILL_MAGIC_TYPE_6 {
  uint32_t nSkillID = 0;
  int32_t sSize = 0, sTransformID = 0, bSpeed = 0;
  uint8_t iKind = 0;
  int32_t sClass = 0;
  TRANSFORMATION_SKILL_USE bUserSkillUse{};
  int32_t bNeedItem = 0;
  uint32_t nWeapon1 = 0, nWeapon2 = 0;
  const TABLE_ITEM_ORG *pWeaponOrgData1 = nullptr, *pWeaponOrgData2 = nullptr;
  const TABLE_ITEM_EXTENSION *pWeaponExtension1 = nullptr, *pWeaponExtension2 = nullptr;
  int32_t bNation = 0;
};

struct TABLE_SKILL_MAGIC_TYPE_7 {
  uint32_t nSkillID = 0;
  uint8_t bTargetChange = 0, bRadius = 0;
};

/// A jump to another place.
struct TABLE_SKILL_MAGIC_TYPE_8 {
  uint32_t nSkillID = 0;
  uint8_t bWarpType = 0;
  int32_t iRadius = 0, iKickDistance = 0;
};

struct TABLE_SKILL_MAGIC_TYPE_9 {
  uint32_t nSkillID = 0;
  uint8_t bTargetChange = 0, bStateChange = 0;
  int32_t sDuration = 0;
};

struct TABLE_SKILL_MAGIC_MAIN {
  uint32_t nSkillID = 0;
  std::string strName, strDescription;
  int32_t iSelfAnimID1 = 0, iAction = 0;

  // Effects, and the parts of the body that they start from.
  int32_t iSelfFX1 = 0, iSelfPart1 = 0;
  int32_t iSelfFX2 = 0, iSelfPart2 = 0;
  int32_t iFlyingFX = 0;
  int32_t iTargetFX = 0, bTargetPart = 0;
  const TABLE_EFFECT *pSelf1FXData = nullptr, *pSelf2FXData = nullptr, *pFlyingFXData = nullptr,
                     *pTargetFXData = nullptr;

  int32_t bTarget = 0;
  int32_t sNeedLevel = 0, sNeedSkill = 0;
  int32_t sExhaustMSP = 0, sExhaustHP = 0;
  int16_t sExhaustSP = 0;
  uint32_t bNeedItem = 0;
  std::array<uint32_t, 2> nExhaustItem{}, nExhaustItemCount{};
  uint8_t bExhaustItemDisable = 0;
  float nCastTime = 0, nReCastTime = 0;  // seconds
  int32_t bPercentSuccess = 0;           // no column has it
  uint32_t bType1 = 0, bType2 = 0;       // 1 to 9
  uint32_t nTypeCancelDuration = 0;
  int32_t sValidDist = 0;
  int32_t sQuestID = 0;
  uint32_t dwPetEvent = 0;
  int32_t iStunLevel = 0;
  uint32_t iIconID = 0;
  uint8_t byRelativeUI = 0, byScaleRegionFX = 0;
  uint8_t bSoulCount = 0;

  // Its rows in the nine tables: that of its first type, that of its second, and all that have its id.
  const TABLE_SKILL_MAGIC_TYPE_1 *pType1Skill1 = nullptr, *pType2Skill1 = nullptr, *pMagicType1 = nullptr;
  const TABLE_SKILL_MAGIC_TYPE_2 *pType1Skill2 = nullptr, *pType2Skill2 = nullptr, *pMagicType2 = nullptr;
  const TABLE_SKILL_MAGIC_TYPE_3 *pType1Skill3 = nullptr, *pType2Skill3 = nullptr, *pMagicType3 = nullptr;
  const TABLE_SKILL_MAGIC_TYPE_4 *pType1Skill4 = nullptr, *pType2Skill4 = nullptr, *pMagicType4 = nullptr;
  const TABLE_SKILL_MAGIC_TYPE_5 *pType1Skill5 = nullptr, *pType2Skill5 = nullptr, *pMagicType5 = nullptr;
  const TABLE_SKILL_MAGIC_TYPE_6 *pType1Skill6 = nullptr, *pType2Skill6 = nullptr, *pMagicType6 = nullptr;
  const TABLE_SKILL_MAGIC_TYPE_7 *pType1Skill7 = nullptr, *pType2Skill7 = nullptr, *pMagicType7 = nullptr;
  const TABLE_SKILL_MAGIC_TYPE_8 *pType1Skill8 = nullptr, *pType2Skill8 = nullptr, *pMagicType8 = nullptr;
  const TABLE_SKILL_MAGIC_TYPE_9 *pType1Skill9 = nullptr, *pType2Skill9 = nullptr, *pMagicType9 = nullptr;
  std::vector<const TABLE_SKILL_PATTERN*> arPattern;

  bool isSavedMagicSkill() const {
    return nSkillID >= 500000 || (nSkillID < 300000 && nSkillID % 1000 >= 401 && nSkillID % 1000 <= 456);
  }
  bool isCasting() const { return iSelfAnimID1 >= 0 && nCastTime > 0; }
};

// ---- Souls.

enum class SOUL_GEM_TARGET_TYPE : int8_t { All, Attack, Debuff, Recovery, RecoverySelf, Assist };

/// By how many percent a soul gem changes the skill that it is put into.
struct TABLE_SKILL_SOUL {
  uint16_t sSoulIndex = 0;
  int16_t sSoulGroup = 0;
  SOUL_GEM_TARGET_TYPE bSoulType{};
  uint32_t iSoulIcon = 0;
  uint8_t bDamagePercent = 0, bCriticalDamagePercent = 0, bCriticalDamageRate = 0;
  uint8_t bMPConsumptionPercent = 0, bRangePercent = 0;
  uint8_t bCastingTimePercent = 0, bReCastTimePercent = 0, bReCastTimeResetPercent = 0;
  uint8_t bSuccessRatePercent = 0, bEffectiveTimePercent = 0;
};

struct TABLE_CHARACTER_SOUL {
  uint8_t bySoulIndex = 0;
  std::string strSoulName, strSoulDescription;
  int32_t iValue = 0, iMaxPoint = 0;
};

void Read(Columns& c, TABLE_SKILL_PATTERN& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_1& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_2& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_3& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_4& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_5& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_6& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_7& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_8& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_9& r);
void Read(Columns& c, TABLE_SKILL_MAGIC_MAIN& r);
void Read(Columns& c, TABLE_SKILL_SOUL& r);
void Read(Columns& c, TABLE_CHARACTER_SOUL& r);
