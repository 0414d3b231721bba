/*
 * Serves cape and animation records from maps by id that one TableCache builder fills together.
 * Lookups ask cache.Ready() first, which runs the builder when needed, and they give null or an
 * empty list while there are no tables. Records point into the tables, and gradeDefaults points
 * into capes, so what a lookup hands out is good only until the next build.
 */
#include "data/tovriks_cape_table.h"

#include "data/game_database.h"
#include "data/rows/cape_rows.h"
#include "data/table_cache.h"
#include "data/zarn_extra_columns.h"
#include "engine/base/log.h"

using Cape = QelTovriksCapeTable::Cape;
using CapeAnim = QelTovriksCapeTable::CapeAnim;

namespace {

std::map<int32_t, Cape> capes, personalCapes;
std::map<int32_t, CapeAnim> anims, personalAnims;
std::map<int32_t, const Cape*> gradeDefaults;

Cape FromTable(const TABLE_CLOAK& t, bool personal) {
  // These go in by position and must follow the order of Cape's fields. The empty one is Name,
  // which the builder sets later for clan capes.
  return {static_cast<int32_t>(t.iID),
          {},
          t.bUseGravityForce,
          t.byGrade,
          t.byRanking,
          t.SellType,
          t.bAnimation,
          personal,
          &t};
}

CapeAnim FromTable(const TABLE_CAPE_ANIMATION& t, bool personal) {
  return {t.bID, t.iNoiseID, t.iShaderType, t.bReqGrade, t.bReqFlag, personal, &t};
}

template <class Records>
void Fill(Records& records, const auto& table, bool personal) {
  records.clear();
  for (const auto& row : table) {
    auto record = FromTable(row, personal);
    // Of rows with the same id the last one stays.
    records[record.Id] = record;
  }
}

TableCache cache([](const CGameDatabase& db) {
  Fill(capes, db.m_CloakArray, false);
  Fill(personalCapes, db.m_PersonalCloakArray, true);
  Fill(anims, db.m_CloakAnimationArray, false);
  Fill(personalAnims, db.m_PersonalCloakAnimationArray, true);

  const auto& names = QelZarnExtraColumns::ReadStrings("TOVRIKS_CAPE", "CapeID", "CapeName");
  // Fill has just destroyed the capes these pointers led to. The new ones keep their addresses, as
  // map nodes don't move.
  gradeDefaults.clear();
  for (auto& [id, cape] : capes) {
    if (auto name = names.find(id); name != names.end()) cape.Name = name->second;
    if (cape.CapeType == 1 && cape.ClanGrade >= 1)
      gradeDefaults.emplace(cape.ClanGrade, &cape);  // the first has the lowest id
  }
  engine::LogInfo("[Cape] rows={} personal={} anims={} personalAnims={} gradeDefaults={}", capes.size(),
                  personalCapes.size(), anims.size(), personalAnims.size(), gradeDefaults.size());
});

template <class Record>
const Record* Find(const std::map<int32_t, Record>& records, int32_t id) {
  // After Invalidate the maps still hold the old records, so they may be searched only once Ready
  // has said yes.
  auto found = cache.Ready() ? records.find(id) : records.end();
  return found == records.end() ? nullptr : &found->second;
}

}  // namespace

const Cape* QelTovriksCapeTable::TryGet(int16_t capeId, bool personal) {
  return Find(personal ? personalCapes : capes, capeId);
}

const Cape* QelTovriksCapeTable::TryActive(int16_t capeId, uint8_t clanGrade) {
  const Cape* cape = TryGet(capeId, false);
  return cape && GradeAllows(clanGrade, cape->ClanGrade) ? cape : nullptr;
}

const CapeAnim* QelTovriksCapeTable::TryAnim(uint8_t animationId, bool personal) {
  return animationId ? Find(personal ? personalAnims : anims, animationId) : nullptr;
}

std::vector<const Cape*> QelTovriksCapeTable::CopyPersonal() {
  std::vector<const Cape*> all;
  if (cache.Ready())
    for (const auto& [id, cape] : personalCapes) all.push_back(&cape);
  return all;
}

const Cape* QelTovriksCapeTable::GradeDefault(int32_t clanGrade) {
  auto found = cache.Ready() ? gradeDefaults.find(clanGrade) : gradeDefaults.end();
  return found == gradeDefaults.end() ? nullptr : found->second;
}

bool QelTovriksCapeTable::GradeAllows(uint8_t clanGrade, int32_t required) {
  // A clan of grade 3 may wear a cape that requires 4 (4 >= 3) but not one that requires 2. Below
  // 1 means no requirement.
  return required < 1 || required >= (clanGrade ? clanGrade : 5);
}

std::string QelTovriksCapeTable::NameStem(std::string_view capeName) {
  std::string stem;
  // A run of other characters becomes one "_", and none at the front: " Red  Cape (+1)" gives
  // "red_cape_1". So there is at most one to take off the end.
  for (char c : capeName) {
    if (c >= 'A' && c <= 'Z') c += 'a' - 'A';
    if ((c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'))
      stem += c;
    else if (!stem.empty() && stem.back() != '_')
      stem += '_';
  }
  if (stem.ends_with('_')) stem.pop_back();
  return stem;
}

void QelTovriksCapeTable::Invalidate() { cache.Invalidate(); }
