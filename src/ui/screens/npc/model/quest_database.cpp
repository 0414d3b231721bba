/*
 * Looks up quest texts by id and returns views into the rows of the loaded game database. An id
 * below 1, an unknown id or a missing database gives an empty view, so callers test for empty text
 * only.
 */
#include "ui/screens/npc/model/quest_database.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/quest_rows.h"

std::string_view QelQuestDatabase::GetMenu(int32_t id) {
  const CGameDatabase* db = id > 0 ? QelGameDatabaseLoader::Db() : nullptr;
  if (!db) return "";
  // A menu row wins even when its text is empty.
  if (const auto* menu = db->m_QuestMenuArray.Find(static_cast<uint32_t>(id))) return menu->strMenuString;
  const auto* guide = db->m_QuestGuideArray.Find(static_cast<uint32_t>(id));
  return guide ? std::string_view(guide->strMenuName) : "";
}

std::string_view QelQuestDatabase::GetTalk(int32_t id) {
  const CGameDatabase* db = id > 0 ? QelGameDatabaseLoader::Db() : nullptr;
  const auto* talk = db ? db->m_QuestTalkArray.Find(static_cast<uint32_t>(id)) : nullptr;
  return talk ? std::string_view(talk->strTalkString) : "";
}

std::string_view QelQuestDatabase::ResolveHeader(int32_t id) {
  const std::string_view talk = GetTalk(id);
  return talk.empty() ? GetMenu(id) : talk;
}
