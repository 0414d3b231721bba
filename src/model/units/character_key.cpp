/*
 * Appends the current player's name to a prefix, or the substitute while it is empty.
 */
#include "model/units/character_key.h"

#include "model/units/player_state.h"

std::string KeyFor(std::string_view prefix, std::string_view withoutName) {
  const std::string& name = QelPlayerState::Current().Name;
  return fmt::format("{}{}", prefix, name.empty() ? withoutName : std::string_view(name));
}
