// The boundaries and waits of the automatic hunt.
#include "ui/screens/autohunt/hunt_rules.h"

#include <doctest/doctest.h>

#include "model/autohunt/genie_options.h"
#include "model/social/party_state.h"
#include "model/units/player_state.h"
#include "support/game_tables.h"
#include "ui/screens/autohunt/hunt_supplies.h"

using namespace HuntRules;

TEST_CASE("the hunt's thresholds hold at their exact values") {
  // 50.9 percent is cut to 50, not rounded. A maximum of 0 counts as full instead of dividing by
  // zero, and the largest int must not overflow when it is multiplied by 100.
  CHECK(Percent(509, 1000) == 50);
  CHECK(Percent(0, 0) == 100);
  CHECK(Percent(INT32_MAX, INT32_MAX) == 100);

  struct Familiar {
    int satisfaction, percent;
    bool hungry;
  };
  // Up to 100 the value is itself a percentage; above that it is a share of 10000, so 101 is 1
  // percent and 5000 is 50. Hunger is judged before the fraction is cut: 5001 also reads as 50
  // percent but is no longer hungry.
  for (const Familiar row : {Familiar{50, 50, true},
                             {51, 51, false},
                             {100, 100, false},
                             {101, 1, true},
                             {5000, 50, true},
                             {5001, 50, false}}) {
    CAPTURE(row.satisfaction);
    CHECK(SatisfactionPercent(row.satisfaction) == row.percent);
    CHECK(IsHungry(row.satisfaction) == row.hungry);
  }
  // Both ends of the wanted range, 31 and 3600, belong to it.
  for (const auto& [seconds, wanted] : {std::pair(30, false), {31, true}, {3600, true}, {3601, false}})
    CHECK(WantsSpirit(seconds) == wanted);
}

TEST_CASE("a skill that was cast is left alone for its longest time") {
  struct Row {
    SkillTimes skill;
    float recoveryLock, attackLock, attackGap, supportLock, supportHold;
  };
  // The first row shows the shortest times, which hold for a skill without any times of its own.
  const Row rows[] = {
      {{}, 1.2f, 0.55f, 0.45f, 2.5f, 16},
      {{.cast = 2, .recast = 1, .duration = 7}, 2.35f, 2.2f, 2.25f, 2.5f, 16},
      {{.recast = 30, .duration = 7}, 30, 30, 0.45f, 30, 34},
      {{.recast = 30, .duration = 8}, 30, 30, 0.45f, 30, 8},
  };
  for (const Row& row : rows) {
    CAPTURE(&row - rows);
    CHECK(RecoveryLock(row.skill) == doctest::Approx(row.recoveryLock));
    CHECK(AttackLock(row.skill) == doctest::Approx(row.attackLock));
    CHECK(AttackGap(row.skill) == doctest::Approx(row.attackGap));
    CHECK(SupportLock(row.skill) == doctest::Approx(row.supportLock));
    CHECK(SupportHold(row.skill) == doctest::Approx(row.supportHold));
  }
  CHECK(SupportSleep({}) == 5);
  // Negative times and 0.4 are passed over as good as expired, and the nearest of the others
  // decides. 0.5 does count, but the sleep is then 1.5.
  CHECK(SupportSleep(std::array{-3.f, 0.4f, 60.f, 3.f}) == 3);
  CHECK(SupportSleep(std::array{0.5f}) == 1.5f);
}

TEST_CASE("a lock has a shortest time, only grows, and ends at its moment") {
  Deadlines locks(0.5f);
  // Key 0 stands for no skill and is never locked.
  locks.Extend(0, 10, 5);
  locks.Extend(7, 10, 0);
  CHECK(!locks.Running(0, 10));
  CHECK(locks.Left(7, 10) == 0.5);
  locks.Extend(7, 10, 8);
  // This would end at 13, before the 18 that is already set, so it changes nothing.
  locks.Extend(7, 11, 2);
  // The end itself is free: at 17.99 the lock holds, at 18 it is over.
  CHECK(locks.Running(7, 17.99));
  CHECK(!locks.Running(7, 18));
}

TEST_CASE("the distance to the target decides between running, striking and casting") {
  struct Row {
    bool basic;
    float reach, distance;
    std::string_view plan;
  };
  const Row rows[] = {
      {true, 0, 3.5f, "strike cast"},
      {true, 0, 3.79f, "run 3 strike cast"},
      {true, 0, 3.9f, "run 3 cast"},
      {true, 20, 22, "run 3"},
      {false, 20, 19.29f, "cast"},
      {false, 20, 19.4f, "run 18.8 cast"},
      {false, 20, 21.19f, "run 18.8 cast"},
      {false, 20, 21.3f, "run 18.8"},
      {false, 1.5f, 2.6f, "run 2 cast"},
      {false, 1, 25, "cast"},
      {false, 1, 25.1f, ""},
  };
  for (const Row& row : rows) {
    CAPTURE(&row - rows);
    const Plan plan = PlanFight({.basicAttack = row.basic,
                                 .attackRange = 3,
                                 .activityRange = 25,
                                 .skillReach = row.reach,
                                 .distance = row.distance});
    std::vector<std::string> steps;
    if (plan.approachTo) steps.push_back(fmt::format("run {:.3g}", *plan.approachTo));
    if (plan.strikes) steps.push_back("strike");
    if (plan.casts) steps.push_back("cast");
    CHECK(fmt::format("{}", fmt::join(steps, " ")) == row.plan);
  }
  // Only the ground distance counts and the first point's height is kept. When the points all but
  // coincide there is no usable direction, so the first point is returned unchanged.
  CHECK(PointBefore({10, 5, 0}, {0, 0, 0}, 3) == Vec3(7, 5, 0));
  CHECK(PointBefore({0.05f, 5, 0}, {0, 0, 0}, 3) == Vec3(0.05f, 5, 0));
}

TEST_CASE("the first rule that holds sends the hunt to town") {
  using enum QelGenieOptions::Flag;
  constexpr uint16_t kWarrior = 105, kRogue = 107;
  struct Row {
    std::vector<int> flags;
    uint16_t potionLimit = 0, classId = kWarrior;
    std::vector<int> partyHp;  // the own character first
    bool sawParty = false;
    std::string_view reason;
  };
  const Row rows[] = {
      {.flags = {TownWithoutHp, TownWithoutMp}},
      {.flags = {TownWithoutHp, TownWithoutMp}, .potionLimit = 1, .reason = "HP potions are under the town limit."},
      {.flags = {TownWithoutMp}, .potionLimit = 1, .reason = "MP potions are under the town limit."},
      {.flags = {TownWithoutArrows}},
      {.flags = {TownWithoutArrows}, .classId = kRogue, .reason = "Out of arrows."},
      {.flags = {TownWithoutParty, TownWhenLast}, .partyHp = {9}},
      {.flags = {TownWithoutParty}, .partyHp = {9}, .sawParty = true, .reason = "The party broke up."},
      {.flags = {TownWithoutParty, TownWhenLast}, .partyHp = {9, 0, 1}, .sawParty = true},
      {.flags = {TownWhenLast}, .partyHp = {9, 0, 0}, .reason = "You are the last one alive."},
      {.flags = {PartyLeader}, .potionLimit = 1, .classId = kRogue, .partyHp = {9, 0}},
  };
  const GameTables noTables;
  QelPlayerState& me = QelPlayerState::Current();
  auto& members = QelPartyState::Current().Members;
  // Player and party are shared by the whole program, so the ids are put back after the loop, and
  // the members are cleared after each row.
  const auto before = std::pair(me.SocketId, me.ClassId);
  me.SocketId = 0;
  me.Inventory = {};
  for (const Row& row : rows) {
    CAPTURE(&row - rows);
    QelGenieOptions options;
    for (const int flag : row.flags) options.Wire.Other[size_t(flag)] = true;
    options.Wire.HpItemCount = options.Wire.MpItemCount = row.potionLimit;
    me.ClassId = row.classId;
    // The size is read before the member is added, so the ids run 0, 1, 2 and the first one
    // matches the player's own id of 0.
    for (const int hp : row.partyHp) members.push_back({.SocketId = int16_t(members.size()), .Hp = hp});
    CHECK(HuntSupplies::TownReason(options, row.sawParty) == row.reason);
    members.clear();
  }
  std::tie(me.SocketId, me.ClassId) = before;
}
