// Whether a name that a player has typed is the one that the server writes. "i", "ı", "I" and "İ" are one letter, as
// not every keyboard has all four.
//
//   if (SameName("ilker", "İLKER")) ...
#pragma once
#include "engine/base/text.h"

inline bool SameName(std::string_view a, std::string_view b) {
  return engine::EqualFold(engine::Lower(a), engine::Lower(b));
}
