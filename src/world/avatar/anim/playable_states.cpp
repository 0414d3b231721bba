/*
 * Chooses the state that a body plays for an action by trying names in order of preference against
 * what its animator has. QelWeaponAnimResolve names the state that suits the weapons, and fixed
 * names stand behind it for bodies that lack that one. Pick makes the tests and gives an empty
 * name when none fits. SitDown, StandUp and SwingOfClass can return a name that wasn't tested, so
 * a caller can't take every result as playable. Only the animator is stored, so each call looks
 * afresh.
 */
#include "world/avatar/anim/playable_states.h"

#include "engine/base/text.h"
#include "world/avatar/anim/weapon_anim_resolve.h"
#include "world/avatar/body/ani_states.h"
#include "world/avatar/body/chr_clip_binder.h"

using namespace QelWeaponAnimResolve;

namespace {

struct Greeting {
  uint32_t value;
  // Places left out are empty views at the end, so reaching one gives the same empty name as
  // running out.
  std::string_view states[4];  // the first that the body can play
};
constexpr Greeting kGreetings[] = {
    {1, {"ANI_GREETING0", "ANI_GREETING1"}},
    {2, {"ANI_GREETING1", "ANI_GREETING0", "ANI_GREETING2"}},
    {3, {"ANI_GREETING2", "ANI_GREETING1", "ANI_GREETING0"}},
    {11, {"ANI_WAR_CRY1", "ANI_WAR_CRY0", "ANI_WAR_CRY2"}},
    {12, {"ANI_WAR_CRY2", "ANI_WAR_CRY1", "ANI_WAR_CRY3"}},
    {13, {"ANI_WAR_CRY3", "ANI_WAR_CRY2", "ANI_WAR_CRY4", "ANI_WAR_CRY1"}},
};

}  // namespace

bool QelPlayableStates::Has(std::string_view state) const { return QelChrClipBinder::Has(_animator, state); }

// The result is one of the views passed in, so it lives only as long as the text behind it.
std::string_view QelPlayableStates::Pick(std::initializer_list<std::string_view> states) const {
  for (std::string_view state : states)
    if (Has(state)) return state;
  return "";
}

float QelPlayableStates::Length(std::string_view state, float fallback) const {
  constexpr float kUsable = 0.05f;
  if (state.empty()) return fallback;
  // A clip of 0.05 seconds or less doesn't count, and the search goes on to similar names.
  if (const float exact = QelChrClipBinder::ClipLength(_animator, state, 0); exact > kUsable) return exact;
  for (const auto& clip : QelChrClipBinder::ClipsOf(_animator)) {
    // Either name may begin with the other: for ANI_RUN, a clip named ANI_RUN_A counts, and so
    // does one named ANI. The first usable one wins.
    const bool alike = clip && (BeginsFold(clip->name, state) || BeginsFold(state, clip->name));
    if (alike && clip->length > kUsable) return clip->length;
  }
  return fallback;
}

std::string_view QelPlayableStates::Walk(bool running) const {
  return running && Has("ANI_RUN") ? "ANI_RUN" : Pick({"ANI_WALK", "ANI_RUN", "ANI_BREATH"});
}

std::string_view QelPlayableStates::Breath(const QelWeaponHands& hands, bool hostileTarget) const {
  return Pick({JudgeBreath(hands, hostileTarget), hands.IsBow ? "ANI_BOW_BREATH" : "", "ANI_BREATH"});
}

// ---- Blows and casts

std::string_view QelPlayableStates::Swing(const QelWeaponHands& hands, int variant01) const {
  std::string_view state = Pick({JudgeAttack(hands, variant01)});
  // A crossbow also marked as bow or launcher goes on to the arrow and javelin states when it
  // finds no quarrel state.
  if (state.empty() && hands.IsCrossbow)
    state = Pick({"ANI_SHOOT_QUARREL_A", "ANI_SHOOT_QUARREL_B", "ANI_CROSS_BOW_BREATH"});
  if (state.empty() && (hands.IsBow || hands.IsLauncher))
    state = Pick({"ANI_SHOOT_ARROW_A", "ANI_SHOOT_ARROW_B", "ANI_SHOOT_JAVELIN_A", "ANI_SHOOT_JAVELIN_B"});
  if (!state.empty()) return state;
  if (EffectiveWeaponClass(hands) == Staff)
    return Pick({"ANI_DAGGER_ATTACK_A0", "ANI_DAGGER_ATTACK_A1", "ANI_SPELLMAGIC0_A", "ANI_SPELLMAGIC0_B"});
  return Pick({"ANI_NAKED_ATTACK_A0", "ANI_NAKED_ATTACK_A1", "ANI_BREATH"});
}

std::string_view QelPlayableStates::SwingOfClass(uint8_t itemClass, bool dualWield, int variant01) const {
  const uint8_t right = dualWield && itemClass == 0 ? Sword : itemClass;
  // With two weapons, an axe or a dagger is paired with its own kind and anything else with a
  // sword. Class 0 becomes a sword in each hand.
  const uint8_t offHand = itemClass == Axe || itemClass == Dagger ? itemClass : Sword;
  const std::string_view state = JudgeAttack(FromClasses(right, dualWield ? offHand : 0), variant01);
  return state.empty() ? Pick({"ANI_NAKED_ATTACK_A0", "ANI_NAKED_ATTACK_A1"}) : state;
}

std::string_view QelPlayableStates::SwingInstead(const QelWeaponHands& hands) const {
  const bool ranged = hands.IsBow || hands.IsLauncher;
  std::string_view state;
  if (hands.IsCrossbow) state = Pick({"ANI_SHOOT_QUARREL_A", "ANI_SHOOT_QUARREL_B"});
  if (state.empty() && ranged) state = Pick({"ANI_SHOOT_ARROW_A", "ANI_SHOOT_JAVELIN_A"});
  // This takes variant 0, while Swing leaves the variant to its caller.
  if (!ranged && EffectiveWeaponClass(hands) != 0) state = Pick({JudgeAttack(hands, 0)});
  return Pick({state, "ANI_NAKED_ATTACK_A0", "ANI_SWORD_ATTACK_A0", "ANI_ATTACK_WITH_WEAPON_WHEN_MOVE"});
}

std::string_view QelPlayableStates::Cast(std::string_view requested, const QelWeaponHands& hands) const {
  // The caller's own view comes back here, so its text must outlive the result.
  if (Has(requested)) return requested;
  if (requested.starts_with("ANI_SPELLMAGIC")) {
    return Pick({"ANI_SPELLMAGIC0_A", "ANI_SPELLMAGIC2_A", "ANI_SPELLMAGIC0_B", "ANI_SPELLMAGIC2_B",
                 "ANI_SPELLMAGIC1_A", "ANI_SPELLMAGIC3_A"});
  }
  return requested.starts_with("ANI_SHOOT_") ? Pick({Type2ShootStart(hands)}) : "";
}

int QelPlayableStates::ActFor(int raw, const QelWeaponHands& hands) const {
  if (raw <= 0) return 0;
  // The number as given comes before the remapped one; 0 means that the body has neither.
  for (int act : {raw, RemapSkillAct(raw, hands)})
    if (Has(QelEAni::ToStateName(act))) return act;
  return 0;
}

int QelPlayableStates::Type1Act(int act1, int act2, int act3, const QelWeaponHands& hands) const {
  const int act = ActFor(SelectType1Act(act1, act2, act3, hands), hands);
  // If the chosen act can't be played even when remapped, the first act gets its own try.
  return act ? act : ActFor(act1, hands);
}

// ---- Sitting, greeting and dying

std::string_view QelPlayableStates::SitDown(bool wings) const {
  return SitsOnWings(wings) ? "ANI_WING_SITDOWN" : "ANI_SITDOWN";
}

// The wings are judged by ANI_WING_SITDOWN. A body with that state but no winged breath stays in
// the winged sitting state and doesn't drop to the ground pose.
std::string_view QelPlayableStates::SitBreath(bool wings) const {
  const std::string_view breath = SitsOnWings(wings) ? "ANI_WING_SITDOWN_BREATH" : "ANI_SITDOWN_BREATH";
  return Has(breath) ? breath : SitDown(wings);
}

std::string_view QelPlayableStates::StandUp(bool wings) const {
  return SitsOnWings(wings) && Has("ANI_WING_STANDUP") ? "ANI_WING_STANDUP" : "ANI_STANDUP";
}

// For value 12, a body that has only ANI_WAR_CRY3 passes over 2 and 1 and plays 3. A value not in
// the table, such as 4, gives an empty name.
std::string_view QelPlayableStates::Emote(uint32_t value) const {
  const auto* greeting = std::ranges::find(kGreetings, value, &Greeting::value);
  if (greeting == std::end(kGreetings)) return "";
  const auto& [first, second, third, fourth] = greeting->states;
  return Pick({first, second, third, fourth});
}

std::string_view QelPlayableStates::Death() const {
  return Pick({"ANI_DEAD_NEATLY", "ANI_DEAD_ROLL", "ANI_DEAD_KNOCKDOWN"});
}
