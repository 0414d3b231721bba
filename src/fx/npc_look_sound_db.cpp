/*
 * Reads the sound ids of an NPC's look straight from the game's table at each call. The cache only
 * gives access to the tables and keeps no copy.
 */
#include "fx/npc_look_sound_db.h"

#include "data/game_database.h"
#include "data/rows/zone_rows.h"
#include "data/table_cache.h"
#include "engine/base/log.h"

namespace {

TableCache cache([](const CGameDatabase& db) {
  const auto& looks = db.m_UPCLooksArray;
  // Entry 0 isn't counted, since TryGet never returns it.
  LogInfo("[Sound] NpcLook sounds loaded={}", looks.size() - (looks.Find(0) ? 1 : 0));
});

}  // namespace

std::optional<QelNpcLookSounds> QelNpcLookSoundDb::TryGet(int32_t pictureId) {
  const CGameDatabase* db = cache.Tables();
  // The sign is tested before the cast, which would turn a negative id into a huge one.
  const TABLE_UPC_LOOKS* row = db && pictureId > 0 ? db->m_UPCLooksArray.Find(uint32_t(pictureId)) : nullptr;
  if (!row) return {};
  return QelNpcLookSounds{row->nMoveSoundID,    row->nAttackSoundID1, row->nAttackSoundID2,
                          row->nStruckSoundID1, row->nStruckSoundID2, row->nDeadSoundID1,
                          row->nDeadSoundID2,   row->nBreathSoundID1, row->nBreathSoundID2};
}

void QelNpcLookSoundDb::EnsureLoaded() { cache.Ready(); }
void QelNpcLookSoundDb::Invalidate() { cache.Invalidate(); }
