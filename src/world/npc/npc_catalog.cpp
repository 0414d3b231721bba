/*
 * Answers what an NPC looks like and is called, from the game's NPC table and from a list of
 * characters built of parts. Numeric questions go through FindBySid to the table row, while
 * character ids are matched against Characters and the packs. A name is turned into a character id
 * by keywords first and by the listed ids second, and a candidate counts only if HasVisual finds
 * something to show for it.
 */
#include "world/npc/npc_catalog.h"

#include "boot/pack.h"
#include "data/game_database.h"
#include "data/rows/zone_rows.h"
#include "data/table_cache.h"
#include "engine/base/log.h"
#include "engine/render/mesh.h"
#include "kit/pick.h"
#include "model/units/npc_names.h"
#include "world/avatar/body/chr_anim_load.h"
#include "world/npc/npc_looks.h"

namespace {

TableCache cache([](const CGameDatabase& db) {
  // Row 0 is not counted as an NPC: 501 rows including row 0 are logged as 500.
  const size_t rows = db.m_NpcArray.size() - (db.m_NpcArray.Find(0) ? 1 : 0);
  LogInfo("[Npc] Catalog: {} npc rows from CGameDatabase NPC", rows);
});

struct NameAlias {
  std::vector<std::string_view> keywords;
  std::string_view chrId;
};

// The order matters: the first entry whose keyword matches and whose character has a visual wins.
// If the visual is missing, the search goes on with later entries.
const NameAlias kNameChrAliases[] = {
    {{"sabertooth", "smilodon", "machirodus", "megantereon"}, "mob_smilodon"},
    {{"hornet", "bee"}, "monster_bee"},
    {{"werewolf", "lobo", "lupus", "lycaon", "lugaru", "lycan", "barkira", "berk"}, "mob_wolf"},
    {{"mastodon", "glyptodon", "stegodon"}, "mob_glyptodont"},
    {{"worm", "snatcher", "crawler"}, "mob_worm"},
    {{"kecoon"}, "mob_kecoon"},
    {{"bulcan", "bulture"}, "mob_bulcan"},
    {{"gavolt", "gloomwing"}, "mob_gavolt"},
    {{"goblin", "kobold", "bugbear", "pooka"}, "mob_goblin"},
    {{"bandicoot"}, "mob_bandicoot"},
    {{"orc", "uruk"}, "upc_mon_2004ork"},
    {{"patrick", "patric", "sentinel"}, "npc_mo_patric"},
    {{"clarence"}, "npc_el_changer"},
    {{"drake", "dreak", "archmage"}, "npc_rezaded_priest"},
    {{"skaki", "skaky"}, "npc_mo_kaisan"},
    {{"minerva"}, "npc_rezaded_priest"},
};

}  // namespace

void QelNpcCatalog::EnsureLoaded() { cache.Ready(); }
void QelNpcCatalog::Invalidate() { cache.Invalidate(); }

const TABLE_NPC* QelNpcCatalog::FindBySid(int32_t protoId) {
  const CGameDatabase* db = cache.Tables();
  // Ids below 1 are turned away before the cast, which would make 4294967295 of -1.
  return db && protoId > 0 ? db->m_NpcArray.Find(uint32_t(protoId)) : nullptr;
}

// Pictures have no names of their own in the game's tables.
std::string QelNpcCatalog::TryGetNpcName(int32_t protoId, int32_t) {
  EnsureLoaded();
  return QelNpcName(protoId);
}

// Tries the picture of the table row, then the caller's picture, then the id itself, and takes the
// first that has a model. With 0 in the row and a model for picture 4101, the answer is 4101. A 0
// needs no check here because Has refuses it.
int32_t QelNpcCatalog::TryGetLookId(int32_t protoId, int32_t pictureId) {
  const TABLE_NPC* row = FindBySid(protoId);
  const std::array<int32_t, 3> candidates = {row ? row->sPictureID : 0, pictureId, protoId};
  return FirstOf(candidates, [](int32_t id) { return QelNpcLookLibrary::Has(id); }).value_or(0);
}

int32_t QelNpcCatalog::TryGetMarkFxId(int32_t protoId) {
  const TABLE_NPC* row = FindBySid(protoId);
  return row ? std::max(int32_t(row->iMarkFXID), 0) : 0;
}

// The one shared list, open to changes by callers. FindById returns pointers into it, so adding or
// removing entries can leave such pointers dangling.
std::vector<QelNpcCatalog::CharacterEntry>& QelNpcCatalog::Characters() {
  static std::vector<CharacterEntry> all;
  return all;
}

const QelNpcCatalog::CharacterEntry* QelNpcCatalog::FindById(std::string_view chrId) {
  for (const CharacterEntry& entry : Characters())
    if (!chrId.empty() && EqualFold(entry.id, chrId)) return &entry;
  return nullptr;
}

std::string QelNpcCatalog::TryGetAvatarChrId(int32_t protoId) {
  std::string chrId = ResolveChrFromName(TryGetNpcName(protoId));
  // A name may resolve to a character that has a visual but is not in the list; that one is
  // answered with an empty text.
  return FindById(chrId) ? chrId : "";
}

// Searches twice. First it takes the first of anim, joint and id whose set exists; if none does,
// the first that is not empty, so that the caller still has a name to report.
std::string QelNpcCatalog::ResolveAnimSetId(const CharacterEntry& entry) {
  const std::array candidates = {entry.anim, entry.joint, entry.id};
  const auto named = [](const std::string& set) { return !set.empty(); };
  const auto existing = [&](const std::string& set) { return named(set) && QelChrAnimLoad::SetExists(set); };
  return FirstOf(candidates, existing).value_or(FirstOf(candidates, named).value_or(""));
}

std::string QelNpcCatalog::ResolveChrFromName(std::string_view name) {
  for (const NameAlias& alias : kNameChrAliases)
    if (ContainsAny(name, alias.keywords) && HasVisual(alias.chrId)) return std::string(alias.chrId);
  for (const CharacterEntry& entry : Characters()) {
    // "mob_bandicoot" is searched for as "bandicoot". Words of three letters or fewer are passed
    // over, since they would turn up inside too many other names.
    const std::string word = Replace(Replace(entry.id, "mob_", ""), "monster_", "");
    if (word.size() > 3 && ContainsFold(name, word) && HasVisual(entry.id)) return entry.id;
  }
  return "";
}

bool QelNpcCatalog::HasVisual(std::string_view chrId) {
  if (chrId.empty()) return false;
  // The checks stop at the first hit, so the packs are asked only when neither the looks nor the
  // list know the id. A body or an upper part is enough to count as a visual.
  return QelNpcLookLibrary::Has(chrId) || FindById(chrId) ||
         QelPack::Load<Template>(fmt::format("Chr/Anims/{}/AnimRig", chrId)) ||
         QelPack::Load<Mesh>(fmt::format("Chr/Parts/{}_body/mesh", chrId)) ||
         QelPack::Load<Mesh>(fmt::format("Chr/Parts/{}_upper/mesh", chrId));
}
