/*
 * Sums up the two hands once and derives every name and act from that summary. FromEquipped and
 * FromClasses both end in Build, which sets the flags and AnimClass that the later choices rely
 * on, so a summary filled in by hand must set them too. JudgeAttack finds most swings by the place
 * of the stance that JudgeBreath returns, so a changed stance name changes the swings with it.
 * Skill acts are fitted by moving them from one weapon's family to another's. Nothing is kept
 * between calls.
 */
#include "world/avatar/anim/weapon_anim_resolve.h"

#include "model/items/item_database.h"
#include "model/items/item_resolved.h"
#include "model/items/item_slot_map.h"
#include "model/units/player_state.h"
#include "model/units/targetable.h"
#include "world/avatar/body/ani_states.h"
#include "world/units/buff_runtime.h"

using QelItemSlotMap::IsWeaponClass;

namespace QelWeaponAnimResolve {
namespace {

// Indices into the equipped items. HeldItem takes a span too short for them as an empty hand.
constexpr size_t kRightHandSlot = 6, kLeftHandSlot = 8;

// Each pair is the first id and the number of ids. The runs join without gap or overlap from 112
// to 135, so an act belongs to one family at most.
constexpr SkillFamily kAxeSkills{112, 4}, kDaggerSkills{116, 2}, kDualSkills{118, 2}, kBluntSkills{120, 4},
    kPolearmSkills{124, 2}, kSpearSkills{126, 2}, kSwordSkills{128, 4}, kAxe2HSkills{132, 2}, kSword2HSkills{134, 2};

bool IsAnyOf(uint8_t itemClass, std::initializer_list<uint8_t> classes) {
  return std::ranges::find(classes, itemClass) != classes.end();
}

// A missing slot, an empty one and an item without basic data all give a default item, so callers
// need no checks of their own.
QelItemBasic HeldItem(std::span<const QelItemData> equipped, size_t slot) {
  if (slot >= equipped.size() || equipped[slot].IsEmpty()) return {};
  return QelItemDatabase::Resolve(equipped[slot].ItemId).Basic.value_or(QelItemBasic());
}

std::string_view MeleeStance(const QelWeaponHands& hands) {
  const float weight = EffectiveWeaponWeight(hands);
  switch (EffectiveWeaponClass(hands)) {
    case Dagger: return "ANI_DAGGER_BREATH_A";
    // The limit itself is already heavy: a sword of weight 4.9 takes A, one of 5 takes B.
    case Sword: return weight < WeightStandSword ? "ANI_SWORD_BREATH_A" : "ANI_SWORD_BREATH_B";
    case Sword2H: return "ANI_SWORD2H_BREATH_A";
    case Axe: return weight < WeightStandAxe ? "ANI_AXE_BREATH_A" : "ANI_AXE_BREATH_B";
    case Axe2H:
    case Mace2H: return "ANI_BLUNT2H_BREATH_A";
    case Mace: return weight < WeightStandBlunt ? "ANI_BLUNT_BREATH_A" : "ANI_BLUNT_BREATH_B";
    case Spear: return "ANI_SPEAR_BREATH_A";
    case Polearm: return "ANI_POLEARM_BREATH_A";
    // This is the peaceful stance, so JudgeAttack has to pick the staff's swing before it looks
    // beside the stance in the table.
    case Staff: return "ANI_BREATH";
    // A shield decides only when no weapon above did; beside a sword, the sword's stance wins.
    default: return hands.RhClass == Shield || hands.LhClass == Shield ? "ANI_SHIELD_BREATH_A" : "ANI_NAKED_BREATH_A";
  }
}

}  // namespace

QelWeaponHands Build(uint8_t rhClass, uint8_t lhClass, float rhWeight, float lhWeight, int16_t delayCs,
                     int16_t rangeDeci) {
  // Either hand will do, so a bow carried in the left one is recognised too.
  const auto holds = [&](uint8_t itemClass) { return rhClass == itemClass || lhClass == itemClass; };
  QelWeaponHands hands{.RhClass = rhClass,
                       .LhClass = lhClass,
                       .RhWeight = rhWeight,
                       .LhWeight = lhWeight,
                       .AttackIntervalCs = delayCs,
                       .AttackRangeDeci = rangeDeci,
                       .IsDual = IsDualPair(rhClass, lhClass),
                       .IsBow = IsBowClass(rhClass) || IsBowClass(lhClass),
                       .IsCrossbow = holds(BowCross),
                       .IsLongBow = holds(BowLong),
                       .IsShortBow = holds(Bow),
                       .IsLauncher = holds(Launcher),
                       .BothDaggers = rhClass == Dagger && lhClass == Dagger};
  // Comes last because it reads the classes that have just been stored.
  hands.AnimClass = EffectiveWeaponClass(hands);
  return hands;
}

// The left weight is taken as 0, so a weapon held only in the left hand gets its light stance.
QelWeaponHands FromClasses(uint8_t rhClass, uint8_t lhClass, float rhWeight, int16_t delayCs, int16_t rangeDeci) {
  return Build(rhClass, lhClass, rhWeight, 0, delayCs, rangeDeci);
}

QelWeaponHands FromEquipped(std::span<const QelItemData> equipped) {
  const QelItemBasic right = HeldItem(equipped, kRightHandSlot);
  const QelItemBasic left = HeldItem(equipped, kLeftHandSlot);
  // One second and two metres, for bare hands and for items that state no values of their own.
  int16_t interval = 100;
  int16_t range = 20;
  const auto takeTiming = [&](const QelItemBasic& item) {
    if (item.SiAttackInterval >= 1) interval = item.SiAttackInterval;
    if (item.SiAttackRange >= 1) range = item.SiAttackRange;
  };
  takeTiming(right);
  // With a weapon in each hand the right one sets the pace. The left one does so only when the
  // right holds no weapon, and a shield there changes nothing.
  if (IsWeaponClass(left.ByClass) && !IsWeaponClass(right.ByClass)) takeTiming(left);
  // Item weights are in tenths: 50 becomes 5, just enough for the heavy sword stance.
  return Build(right.ByClass, left.ByClass, right.SiWeight / 10.f, left.SiWeight / 10.f, interval, range);
}

QelWeaponHands FromLocalEquipped() { return FromEquipped(QelPlayerState::Current().Equipped); }

bool IsDoubleClass(uint8_t itemClass) {
  return IsAnyOf(itemClass, {Sword2H, Axe2H, Mace2H, Polearm, Pickaxe, Stick, Rod});
}

// Only the right hand is asked, unlike in EffectiveWeaponClass.
bool IsDoubleHanded(const QelWeaponHands& hands) { return IsDoubleClass(hands.RhClass); }

// The left hand counts only when the right one is empty; a shield in the right hides it.
bool IsJamadar(const QelWeaponHands& hands) { return (hands.RhClass ? hands.RhClass : hands.LhClass) == Jamadar; }

uint8_t EffectiveWeaponClass(const QelWeaponHands& hands) {
  if (IsWeaponClass(hands.RhClass)) return hands.RhClass;
  return IsWeaponClass(hands.LhClass) ? hands.LhClass : 0;
}

// Must choose the same hand as EffectiveWeaponClass, or a stance would be judged by the other
// hand's weight.
float EffectiveWeaponWeight(const QelWeaponHands& hands) {
  return IsWeaponClass(hands.RhClass) ? hands.RhWeight : hands.LhWeight;
}

std::string_view JudgeBreath(const QelWeaponHands& hands, bool hostileTarget) {
  if (!hostileTarget) return "ANI_BREATH";
  if (hands.IsLauncher) return "ANI_LAUNCHER_BREATH";
  // A crossbow has IsBow set as well, so it must be asked for first.
  if (hands.IsCrossbow) return "ANI_CROSS_BOW_BREATH";
  if (hands.IsBow) return "ANI_BOW_BREATH";
  // Comes before MeleeStance, which sees one weapon only. The right hand's weight against the
  // sword limit decides, for axes too.
  if (hands.IsDual) return hands.RhWeight < WeightStandSword ? "ANI_DUAL_BREATH_A" : "ANI_DUAL_BREATH_B";
  return MeleeStance(hands);
}

std::string_view JudgeAttack(const QelWeaponHands& hands, int variant01) {
  // Only the lowest bit counts, so a running counter may be passed.
  const int variant = variant01 & 1;
  if (EffectiveWeaponClass(hands) == Staff) return "ANI_DAGGER_ATTACK_A0";
  if (hands.IsLauncher || hands.IsBow) return variant ? Type2ShootEnd(hands) : Type2ShootStart(hands);
  // The two swings of a stance follow it in the table of animations.
  const int stance = QelEAni::IndexOf(JudgeBreath(hands, true));
  // Without this check an unknown stance, at a negative index, would end up at the first entries
  // of the table.
  return stance < 0 ? "" : QelEAni::ToStateName(stance + 1 + variant);
}

std::string_view Type2ShootStart(const QelWeaponHands& hands) {
  if (hands.IsLauncher) return "ANI_SHOOT_JAVELIN_A";
  return hands.IsCrossbow ? "ANI_SHOOT_QUARREL_A" : "ANI_SHOOT_ARROW_A";
}

std::string_view Type2ShootEnd(const QelWeaponHands& hands) {
  if (hands.IsLauncher) return "ANI_SHOOT_JAVELIN_B";
  return hands.IsCrossbow ? "ANI_SHOOT_QUARREL_B" : "ANI_SHOOT_ARROW_B";
}

// An act of 0 or less means that the skill has none for this weapon, and act1 is used instead.
int SelectType1Act(int act1, int act2, int act3, const QelWeaponHands& hands) {
  if (IsDoubleHanded(hands) && act2 > 0) return act2;
  return IsJamadar(hands) && act3 > 0 ? act3 : act1;
}

int PickType1Act(int act1, int act2, const QelWeaponHands& hands) {
  // This act is kept whatever the weapon is; RemapSkillAct spares it as well.
  if (act1 == AniSkillSword2H1 || act2 == AniSkillSword2H1) return AniSkillSword2H1;
  if (const auto family = TrySkillFamilyForWeapon(hands)) {
    // An act that fits already beats a remapped one: with a sword, acts 113 and 129 give 129,
    // though 113 comes first.
    if (ActInFamily(act1, *family)) return act1;
    if (ActInFamily(act2, *family)) return act2;
  }
  return RemapSkillAct(act1 >= 1 ? act1 : act2, hands);
}

std::optional<SkillFamily> TrySkillFamilyForWeapon(const QelWeaponHands& hands) {
  // Must precede the switch, since AnimClass names only the right hand's sword or axe.
  if (hands.IsDual) return kDualSkills;
  switch (hands.AnimClass) {
    case Dagger: return kDaggerSkills;
    case Sword: return kSwordSkills;
    case Sword2H: return kSword2HSkills;
    case Axe: return kAxeSkills;
    case Axe2H: return kAxe2HSkills;
    case Mace:
    case Mace2H: return kBluntSkills;
    case Spear: return kSpearSkills;
    case Polearm: return kPolearmSkills;
    default: return std::nullopt;
  }
}

std::optional<SkillFamily> TrySkillFamilyForAct(int act) {
  for (SkillFamily family : {kAxeSkills, kDaggerSkills, kDualSkills, kBluntSkills, kPolearmSkills, kSpearSkills,
                             kSwordSkills, kAxe2HSkills, kSword2HSkills})
    if (ActInFamily(act, family)) return family;
  return std::nullopt;
}

int RemapSkillAct(int act, const QelWeaponHands& hands) {
  const auto from = TrySkillFamilyForAct(act);
  const auto to = TrySkillFamilyForWeapon(hands);
  if (act == AniSkillSword2H1 || !from || !to) return act;
  // Keeps the act's place in its family, or takes the last one when the new family is shorter. Axe
  // act 114 is at place 2: a sword gets 130, a dagger 117.
  return to->Start + std::min(act - from->Start, to->Count - 1);
}

float SwingSeconds(const QelWeaponHands& hands, bool scaleAttackSpeed) {
  // The floor applies before the buff, which may go below it: an interval of 80 becomes 0.9
  // seconds, and 0.6 at a multiplier of 1.5. Multipliers up to 1.01, slowing ones included, change
  // nothing.
  const float seconds = std::max(hands.AttackIntervalCs >= 1 ? hands.AttackIntervalCs / 100.f : 1.f, 0.9f);
  const auto* buffs = scaleAttackSpeed ? QelBuffRuntime::Instance() : nullptr;
  return buffs && buffs->AttackSpeedMul() > 1.01f ? seconds / buffs->AttackSpeedMul() : seconds;
}

bool HasHostileTarget(const QelTargetable* unit) { return unit && !unit->IsDead && unit->ServerIsTarget(); }

}  // namespace QelWeaponAnimResolve
