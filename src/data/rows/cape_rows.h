// Rows of the tables about capes: those of clans, and personal ones, which cost items and give bonuses.
#pragma once

class Columns;

/// A cape of either kind. Fields that only the other kind has are 0.
struct TABLE_CLOAK {
  uint32_t iID = 0;
  uint8_t SellType = 0;
  bool bUseGravityForce = false;
  bool bAnimation = false;

  // Of a clan.
  uint32_t nBuyPrice = 0;
  uint8_t byGrade = 0;  // 0: for every clan
  int32_t nBuyLoyalty = 0;
  uint8_t byRanking = 0;
  std::string strDescription;
  uint8_t Rentable = 0;

  // Personal.
  int32_t iReqItemID = 0, iReqItemCount = 0;
  int32_t iReqCapeChangeItemID = 0, iReqCapeChangeItemCount = 0;
  int32_t iMaxSelectCount = 0;
  int32_t iReqBonusChangeItemID = 0, iReqBonusChangeItemCount = 0;
  int32_t iHPBonus = 0, iMPBonus = 0, iAPBonusPercent = 0, iACBonusPercent = 0, iACBonus = 0;
  int32_t iXPBonusPercent = 0, iCoinBonusPercent = 0, iDropBonusPercent = 0, iNPBonus = 0;
};

struct TABLE_CAPE_ANIMATION {
  uint8_t bID = 0;
  int32_t iNoiseID = 0, iShaderType = 0;
  uint8_t bReqGrade = 0, bReqFlag = 0;  // of a clan; 0: for everybody
  uint8_t bPriceType = 0;
  uint32_t iPrice = 0;
};

void Read(Columns& c, TABLE_CLOAK& r);
void Read(Columns& c, TABLE_CAPE_ANIMATION& r);
void ReadPersonalCape(Columns& c, TABLE_CLOAK& r);
void ReadPersonalCapeAnimation(Columns& c, TABLE_CAPE_ANIMATION& r);
