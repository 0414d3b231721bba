// Rows of the tables about achievements, notices, tips and web pages.
#pragma once
#include "data/define_game.h"

class Columns;
struct TABLE_ACHIEVE_MAIN;
struct TABLE_NPC;

// ---- Achievements. What one takes stands under its id in the table of its type.

struct TABLE_ACHIEVE_WAR {
  uint32_t iID = 0;
  std::array<uint8_t, 2> bType{};
  std::array<uint32_t, 2> iCount{};
};

/// Monsters to kill: of each group any of up to four kinds, as often as its count says.
struct TABLE_ACHIEVE_MONSTER {
  uint32_t iID = 0;
  std::array<std::array<uint32_t, DefineGame::ACHIEVE_MONSTER_COUNT>, DefineGame::ACHIEVE_MONSTER_TYPE_COUNT>
      iMonsterID{};
  std::array<uint32_t, DefineGame::ACHIEVE_MONSTER_TYPE_COUNT> iMonsterCount{};
  std::array<const TABLE_NPC*, DefineGame::ACHIEVE_MONSTER_TYPE_COUNT> m_pMobData{};  // the first of each group
};

/// Other quests to complete.
struct TABLE_ACHIEVE_COM {
  uint32_t iID = 0;
  std::array<uint32_t, 2> iComplete{};
};

struct TABLE_ACHIEVE_NORMAL {
  uint32_t iID = 0;
  uint16_t sQuestType = 0;
  uint32_t iQuestCount = 0;
  const TABLE_ACHIEVE_MAIN* pAchieveMainData = nullptr;
};

/// A title that players show beside their name, and what it adds.
struct TABLE_ACHIEVE_TITLE {
  uint32_t iID = 0;
  std::string strName;
  uint16_t sQuestID = 0;
  int16_t sStrength = 0, sHealth = 0, sDexterity = 0, sIntelligence = 0, sMagicPower = 0;
  int16_t sAttack = 0, sDefense = 0, sContribution = 0;
  int16_t sExpBonusPercent = 0, sCoinBonusPercent = 0, sDropBonusPercent = 0;
  int16_t sShortSwordDefense = 0, sJamadarDefense = 0, sSwordDefense = 0, sBlowDefense = 0;
  int16_t sAxeDefense = 0, sSpearDefense = 0, sArrowDefense = 0;
  int16_t sFlameBonus = 0, sIceBonus = 0, sElectricShockBonus = 0;
  int16_t sFlameResistence = 0, sIceResistence = 0, sElectrickShockResistence = 0;
  int16_t sMagicResistence = 0, sSpellResistence = 0, sPoisonResistence = 0;
};

enum class ACHIEVEMENT_TYPE : uint8_t { War = 1, Monster, Com, Normal };

struct TABLE_ACHIEVE_MAIN {
  uint32_t iID = 0;
  ACHIEVEMENT_TYPE bType{};
  const TABLE_ACHIEVE_WAR* pAchievementType1 = nullptr;  // of these four only that of its type
  const TABLE_ACHIEVE_MONSTER* pAchievementType2 = nullptr;
  const TABLE_ACHIEVE_COM* pAchievementType3 = nullptr;
  const TABLE_ACHIEVE_NORMAL* pAchievementType4 = nullptr;
  uint16_t sTitleID = 0;
  const TABLE_ACHIEVE_TITLE* pTitleData = nullptr;
  uint16_t sPoint = 0;
  uint32_t iItemID = 0, iCount = 0;
  uint8_t bZoneID = 0, bZoneVersion = 0;
  uint8_t bTabIndex = 0, bSubTabIndex = 0;
  uint16_t sTime = 0;
  std::string strName, strDescription;
  uint8_t bPropertiesType = 0;
};

// ---- What the game tells its players.

struct TABLE_RANDOM_TIP {
  uint32_t iIndex = 0;
  std::string strTip;
};

/// The text of an event, and where on the screen it goes.
struct TABLE_NOTICE {
  int32_t iColor = 0;  // alpha, red, green and blue from the highest byte down
  int32_t iNoticeID = 0;
  std::string strTitle, strText;
  bool bChatNotice = false, bTopNotice = false, bCenterNotice = false, bInfoNotice = false, bPrivateNotice = false;
  bool bMessageBox = false;
};

struct TABLE_GAME_NOTICE {
  int32_t iID = 0;
  std::string strTitle, strImage;
  int32_t iDuration = 0;
  std::string strLink;
  bool bExternal = false;
};

struct TABLE_COLLECTION_RACE {
  uint16_t sQuestNum = 0;
  std::string strQuestName;
};

struct TABLE_WEBPAGE {
  int32_t iIndex = 0;
  std::string strAddress;
};

struct TABLE_CLIENT_CERTIFICATE {
  int32_t iType = 0;  // 255: not a certificate but a checksum to be ignored, "name;number"
  std::string strName;
};

void Read(Columns& c, TABLE_ACHIEVE_WAR& r);
void Read(Columns& c, TABLE_ACHIEVE_MONSTER& r);
void Read(Columns& c, TABLE_ACHIEVE_COM& r);
void Read(Columns& c, TABLE_ACHIEVE_NORMAL& r);
void Read(Columns& c, TABLE_ACHIEVE_TITLE& r);
void Read(Columns& c, TABLE_ACHIEVE_MAIN& r);
void Read(Columns& c, TABLE_RANDOM_TIP& r);
void Read(Columns& c, TABLE_NOTICE& r);
void Read(Columns& c, TABLE_GAME_NOTICE& r);
void Read(Columns& c, TABLE_COLLECTION_RACE& r);
void Read(Columns& c, TABLE_WEBPAGE& r);
void Read(Columns& c, TABLE_CLIENT_CERTIFICATE& r);
