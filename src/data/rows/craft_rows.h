// Rows of the tables about what is done with items: sets, exchanges, costumes, crushing, mixing, merchants and
// premiums.
#pragma once
#include "data/define_game.h"

class Columns;
struct TABLE_ITEM_EXTENSION;
struct TABLE_ITEM_ORG;
struct TABLE_QUEST_ITEM_DESC;
struct TABLE_QUEST_MONSTER;

/// For which classes a bonus counts: warriors, rogues, mages, priests, Vozezu, and three groups that nobody uses. All,
/// unless told otherwise.
struct ClassMask : std::array<bool, 8> {
  ClassMask() { fill(true); }
  void Apply(std::string_view digits);  // "10" lets the first group in and the second not; the others stay
};

/// What the items of a set add when they are worn together.
struct SET_ITEM {
  uint32_t SetIndex = 0;
  std::string SetName;
  uint8_t bSetType = 0;
  bool bVisibleInGame = true;
  uint16_t HPBonus = 0, MPBonus = 0;
  std::array<int16_t, 5> sBonusStats{};
  std::array<int16_t, 6> sBonusResistance{};
  uint16_t XPBonusPercent = 0, CoinBonusPercent = 0, DropBonusPercent = 0;
  uint16_t APBonus = 0;
  int16_t APBonusPercent = 0;
  uint16_t APBonusClassType = 0;
  int16_t APBonusClassPercent = 0;
  uint16_t ACBonus = 0, ACBonusClassType = 0;
  int16_t ACBonusClassPercent = 0;
  uint16_t ElementalDamageClassType = 0;
  int16_t ElementalDamageClassPercent = 0;
  uint16_t MaxWeightBonus = 0;
  uint8_t NPBonus = 0;
  std::array<int16_t, 7> sAntiDefence{};
  std::array<int16_t, 8>
      sItemBonus{};  // damage by fire, ice, lightning and poison, HP drain, MP damage, MP drain, mirrored damage

  ClassMask HPBonusClass, MPBonusClass;
  std::array<ClassMask, 5> StatBonusClass;
  std::array<ClassMask, 6> ResistanceBonusClass;
  ClassMask XPBonusClass, CoinBonusClass, DropBonusClass;
  ClassMask APBonusClass, APBonusPercentClass, APBonusClassClass;
  ClassMask ACBonusClass, ACBonusClassClass;
  ClassMask ElementalDamageClassClass, MaxWeightBonusClass, NPBonusClass;
  std::array<ClassMask, 7> AntiDefenseClass;
  std::array<ClassMask, 8> ItemBonusClass;
};

/// The part of the character that an item replaces.
struct TABLE_ITEM_CHRPARTS {
  uint32_t iItemID = 0;
  int32_t iPartCount = 0;  // 0 to 255
  int8_t bJointIndex = 0, bChrIndex = 0;
  std::string strNewFileName;
};

enum class ITEM_EXCHANGE_FLAG : int8_t {
  None = -1,
  ItemCollection = 0,
  Hunt = 10,
  OptionalItemCollection = 11,
  OptionaHunt = 12,
  ItemCollection2 = 13,
  ItemCollectionPremium = 20,
  HuntPremium = 30,
  RandomReaward = 101
};

/// Items that are given for others. Places with id 0 are empty.
struct TABLE_ITEM_EXCHANGE {
  uint32_t iID = 0;
  ITEM_EXCHANGE_FLAG bFlag{};
  std::array<uint32_t, DefineGame::ORIGIN_ITEM_COUNT> iOriginItemID{};
  std::array<int32_t, DefineGame::ORIGIN_ITEM_COUNT> iOriginItemCount{};
  std::array<const TABLE_ITEM_ORG*, DefineGame::ORIGIN_ITEM_COUNT> pOriginItemOrgData{};
  std::array<const TABLE_ITEM_EXTENSION*, DefineGame::ORIGIN_ITEM_COUNT> pOriginItemExtData{};
  const TABLE_QUEST_MONSTER* pQuestMonsterData = nullptr;  // of a hunt: the first origin item is ITEM_ID_HUNT
  std::array<uint32_t, DefineGame::EXCHANGE_ITEM_COUNT> iExchangeItemID{};
  std::array<int32_t, DefineGame::EXCHANGE_ITEM_COUNT> iExchangeItemCount{};
  std::array<const TABLE_ITEM_ORG*, DefineGame::EXCHANGE_ITEM_COUNT> pExchangeItemOrgData{};
  std::array<const TABLE_ITEM_EXTENSION*, DefineGame::EXCHANGE_ITEM_COUNT> pExchangeItemExtData{};
  std::array<uint32_t, DefineGame::ORIGIN_ITEM_COUNT> iItemDescID{};
  std::array<const TABLE_QUEST_ITEM_DESC*, DefineGame::ORIGIN_ITEM_COUNT> pQuestItemDescData{};  // of the origin items
};

struct TABLE_ITEM_EXCHANGE_EXP {
  uint32_t iID = 0;
  ITEM_EXCHANGE_FLAG bFlag{};
  std::array<uint32_t, DefineGame::EXCHANGE_ITEM_COUNT> iExchangeItemID{};
  std::array<int32_t, DefineGame::EXCHANGE_ITEM_COUNT> iExchangeItemCount{};
};

struct TABLE_COSPLAY {
  uint32_t iItemID = 0;
  std::array<uint32_t, 6> iCosplayID{};  // for the upper and lower body, face, hands, feet and head
};

/// What crushing an item of this grade may give: the rows of ITEM_CRASH from iIndex on.
struct TABLE_ITEM_CRASH {
  uint8_t bItemRate = 0;
  uint32_t iIndex = 0, iIndexCount = 0, iCrashItemCount = 0;
};

struct TABLE_ITEM_COMBINATE {
  uint32_t iID = 0;
  uint8_t bType = 0;
  std::string strName;
  std::array<uint32_t, 10> iItemID{};
  std::array<int32_t, 10> iItemCount{};
  uint32_t sSuccessFXID = 0, sFailFXID = 0;  // 16 bits
  uint32_t iExchangeItemID = 0;
  int32_t iResourceID = 0;
};

struct TABLE_ITEM_COMBINATE_METHODS {
  uint32_t iID = 0;
  uint8_t bType = 0;
  std::string strName;
  int32_t iResourceID = 0;
  uint8_t CategoryType = 0;
  std::vector<const TABLE_ITEM_COMBINATE*> m_arItems;  // those of the same type
};

struct TABLE_ITEM_BUY_MERCHANT {
  uint32_t iID = 0;  // its place in the table
  uint32_t iItemBaseID = 0;
  const TABLE_ITEM_ORG* pItemOrgData = nullptr;
  int32_t iBaseUpgradeGrade = 0;
  uint32_t iSourceID = 0;
  int32_t iSourceUpgradeGrade = 0, iSourcePropertyType = 0;
};

struct TABLE_PREMIUMS {
  uint32_t iID = 0;
  std::string strName;
  uint8_t bExpRestorePercent = 0, bGoldPercent = 0, bDropPercent = 0, bBonusLoyalty = 0;
  uint8_t bRepairDiscountPercent = 0, bNpcSellingBonusPercent = 0;
  bool bVoteKing = false;
  uint8_t bDCFlashCount = 0, bDCFlashBonus = 0, bEXPFlashCount = 0, bEXPFlashBonus = 0, bWARFlashCount = 0,
          bWARFlashBonus = 0;
  uint8_t bRefundDonationPercent = 0;
  uint8_t bFreeStatPointReset = 0, bFreeSkillPointReset = 0, bRebirthStatPointDiscountPercent = 0;
};

struct TABLE_PREMIUM_EXP {
  uint32_t iID = 0;
  uint8_t byMinLevel = 0, byMaxLevel = 0;  // both included
  uint16_t sPercent = 0;
};

struct TABLE_MARKET_PLACE_RESELLERS {
  uint8_t bID = 0;
  std::string strName;
  int32_t iCommisionRate = 0;
};

// No table fills it.
struct TABLE_SETTINGS_MARKET_PLACE {
  uint32_t iMinPrice = 0, iMaxPrice = 0, iAdvertPrice = 0;
  uint8_t bPriceType = 0;
};

void Read(Columns& c, SET_ITEM& r);
void ReadClasses(Columns& c, SET_ITEM& r);  // from another table
void Read(Columns& c, TABLE_ITEM_CHRPARTS& r);
void Read(Columns& c, TABLE_ITEM_EXCHANGE& r);
void Read(Columns& c, TABLE_ITEM_EXCHANGE_EXP& r);
void Read(Columns& c, TABLE_COSPLAY& r);
void Read(Columns& c, TABLE_ITEM_CRASH& r);
void Read(Columns& c, TABLE_ITEM_COMBINATE& r);
void Read(Columns& c, TABLE_ITEM_COMBINATE_METHODS& r);
void Read(Columns& c, TABLE_ITEM_BUY_MERCHANT& r);
void Read(Columns& c, TABLE_PREMIUMS& r);
void Read(Columns& c, TABLE_PREMIUM_EXP& r);
void Read(Columns& c, TABLE_MARKET_PLACE_RESELLERS& r);
