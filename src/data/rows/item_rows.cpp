/*
 * Reads the rows that describe items: the base item, the extension that varies it, the souls and
 * the added options that trigger a skill. A base row names its group of extensions through
 * byExtIndex, and an extension row points back through ItemOrgID, but nothing is joined here. Most
 * columns are copied as they are; the base item alone has values converted, three numbers to
 * fractions by Parts and its description by FixDatabaseText.
 */
#include "data/rows/item_rows.h"

#include "data/columns.h"
#include "net/wire/cp1254.h"

// A number that the table holds as a whole one, in parts of a unit.
static float Parts(Columns& c, ColumnName name, float ofOne) {
  // Starts at 0, so the result is 0 if U stores nothing. Sixteen bits hold up to 65535, which in
  // tenths is 6553.5.
  uint16_t parts = 0;
  c.U(name, parts);
  // ofOne is a float, so the division keeps the fraction: 150 with 100 to the unit gives 1.5,
  // where whole numbers would give 1.
  return parts / ofOne;
}

void Read(Columns& c, TABLE_ITEM_ORG& r) {
  c.U("ItemID", r.dwID);
  c.U("Ext", r.byExtIndex);
  c.S("strName", r.szName);
  c.S("strDesc", r.szRemark);
  // Has to come after the column is read, since it works on the text in place: the string is moved
  // in and the result put back. The name above does not go through this.
  r.szRemark = QelCp1254::FixDatabaseText(std::move(r.szRemark));
  c.U("ItemResource", r.dwIDResrc);
  c.U("ItemIcon", r.dwIDIcon);
  // Columns count the sounds from 1 and the fields from 0, so SoundID1 belongs in dwSoundID0.
  c.U("SoundID1", r.dwSoundID0);
  c.U("SoundID2", r.dwSoundID1);
  // Kind fills byClass, while the column Class fills byNeedClass further down. The two are easily
  // swapped.
  c.U("Kind", r.byClass);
  c.U("IsRobeType", r.byIsRobeType);
  c.U("Slot", r.bSlotType);
  c.U("Race", r.byNeedRace);
  c.U("Class", r.byNeedClass);
  c.I("Damage", r.siDamage);
  // Delay is in hundredths, range and weight in tenths: a Range of 25 becomes 2.5. A wrong divisor
  // would be out by a factor of ten.
  r.fAttackInterval = Parts(c, "Delay", 100);
  r.fAttackRange = Parts(c, "Range", 10);
  r.fWeight = Parts(c, "Weight", 10);
  c.I("Duration", r.siMaxDurability);
  c.U("SellPrice", r.iPriceType);
  c.I("Ac", r.siDefense);
  c.U("Countable", r.byContable);
  c.U("Effect1", r.dwEffectID1);
  c.U("Effect2", r.dwEffectID2);
  c.I("BrightnessType", r.iBrightnessType);
  c.I("ReqLevel", r.cNeedLevel);
  c.U("ReqLevelMax", r.byReqLevelMax);
  c.U("ReqRank", r.byNeedRank);
  c.U("ReqTitle", r.byNeedTitle);
  // The order of the names sets the places: strength 0, stamina 1, dexterity 2, intelligence 3,
  // charisma 4. The extension lists its own requirements in the same order.
  c.U({"ReqStr", "ReqSta", "ReqDex", "ReqIntel", "ReqCha"}, r.byNeedStats);
  c.U("ItemRate", r.byItemGrade);
  c.I("ReqCONT", r.sReqCONT);
  c.I("SealedItem", r.nSealedItem);
  c.U("isAnimation", r.IsAnimated);
  c.U("SoulCount", r.bSoulCount);
  c.U("ReqPremium", r.bReqPremium);
  c.U("ReqLoyalty", r.nReqLoyalty);
  c.U("ReqLoyaltyMonthly", r.nReqLoyaltyMonthly);
  c.U("AutoLoot", r.bAutoLoot);
}

void Read(Columns& c, TABLE_ITEM_EXTENSION& r) {
  c.U("ItemIndex", r.dwID);
  c.S("strName", r.szHeader);
  c.U("ItemOrg", r.ItemOrgID);
  c.I("EffectID", r.nEffectID);
  c.U("ItemResource", r.nItemResource);
  c.U("ItemIcon", r.nItemIcon);
  c.U("ItemType", r.bItemType);
  c.I("Damage", r.siDamage);
  // A percentage, so it does not go through Parts as the base item's Delay does.
  c.I("DelayPercent", r.siAttackIntervalPercentage);
  c.I("Hitrate", r.siHitRate);
  c.I("Evasionrate", r.siEvationRate);
  c.I("Duration", r.siMaxDurability);
  c.I("Ac", r.siDefense);
  // Weapon kinds stand in the same order here, in the souls and in the sets, from dagger at 0 to
  // bow at 6, so one index fits all three.
  c.I({"DaggerAc", "JamadarAc", "SwordAc", "MaceAc", "AxeAc", "SpearAc", "BowAc"}, r.sDefenseRate);
  c.U("FireDamage", r.byDamageFire);
  c.U("IceDamage", r.byDamageIce);
  c.U("LightningDamage", r.byDamageThuner);
  c.U("PoisonDamage", r.byDamagePoison);
  c.U("HPDrain", r.byStillHP);
  c.U("MPDamage", r.byDamageMP);
  c.U("MPDrain", r.byStillMP);
  c.U("MirrorDamage", r.byReturnPhysicalDamage);
  c.U("SoulBind", r.byItemGrade);
  c.I({"StrB", "StaB", "DexB", "IntelB", "ChaB"}, r.sBonusStats);
  c.I("MaxHpB", r.siBonusHP);
  c.I("MaxMpB", r.siBonusMSP);
  // FireR and ColdR are what souls and sets call flame and glacier; the order of the six is the
  // same.
  c.I({"FireR", "ColdR", "LightningR", "MagicR", "CurseR", "PoisonR"}, r.sBonusResistance);
  c.U("EffectID1", r.dwEffectID1);
  c.I("Brightness", r.iBrightness);
  c.I("ReqLevel", r.siNeedLevel);
  c.I("ReqRank", r.siNeedRank);
  c.I("ReqTitle", r.siNeedTitle);
  c.I({"ReqStr", "ReqSta", "ReqDex", "ReqIntel", "ReqCha"}, r.byNeedStats);
  c.U("isAnimation", r.IsAnimated);
  c.I("SealedItem", r.nSealedItem);
  c.U("SoulCount", r.bSoulCount);
  c.U("ReqPremium", r.bReqPremium);
  c.U("ReqLoyalty", r.nReqLoyalty);
  c.U("ReqLoyaltyMonthly", r.nReqLoyaltyMonthly);
}

void Read(Columns& c, TABLE_ITEM_SOUL& r) {
  c.U("SoulIndex", r.SoulIndex);
  c.U("SoulType", r.bSoulType);
  c.I("SoulIcon", r.iSoulIcon);
  c.I("ACBonus", r.ACBonus);
  c.I("HPBonus", r.HPBonus);
  c.I("MPBonus", r.MPBonus);
  c.I("Hitrate", r.sHitrate);
  c.I("Evasionrate", r.sEvarate);
  c.I({"DaggerAc", "JamadarAc", "SwordAc", "MaceAc", "AxeAc", "SpearAc", "BowAc"}, r.sDefenseRate);
  // Unlike a set, which keeps these eight in one array, a soul has a field for each, so no index
  // links them.
  c.I("FireDamage", r.sFireDamage);
  c.I("IceDamage", r.sIceDamage);
  c.I("LightningDamage", r.sLightningDamage);
  c.I("PoisonDamage", r.sPoisonDamage);
  c.I("HPDrain", r.sHPDrain);
  c.I("MPDamage", r.sMPDamage);
  c.I("MPDrain", r.sMPDrain);
  c.I("MirrorDamage", r.sMirrorDamage);
  c.I({"StrengthBonus", "StaminaBonus", "DexterityBonus", "IntelBonus", "CharismaBonus"}, r.sBonusStats);
  c.I({"FlameResistance", "GlacierResistance", "LightningResistance", "MagicResistance", "CurseResistance",
       "PoisonResistance"},
      r.sBonusResistance);
  c.I("APBonusPercent", r.APBonusPercent);
  c.I("APBonusClassType", r.APBonusClassType);
  c.I("APBonusClassPercent", r.APBonusClassPercent);
  c.I("ACBonusClassType", r.ACBonusClassType);
  c.I("ACBonusClassPercent", r.ACBonusClassPercent);
  // Type, skill and rate belong together: they describe one trigger of the soul.
  c.U("TriggerType", r.bTriggerType);
  c.U("TriggerSkillID", r.bTriggerSkillID);
  c.U("TriggerRate", r.bTriggerRate);
}

// TriggerType and TriggerRate are columns of souls too, but here they go to iSkillType and
// iSkillPercent.
void Read(Columns& c, TABLE_ITEM_ADD_OPTION& r) {
  c.U("ItemID", r.iItemID);
  c.I("TriggerType", r.iSkillType);
  c.U("SkillID", r.iSkillID);
  c.I("TriggerRate", r.iSkillPercent);
}
