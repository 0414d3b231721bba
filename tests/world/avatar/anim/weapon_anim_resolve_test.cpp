/*
 * Checks how weapon classes turn into animation names and skill acts. FromClasses makes a
 * description of both hands, and JudgeBreath, JudgeAttack and PickType1Act read it; no node or
 * clip is needed.
 */
#include "world/avatar/anim/weapon_anim_resolve.h"

#include <doctest/doctest.h>

using namespace QelWeaponAnimResolve;

TEST_CASE("what the hands hold chooses the stance and the second blow") {
  struct Case {
    uint8_t right = 0;
    uint8_t left = 0;
    float weight = 0;
    std::string_view stance;
    std::string_view blow;
  };
  // Weight 5 moves a sword from the A to the B clips, while a mace stays with A. A shield counts
  // only without a weapon in the right hand, and weapons in both hands count as a pair.
  const Case cases[] = {
      {.stance = "ANI_NAKED_BREATH_A", .blow = "ANI_NAKED_ATTACK_A1"},
      {.left = Shield, .stance = "ANI_SHIELD_BREATH_A", .blow = "ANI_SHIELD_ATTACK_A1"},
      {.right = Sword, .left = Shield, .weight = 4.9f, .stance = "ANI_SWORD_BREATH_A", .blow = "ANI_SWORD_ATTACK_A1"},
      {.right = Sword, .weight = 5, .stance = "ANI_SWORD_BREATH_B", .blow = "ANI_SWORD_ATTACK_B1"},
      {.right = Mace, .weight = 5, .stance = "ANI_BLUNT_BREATH_A", .blow = "ANI_BLUNT_ATTACK_A1"},
      {.right = Sword, .left = Axe, .stance = "ANI_DUAL_BREATH_A", .blow = "ANI_DUAL_ATTACK_A1"},
      {.right = Staff, .stance = "ANI_BREATH", .blow = "ANI_DAGGER_ATTACK_A0"},
      {.left = BowCross, .stance = "ANI_CROSS_BOW_BREATH", .blow = "ANI_SHOOT_QUARREL_B"},
  };
  for (const Case& c : cases) {
    CAPTURE(c.stance);
    const QelWeaponHands hands = FromClasses(c.right, c.left, c.weight);
    CHECK(JudgeBreath(hands, true) == c.stance);
    // With false, every one of these weapons gives the plain idle clip.
    CHECK(JudgeBreath(hands, false) == "ANI_BREATH");
    CHECK(JudgeAttack(hands, 1) == c.blow);
  }
}

TEST_CASE("a skill's animation is fitted to the weapon") {
  const QelWeaponHands dagger = FromClasses(Dagger, 0);
  // A second act of 0 means that the skill names none, and the first one has to be converted.
  CHECK(PickType1Act(128, 117, dagger) == 117);  // the act that is made for it
  CHECK(PickType1Act(128, 0, dagger) == 116);    // the same place in its own family
  // 128 goes to 116, so 131 would go to 119; the family ends at 117.
  CHECK(PickType1Act(131, 0, dagger) == 117);    // the last one of a shorter family
  // The named act is kept even though the hands hold a dagger.
  CHECK(PickType1Act(128, AniSkillSword2H1, dagger) == AniSkillSword2H1);
  // The staff leaves the first act as it is.
  CHECK(PickType1Act(128, 0, FromClasses(Staff, 0)) == 128);
}
