// Rows of the tables about characters, effects, sounds and texts, and the switches of the client.
#pragma once

class Columns;
struct TABLE_NPC;
struct TABLE_SKILL_MAGIC_MAIN;
struct TABLE_UPC_LOOKS;

/// What the operator of the servers has chosen for the client.
struct GAME_SETTINGS {
  uint8_t bUIVersion = 0;  // a UI_VERSION
  bool bUseKickAnimation = false;
  bool bUseGrave = false;
  bool bNoobTovrikSymbolVisible = false, bReturnTovrikSymbolVisible = false;

  // Capes that nobody buys, by nation: those of newcomers and of kings; -1: none.
  int16_t m_bRizadCapeID = -1, m_bVaRevadCapeID = -1;
  int16_t m_bKingRizadCapeID = -1, m_bKingVaRevadCapeID = -1;
  uint8_t m_bVuviTovrikLevel = 0;  // the last level of a newcomer

  uint8_t m_bDeathNoticeVersionType = 0;
  float m_fMaxCameraRange = 0;
  bool m_bUserLoyaltyEffect = false;
  bool m_bUserTargetArrow = false;
  bool bShowRadozozTime = false;
  bool bHideObtainDetails = false;
  uint8_t m_bMultiClientCount = 0;
  bool bDisableHotKeyGenieIsRunning = false;  // skill slots rest during auto-hunt
  bool m_bRAttackEffect = true;
  bool m_bSkillSoulStatus = false;
  bool m_bItemIconCoverStatus = true;
  std::string strExitWebSite;
  bool m_bActiveBuyBalance = true;
  bool m_bRuneSkillShow_Basic = false;
  bool m_bTransformationDeadAnimation = false;
};

struct TABLE_EFFECT {
  uint32_t nEffectID = 0;
  std::string strFileName;
  uint32_t nSoundID = 0;
  bool bCameraShake = false;
  bool bDuplicate = false;
  bool bVisibleParticle = false, bVisibleBoard = false, bVisibleMesh = false, bVisibleBottomBoard = false;
  float fEarthquakeStartTime = 0;
  int32_t iEarthquakeType = 0;
  bool bMyEarthquake = false;
};

struct TABLE_SOUND {
  uint32_t nSoundID = 0;
  std::string strFileName;
  uint8_t bSoundType = 0, bSoundState = 0;
};

struct TABLE_TEXTS {
  uint16_t sTextID = 0;
  std::string strText;
};

struct TABLE_FONT {
  uint32_t ID = 0;
  std::string Name;
  uint32_t Size = 0;
  bool bBold = false, bItalic = false, bUnderline = false;
  bool bShadowTop = false, bShadowBottom = false, bShadowCenter = false;
};

struct TABLE_RACE_INFORMATION {
  uint32_t Race = 0;
  const TABLE_UPC_LOOKS* pLooks = nullptr;
  std::string Name;
  int32_t iFaceCount = 0, iHairCount = 0;
};

struct TABLE_CLASS_INFORMATION {
  uint32_t Class = 0;
  std::string Name;
  std::array<bool, 5> UseStats{};  // strength, stamina, dexterity, intelligence, charisma
  std::string strImagePath;
  std::string strSkillName1, strSkillName2, strSkillName3, strSkillName4;
};

/// What a new character of a class starts with.
struct TABLE_NEW_CHAR_VALUE {
  uint32_t nClass = 0;
  std::array<uint8_t, 5> bStats{};
  uint8_t bFreePoints = 0;
  uint32_t nItemRightHand = 0, nItemLeftHand = 0;
  uint32_t nItemPauldron = 0, nItemPads = 0, nItemHelmet = 0, nItemGloves = 0, nItemBoots = 0;
};

/// A command that players type into the chat.
struct TABLE_COMMAND_LIST {
  int32_t Index = 0;
  std::string Name, Help;
  uint16_t sType = 0;
};

struct TABLE_TRANSFORMATION_LIST {
  uint32_t iID = 0;
  uint32_t iItemID = 0;
  uint8_t bLevelRange = 0, bJobType = 0;
  uint32_t iMobID = 0;
  const TABLE_NPC* pMobData = nullptr;
  uint32_t iSkillID = 0;
  const TABLE_SKILL_MAGIC_MAIN* pUIData = nullptr;
  std::string strDescription;
};

/// How a number of kills in a row is shown.
struct TABLE_KILL_ASSIST_SYSTEM {
  int32_t iKillCount = 0;  // 16 bits
  int32_t iBackgroundType = 0, iCrystalType = 0, iNameType = 0;
  bool bShowName = false;
  int32_t iSoundID = 0;
};

/// The experience that a level takes, before or after a rebirth.
struct TABLE_LEVEL_UP {
  uint8_t bLevel = 0;
  uint64_t nExp = 0;
};

void Read(Columns& c, GAME_SETTINGS& r);
void Read(Columns& c, TABLE_EFFECT& r);  // all but the file's name, which has a column for each look of the interface
void Read(Columns& c, TABLE_SOUND& r);
void Read(Columns& c, TABLE_TEXTS& r);
void Read(Columns& c, TABLE_FONT& r);
void Read(Columns& c, TABLE_RACE_INFORMATION& r);
void Read(Columns& c, TABLE_CLASS_INFORMATION& r);
void Read(Columns& c, TABLE_NEW_CHAR_VALUE& r);
void Read(Columns& c, TABLE_COMMAND_LIST& r);
void Read(Columns& c, TABLE_TRANSFORMATION_LIST& r);
void Read(Columns& c, TABLE_KILL_ASSIST_SYSTEM& r);
void Read(Columns& c, TABLE_LEVEL_UP& r);
