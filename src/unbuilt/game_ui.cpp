// Stands in for src/ui/core/root/game_ui.h until it is built.
#include "ui/core/root/game_ui.h"

#include "kit/unbuilt.h"

// Each call only passes its name to Unbuilt and holds no invite or exchange state.
// ui_core_root.cpp defines the same four methods, so link one file only.
void QelGameUi::RefreshFriendsPage() { Unbuilt("QelGameUi::RefreshFriendsPage"); }
void QelGameUi::ShowPartyInvite() { Unbuilt("QelGameUi::ShowPartyInvite"); }
void QelGameUi::ShowExchangeInvite() { Unbuilt("QelGameUi::ShowExchangeInvite"); }
void QelGameUi::OnExchangeStateChanged() { Unbuilt("QelGameUi::OnExchangeStateChanged"); }
