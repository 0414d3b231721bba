/*
 * Turns the sound table into a map by id and loads a clip the first time somebody asks for it.
 * Both lookups go through FindRecord, which asks the table cache first and finds nothing while
 * that isn't ready. A loaded clip is kept in its record, so the map holds on to it until the
 * loader clears it.
 */
#include "fx/sound_db.h"

#include "boot/pack.h"
#include "data/game_database.h"
#include "data/rows/character_rows.h"
#include "data/table_cache.h"
#include "engine/base/log.h"
#include "engine/base/text.h"

namespace {

std::unordered_map<int32_t, QelSoundRecord> records;
std::set<int32_t> reportedMissing;

TableCache cache([](const CGameDatabase& db) {
  records.clear();
  reportedMissing.clear();
  for (const TABLE_SOUND& row : db.m_SoundArray) {
    const auto id = int32_t(row.nSoundID);
    if (id < 1) continue;
    std::string path = QelSoundDb::ToResourcePath(row.strFileName);
    // A row without a file name is looked for by its number: id 35 gives "Audio/35".
    if (path.empty()) path = fmt::format("Audio/{}", id);
    records[id] = {.Id = id, .File = row.strFileName, .ClipPath = std::move(path), .Type = row.bSoundType};
  }
  LogInfo("[Sound] Catalog loaded entries={}", records.size());
});

QelSoundRecord* FindRecord(int32_t id) {
  auto found = cache.Ready() ? records.find(id) : records.end();
  return found == records.end() ? nullptr : &found->second;
}

}  // namespace

const QelSoundRecord* QelSoundDb::Find(int32_t id) { return FindRecord(id); }

std::shared_ptr<SoundClip> QelSoundDb::GetClip(int32_t id) {
  auto* record = FindRecord(id);
  if (!record) return nullptr;
  if (!record->Clip) record->Clip = QelPack::Load<SoundClip>(record->ClipPath);
  // A clip that fails to load is tried again at the next call, but insert succeeds once per id, so
  // the warning isn't repeated until the table is read anew.
  if (!record->Clip && reportedMissing.insert(id).second)
    LogWarning("[Sound] missing id={} path={}", id, record->ClipPath);
  return record->Clip;
}

std::string QelSoundDb::ToResourcePath(std::string_view fileName) {
  if (fileName.empty()) return "";
  std::string path(fileName);
  std::ranges::replace(path, '\\', '/');
  path = Trim(path);
  std::string_view rest = path;
  if (EndsFold(rest, ".ogg")) rest.remove_suffix(4);
  for (std::string_view folder : {"Snd/", "Sound/"})
    if (BeginsFold(rest, folder)) {
      rest.remove_prefix(folder.size());
      // One folder at most comes off: "Snd/Sound/a" gives "Sound/sound/a".
      break;
    }
  return "Sound/" + Lower(rest);
}

void QelSoundDb::EnsureLoaded() { cache.Ready(); }
void QelSoundDb::Invalidate() { cache.Invalidate(); }
