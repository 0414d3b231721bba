/*
 * Decides whether a player is a king from two sources: one name per nation given at login, and a
 * live set that counts for both nations. The live set is emptied when the server scope ends.
 */
#include "model/social/king_title_registry.h"

#include "net/records/game_scope.h"

static const EndsWith server{GameScope::Server, [] { QelKingTitleRegistry::SetLiveCandidates({}); }};

void QelKingTitleRegistry::SetFromLogin(const std::string& rizad, const std::string& varevad) {
  RizadKing = rizad;
  VarevadKing = varevad;
  Changed();
}

void QelKingTitleRegistry::SetLiveCandidates(std::span<const std::string> names) {
  _live.clear();
  for (const std::string& name : names)
    if (!Blank(name)) _live.insert(Trim(name));
  Changed();
}

bool QelKingTitleRegistry::IsKing(std::string_view playerName, uint8_t nation) {
  if (playerName.empty() || (nation != 1 && nation != 2)) return false;
  return _live.contains(playerName) || EqualFold(playerName, nation == 1 ? RizadKing : VarevadKing);
}
