// The party commands that many windows share. A refused one tells the player why.
//
//   QelPartyActions::InviteTargetOrSelected(row.Name);
//   QelPartyActions::InviteTargetOrSelected();            // the target
#pragma once

class QelGameClient;

namespace QelPartyActions {

void InviteTargetOrSelected(std::string_view overrideName = "");
std::string ResolveInviteName(std::string_view overrideName);  // empty: nobody

// A member leaves. The leader removes the selected member, or else is asked whether the party shall end.
void DisbandOrLeave();
void DisbandOrLeave(QelGameClient& game);

}  // namespace QelPartyActions
