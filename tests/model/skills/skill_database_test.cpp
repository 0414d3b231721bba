/*
 * Covers a skill's way from the tables to its use: rows are joined from the main and type tables,
 * changed in place by text overlays, and then read for tree tabs, soul gem bonuses and cooldowns.
 * Rows are shared by pointer, so several checks depend on a row staying at its address. Soul gems
 * and cooldowns live in state outside the rows, which the server's messages or the end of a scope
 * change.
 */
#include "model/skills/skill_database.h"

#include <doctest/doctest.h>

#include "engine/base/clock.h"
#include "model/skills/skill_cooldowns.h"
#include "model/skills/skill_overlays.h"
#include "model/skills/skill_soul.h"
#include "model/skills/skill_timing.h"
#include "net/records/game_scope.h"
#include "net/wire/byte_buffer.h"
#include "support/game_tables.h"

TEST_CASE("A skill is put together from the main table and those of its types") {
  GameTables tables(
      {
          {"SKILL_MAGIC_MAIN",
           R"([{"SkillID":500002,"ExhaustItem1":389010000,"Type1":3},{"SkillID":500001,"ExhaustItem1":389010000,"Type1":4},
               {"SkillID":105003,"strName":"Blow","Type1":3,"Type2":4,"CastTime":15,"ReCastTime":25},
               {"SkillID":105001,"Type1":3,"Type2":4},{"SkillID":106001,"Type1":8}])"},
          {"SKILL_MAGIC_3", R"([{"SkillID":105003,"DurationTime":10,"Radius":2,"StartDamage":-5},
                                {"SkillID":500002,"DirectType":1,"StartDamage":50},{"SkillID":7}])"},
          {"SKILL_MAGIC_4",
           R"([{"SkillID":105003,"Duration":20,"PoisonR":6,"DiseaseR":5},{"SkillID":105001,"Duration":20,"Radius":4},
                                {"SkillID":500001,"MaxMP":30}])"},
      },
      {QelSkillDatabase::Invalidate});

  const QelSkillRow* blow = QelSkillDatabase::Find(105003);
  REQUIRE(blow);
  // Both type tables give 105003 a duration, 10 and 20, and the one named by Type1 wins. 105001
  // has no row in the first table, so its 20 comes from the second.
  CHECK(blow->iDuration == 10);  // of its first type
  CHECK(blow->iResistPoison == 6);
  CHECK(blow->iResistCurse == 5);
  CHECK(QelSkillDatabase::Find(105001)->iDuration == 20);
  CHECK(QelSkillDatabase::Find(105001)->iRadius == 4);
  // A row in a type table makes no skill unless the main table has it too.
  CHECK(!QelSkillDatabase::Find(7));
  CHECK(blow->BuildInfoText() ==
        "Cast 1.5s\nRecast 2.5s\nDuration 10s\nRadius 2\nDamage -5\nPoison Resist +6\nCurse Resist +5");

  // Positions count in order of id, not of the table: 105001, 105003, 106001, 500001, 500002. So
  // prefix 106 starts at 2, and a prefix without skills gives -1.
  CHECK(QelSkillDatabase::IndexOfPrefix(105) == 0);
  CHECK(QelSkillDatabase::IndexOfPrefix(106) == 2);
  CHECK(QelSkillDatabase::IndexOfPrefix(107) == -1);
  CHECK(QelSkillDatabase::GetIndexed(1) == blow);
  CHECK(!QelSkillDatabase::GetIndexed(5));

  CHECK(QelSkillDatabase::FindByExhaustItem(389010004, true)->dwID == 500002);
  CHECK(QelSkillDatabase::FindByExhaustItem(389010000, false)->dwID == 500001);
  // Item 0 must find nothing, although several skills here name no item.
  CHECK(!QelSkillDatabase::FindByExhaustItem(0, true));

  // Invalidate empties the ordered list but leaves the rows in place, so pointers held elsewhere
  // stay usable.
  QelSkillDatabase::Invalidate();
  CHECK(QelSkillDatabase::Ordered().empty());
  CHECK(QelSkillDatabase::Find(105003) == blow);  // still where it was
}

TEST_CASE("The tab of a skill in its class's tree") {
  // The tab is four less than the last digit in 1057, giving 3, and four less than the thousands
  // in 5002, giving 1. A 9 in either place gives 0, and -1 means no tab.
  const std::pair<int32_t, int> cases[] = {{0, 0},    {5, 1},    {-3, -1},  {1059, 0},  {1057, 3},  {1054, -1},
                                           {5002, 1}, {9002, 0}, {4002, 0}, {3992, -1}, {10012, -1}};
  for (auto [need, tab] : cases) {
    CAPTURE(need);
    CHECK(QelSkillRow{.dwID = 105001, .iNeedSkill = need}.TreeTab() == tab);
  }
  CHECK(QelSkillRow{.dwID = 450000}.TreeTab() == -1);
}

TEST_CASE("Soul gems make a skill faster, up to a limit") {
  GameTables tables({{"CLIENT_SETTINGS", R"([{"SkillSoulStatus":1}])"},
                     {"SKILL_SOUL", R"([{"SoulIndex":1,"CastingTimePercent":50,"RangePercent":10,"SoulIcon":3},
                                        {"SoulIndex":2,"CastingTimePercent":45,"ReCastTimePercent":60}])"},
                     {"ITEM_ORG", R"([{"ItemID":1000,"Kind":198,"Ext":3}])"},
                     {"ITEM_EXTENSION", R"([{"ItemIndex":3000001,"ItemType":14,"EffectID1":1,"strName":"Gem"}])"}});
  QelSkillSoul::SkillSouls = {{10500, {1, 0, 2}}};
  QelSkillRow skill{.dwID = 105003, .iCastTime = 20, .iSoulGemCount = 3, .iValidDist = 10};
  // The gems add up to 95 percent, which would leave 0.1 of the 2 seconds. The cut stops at 80
  // percent, hence 0.4.
  CHECK(QelSkillTiming::CastSeconds(skill) == doctest::Approx(0.4));
  CHECK(QelSkillTiming::RecastSeconds(skill) == doctest::Approx(0.2));
  CHECK(QelSkillTiming::Reach(skill) == doctest::Approx(11));
  CHECK(QelSkillSoul::CopySocketGems(skill).at(0).Name == "Gem");
  // With two sockets the third gem no longer counts, so 50 remains of the 95 percent.
  skill.iSoulGemCount = 2;
  CHECK(QelSkillTiming::CastData8(skill) == 50);
  OnScopeEnded(GameScope::Connection);
  CHECK(QelSkillTiming::CastData8(skill) == 0);
}

TEST_CASE("The server corrects the cooldowns") {
  auto read = [](auto... fields) {
    QelByteBuffer body;
    body.Put(fields...);
    QelSkillTiming::ReadRecast(body);
  };
  QelSkillCooldowns::Arm(9, 5);
  // The last two bytes can't make a fourth entry, so reading ends there and keeps the three before
  // it. A time of 0 means that skill 6 is ready, and skill 9, which isn't listed, stays on
  // cooldown.
  read(uint8_t{1}, uint16_t{9}, uint32_t{5}, 4.0f, uint32_t{6}, 0.0f, uint32_t{7}, 8.0f,
       uint16_t{1});  // says nine, holds three
  CHECK(QelSkillCooldowns::Remaining(5) == doctest::Approx(4));
  CHECK(!QelSkillCooldowns::IsOn(6));
  CHECK(QelSkillCooldowns::IsOn(9));
  read(uint8_t{3}, uint32_t{5});
  CHECK(!QelSkillCooldowns::IsOn(5));
  CHECK(QelSkillCooldowns::IsOn(7));
  // A two-byte id where four are needed, a list without a count and an empty body must all leave
  // skill 7 as it is.
  read(uint8_t{3}, uint16_t{7});
  read(uint8_t{1});
  read();
  CHECK(QelSkillCooldowns::IsOn(7));
  read(uint8_t{2});
  CHECK(!QelSkillCooldowns::IsOn(7));
}

TEST_CASE("Texts change the skills that they name, and pass over what they can't read") {
  struct Reach {
    int32_t radius = 0;
    static void Fields(engine::FieldList& f) { f("radius", &Reach::radius); }
  };
  GameTables tables({{"SKILL_MAGIC_MAIN", R"([{"SkillID":1,"TargetFX":2901},{"SkillID":2,"TargetFX":7}])"}},
                    {QelSkillDatabase::Invalidate},
                    {{"acts.txt", "#1;9;9;9;9\n1;9;9;9\n1;9;x;9;9\n3;9;9;9;9\n 2; 3;4;5;6 ;remark\r\n"},
                     {"fx.txt", "1;0;0;0;0;0;50;254;0;0\n2;0;0;0;0;0;50;0;0;0"},
                     {"reach.json", R"({"x":{}, "1": {"more":{},"radius":8}, "9":{}, "2":{"radius":)"}});
  const QelSkillRow &ring = *QelSkillDatabase::Find(1), &blow = *QelSkillDatabase::Find(2);
  CHECK(QelSkillOverlays::OverlaySkillActs("none") == 0);
  // One of five lines counts. The others are a remark, too short, not a number, or for skill 3,
  // which the table lacks. Spaces, a sixth field and the carriage return do no harm.
  CHECK(QelSkillOverlays::OverlaySkillActs("acts") == 1);
  CHECK((blow.iNumCombo == 3 && blow.iAct3 == 6 && ring.iNumCombo == 0));
  // Both lines offer effect 50. Skill 2 gives up its 7 for it, while skill 1 keeps its 2901 and
  // takes the part 254.
  CHECK(QelSkillOverlays::OverlaySkillFx("fx") == 2);
  CHECK((ring.iTargetFX == 2901 && ring.iTargetPart == 254 && blow.iTargetFX == 50));
  // The text breaks off inside skill 2, but what was read for skill 1 before that still applies.
  CHECK(QelSkillOverlays::OverlayType<Reach>(
            "reach", [](QelSkillRow& skill, const Reach& reach) { skill.iRadius = reach.radius; }) == 1);
  CHECK(ring.iRadius == 8);
}
