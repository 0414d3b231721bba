// Rows of the tables about the world: zones, the NPCs and monsters in them, and the ways between them.
#pragma once
#include "data/define_game.h"

class Columns;
struct TABLE_EFFECT;
struct TABLE_QUEST_HELPER;

/// How a zone looks and sounds. Several zones may share one.
struct TABLE_ZONE_LOOKS {
  uint32_t iLookID = 0;
  uint16_t sMapSize = 0;
  std::string strTerrainFileName;  // names the map
  std::string strRiverFileName, strPondFileName, strBirdFileName, strObjectPosFileName, strMiniMapFileName;
  std::string strSkyFileName;
  uint8_t bSunDirection = 0;
  std::string strLightObjectFileName, strFlagFileName;
  uint32_t SndRizadBattle = 0, SndRizadTown = 0, SndVarevadBattle = 0, SndVarevadTown = 0;
  std::string strEvtSubFileName;
};

/// The rules of a zone. Fields with a nation's name hold for that nation.
struct TABLE_ZONES {
  uint16_t sZoneID = 0;
  uint8_t bZoneVersion = 0;
  uint32_t iLookID = 0;
  const TABLE_ZONE_LOOKS* pZoneLookData = nullptr;
  std::string strName;
  uint8_t bMonCollisionCheck = 0;
  double ViewDistanceMultipler = 0;
  int8_t bRankType = 0;
  double fLight = 0, fBrightness = 0, fSaturation = 0, fGamma = 0, fColorSaturation = 0;
  float fFontNeastRange = 0, fFontFurhestRange = 0;
  bool bUseAnger = false;
  bool bUseResurrectionScroll = false;
  int32_t iHotkeyType = 0;
  bool bCanSeekingParty = false;
  uint32_t iRizadTransformSkillID = 0, iVaRevadTransformSkillID = 0;
  bool bUseTraining = false, bUseMining = false, bUseFishing = false;
  float fRegenerationTime = 0, fDeadMessageBoxWaitTime = 0;
  bool bAreaSkillRangeLimit = false;
  float fWarriorAreaSkillRangePercent = 0, fRogueAreaSkillRangePercent = 0;
  float fMageAreaSkillRangePercent = 0, fPriestAreaSkillRangePercent = 0;
  bool bUseGenie = false, bUseGenieFarBuff = false;  // auto-hunt
  uint16_t sGeniePartyDisbandTownSeconds = 0;
  bool bAutoLoot = false;
  bool m_bUserSingleAreaSkillEffect = false, m_bNpcSingleAreaSkillEffect = false;
  bool bWarZone = false;
  bool bShowClanLeaderOrAssistanceLine = false;
  bool bUseCustomWeapon = false;
  uint32_t iCustomRizadRightHand = 0, iCustomRizadLeftHand = 0, iCustomVaRevadRightHand = 0, iCustomVaRevadLeftHand = 0;
  bool bShowLoyaltySymbol = false;
  std::string strCustomRizadName, strCustomVaRevadName;
  bool bClanWarZone = false;
  bool bDisableInventoryEquip = false, bDisableInventorySlot = false, bDisableInventoryCosplay = false,
       bDisableInventoryMagicBag = false;
  bool bWarScoreLine = false;
  bool bMonsterStoneZone = false;
  int16_t sCustomRizadCapeID = -1, sCustomVaRevadCapeID = -1;  // -1: everybody wears the own one
  std::vector<const TABLE_QUEST_HELPER*> m_arQuestList;
  std::vector<uint32_t> m_arDisableSkills;
};

/// The body, the movements and the sounds of an NPC or a monster.
struct TABLE_UPC_LOOKS {
  uint32_t sPictureID = 0;
  std::string strJointFileName, strAnimFileName;
  std::array<std::string, 10> strPartFileName;
  std::string strCollisionSkinFileName, strChrFileName, strFxPlugFileName;
  int32_t iJointFlag = 0;
  int32_t bJointRightHand = 0, bJointLeftHand = 0, bJointLeftHand2 = 0, bJointCloak = 0;
  int32_t nMoveSoundID = 0;
  int32_t nAttackSoundID1 = 0, nAttackSoundID2 = 0;
  int32_t nStruckSoundID1 = 0, nStruckSoundID2 = 0;
  int32_t nDeadSoundID1 = 0, nDeadSoundID2 = 0;
  int32_t nBreathSoundID1 = 0, nBreathSoundID2 = 0;
  int32_t nReversedSoundID1 = 0, nReversedSoundID2 = 0;
  int32_t iDyingFxID = 0;
  bool bRotateable = false;
  bool bShowFontEverywhere = false;
  uint8_t bPartAlphaFactor = 0, bPlugAlphaFactor = 0;
  uint8_t bUseUserAnimation = 0;
  std::string strNewFileName;
};

/// A line that NPCs of one look call out.
struct TABLE_NPC_SHOUT {
  uint32_t iID = 0;
  uint16_t sPictureID = 0;
  uint16_t sPercent = 0;
  float fTime = 0;
  bool bChat = false;
  std::string strText;
};

/// An NPC or a monster.
struct TABLE_NPC {
  uint16_t sNpcID = 0;
  std::string strNpcName;
  uint8_t bFamily = 0;
  uint16_t sPictureID = 0;
  const TABLE_UPC_LOOKS* pUPCLookData = nullptr;
  uint32_t iMarkFXID = 0;
  const TABLE_EFFECT* pMarkFXData = nullptr;
  uint32_t nWeapon1 = 0, nWeapon2 = 0;
  uint8_t bBoss = 0, bHPPrame = 0;
  uint8_t byCollision = 0, byTarget = 0, byDead = 0;
  std::map<uint8_t, std::vector<const TABLE_QUEST_HELPER*>> m_arQuestList;  // by zone
  std::vector<const TABLE_NPC_SHOUT*> m_arShoutList;
};

/// Where a gate leads to.
struct TABLE_WARP_LIST {
  uint32_t sWarpID = 0;  // the zone, one digit for the gate in it, two for the place in the gate's list
  uint8_t bSourceZoneVersion = 0;
  std::string strWarpName;
  uint8_t bMinLevel = 0, bMaxLevel = 0;
  int32_t iReqCoins = 0, iReqLoyalty = 0;
  std::string strImageFileName, strWarpDescription;
};

struct TABLE_NPC_MENU {
  uint32_t iID = 0;
  std::string strImageRizad, strImageVaRevad, strInfo;
  std::array<std::string, DefineGame::MAX_NPC_MENU> strMenuName;
  std::array<uint32_t, DefineGame::MAX_NPC_MENU> iMenuType{};
};

/// What a boss turns into during the fight.
struct TABLE_BOSS_PHASE {
  uint32_t iID = 0;
  std::string strName;
  uint32_t iNpcID = 0, iPictureID = 0;
  int32_t iPhaseLevel = 0, iPhaseMaxLevel = 0;
  int32_t iBossType = 0;
  std::string strJointFileName, strAnimFileName;
  std::array<std::string, 10> strPartFileName;
  uint32_t iRightHand = 0, iLeftHand = 0;
  int32_t iScale = 0;
  uint32_t iBossShoutID = 0;
  int32_t iFlyMaxPositionY = 0, iFlySpeed = 0;
  uint32_t iWeather = 0;
};

void Read(Columns& c, TABLE_ZONE_LOOKS& r);
void Read(Columns& c, TABLE_ZONES& r);
void Read(Columns& c, TABLE_UPC_LOOKS& r);
void Read(Columns& c, TABLE_NPC_SHOUT& r);
void Read(Columns& c, TABLE_NPC& r);
void Read(Columns& c, TABLE_WARP_LIST& r);
void Read(Columns& c, TABLE_NPC_MENU& r);
void Read(Columns& c, TABLE_BOSS_PHASE& r);
