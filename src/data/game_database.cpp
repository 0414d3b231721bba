/*
 * Turns the texts of the tables into typed rows in the containers of CGameDatabase. kTables pairs
 * the name of a table with the function that reads it, and its order is the order of loading. Load
 * asks the source for one text after another and passes it through Step to ReadTable, which finds
 * the entry and runs its function over the columns. Once the last table is in, Init links the
 * rows. Some readers look into containers that earlier ones have filled, so moving a line in
 * kTables can drop rows.
 */
#include "data/game_database.h"

#include "data/columns.h"
#include "data/rows/achievement_rows.h"
#include "data/rows/cape_rows.h"
#include "data/rows/character_rows.h"
#include "data/rows/craft_rows.h"
#include "data/rows/item_rows.h"
#include "data/rows/quest_rows.h"
#include "data/rows/skill_rows.h"
#include "data/rows/zone_rows.h"
#include "data/table_text.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/engine.h"

namespace {

using DB = CGameDatabase;

// The name is both what ReadTable compares and what the text source is asked for. A plain function
// pointer is enough for `read`, so template instances and hand-written readers fit the same list.
struct TableReader {
  const char* name;
  void (*read)(DB& db, Columns& c);
};

// Each row of a table, read and handed on.
template <class Row, auto ReadRow = [](Columns& c, Row& row) { Read(c, row); }>
void Each(Columns& c, auto take) {
  while (c.NextRow()) {
    // A new Row for each record: `take` may move from it, so it can't be used again for the next
    // one.
    Row row;
    ReadRow(c, row);
    take(row);
  }
}

// The row class comes from the container itself, so a line in kTables names just the container and
// the key. Access to a member yields a reference type, which has to be stripped before RowClass
// can be asked for.
template <auto Container>
using RowOf = typename std::remove_reference_t<decltype(std::declval<DB>().*Container)>::RowClass;

// Most tables: every row is filed under one of its fields.
template <auto Container, auto Key, auto... ReadRow>
void Rows(DB& db, Columns& c) {
  // With ReadRow left out, Each falls back to the Read overload of the row class. The personal
  // cape tables pass a reader of their own, because they share their row classes with the other
  // cape tables.
  Each<RowOf<Container>, ReadRow...>(c, [&](auto& row) { (db.*Container).Put(row.*Key, std::move(row)); });
}

// What skills do. Skills that don't exist do nothing.
template <auto Container>
void SkillRows(DB& db, Columns& c) {
  Each<RowOf<Container>>(c, [&](auto& row) {
    // SKILL_MAGIC_MAIN has to be read before the tables that use this; otherwise no skill is found
    // and their rows are all dropped.
    if (db.m_SkillMagicMainArray.Find(row.nSkillID)) (db.*Container).Put(row.nSkillID, std::move(row));
  });
}

void Patterns(DB& db, Columns& c) {
  // A pattern needs a known first skill, and the other skills aren't checked. A row whose id is
  // already filed gets through even if its first skill is unknown.
  Each<TABLE_SKILL_PATTERN>(c, [&](auto& row) {
    if (db.m_SkillPatternArray.Find(row.iID) || db.m_SkillMagicMainArray.Find(row.iSkillID[0]))
      db.m_SkillPatternArray.Put(row.iID, std::move(row));
  });
}

void Settings(DB& db, Columns& c) {
  // The object is made once and read into again later, so a reload keeps its address and pointers
  // to the settings stay good.
  if (!db.m_pGameSettings) db.m_pGameSettings = std::make_unique<GAME_SETTINGS>();
  while (c.NextRow()) {
    Read(c, *db.m_pGameSettings);
    // Set here, during the read, because Effects comes next and chooses its column by this value.
    // With several rows the last one decides.
    CGameBase::s_eUIVersion = static_cast<UI_VERSION>(db.m_pGameSettings->bUIVersion);
  }
}

void Effects(DB& db, Columns& c) {
  // The settings choose one of several file name columns: bUIVersion 2 makes this FileName_2.
  const JSONValue& fileName = c[fmt::format("FileName_{}", static_cast<int>(CGameBase::s_eUIVersion.load()))];
  Each<TABLE_EFFECT>(c, [&](auto& row) {
    row.strFileName = fileName.GetString();
    db.m_EffectArray.Put(row.nEffectID, std::move(row));
  });
}

void Items(DB& db, Columns& c) {
  Each<TABLE_ITEM_ORG>(c, [&](auto& row) {
    // The list of soul items needs the address of the stored row that Put returns; the local row
    // is gone after this pass.
    const TABLE_ITEM_ORG& item = db.m_ItemOrgArray.Put(row.dwID, std::move(row));
    if (item.isSoul()) db.m_arSoulItems.push_back(&item);
  });
}

// A million of indices for each table of variants.
void ItemVariants(DB& db, Columns& c) {
  Each<TABLE_ITEM_EXTENSION>(c, [&](auto& row) {
    // Id 12000345 goes to table 12 under the key 345. The table has to be taken before the next
    // line cuts the id down to its remainder. With 200 tables, ids from 200000000 on are dropped.
    uint32_t table = row.dwID / 1000000;
    row.dwID %= 1000000;
    if (table < db.m_ItemExtensionArray.size()) db.m_ItemExtensionArray[table].Put(row.dwID, std::move(row));
  });
}

void SetItemClasses(DB& db, Columns& c) {
  while (c.NextRow()) {
    uint32_t index = 0;
    c.I("SetIndex", index);
    // Adds to sets that SET_ITEM has already filed and creates none. A row with index 0 or an
    // unknown set is passed over.
    SET_ITEM* set = db.m_SetItemArray.Find(index);
    if (index && set) ReadClasses(c, *set);
  }
}

void CrashItems(DB& db, Columns& c) {
  while (c.NextRow()) {
    uint32_t index = 0;
    c.I("nIndex", index);
    // operator[] makes an entry of 0 for a new index, and the item id is read straight into it. A
    // repeated index lands in the same entry.
    c.I("ItemID", db.m_ItemCrashItemList[index]);
  }
}

void MerchantItems(DB& db, Columns& c) {
  Each<TABLE_ITEM_BUY_MERCHANT>(c, [&](auto& row) {
    // The rows are numbered by the size of the container before they go in: 0, 1, 2 and so on. A
    // second reading goes on counting, so its rows are added behind the first ones.
    row.iID = static_cast<uint32_t>(db.m_ItemBuyMerchantItemArray.size());
    db.m_ItemBuyMerchantItemArray.Put(row.iID, std::move(row));
  });
}

void PremiumExp(DB& db, Columns& c) {
  // A vector has no keys to tell an old row from a new one, so without this a second reading would
  // double the list.
  db.m_PremiumExpList.clear();
  Each<TABLE_PREMIUM_EXP>(c, [&](auto& row) { db.m_PremiumExpList.push_back(row); });
}

void QuestSteps(DB& db, Columns& c) {
  Each<TABLE_QUEST_HELPER>(c, [&](auto& row) {
    // Has to be asked before Put, after which the id is always found. It keeps a step that is read
    // again from being listed twice; such a step stays under the quest it was first listed for.
    bool isNew = !db.m_QuestHelperArray.Find(row.iID);
    const TABLE_QUEST_HELPER& step = db.m_QuestHelperArray.Put(row.iID, std::move(row));
    // The quest is the low 16 bits of iEventDataID, so 65537 would be filed under quest 1.
    if (isNew) db.m_QuestHelperQuestIDArray[static_cast<uint16_t>(step.iEventDataID)].push_back(&step);
  });
}

void Certificates(DB& db, Columns& c) {
  Each<TABLE_CLIENT_CERTIFICATE>(c, [&](auto& row) {
    // Rows of type 255 are no certificates and take no number, so the certificates are numbered 0,
    // 1, 2 without gaps.
    if (row.iType != 255) {
      db.m_arClientCertificateArray.Put(static_cast<int32_t>(db.m_arClientCertificateArray.size()), std::move(row));
      return;
    }
    auto pieces = Split(row.strName, ";");
    // The first piece is the key, and the number read from the second joins its set. Further
    // pieces are ignored, and a name without a semicolon leaves nothing behind.
    if (pieces.size() >= 2) db.m_arCRCIgnoreArray[pieces[0]].insert(TableText::ParseUnsignedPrefix(pieces[1]));
  });
}

// In the order of loading: some tables need the rows of earlier ones. A table with rules of its own has a function of
// its own for `read`.
constexpr TableReader kTables[] = {
    {"CLIENT_SETTINGS", Settings},
    {"EFFECT", Effects},
    {"ZONE_LOOKS", Rows<&DB::m_ZoneLooksArray, &TABLE_ZONE_LOOKS::iLookID>},
    {"ZONES", Rows<&DB::m_ZonesArray, &TABLE_ZONES::sZoneID>},
    {"NPC_LOOKS", Rows<&DB::m_UPCLooksArray, &TABLE_UPC_LOOKS::sPictureID>},
    {"NPC", Rows<&DB::m_NpcArray, &TABLE_NPC::sNpcID>},
    {"WARP_LIST", Rows<&DB::m_WarpListArray, &TABLE_WARP_LIST::sWarpID>},
    {"TEXTS", Rows<&DB::m_TextsArray, &TABLE_TEXTS::sTextID>},
    {"SKILL_SOUL", Rows<&DB::m_SkillSoulArray, &TABLE_SKILL_SOUL::sSoulIndex>},
    {"CHARACTER_SOUL", Rows<&DB::m_CharacterSoulArray, &TABLE_CHARACTER_SOUL::bySoulIndex>},
    {"SKILL_MAGIC_MAIN", Rows<&DB::m_SkillMagicMainArray, &TABLE_SKILL_MAGIC_MAIN::nSkillID>},
    {"SKILL_MAGIC_1", SkillRows<&DB::m_SkillType1Array>},
    {"SKILL_MAGIC_2", SkillRows<&DB::m_SkillType2Array>},
    {"SKILL_MAGIC_3", SkillRows<&DB::m_SkillType3Array>},
    {"SKILL_MAGIC_4", SkillRows<&DB::m_SkillType4Array>},
    {"SKILL_MAGIC_5", SkillRows<&DB::m_SkillType5Array>},
    {"SKILL_MAGIC_6", SkillRows<&DB::m_SkillType6Array>},
    {"SKILL_MAGIC_7", SkillRows<&DB::m_SkillType7Array>},
    {"SKILL_MAGIC_8", SkillRows<&DB::m_SkillType8Array>},
    {"SKILL_MAGIC_9", SkillRows<&DB::m_SkillType9Array>},
    {"MAGIC_PATERN", Patterns},
    {"ITEM_ORG", Items},
    {"ITEM_EXTENSION", ItemVariants},
    {"ITEM_SOUL", Rows<&DB::m_ItemSoulArray, &TABLE_ITEM_SOUL::SoulIndex>},
    {"ITEM_OP", Rows<&DB::m_ItemOpArray, &TABLE_ITEM_ADD_OPTION::iItemID>},
    {"SOUND", Rows<&DB::m_SoundArray, &TABLE_SOUND::nSoundID>},
    {"NEW_CHAR_VALUE", Rows<&DB::m_NewCharValueArray, &TABLE_NEW_CHAR_VALUE::nClass>},
    {"SET_ITEM", Rows<&DB::m_SetItemArray, &SET_ITEM::SetIndex>},
    {"SET_ITEM_CLASS", SetItemClasses},
    {"FONTS", Rows<&DB::m_FontArray, &TABLE_FONT::ID>},
    {"RACE_INFORMATION", Rows<&DB::m_RaceInformationArray, &TABLE_RACE_INFORMATION::Race>},
    {"CLASS_INFORMATION", Rows<&DB::m_ClassInformationArray, &TABLE_CLASS_INFORMATION::Class>},
    {"COMMAND_LIST", Rows<&DB::m_CommandListArray, &TABLE_COMMAND_LIST::Index>},
    {"TOVRIKS_CAPE", Rows<&DB::m_CloakArray, &TABLE_CLOAK::iID>},
    {"PERSONAL_CAPE", Rows<&DB::m_PersonalCloakArray, &TABLE_CLOAK::iID, ReadPersonalCape>},
    {"TOVRIKS_CAPE_ANIMATION", Rows<&DB::m_CloakAnimationArray, &TABLE_CAPE_ANIMATION::bID>},
    {"PERSONAL_CAPE_ANIMATION",
     Rows<&DB::m_PersonalCloakAnimationArray, &TABLE_CAPE_ANIMATION::bID, ReadPersonalCapeAnimation>},
    {"PREMIUM_ITEM", Rows<&DB::m_PremiumList, &TABLE_PREMIUMS::iID>},
    {"PREMIUM_ITEM_EXP", PremiumExp},
    {"NPC_MENU", Rows<&DB::m_NpcMenuArray, &TABLE_NPC_MENU::iID>},
    {"ACHIEVE_COM", Rows<&DB::m_AchieveComArray, &TABLE_ACHIEVE_COM::iID>},
    {"ACHIEVE_MAIN", Rows<&DB::m_AchieveMainArray, &TABLE_ACHIEVE_MAIN::iID>},
    {"ACHIEVE_MON", Rows<&DB::m_AchieveMonArray, &TABLE_ACHIEVE_MONSTER::iID>},
    {"ACHIEVE_NORMAL", Rows<&DB::m_AchieveNormalArray, &TABLE_ACHIEVE_NORMAL::iID>},
    {"ACHIEVE_TITLE", Rows<&DB::m_AchieveTitleArray, &TABLE_ACHIEVE_TITLE::iID>},
    {"ACHIEVE_WAR", Rows<&DB::m_AchieveWarArray, &TABLE_ACHIEVE_WAR::iID>},
    {"ITEM_CHRPARTS", Rows<&DB::m_ItemChrPartsArray, &TABLE_ITEM_CHRPARTS::iItemID>},
    {"RANDOM_TIP", Rows<&DB::m_RandomTipArray, &TABLE_RANDOM_TIP::iIndex>},
    {"QUEST_MENU", Rows<&DB::m_QuestMenuArray, &TABLE_QUEST_MENU::nMenuID>},
    {"QUEST_TALK", Rows<&DB::m_QuestTalkArray, &TABLE_QUEST_TALK::nTalkID>},
    {"QUEST_GUIDE", Rows<&DB::m_QuestGuideArray, &TABLE_QUEST_GUIDE::iID>},
    {"QUEST_HELPER", QuestSteps},
    {"QUEST_IMAGE", Rows<&DB::m_QuestImageArray, &TABLE_QUEST_IMAGE::iID>},
    {"QUEST_ITEM_DESC", Rows<&DB::m_QuestItemDescArray, &TABLE_QUEST_ITEM_DESC::iID>},
    {"QUEST_MONSTER", Rows<&DB::m_QuestMonsterArray, &TABLE_QUEST_MONSTER::iID>},
    {"QUEST_NPC_DESC", Rows<&DB::m_QuestNpcDescArray, &TABLE_QUEST_NPC_DESC::iID>},
    {"QUEST_ZONE_IMAGE", Rows<&DB::m_QuestZoneImageArray, &TABLE_QUEST_ZONE_IMAGE::iID>},
    {"ITEM_EXCHANGE", Rows<&DB::m_ItemExchangeArray, &TABLE_ITEM_EXCHANGE::iID>},
    {"ITEM_EXCHANGE_EXP", Rows<&DB::m_ItemExchangeExpArray, &TABLE_ITEM_EXCHANGE_EXP::iID>},
    {"ITEM_COSPLAY", Rows<&DB::m_CosplayArray, &TABLE_COSPLAY::iItemID>},
    {"ITEM_CRASH_METHODS", Rows<&DB::m_ItemCrashArray, &TABLE_ITEM_CRASH::bItemRate>},
    {"ITEM_CRASH", CrashItems},
    {"ITEM_MIX_METHODS", Rows<&DB::m_ItemCombinateMethodsArray, &TABLE_ITEM_COMBINATE_METHODS::iID>},
    {"ITEM_MIX", Rows<&DB::m_ItemCombinateArray, &TABLE_ITEM_COMBINATE::iID>},
    {"NPC_SHOUT", Rows<&DB::m_NpcShoutArray, &TABLE_NPC_SHOUT::iID>},
    {"TRANSFORMATION_LIST", Rows<&DB::m_TransformationListArray, &TABLE_TRANSFORMATION_LIST::iID>},
    {"ITEM_BUY_MERCHANT", MerchantItems},
    {"NPC_PHASE", Rows<&DB::m_BossPhaseArray, &TABLE_BOSS_PHASE::iID>},
    {"NOTICE", Rows<&DB::m_arNoticeArray, &TABLE_NOTICE::iNoticeID>},
    {"GAME_NOTICE", Rows<&DB::m_arGameNoticeArray, &TABLE_GAME_NOTICE::iID>},
    {"COLLECTION_RACE", Rows<&DB::m_arCollectionRaceArray, &TABLE_COLLECTION_RACE::sQuestNum>},
    {"KILL_ASSIST_SYSTEM", Rows<&DB::m_arKillAssistSystemArray, &TABLE_KILL_ASSIST_SYSTEM::iKillCount>},
    {"LEVEL_UP", Rows<&DB::m_arLevelUpArray, &TABLE_LEVEL_UP::bLevel>},
    {"LEVEL_UP_REBIRTH", Rows<&DB::m_arLevelUpRebirthArray, &TABLE_LEVEL_UP::bLevel>},
    {"MARKET_PLACE_RESELLERS", Rows<&DB::m_arMarketPlaceReSellersArray, &TABLE_MARKET_PLACE_RESELLERS::bID>},
    {"WEBPAGE", Rows<&DB::m_arWebpageArray, &TABLE_WEBPAGE::iIndex>},
    {"CLIENT_CERTIFICATES", Certificates},
};

}  // namespace

// Both are defaulted here, where the row classes are complete. The header only declares those
// classes, and destroying the containers and m_pGameSettings needs their full types.
CGameDatabase::CGameDatabase() = default;
CGameDatabase::~CGameDatabase() = default;

const std::vector<std::string>& CGameDatabase::LoadOrder() {
  // Built at the first call and kept. The language makes the initialization of a local static
  // happen once even if two threads arrive together, as the loader's worker and the main thread
  // may.
  static const std::vector<std::string> order = [] {
    std::vector<std::string> names;
    for (const TableReader& table : kTables) names.emplace_back(table.name);
    return names;
  }();
  return order;
}

// The stop is looked at between tables, so a table under way is finished first. A stop leaves
// m_strLastFailedTable as it was; the caller has to ask the token to tell a stop from a failure.
// After either, the rows read so far stay but have no links.
bool CGameDatabase::Load(const TextSource& source, std::stop_token stop) {
  for (const std::string& table : LoadOrder()) {
    if (stop.stop_requested()) return false;
    if (!Step(table, source)) {
      m_strLastFailedTable = table;
      return false;
    }
  }
  // Linking waits for the whole list, since rows also name rows of later tables: QUEST_HELPER
  // refers to ITEM_EXCHANGE, which is read after it.
  Init();
  return true;
}

// Brings an exception from the source and an empty result down to the same case, a missing text.
// Fetching and parsing have separate try blocks, so the exception made for one missing table
// doesn't cover a text that arrives but can't be parsed.
bool CGameDatabase::Step(const std::string& table, const TextSource& source) {
  std::optional<std::string> text;
  try {
    text = source(table);
  } catch (const std::exception& error) {
    LogWarning("CGameDatabase::GetTable {}: {}", table, error.what());
  }
  if (!text) {
    LogWarning("CGameDatabase::GetTable Failed to load table: {}", table);
    return table == "MARKET_PLACE_RESELLERS";  // the one table the game can do without
  }
  try {
    ReadTable(table, *text);
    return true;
  } catch (const std::exception& error) {
    LogWarning("CGameDatabase::Load {} parse failed: {}", table, error.what());
    return false;
  }
}

void CGameDatabase::ReloadJSONTable(const std::string& table, const TextSource& source) {
  // Checked before the source is asked, so an unknown name costs no read. Unlike Step, nothing is
  // caught here, and errors of the source and the parser reach the caller.
  if (std::ranges::count(LoadOrder(), table) == 0) return;
  if (const auto text = source(table)) ReadTable(table, *text);
}

void CGameDatabase::ReadTable(const std::string& table, const std::string& text) {
  auto found =
      std::find_if(std::begin(kTables), std::end(kTables), [&](const TableReader& each) { return each.name == table; });
  // An unknown name is no error for the caller; the text is simply not read.
  if (found == std::end(kTables)) return;
  CustomJSONFile file(text, table);
  Columns columns(file);
  // Rows are filed while they are read, so an exception halfway leaves the earlier ones in place.
  found->read(*this, columns);
}
