#pragma once
#include "engine/base/math.h"
#include "engine/scene/event.h"
#include "kit/engine.h"

// What ails the own character, as the server switches it on and off.
class QelUserStatusState {
 public:
  enum Type : uint8_t { Dot = 1, Poison, Speed, Blind, Grey };  // Dot: damage that goes on
  static inline Event<> Changed;
  static inline Event<uint8_t> OnCured;  // a type has ended, and with it the curses that brought it

  static void Apply(uint8_t type, uint8_t status);  // 1: on
  static void Reset();
  static bool Has(Type type) { return _on[type]; }
  static bool HasAny() { return HpTint().has_value(); }  // that shows
  static std::optional<Color> HpTint();                  // none: the bar's own colour

 private:
  static inline std::array<bool, Grey + 1> _on{};
};
