// The game's static tables in memory.
#pragma once
#include "data/define_game.h"
#include "data/ordered_table.h"

class Columns;

/// The rows behind the id of one item: its base item, and the variant if it is one. Either may be missing.
struct ItemRows {
  const struct TABLE_ITEM_ORG* pOrg = nullptr;
  const struct TABLE_ITEM_EXTENSION* pExt = nullptr;
};

/// All tables as typed rows, found by their keys: `db->m_SoundArray.Find(id)` gives the row or none. Get the database
/// from QelGameDatabaseLoader::Db(), and the row classes from data/rows/. Rows point to the rows of other tables that
/// they name; a pointer without such a row is none.
///
/// A new table takes a row class with its `Read` in data/rows/, a container here, and its line in the list of
/// game_database.cpp.
class CGameDatabase {
 public:
  /// The text of a table, none when it doesn't exist.
  using TextSource = std::function<std::optional<std::string>(const std::string& table)>;

  CGameDatabase();
  ~CGameDatabase();
  static const std::vector<std::string>& LoadOrder();

  /// Reads all tables in their order, then links their rows. False at the first table that fails, named in
  /// m_strLastFailedTable, and after a stop.
  bool Load(const TextSource& source, std::stop_token stop = {});
  /// Reads the rows of one table and adds them to those already here, without links. Throws JSONFormatError.
  void ReadTable(const std::string& table, const std::string& text);
  /// Likewise from its source. Nothing for an unknown name.
  void ReloadJSONTable(const std::string& table, const TextSource& source);

  ItemRows GetItemData(uint32_t itemId) const;
  const TABLE_ITEM_EXTENSION* GetItemExtensionPtr(uint8_t table, uint32_t key) const;
  ItemRows GetItemDataWithItemSoulPtr(uint32_t soul) const;   // the soul stone that carries a row of ITEM_SOUL
  ItemRows GetItemDataWithSkillSoulPtr(uint32_t soul) const;  // the soul gem that carries a row of SKILL_SOUL
  std::vector<const TABLE_ITEM_ORG*> GetSetItemsByNeedRace(uint8_t race) const;
  uint16_t GetPremiumExp(uint32_t premium, uint8_t level) const;  // percent
  const struct TABLE_RANDOM_TIP* GetRandomTipPtr() const;         // one of the tips 0, 1, 2 and so on

  std::string m_strLastFailedTable;

  template <class Row, class Key = uint32_t>
  using Table = OrderedTable<Key, Row>;

  // ---- data/rows/character_rows.h
  std::unique_ptr<struct GAME_SETTINGS> m_pGameSettings;  // none until the table is read
  Table<struct TABLE_EFFECT> m_EffectArray;
  Table<struct TABLE_SOUND> m_SoundArray;
  Table<struct TABLE_TEXTS> m_TextsArray;
  Table<struct TABLE_FONT> m_FontArray;
  Table<struct TABLE_RACE_INFORMATION> m_RaceInformationArray;
  Table<struct TABLE_CLASS_INFORMATION> m_ClassInformationArray;
  Table<struct TABLE_NEW_CHAR_VALUE> m_NewCharValueArray;
  Table<struct TABLE_COMMAND_LIST, int32_t> m_CommandListArray;
  Table<struct TABLE_TRANSFORMATION_LIST> m_TransformationListArray;
  Table<struct TABLE_KILL_ASSIST_SYSTEM, uint16_t> m_arKillAssistSystemArray;
  Table<struct TABLE_LEVEL_UP, uint8_t> m_arLevelUpArray, m_arLevelUpRebirthArray;

  // ---- data/rows/item_rows.h
  Table<TABLE_ITEM_ORG> m_ItemOrgArray;
  std::vector<const TABLE_ITEM_ORG*> m_arSoulItems;  // those that soul stones and soul gems are variants of
  std::array<Table<TABLE_ITEM_EXTENSION>, DefineGame::MAX_ITEM_EXTENSION> m_ItemExtensionArray;
  Table<struct TABLE_ITEM_SOUL> m_ItemSoulArray;
  Table<struct TABLE_ITEM_ADD_OPTION> m_ItemOpArray;

  // ---- data/rows/craft_rows.h
  Table<struct SET_ITEM> m_SetItemArray;
  Table<struct TABLE_ITEM_CHRPARTS> m_ItemChrPartsArray;
  Table<struct TABLE_ITEM_EXCHANGE> m_ItemExchangeArray;
  Table<struct TABLE_ITEM_EXCHANGE_EXP> m_ItemExchangeExpArray;
  Table<struct TABLE_COSPLAY> m_CosplayArray;
  Table<struct TABLE_ITEM_CRASH, uint8_t> m_ItemCrashArray;
  std::map<uint32_t, uint32_t> m_ItemCrashItemList;  // what crushing gives, by the indices of TABLE_ITEM_CRASH
  Table<struct TABLE_ITEM_COMBINATE_METHODS> m_ItemCombinateMethodsArray;
  Table<struct TABLE_ITEM_COMBINATE> m_ItemCombinateArray;
  Table<struct TABLE_ITEM_BUY_MERCHANT> m_ItemBuyMerchantItemArray;
  Table<struct TABLE_PREMIUMS> m_PremiumList;
  std::vector<struct TABLE_PREMIUM_EXP> m_PremiumExpList;
  Table<struct TABLE_MARKET_PLACE_RESELLERS, uint8_t> m_arMarketPlaceReSellersArray;

  // ---- data/rows/skill_rows.h
  Table<struct TABLE_SKILL_MAGIC_MAIN> m_SkillMagicMainArray;
  Table<struct TABLE_SKILL_MAGIC_TYPE_1> m_SkillType1Array;
  Table<struct TABLE_SKILL_MAGIC_TYPE_2> m_SkillType2Array;
  Table<struct TABLE_SKILL_MAGIC_TYPE_3> m_SkillType3Array;
  Table<struct TABLE_SKILL_MAGIC_TYPE_4> m_SkillType4Array;
  Table<struct TABLE_SKILL_MAGIC_TYPE_5> m_SkillType5Array;
  Table<struct TABLE_SKILL_MAGIC_TYPE_6> m_SkillType6Array;
  Table<struct TABLE_SKILL_MAGIC_TYPE_7> m_SkillType7Array;
  Table<struct TABLE_SKILL_MAGIC_TYPE_8> m_SkillType8Array;
  Table<struct TABLE_SKILL_MAGIC_TYPE_9> m_SkillType9Array;
  Table<struct TABLE_SKILL_PATTERN> m_SkillPatternArray;
  Table<struct TABLE_SKILL_SOUL> m_SkillSoulArray;
  Table<struct TABLE_CHARACTER_SOUL, uint8_t> m_CharacterSoulArray;

  // ---- data/rows/cape_rows.h
  Table<struct TABLE_CLOAK> m_CloakArray, m_PersonalCloakArray;
  Table<struct TABLE_CAPE_ANIMATION> m_CloakAnimationArray, m_PersonalCloakAnimationArray;

  // ---- data/rows/zone_rows.h
  Table<struct TABLE_ZONE_LOOKS> m_ZoneLooksArray;
  Table<struct TABLE_ZONES> m_ZonesArray;
  Table<struct TABLE_UPC_LOOKS> m_UPCLooksArray;
  Table<struct TABLE_NPC> m_NpcArray;
  Table<struct TABLE_WARP_LIST> m_WarpListArray;
  Table<struct TABLE_NPC_MENU> m_NpcMenuArray;
  Table<struct TABLE_NPC_SHOUT> m_NpcShoutArray;
  Table<struct TABLE_BOSS_PHASE> m_BossPhaseArray;

  // ---- data/rows/quest_rows.h
  Table<struct TABLE_QUEST_MENU> m_QuestMenuArray;
  Table<struct TABLE_QUEST_TALK> m_QuestTalkArray;
  Table<struct TABLE_QUEST_GUIDE> m_QuestGuideArray;
  Table<struct TABLE_QUEST_HELPER> m_QuestHelperArray;
  std::map<uint16_t, std::vector<const TABLE_QUEST_HELPER*>> m_QuestHelperQuestIDArray;  // the steps of each quest
  Table<struct TABLE_QUEST_IMAGE> m_QuestImageArray;
  Table<struct TABLE_QUEST_ITEM_DESC> m_QuestItemDescArray;
  Table<struct TABLE_QUEST_MONSTER> m_QuestMonsterArray;
  Table<struct TABLE_QUEST_NPC_DESC> m_QuestNpcDescArray;
  Table<struct TABLE_QUEST_ZONE_IMAGE> m_QuestZoneImageArray;

  // ---- data/rows/achievement_rows.h
  Table<struct TABLE_ACHIEVE_MAIN> m_AchieveMainArray;
  Table<struct TABLE_ACHIEVE_WAR> m_AchieveWarArray;
  Table<struct TABLE_ACHIEVE_MONSTER> m_AchieveMonArray;
  Table<struct TABLE_ACHIEVE_COM> m_AchieveComArray;
  Table<struct TABLE_ACHIEVE_NORMAL> m_AchieveNormalArray;
  Table<struct TABLE_ACHIEVE_TITLE> m_AchieveTitleArray;
  Table<TABLE_RANDOM_TIP> m_RandomTipArray;
  Table<struct TABLE_NOTICE, int32_t> m_arNoticeArray;
  Table<struct TABLE_GAME_NOTICE, int32_t> m_arGameNoticeArray;
  Table<struct TABLE_COLLECTION_RACE, uint16_t> m_arCollectionRaceArray;
  Table<struct TABLE_WEBPAGE, int32_t> m_arWebpageArray;
  Table<struct TABLE_CLIENT_CERTIFICATE, int32_t> m_arClientCertificateArray;  // by their place in the table
  std::map<std::string, std::set<uint32_t>, std::less<>> m_arCRCIgnoreArray;   // checksums by file name

 private:
  bool Step(const std::string& table, const TextSource& source);
  void Init();  // game_database_links.cpp
};

enum class UI_VERSION : int32_t { Default, Corvane, Thessal, Count };

/// The look of the interface that the last read tables are for, and short ways into the published tables.
struct CGameBase {
  static inline std::atomic<UI_VERSION> s_eUIVersion = UI_VERSION::Default;
  static ItemRows GetItemData(uint32_t itemId);
  static ItemRows GetItemSoulData(uint32_t soul);
};
