// Stands in for src/ui/core/root until it is built.
#include "kit/unbuilt.h"
#include "ui/core/root/game_ui.h"

// Each call only passes its name to Unbuilt. Apart from RepairGroups, these methods are also
// defined in game_ui.cpp, so the two files cannot be linked together.
void QelGameUi::RepairGroups() { Unbuilt("QelGameUi::RepairGroups"); }
void QelGameUi::RefreshFriendsPage() { Unbuilt("QelGameUi::RefreshFriendsPage"); }
void QelGameUi::ShowPartyInvite() { Unbuilt("QelGameUi::ShowPartyInvite"); }
void QelGameUi::ShowExchangeInvite() { Unbuilt("QelGameUi::ShowExchangeInvite"); }
void QelGameUi::OnExchangeStateChanged() { Unbuilt("QelGameUi::OnExchangeStateChanged"); }
