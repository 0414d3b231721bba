/*
 * Checks how class ids map to families, stages and skill trees, and how that decides which skills
 * a player may use. The gate reads shared state besides its arguments: the level and class in
 * QelPlayerState, and the lent class in QelIngressState. The tests therefore set these before
 * asking and put them back at the end.
 */
#include "model/skills/skill_class_gate.h"

#include <doctest/doctest.h>

#include "model/skills/skill_database.h"
#include "model/units/player_state.h"
#include "net/records/ingress_state.h"
#include "support/game_tables.h"

using Gate = QelSkillClassGate;

TEST_CASE("Classes by their families") {
  // Novice and master are ids within the same nation and branch: 119 leads back to novice 109 but
  // on to master 121, not to another mage branch. An id without a family keeps itself as novice.
  struct {
    uint16_t id;
    Gate::JobFamily family;
    Gate::Stage stage;
    uint16_t novice, master;
  } cases[] = {
      {101, Gate::JobFamily::Warrior, Gate::Stage::Beginner, 105, 106},
      {208, Gate::JobFamily::Rogue, Gate::Stage::Master, 207, 208},
      {119, Gate::JobFamily::Mage, Gate::Stage::Novice, 109, 121},
      {224, Gate::JobFamily::Priest, Gate::Stage::Master, 211, 224},
      {230, Gate::JobFamily::Unknown, Gate::Stage::Beginner, 230, 224},
      {200, Gate::JobFamily::Unknown, Gate::Stage::Beginner, 200, 200},
  };
  for (const auto& each : cases) {
    CAPTURE(each.id);
    CHECK(Gate::GetJobFamily(each.id) == each.family);
    CHECK(Gate::GetStage(each.id) == each.stage);
    CHECK(Gate::NoviceClassId(each.id) == each.novice);
    CHECK(Gate::MasterClassId(each.id) == each.master);
  }
  CHECK(Gate::TreePrefixes(105, true) == std::vector<uint16_t>{105, 106});
  CHECK(Gate::TreePrefixes(115, true) == std::vector<uint16_t>{115, 105});
  CHECK(Gate::ResolveArcheryBasicId(216) == 207003);
}

TEST_CASE("Which skills a class may use") {
  QelPlayerState& player = QelPlayerState::Current();
  player.ClassId = 105;
  player.Level = 59;
  const struct {
    int32_t need;
    uint16_t classId;
    bool passes;
  } cases[] = {
      {0, 105, true},     {1011, 101, true}, {1011, 105, false}, {1055, 105, true},
      {1055, 106, false}, {1065, 106, true}, {1065, 105, false}, {1068, 105, false},
      {1135, 101, true},  {1255, 101, true}, {1145, 106, false}, {1065, 101, false},
  };
  for (const auto& each : cases) {
    CAPTURE(each.need);
    CAPTURE(each.classId);
    CHECK(Gate::Passes({.iNeedSkill = each.need}, each.classId) == each.passes);
  }
  // Level 60 opens 1068 to novice 105, which was refused at 59. It opens neither 1065 to the same
  // class nor 1068 to 107, a class of another family.
  player.Level = 60;
  CHECK(Gate::Passes({.iNeedSkill = 1068}, 105));
  CHECK(!Gate::Passes({.iNeedSkill = 1068}, 107));
  CHECK(!Gate::Passes({.iNeedSkill = 1065}, 105));

  GameTables tables({{"SKILL_MAGIC_MAIN", R"([{"SkillID":101003,"NeedSkill":1011},{"SkillID":105003,"NeedSkill":1055},
                                              {"SkillID":101004,"NeedSkill":1011}])"}},
                    {QelSkillDatabase::Invalidate});
  // For class 105 the refused 101003 gives way to 105003, which has the same last three digits.
  // 101004 has no such counterpart in the table, so the answer is 0.
  CHECK(Gate::RemapIdForLocalPlayer(101003) == 105003);
  CHECK(Gate::RemapIdForLocalPlayer(105003) == 105003);
  CHECK(Gate::RemapIdForLocalPlayer(101004) == 0);
  player.ClassId = 0;
  player.Level = 1;
}

TEST_CASE("An event lends another class") {
  QelIngressState& state = QelIngressState::Current();
  state.MadClassGearLocked = true;
  auto allowed = [&](uint16_t lent) {
    state.MadClassSelectedClass = lent;
    std::string jobs;
    // Builds one skill id per class, such as 106001 for job 6. The lent ids start with 2 and still
    // match, so the nation's digit makes no difference here.
    for (uint32_t job = 1; job <= 24; ++job)
      if (Gate::AllowedOnBar((100 + job) * 1000 + 1)) jobs += fmt::format("{} ", job);
    return jobs;
  };
  CHECK(allowed(206) == "1 5 6 ");
  CHECK(allowed(215) == "1 13 14 15 ");
  CHECK(allowed(205) == "1 5 6 ");
  CHECK(Gate::AllowedOnBar(450000));
  // The class lent last, 205, is still set and replaces the player's own.
  CHECK(Gate::EventClassId(101) == 205);
  CHECK(Gate::ShownDuringMadClass({.dwID = 106001}, true));
  CHECK(!Gate::ShownDuringMadClass({.dwID = 107001}, true));
  state.MadClassGearLocked = false;
  state.MadClassSelectedClass = 0;
  CHECK(Gate::AllowedOnBar(107001));
  CHECK(Gate::EventClassId(101) == 101);
}
