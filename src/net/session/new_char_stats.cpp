#include "net/session/new_char_stats.h"

#include "engine/base/text.h"
#include "kit/engine.h"

namespace {

enum Group { None, Warrior, Rogue, Mage, Priest };

// The first four classes are the groups themselves, then come two masters of each.
Group GroupOf(int classId) {
  const int job = classId > 200 ? classId - 200 : classId - 100;
  if (job < 1 || job > 12) return None;
  return static_cast<Group>(job <= 4 ? job : (job - 3) / 2);
}

constexpr QelNewCharStats::Row kWar{65, 65, 60, 50}, kRog{60, 60, 70, 50}, kCas{50, 60, 60, 70};

}  // namespace

bool QelNewCharStats::IsWarrior(int classId) { return GroupOf(classId) == Warrior; }
bool QelNewCharStats::IsRogue(int classId) { return GroupOf(classId) == Rogue; }
bool QelNewCharStats::IsMage(int classId) { return GroupOf(classId) == Mage; }
bool QelNewCharStats::IsPriest(int classId) { return GroupOf(classId) == Priest; }

QelNewCharStats::Row QelNewCharStats::Get(int race, int classId) {
  switch (GroupOf(classId)) {
    case Warrior: return kWar;
    case Rogue: return kRog;
    case Mage:
    case Priest: return kCas;
    case None: return race == 2 ? kRog : race == 3 || race == 4 ? kCas : kWar;
  }
  return kWar;
}

std::string_view QelNewCharStats::ResolveAvatarId(int race, int classId) {
  switch (race) {
    case 2: return IsPriest(classId) ? "ka_tu_pri" : "ka_tu_rog";
    case 3: return "ka_wt_ma";
    case 4: return IsPriest(classId) ? "ka_pu_pri" : "ka_pu_wiz";
    case 11: return "el_ba_wa";
    case 12: return IsRogue(classId) ? "el_rm_rog" : "el_rm_wa";
    case 13: return IsRogue(classId) ? "el_rf_rog" : "el_rf_wa";
    default: return race < 10 ? "ka_at_wa" : "el_rm_wa";
  }
}

uint8_t QelNewCharStats::InferRaceFromAvatarId(std::string_view avatarId) {
  struct Prefix {
    std::string_view text;
    uint8_t race;
  };
  static constexpr Prefix kPrefixes[] = {{"el_rf", 13}, {"el_rm", 12}, {"el_ba", 11}, {"ka_at", 1},
                                         {"ka_tu", 2},  {"ka_wt", 3},  {"ka_pt", 4},  {"ka_pu", 4}};
  for (const Prefix& prefix : kPrefixes)
    if (BeginsFold(avatarId, prefix.text)) return prefix.race;
  return 0;
}
