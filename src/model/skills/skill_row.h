// One skill: what all the tables say about it, put together by QelSkillDatabase. Texts belong to the tables, which are
// never freed.
#pragma once

struct TABLE_SKILL_MAGIC_MAIN;

inline constexpr uint32_t kFirstItemSkillId = 450000;  // from here on they are the skills of items

struct QelSkillRow {
  uint32_t dwID = 0;  // of a class's skill: the class, then three digits
  std::string_view szName, szDesc;
  uint32_t dwIconID = 0;  // 0: as the skill's
  int32_t iTarget = 0;    // QelMoral
  int32_t iNeedLevel = 0;
  int32_t iNeedSkill = 0;  // the class whose tree it is in, then a digit for the tab. Below 10: in no tree
  uint32_t dw1stTableType = 0, dw2ndTableType = 0;  // what it does, 1 to 9
  int32_t iQuestID = 0;

  // What it takes.
  int32_t iExhaustMSP = 0, iExhaustHP = 0, iExhaustSP = 0;
  uint32_t dwNeedItem = 0;  // must be carried
  uint32_t dwExhaustItem = 0, dwExhaustItem2 = 0;
  int32_t iExhaustItemCount1 = 0, iExhaustItemCount2 = 0;
  int32_t iCastTime = 0, iReCastTime = 0;  // tenths of a second
  int32_t iPercentSuccess = 0;
  int32_t iTypeCancelDuration = 0;
  int32_t iSoulGemCount = 0;  // sockets
  int32_t iValidDist = 0;     // metres

  // What is seen. Joints of the body, or 254 and 255 for the ground; iSelfPart1 may hold two, the second times 1000.
  int32_t iSelfAnimID1 = 0, iSelfAnimID2 = 0;  // below 0: the body doesn't move
  int32_t iSelfFX1 = 0, iSelfPart1 = 0;        // while casting
  int32_t iSelfFX2 = 0, iSelfPart2 = 0;        // when done
  int32_t iFlyingFX = 0;
  int32_t iTargetFX = 0, iTargetPart = 0;

  // For how many seconds and metres: that of its first type, else of its second, else of any.
  int32_t iDuration = 0, iRadius = 0;

  // 1: a blow.
  int32_t iAct1 = 0, iAct2 = 0, iAct3 = 0, iNumCombo = 0;
  int32_t iAct4 = 0;  // the buff that it needs
  int32_t iValidAngle = 0;
  // 2: a shot.
  int32_t iSuccessType = 0, iAddDist = 0, iNumArrow = 0;
  // 3: damage or healing.
  int32_t iDDType = 0;  // 1: of hit points, 2: of mana
  int32_t iStartDamage = 0, iDuraDamage = 0, iAttribute = 0;
  int32_t iType3Duration = 0, iType3Radius = 0;
  // 4: a change of values.
  int32_t iBuffType = 0, iType4Duration = 0, iType4Radius = 0;
  int32_t iMoveSpeed = 0, iAttackSpeed = 0;  // percent
  int32_t iMaxHP = 0, iMaxMP = 0, iMaxHPPct = 0, iMaxMPPct = 0;
  int32_t iAC = 0, iACPct = 0, iAttack = 0, iMagicAttack = 0, iHitRate = 0, iAvoidRate = 0;
  int32_t iBonusStr = 0, iBonusSta = 0, iBonusDex = 0, iBonusInt = 0, iBonusCha = 0;
  int32_t iResistFire = 0, iResistCold = 0, iResistLightning = 0, iResistMagic = 0, iResistPoison = 0, iResistCurse = 0;
  int32_t iExpPct = 0, iSpecialAmount = 0;
  // 5
  int32_t iType5 = 0, iNeedStone = 0;
  // 6: a transformation.
  int32_t iTransformID = 0;  // the NPC whose body it gives
  int32_t iTransformSize = 100, iTransformSpeed = 0;
  int32_t iUserSkillUse = 0;  // 0: no other skills meanwhile
  int32_t iTransformNeedItem = 0;
  // 7
  int32_t iType7Radius = 0, iType7TargetChange = 0;
  // 8: a jump.
  int32_t iType8Radius = 0, iWarpType = 0, iKickDistance = 0;
  // 9: a state.
  int32_t iType9Duration = 0, iType9TargetChange = 0, iStateChange = 0;

  const TABLE_SKILL_MAGIC_MAIN* Table = nullptr;

  int TreeTab() const;  // 0 to 4; -1 when no tree shows it
  uint32_t IconId() const { return dwIconID ? dwIconID : dwID; }
  int32_t Reach() const { return iValidDist + std::max(iAddDist, 0); }
  float CastSeconds() const {
    return static_cast<float>(std::max(iCastTime, 0)) / 10;
  }  // without soul gems, see QelSkillTiming
  float RecastSeconds() const { return iReCastTime > 0 ? static_cast<float>(iReCastTime) / 10 : 0.5f; }
  bool IsTableType(uint32_t type) const { return type == dw1stTableType || type == dw2ndTableType; }
  bool IsPrimaryTable(uint32_t type) const { return type == dw1stTableType; }

  bool IsSelfBuffSkill() const;
  bool IsMoveSpeedBuff() const;
  bool IsDurationHeal() const;
  bool IsStateBuff() const;
  bool IsHpVitalSkill() const;
  bool IsMpVitalSkill() const;  // restores hit points, mana
  bool ShouldSkipBodyAnim() const;
  int32_t DurationOf(uint32_t table) const;  // that type's own; 0 for a type without one
  int32_t RadiusOf(uint32_t table) const;
  static bool HasReadableSkillName(std::string_view name);
  bool IsDisplayableName() const;

  std::string BuildInfoText() const;                                // what the player reads about it, in lines
  static std::string ItemCostText(uint32_t itemId, int32_t count);  // "Arrow x3"
};
