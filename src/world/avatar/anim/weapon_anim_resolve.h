// Turns what a player holds into the names of animation states: stance, swing, shot and weapon skill.
//
//   const QelWeaponHands hands = QelWeaponAnimResolve::FromLocalEquipped();
//   driver.PlayAttack(QelWeaponAnimResolve::JudgeAttack(hands, variant), 1, true);
#pragma once

class QelTargetable;
struct QelItemData;

// A summary of both hands. Classes are those of the item table, 0 for an empty hand.
struct QelWeaponHands {
  uint8_t RhClass = 0, LhClass = 0;
  float RhWeight = 0, LhWeight = 0;
  int16_t AttackIntervalCs = 0;  // hundredths of a second
  int16_t AttackRangeDeci = 0;   // tenths of a metre
  uint8_t AnimClass = 0;         // chooses the family of weapon skills
  bool IsDual = false;           // one-handed swords or axes in both hands
  bool IsBow = false;            // a short bow, a long bow or a crossbow
  bool IsCrossbow = false, IsLongBow = false, IsShortBow = false, IsLauncher = false;
  bool BothDaggers = false;
};

namespace QelWeaponAnimResolve {

inline constexpr uint8_t Dagger = 11, Crow = 12, Sword = 21, Sword2H = 22, Axe = 31, Axe2H = 32, Mace = 41, Mace2H = 42,
                         Knuckle = 43, Spear = 51, Polearm = 52, Shield = 60, Pickaxe = 61, Stick = 62, Rod = 63,
                         Bow = 70, BowCross = 71, BowLong = 80, Earring = 91, Launcher = 100, Staff = 110,
                         Jamadar = 140, PriestWeapon = 181;

// From these weights on, a weapon is held in its heavy stance.
inline constexpr float WeightStandSword = 5, WeightStandAxe = 5, WeightStandBlunt = 8;
inline constexpr int AniSkillSword2H1 = 135;

// A run of animation ids that belong to one kind of weapon.
struct SkillFamily {
  int Start = 0, Count = 0;
};

QelWeaponHands Build(uint8_t rhClass, uint8_t lhClass, float rhWeight, float lhWeight, int16_t delayCs,
                     int16_t rangeDeci);
QelWeaponHands FromClasses(uint8_t rhClass, uint8_t lhClass, float rhWeight = 0, int16_t delayCs = 100,
                           int16_t rangeDeci = 20);
QelWeaponHands FromEquipped(std::span<const QelItemData> equipped);
QelWeaponHands FromLocalEquipped();

bool IsDoubleClass(uint8_t itemClass);
constexpr bool IsSword1H(uint8_t itemClass) { return itemClass == Sword; }
constexpr bool IsAxe1H(uint8_t itemClass) { return itemClass == Axe; }
constexpr bool IsBowClass(uint8_t itemClass) {
  return itemClass == Bow || itemClass == BowCross || itemClass == BowLong;
}
constexpr bool IsLauncherClass(uint8_t itemClass) { return itemClass == Launcher; }
constexpr bool IsDualPair(uint8_t right, uint8_t left) {
  return (IsSword1H(right) || IsAxe1H(right)) && (IsSword1H(left) || IsAxe1H(left));
}
bool IsDoubleHanded(const QelWeaponHands&);
bool IsJamadar(const QelWeaponHands&);

// Of the right hand when it holds a weapon, else of the left one.
uint8_t EffectiveWeaponClass(const QelWeaponHands&);
float EffectiveWeaponWeight(const QelWeaponHands&);

std::string_view JudgeBreath(const QelWeaponHands&, bool hostileTarget);
std::string_view JudgeAttack(const QelWeaponHands&, int variant01);
std::string_view Type2ShootStart(const QelWeaponHands&);
std::string_view Type2ShootEnd(const QelWeaponHands&);

// A skill names up to three acts, which are animation ids. These choose one and fit it to the weapon.
int SelectType1Act(int act1, int act2, int act3, const QelWeaponHands&);
int PickType1Act(int act1, int act2, const QelWeaponHands&);
std::optional<SkillFamily> TrySkillFamilyForWeapon(const QelWeaponHands&);
std::optional<SkillFamily> TrySkillFamilyForAct(int act);
constexpr bool ActInFamily(int act, SkillFamily family) {
  return act >= family.Start && act < family.Start + family.Count;
}
int RemapSkillAct(int act, const QelWeaponHands&);

float SwingSeconds(const QelWeaponHands&, bool scaleAttackSpeed);
bool HasHostileTarget(const QelTargetable*);

}  // namespace QelWeaponAnimResolve
