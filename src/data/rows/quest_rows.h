// Rows of the tables about quests.
#pragma once
#include "data/define_game.h"

class Columns;
struct TABLE_ITEM_EXCHANGE;
struct TABLE_ITEM_EXCHANGE_EXP;
struct TABLE_NPC;
struct TABLE_ZONES;

struct TABLE_QUEST_MENU {
  uint32_t nMenuID = 0;
  std::string strMenuString;
};

struct TABLE_QUEST_IMAGE {
  uint32_t iID = 0;
  std::string strImageFileName;
};

struct TABLE_QUEST_TALK {
  uint32_t nTalkID = 0;
  std::string strTalkString;
  uint32_t iImageID = 0, iSoundID = 0;
  const TABLE_QUEST_IMAGE* pQuestImageData = nullptr;
};

struct TABLE_QUEST_GUIDE {
  uint32_t iID = 0;
  int32_t iMinLevel = 0, iMaxLevel = 0;
  std::string strMenuName, Description1, Description2;
};

/// Who an NPC of a quest is and where to find it.
struct TABLE_QUEST_NPC_DESC {
  uint32_t iID = 0;
  uint32_t iNpcID = 0;
  const TABLE_NPC* m_pNpcData = nullptr;
  bool bShowTargetPointer = false;
  uint8_t bNation = 0;
  int32_t iZoneID = 0;
  const TABLE_ZONES* m_pZonesData = nullptr;
  std::string strTitle;  // no column has it
  std::string strHeaderTitle, strHeaderDescription;
  uint32_t iImageID = 0;
  std::string strLocationName;
  int32_t iRizadX = 0, iRizadY = 0, iVaRevadX = 0, iVaRevadY = 0;
};

/// Who tells each nation about a quest item.
struct TABLE_QUEST_ITEM_DESC {
  uint32_t iID = 0;
  uint32_t iItemID = 0;
  uint32_t iNpcDescRizad = 0, iNpcDescVaRevad = 0;
  const TABLE_QUEST_NPC_DESC *pQuestNpcDescRizadData = nullptr, *pQuestNpcDescVaRevadData = nullptr;
};

/// The monsters of a hunt: of each group any of up to four kinds, as often as its count says.
struct TABLE_QUEST_MONSTER {
  template <class T>
  using Groups = std::array<std::array<T, DefineGame::QUEST_MONSTER_COUNT>, DefineGame::QUEST_MONSTER_GROUP>;

  uint32_t iID = 0;
  Groups<int32_t> iMonsterID{};
  Groups<const TABLE_NPC*> pMobData{};
  std::array<int32_t, DefineGame::QUEST_MONSTER_GROUP> iMonsterCount{};
};

struct TABLE_QUEST_ZONE_IMAGE {
  uint32_t iID = 0;
  std::string strImagePath;
};

enum class QUEST_STATUS : uint8_t { NotHave, Stared, Finished, Finish, Deleted, Seed = 255 };

/// One step of a quest: what an NPC offers to whom.
struct TABLE_QUEST_HELPER {
  uint32_t iID = 0;
  uint8_t bMessageType = 0;
  uint8_t bMinLevel = 0;
  uint64_t lMinExp = 0;
  uint32_t iNeedQuest = 0;
  uint8_t bClass = 0, bNation = 0;
  uint8_t bQuestType = 0;
  uint8_t bZoneID = 0, bZoneVersion = 0;
  int32_t iNpcID = 0;
  const TABLE_NPC* pNpcData = nullptr;
  int32_t iEventDataID = 0;  // the quest
  QUEST_STATUS bEventStatus{};
  uint32_t iExchangeID = 0;
  const TABLE_ITEM_EXCHANGE* pItemExchangeData = nullptr;
  const TABLE_ITEM_EXCHANGE_EXP* pItemExchangeExpData = nullptr;
  uint32_t iEventTalkID = 0;
  const TABLE_QUEST_TALK* pQuestTalkData = nullptr;
  int32_t iGuideID = 0;
  const TABLE_QUEST_GUIDE* pQuestGuideData = nullptr;
  int32_t iNpcDescID = 0;
  const TABLE_QUEST_NPC_DESC* pQuestNpcDesc = nullptr;
};

void Read(Columns& c, TABLE_QUEST_MENU& r);
void Read(Columns& c, TABLE_QUEST_IMAGE& r);
void Read(Columns& c, TABLE_QUEST_TALK& r);
void Read(Columns& c, TABLE_QUEST_GUIDE& r);
void Read(Columns& c, TABLE_QUEST_NPC_DESC& r);
void Read(Columns& c, TABLE_QUEST_ITEM_DESC& r);
void Read(Columns& c, TABLE_QUEST_MONSTER& r);
void Read(Columns& c, TABLE_QUEST_ZONE_IMAGE& r);
void Read(Columns& c, TABLE_QUEST_HELPER& r);
