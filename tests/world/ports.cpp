// What the game asks of the screens, for the tests that run without them.
#include "world/ports.h"

#include "net/session/net_session.h"

void ShowGameUi(const QelEnterGameContext&, const QelCharSelectInfo&) {}
bool PromptMonsterStone(const QelItemResolved&) { return false; }
bool UseSpecialItem(int, const QelItemResolved&) { return false; }
void EndHunt() {}
void SetGameRoutes(QelNetSession&) {}
void ShowDisconnect(bool) {}
void HideDisconnect() {}
