/*
 * Fills the rows about skills and souls from named columns, one Read overload for each struct. A
 * skill is spread over several rows: the main row holds its name, costs, times and two type
 * numbers, and the rows of types 1 to 9 hold the details under the same SkillID. Only ids and
 * values are stored here; the pointers that join these rows, and those to effects and weapons, are
 * left as they were. Values go in as read, except the two times of the main row, which are
 * converted to seconds.
 */
#include "data/rows/skill_rows.h"

#include "data/columns.h"

void Read(Columns& c, TABLE_SKILL_PATTERN& r) {
  c.I("ID", r.iID);
  // Five ids in the order of the pattern. pUIData has a place for each at the same index, but is
  // not filled here.
  c.Series("SkillID", r.iSkillID);
  c.I("TriggerType", r.iTriggerType);
  c.I("TriggerData", r.iTriggerData);
  c.I("TriggerPercent", r.iTriggerPercent);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_1& r) {
  c.U("SkillID", r.nSkillID);
  c.U("ValidAngle", r.bValidAngle);
  c.U({"ActionID1", "ActionID2", "ActionID3"}, r.sActionID);
  // Despite its name this column is no fourth action: sActionID has room for three, and the value
  // goes to bNeedBuffType.
  c.I("ActionID4", r.bNeedBuffType);
  c.U("NeedSkill", r.NeedSkill);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_2& r) {
  c.U("SkillID", r.nSkillID);
  c.U("SuccessType", r.bSuccessType);
  c.U("AddDist", r.bAddDist);
  c.U("NumArrow", r.bNumArrow);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_3& r) {
  c.U("SkillID", r.nSkillID);
  c.U("Radius", r.bRadius);
  c.U("DirectType", r.bDirectType);
  c.U("StartDamage", r.sStartDamage);
  c.U("DurationDamage", r.sDurationDamage);
  c.U("DurationTime", r.bDurationTime);
  c.U("Attribute", r.bAttribute);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_4& r) {
  c.U("SkillID", r.nSkillID);
  c.U("BuffType", r.bBuffType);
  c.U("Radius", r.bRadius);
  c.U("Duration", r.iDuration);
  c.U("AttackSpeed", r.bAttackSpeed);
  c.U("MoveSpeed", r.bMoveSpeed);
  c.U("AC", r.sAC);
  c.U("ACPct", r.sACPct);
  c.U("Attack", r.bAttack);
  c.U("MagicAttack", r.bMagicAttack);
  c.U("MaxHP", r.sMaxHP);
  c.U("MaxHPPct", r.sMaxHPPct);
  c.U("MaxMP", r.sMaxMP);
  c.U("MaxMPPct", r.sMaxMPPct);
  c.U("HitRate", r.bHitRate);
  c.U("AvoidRate", r.sAvoidRate);
  // The names must stay in this order, as the array keeps only positions: DexB is iBonusStat[2],
  // and ColdR on the next line is iBonusResistance[1].
  c.U({"StrB", "StaB", "DexB", "IntB", "ChaB"}, r.iBonusStat);
  c.U({"FireR", "ColdR", "LightningR", "MagicR", "DiseaseR", "PoisonR"}, r.iBonusResistance);
  c.U("ExpPct", r.sExpPct);
  c.U("SpecialAmount", r.sSpecialAmount);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_5& r) {
  c.U("SkillID", r.nSkillID);
  c.U("Type", r.bType);
  c.U("NeedStone", r.sNeedStone);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_6& r) {
  c.U("SkillID", r.nSkillID);
  c.U("Size", r.sSize);
  c.U("TransformID", r.sTransformID);
  c.U("Speed", r.bSpeed);
  c.U("Unknown", r.iKind);
  c.U("Class", r.sClass);
  // The number becomes a TRANSFORMATION_SKILL_USE, whose values skip 5: Special is 4 and
  // MovingTower is 6.
  c.U("UserSkillUse", r.bUserSkillUse);
  c.U("NeedItem", r.bNeedItem);
  c.U("Weapon1", r.nWeapon1);
  c.U("Weapon2", r.nWeapon2);
  c.U("Nation", r.bNation);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_7& r) {
  c.U("SkillID", r.nSkillID);
  c.U("TargetChange", r.bTargetChange);
  c.U("Radius", r.bRadius);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_8& r) {
  c.U("SkillID", r.nSkillID);
  c.U("WarpType", r.bWarpType);
  c.I("Radius", r.iRadius);
  c.I("KickDistance", r.iKickDistance);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_TYPE_9& r) {
  c.U("SkillID", r.nSkillID);
  c.U("TargetChange", r.bTargetChange);
  c.U("StateChange", r.bStateChange);
  c.I("Duration", r.sDuration);
}

void Read(Columns& c, TABLE_SKILL_MAGIC_MAIN& r) {
  // The columns give both times as whole tenths of a second, so they are read into integers first
  // and turned into the float fields below.
  uint32_t castTime = 0, recastTime = 0;
  // isSavedMagicSkill() works from this number alone: 108420 counts, being below 300000 with 420
  // as its last three digits, within 401 to 456; 350420 does not, and from 500000 on every id
  // does.
  c.U("SkillID", r.nSkillID);
  c.S("strName", r.strName);
  c.S("strDescription", r.strDescription);
  // isCasting() needs this to be 0 or more, besides a cast time above 0.
  c.U("SelfAnimID1", r.iSelfAnimID1);
  c.U("SelfAnimID2", r.iAction);
  c.U("SelfFX1", r.iSelfFX1);
  c.U("SelfPart1", r.iSelfPart1);
  c.U("SelfFX2", r.iSelfFX2);
  c.U("SelfPart2", r.iSelfPart2);
  c.U("FlyingFX", r.iFlyingFX);
  c.U("TargetFX", r.iTargetFX);
  c.U("TargetPart", r.bTargetPart);
  c.U("Target", r.bTarget);
  c.U("NeedLevel", r.sNeedLevel);
  c.U("NeedSkill", r.sNeedSkill);
  c.U("ExhaustMSP", r.sExhaustMSP);
  c.U("ExhaustHP", r.sExhaustHP);
  c.U("ExhaustSP", r.sExhaustSP);
  c.U("NeedItem", r.bNeedItem);
  // Items and counts pair up by index: nExhaustItemCount[1] is the count for nExhaustItem[1].
  c.U({"ExhaustItem1", "ExhaustItem2"}, r.nExhaustItem);
  c.U({"ExhaustItemCount1", "ExhaustItemCount2"}, r.nExhaustItemCount);
  c.U("ExhaustItemDisable", r.bExhaustItemDisable);
  c.U("CastTime", castTime);
  c.U("ReCastTime", recastTime);
  // The cast to float comes before the division to keep the fraction: 15 gives 1.5 seconds, where
  // dividing integers would give 1. Both lines must follow the reads of their locals, or the times
  // would be 0.
  r.nCastTime = static_cast<float>(castTime) / 10;
  r.nReCastTime = static_cast<float>(recastTime) / 10;
  c.U("Type1", r.bType1);
  c.U("Type2", r.bType2);
  c.U("TypeCancelDuration", r.nTypeCancelDuration);
  c.U("ValidDist", r.sValidDist);
  c.U("QuestID", r.sQuestID);
  // Four columns from here on have placeholder names, so the fields are the only hint at their
  // meaning. The strings must still match the table.
  c.U("Unk5", r.dwPetEvent);
  c.U("Unk6", r.iStunLevel);
  c.U("IconID", r.iIconID);
  c.U("Unk8", r.byRelativeUI);
  c.U("Unk9", r.byScaleRegionFX);
  c.U("SoulCount", r.bSoulCount);
}

void Read(Columns& c, TABLE_SKILL_SOUL& r) {
  c.U("SoulIndex", r.sSoulIndex);
  c.U("SoulGroup", r.sSoulGroup);
  c.U("SoulType", r.bSoulType);
  c.U("SoulIcon", r.iSoulIcon);
  c.U("DamagePercent", r.bDamagePercent);
  c.U("CriticalDamagePercent", r.bCriticalDamagePercent);
  c.U("CriticalDamageRate", r.bCriticalDamageRate);
  c.U("MPConsumptionPercent", r.bMPConsumptionPercent);
  c.U("RangePercent", r.bRangePercent);
  c.U("CastingTimePercent", r.bCastingTimePercent);
  c.U("ReCastTimePercent", r.bReCastTimePercent);
  c.U("ReCastTimeResetPercent", r.bReCastTimeResetPercent);
  c.U("SuccessRatePercent", r.bSuccessRatePercent);
  c.U("EffectiveTimePercent", r.bEffectiveTimePercent);
}

void Read(Columns& c, TABLE_CHARACTER_SOUL& r) {
  // Here the SoulType column is the number of the soul itself, unlike in TABLE_SKILL_SOUL, where a
  // column of that name says which skills a gem suits.
  c.U("SoulType", r.bySoulIndex);
  c.S("Name", r.strSoulName);
  c.S("Description", r.strSoulDescription);
  c.I("Value", r.iValue);
  c.I("MaxSoulCount", r.iMaxPoint);
}
