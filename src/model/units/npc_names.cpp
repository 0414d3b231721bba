/*
 * Looks up a unit's name and strips the marks around it; levers and gates come back without a
 * name.
 */
#include "model/units/npc_names.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/zone_rows.h"
#include "engine/base/text.h"
#include "kit/engine.h"

namespace {

std::string Without(std::string name, char first, char last) {
  // A lone quote would match at both ends, and size() - 2 would wrap round.
  const bool wrapped = name.size() > 1 && name.front() == first && name.back() == last;
  return wrapped ? name.substr(1, name.size() - 2) : name;
}

}  // namespace

std::string QelNpcName(int32_t protoId) {
  // Answered before the lookup, so these two need no database.
  if (protoId == 603 || protoId == 653) return "Chaotic Generator";
  const CGameDatabase* db = protoId > 0 ? QelGameDatabaseLoader::Db() : nullptr;
  const TABLE_NPC* row = db ? db->m_NpcArray.Find(static_cast<uint32_t>(protoId)) : nullptr;
  if (!row) return "";
  const std::string name = Trim(Without(Trim(row->strNpcName), '<', '>'));
  return EqualFold(name, "Lever") || EqualFold(name, "Gate") ? "" : Without(name, '\'', '\'');
}
