#include "data/game_database.h"

#include "data/columns.h"
#include "data/rows/character_rows.h"
#include "engine/log.h"
#include "kit/engine.h"

namespace {

struct Table {
  const char* name;
  void (*read)(CGameDatabase& db, Columns& c);
};

// Most tables: every row is filed under one of its fields.
template <auto Container, auto Key>
void Rows(CGameDatabase& db, Columns& c) {
  auto& table = db.*Container;
  while (c.NextRow()) {
    typename std::remove_reference_t<decltype(table)>::RowClass row;
    Read(c, row);
    table.Put(row.*Key, std::move(row));
  }
}

void NoRows(CGameDatabase&, Columns& c) {
  while (c.NextRow()) continue;
}

using DB = CGameDatabase;

// In the order of loading: some tables need the rows of earlier ones. A table with rules of its own has a function of its own for `read`.
constexpr Table kTables[] = {
    {"CLIENT_SETTINGS", NoRows},
    {"EFFECT", NoRows},
    {"ZONE_LOOKS", NoRows},
    {"ZONES", NoRows},
    {"NPC_LOOKS", NoRows},
    {"NPC", NoRows},
    {"WARP_LIST", NoRows},
    {"TEXTS", Rows<&DB::m_TextsArray, &TABLE_TEXTS::sTextID>},
    {"SKILL_SOUL", NoRows},
    {"CHARACTER_SOUL", NoRows},
    {"SKILL_MAGIC_MAIN", NoRows},
    {"SKILL_MAGIC_1", NoRows},
    {"SKILL_MAGIC_2", NoRows},
    {"SKILL_MAGIC_3", NoRows},
    {"SKILL_MAGIC_4", NoRows},
    {"SKILL_MAGIC_5", NoRows},
    {"SKILL_MAGIC_6", NoRows},
    {"SKILL_MAGIC_7", NoRows},
    {"SKILL_MAGIC_8", NoRows},
    {"SKILL_MAGIC_9", NoRows},
    {"MAGIC_PATERN", NoRows},
    {"ITEM_ORG", NoRows},
    {"ITEM_EXTENSION", NoRows},
    {"ITEM_SOUL", NoRows},
    {"ITEM_OP", NoRows},
    {"SOUND", Rows<&DB::m_SoundArray, &TABLE_SOUND::nSoundID>},
    {"NEW_CHAR_VALUE", NoRows},
    {"SET_ITEM", NoRows},
    {"SET_ITEM_CLASS", NoRows},
    {"FONTS", NoRows},
    {"RACE_INFORMATION", NoRows},
    {"CLASS_INFORMATION", NoRows},
    {"COMMAND_LIST", Rows<&DB::m_CommandListArray, &TABLE_COMMAND_LIST::Index>},
    {"TOVRIKS_CAPE", NoRows},
    {"PERSONAL_CAPE", NoRows},
    {"TOVRIKS_CAPE_ANIMATION", NoRows},
    {"PERSONAL_CAPE_ANIMATION", NoRows},
    {"PREMIUM_ITEM", NoRows},
    {"PREMIUM_ITEM_EXP", NoRows},
    {"NPC_MENU", NoRows},
    {"ACHIEVE_COM", NoRows},
    {"ACHIEVE_MAIN", NoRows},
    {"ACHIEVE_MON", NoRows},
    {"ACHIEVE_NORMAL", NoRows},
    {"ACHIEVE_TITLE", NoRows},
    {"ACHIEVE_WAR", NoRows},
    {"ITEM_CHRPARTS", NoRows},
    {"RANDOM_TIP", NoRows},
    {"QUEST_MENU", NoRows},
    {"QUEST_TALK", NoRows},
    {"QUEST_GUIDE", NoRows},
    {"QUEST_HELPER", NoRows},
    {"QUEST_IMAGE", NoRows},
    {"QUEST_ITEM_DESC", NoRows},
    {"QUEST_MONSTER", NoRows},
    {"QUEST_NPC_DESC", NoRows},
    {"QUEST_ZONE_IMAGE", NoRows},
    {"ITEM_EXCHANGE", NoRows},
    {"ITEM_EXCHANGE_EXP", NoRows},
    {"ITEM_COSPLAY", NoRows},
    {"ITEM_CRASH_METHODS", NoRows},
    {"ITEM_CRASH", NoRows},
    {"ITEM_MIX_METHODS", NoRows},
    {"ITEM_MIX", NoRows},
    {"NPC_SHOUT", NoRows},
    {"TRANSFORMATION_LIST", NoRows},
    {"ITEM_BUY_MERCHANT", NoRows},
    {"NPC_PHASE", NoRows},
    {"NOTICE", NoRows},
    {"GAME_NOTICE", NoRows},
    {"COLLECTION_RACE", NoRows},
    {"KILL_ASSIST_SYSTEM", NoRows},
    {"LEVEL_UP", Rows<&DB::m_arLevelUpArray, &TABLE_LEVEL_UP::bLevel>},
    {"LEVEL_UP_REBIRTH", NoRows},
    {"MARKET_PLACE_RESELLERS", NoRows},
    {"WEBPAGE", NoRows},
    {"CLIENT_CERTIFICATES", NoRows},
};

}  // namespace

CGameDatabase::CGameDatabase() = default;
CGameDatabase::~CGameDatabase() = default;

const std::vector<std::string>& CGameDatabase::LoadOrder() {
  static const std::vector<std::string> order = [] {
    std::vector<std::string> names;
    for (const Table& table : kTables) names.emplace_back(table.name);
    return names;
  }();
  return order;
}

bool CGameDatabase::Load(const TextSource& source, std::stop_token stop) {
  for (const std::string& table : LoadOrder()) {
    if (stop.stop_requested()) return false;
    if (!Step(table, source)) {
      m_strLastFailedTable = table;
      return false;
    }
  }
  Init();
  return true;
}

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

void CGameDatabase::ReadTable(const std::string& table, const std::string& text) {
  auto found = std::find_if(std::begin(kTables), std::end(kTables), [&](const Table& each) { return each.name == table; });
  if (found == std::end(kTables)) return;
  CustomJSONFile file(text, table);
  Columns columns(file);
  found->read(*this, columns);
}
