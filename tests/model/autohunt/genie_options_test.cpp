/*
 * Checks the limits on loaded hunting options and the rules for filling skill and item slots. The
 * second test loads small tables, then runs its cases through one options object, so a slot keeps
 * what an earlier case put there. Each attempt is judged by its result, its refusal text and what
 * the slot reads afterwards.
 */
#include "model/autohunt/genie_options.h"

#include <doctest/doctest.h>

#include "model/items/item_database.h"
#include "model/skills/skill_database.h"
#include "support/game_tables.h"

TEST_CASE("wishes that were never set, or set too high") {
  QelGenieOptions options;
  CHECK(options.AttackRange() == 1);
  // Loaded values above the limit come back capped: an activity range of 200 reads as 50 and a
  // recovery rate of 200 as 100. The MP potion rate is not given here and reads as 40.
  options.Load({.AttackType = 3, .RecoveryRate = 200, .ActivityRange = 200});
  CHECK(options.AttackRange() == 20);
  CHECK(options.ActRange() == 50);
  CHECK(options.SkillRecoveryRate() == 100);
  CHECK(options.PotionRate(QelGenieOptions::Mp) == 40);
  // Switching on what is already on keeps type 3; going through off first loses it, and the type
  // restarts at 1.
  options.SetAutoRAttack(true);
  CHECK(options.Wire.AttackType == 3);
  options.SetAutoRAttack(false);
  options.SetAutoRAttack(true);
  CHECK(options.Wire.AttackType == 1);
  options.SetEtc(4, true);
  options.SetEtc(9, true);
  CHECK(options.Wire.Other[QelGenieOptions::TownWhenLast]);
  CHECK(options.Etc(4));
  CHECK_FALSE(options.Etc(10));
}

TEST_CASE("where skills and items may go") {
  const GameTables tables(
      {{"SKILL_MAGIC_MAIN", R"([{"SkillID":101001,"Type1":1,"Target":7},{"SkillID":101002,"Type1":3,"Target":1},
                                {"SkillID":101003,"Type1":4,"Target":1}])"},
       {"SKILL_MAGIC_3", R"([{"SkillID":101002,"DirectType":1,"StartDamage":50}])"},
       {"ITEM_ORG",
        R"([{"ItemID":389010000,"strName":"Potion of HP","Ext":200},{"ItemID":389020000,"strName":"Mana stone","Ext":200},
                        {"ItemID":389030000,"strName":"Pet HP potion","Ext":200},{"ItemID":379010000,"strName":"Speed Scroll","Ext":200}])"}},
      {QelItemDatabase::Invalidate, QelSkillDatabase::Invalidate});
  constexpr uint32_t kBlow = 101001, kHeal = 101002, kBuff = 101003;
  constexpr uint32_t kHp = 389010000, kMp = 389020000, kPet = 389030000, kScroll = 379010000;
  // Places have two addresses, one by tab and one running number: 1002 is also 3, 2000 is 9 and
  // 4011 is 24. alsoAt names the second address, with 0 for no such check. The tab address is the
  // stricter one: 1002 refuses a potion, while 5 takes it and shows it at 1004.
  struct {
    int slot;
    uint32_t id;
    std::string_view reject;
    int alsoAt = 0;
  } cases[] = {
      {1002, kBlow, "", 3},
      {1002, kHeal, "Put HP / MP skills on the Recovery tab."},
      {1002, kHp, "Attack slots accept attack skills only."},
      {2000, kHeal, "", 9},
      {2000, kHp, "Put potions on the HP, MP or pet row."},
      {2000, kBuff, "Recovery slots accept HP / MP skills."},
      {3000, kHp, "", 0},
      {3001, kPet, "", 0},
      {3002, kMp, "", 0},
      {3001, kMp, "Pet row accepts a pet potion."},
      {3002, kPet, "This row accepts an HP or MP potion."},
      {4011, kBuff, "", 24},
      {13, kScroll, "", 4000},
      {4000, kBlow, "Support slots accept buffs and scrolls."},
      {5000, kBlow, "", 0},
      {5, kHp, "", 1004},
      {12, kBlow, "That slot cannot hold this."},
      {1002, 0, "", 3},
  };
  QelGenieOptions options;
  for (const auto& each : cases) {
    CAPTURE(each.slot);
    CAPTURE(each.id);
    std::string_view reject;
    // A refused item must leave the slot as it was, so the old content is read before the attempt.
    const uint32_t before = options.ReadSlot(each.slot);
    CHECK(options.TryAssign(each.slot, each.id, reject) == each.reject.empty());
    CHECK(reject == each.reject);
    CHECK(options.ReadSlot(each.slot) == (each.reject.empty() ? each.id : before));
    if (each.alsoAt) CHECK(options.ReadSlot(each.alsoAt) == each.id);
  }
}
