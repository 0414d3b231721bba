#include "app/routes/routes.h"

// What belongs to the session's own life it has taken itself.
void SetGameRoutes(QelNetSession& session) {
  SetCharacterRoutes(session);
  SetWorldRoutes(session);
  SetCombatRoutes(session);
  SetNpcRoutes(session);
  SetSocialRoutes(session);
  SetTradeRoutes(session);
}
