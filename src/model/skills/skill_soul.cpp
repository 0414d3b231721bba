/*
 * Finds the gems in a skill's sockets and either adds up their bonuses or lists them for display.
 * Both ways go through EachGem, which takes the gem numbers from SkillSouls and looks each up in
 * the game's tables. SkillSouls is emptied when the connection ends, so no gems carry over to the
 * next one.
 */
#include "model/skills/skill_soul.h"

#include "data/game_database.h"
#include "data/game_database_loader.h"
#include "data/rows/character_rows.h"
#include "data/rows/item_rows.h"
#include "data/rows/skill_rows.h"
#include "model/skills/skill_row.h"
#include "net/records/game_scope.h"

static const EndsWith connection{GameScope::Connection, [] { QelSkillSoul::SkillSouls.clear(); }};

static void EachGem(const QelSkillRow& skill, auto call) {
  // The database is asked for only when the skill has sockets and there are any entries at all.
  const CGameDatabase* db =
      skill.iSoulGemCount > 0 && !QelSkillSoul::SkillSouls.empty() ? QelGameDatabaseLoader::Db() : nullptr;
  if (!db || (db->m_pGameSettings && !db->m_pGameSettings->m_bSkillSoulStatus)) return;
  // 105003 and 105007 both give 10500.
  const auto group = static_cast<uint16_t>(skill.dwID / 10);  // skills that differ in the last digit share their gems
  const auto sockets = std::ranges::find(QelSkillSoul::SkillSouls, group, &QelSkillSoulEntry::Key);
  if (sockets == QelSkillSoul::SkillSouls.end()) return;
  // The smaller of the skill's sockets and the stored values limits the loop. A value of 0 is an
  // empty socket; a number that the table doesn't know is skipped.
  for (int i = 0; i < std::min<int>(skill.iSoulGemCount, std::ssize(sockets->Values)); ++i)
    if (const TABLE_SKILL_SOUL* gem = sockets->Values[i] ? db->m_SkillSoulArray.Find(sockets->Values[i]) : nullptr)
      call(*db, *gem);
}

QelSkillSoulBonus QelSkillSoul::Bonus(const QelSkillRow& skill) {
  QelSkillSoulBonus sum;
  EachGem(skill, [&](const CGameDatabase&, const TABLE_SKILL_SOUL& gem) {
    // Each sum is capped at 80 percent as it grows: 50 and 40 give 80, so a cast time reduced by
    // it never reaches 0.
    auto add = [](int32_t& to, int32_t percent) { to = std::min(to + percent, 80); };
    add(sum.CastPercent, gem.bCastingTimePercent);
    add(sum.RecastPercent, gem.bReCastTimePercent);
    add(sum.RangePercent, gem.bRangePercent);
    add(sum.MpPercent, gem.bMPConsumptionPercent);
    add(sum.EffectivePercent, gem.bEffectiveTimePercent);
  });
  return sum;
}

std::vector<QelSkillSoulGem> QelSkillSoul::CopySocketGems(const QelSkillRow& skill) {
  std::vector<QelSkillSoulGem> gems;
  EachGem(skill, [&](const CGameDatabase& db, const TABLE_SKILL_SOUL& gem) {
    const auto [item, variant] = db.GetItemDataWithSkillSoulPtr(gem.sSoulIndex);
    // The variant's header goes first, then the item's name. With neither, the gem is still
    // listed, with an empty name.
    gems.push_back({variant && !variant->szHeader.empty() ? variant->szHeader
                    : item                                ? std::string_view(item->szName)
                                                          : "",
                    gem.iSoulIcon, &gem});
  });
  return gems;
}
