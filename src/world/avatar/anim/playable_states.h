// QelPlayableStates: which of its animation states a body plays for an action, and for the weapons that it holds.
// Bodies lack some states, so each choice has others to fall back to; an empty name means that the body can't do it at
// all.
//
//   const QelPlayableStates states(animator);
//   if (const auto swing = states.Swing(hands, 1); !swing.empty()) Play(swing);
#pragma once
#include "engine/render/animation.h"
#include "kit/engine.h"

struct QelWeaponHands;

class QelPlayableStates {
 public:
  explicit QelPlayableStates(Ref<Animator> animator) : _animator(animator) {}

  bool Has(std::string_view state) const;
  std::string_view Pick(std::initializer_list<std::string_view> states) const;  // the first that the body can play
  float Length(std::string_view state, float fallback) const;                   // also of a state with a similar name

  std::string_view Walk(bool running) const;
  std::string_view Breath(const QelWeaponHands&, bool hostileTarget) const;

  // ---- Blows and casts
  std::string_view Swing(const QelWeaponHands&, int variant01) const;
  std::string_view SwingOfClass(uint8_t itemClass, bool dualWield, int variant01) const;
  std::string_view SwingInstead(const QelWeaponHands&) const;  // of one that was asked for and is missing
  std::string_view Cast(std::string_view requested, const QelWeaponHands&) const;
  int Type1Act(int act1, int act2, int act3, const QelWeaponHands&) const;  // 0: none

  // ---- Sitting, greeting and dying
  std::string_view SitDown(bool wings) const;
  std::string_view SitBreath(bool wings) const;
  std::string_view StandUp(bool wings) const;
  std::string_view Emote(uint32_t value) const;
  std::string_view Death() const;

 private:
  bool SitsOnWings(bool wings) const { return wings && Has("ANI_WING_SITDOWN"); }
  int ActFor(int raw, const QelWeaponHands&) const;

  Ref<Animator> _animator;
};
