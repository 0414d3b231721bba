/*
 * Looks up the words of NPCs by id, with a second table to fall back on for menu lines, and gives
 * an empty text when the tables or the row are missing. The views returned own nothing, so a
 * caller that keeps a text must copy it.
 */
#include "model/quests/quest_database.h"

#include "data/game_database.h"
#include "data/rows/quest_rows.h"
#include "data/table_cache.h"
#include "engine/base/log.h"
#include "kit/engine.h"

// Nothing is kept: the words are read from their rows each time.
static TableCache cache([](const CGameDatabase& db) {
  // Counts what GetMenu can find: the menu rows, and the named guides whose id has no menu row.
  size_t menus = db.m_QuestMenuArray.size();
  for (const TABLE_QUEST_GUIDE& guide : db.m_QuestGuideArray)
    menus += !guide.strMenuName.empty() && !db.m_QuestMenuArray.Find(guide.iID);
  LogInfo("[QuestDB] menu={} talk={}", menus, db.m_QuestTalkArray.size());
});

std::string_view QelQuestDatabase::GetMenu(int32_t id) {
  const CGameDatabase* db = id > 0 ? cache.Tables() : nullptr;
  if (!db) return "";
  // A menu row wins even when its text is empty; the guide is read only if the row is missing.
  if (const auto* menu = db->m_QuestMenuArray.Find(static_cast<uint32_t>(id))) return menu->strMenuString;
  const auto* guide = db->m_QuestGuideArray.Find(static_cast<uint32_t>(id));
  return guide ? std::string_view(guide->strMenuName) : "";
}

std::string_view QelQuestDatabase::GetTalk(int32_t id) {
  const CGameDatabase* db = id > 0 ? cache.Tables() : nullptr;
  const auto* talk = db ? db->m_QuestTalkArray.Find(static_cast<uint32_t>(id)) : nullptr;
  return talk ? std::string_view(talk->strTalkString) : "";
}

std::string_view QelQuestDatabase::ResolveHeader(int32_t id) {
  const std::string_view talk = GetTalk(id);
  return talk.empty() ? GetMenu(id) : talk;
}

void QelQuestDatabase::EnsureLoaded() { cache.Ready(); }
void QelQuestDatabase::Invalidate() { cache.Invalidate(); }

void QelQuestDatabase::ForceReload() {
  Invalidate();
  EnsureLoaded();
}
