/*
 * Fills cape rows from table columns, field by field, with separate readers for clan and personal
 * capes. Both kinds share TABLE_CLOAK, and each reader leaves the other kind's fields as they
 * were, so those are 0 only if the row comes in fresh. No value is checked here.
 */
#include "data/rows/cape_rows.h"

#include "data/columns.h"

void Read(Columns& c, TABLE_CLOAK& r) {
  c.U("CapeID", r.iID);
  c.I("ReqCoins", r.nBuyPrice);
  c.U("ClanGrade", r.byGrade);
  c.I("ReqClanPoints", r.nBuyLoyalty);
  c.U("ClanFlag", r.byRanking);
  c.S("CapeDescription", r.strDescription);
  c.U("CapeType", r.SellType);
  bool rentable = false;
  c.Bool("Rentable", rentable);
  // The field is a byte, so the value passes through a bool: true is stored as 1, false as 0.
  r.Rentable = rentable;
  c.Flag("UseGravityForce", r.bUseGravityForce);
  c.Flag("HasAnimation", r.bAnimation);
}

void ReadPersonalCape(Columns& c, TABLE_CLOAK& r) {
  c.U("CapeID", r.iID);
  c.U("CapeType", r.SellType);
  c.Flag("UseGravityForce", r.bUseGravityForce);
  // No column is read for this: a personal cape counts as animated.
  r.bAnimation = true;
  c.I("ReqItemID", r.iReqItemID);
  c.I("ReqItemCount", r.iReqItemCount);
  c.I("ReqCapeChangeItemID", r.iReqCapeChangeItemID);
  c.I("ReqCapeChangeItemCount", r.iReqCapeChangeItemCount);
  c.I("MaxSelectableBonusCount", r.iMaxSelectCount);
  c.I("ReqBonusChangeItemID", r.iReqBonusChangeItemID);
  c.I("ReqBonusChangeItemCount", r.iReqBonusChangeItemCount);
  c.I("HPBonus", r.iHPBonus);
  c.I("MPBonus", r.iMPBonus);
  c.I("APBonusPercent", r.iAPBonusPercent);
  c.I("ACBonusPercent", r.iACBonusPercent);
  c.I("ACBonus", r.iACBonus);
  c.I("XPBonusPercent", r.iXPBonusPercent);
  c.I("CoinBonusPercent", r.iCoinBonusPercent);
  c.I("DropBonusPercent", r.iDropBonusPercent);
  c.I("NPBonus", r.iNPBonus);
}

void ReadPersonalCapeAnimation(Columns& c, TABLE_CAPE_ANIMATION& r) {
  c.U("ID", r.bID);
  c.I("NoiseID", r.iNoiseID);
  c.I("ShaderType", r.iShaderType);
  c.U("PriceType", r.bPriceType);
  c.I("Price", r.iPrice);
}

void Read(Columns& c, TABLE_CAPE_ANIMATION& r) {
  // Reads what both kinds have in common. A personal row stops there and keeps grade and flag at
  // 0, which means for everybody.
  ReadPersonalCapeAnimation(c, r);
  c.U("ClanGrade", r.bReqGrade);
  c.U("ClanFlag", r.bReqFlag);
}
