// QelCmdActions: what the buttons of the command bar and the rows of the command list do. Each may be called at any
// time: it does nothing, or tells the player why not.
//
//   QelCmdActions::SendTown();
//   if (QelCmdActions::PartyBlocked()) return;
#pragma once

namespace QelCmdActions {

// The player's two switches, which survive a restart.
bool TradeBlocked();
bool PartyBlocked();
void SetTradeBlocked(bool blocked);
void SetPartyBlocked(bool blocked);

void SendTown();
void ExitToCharacterSelect();
void SendEmote(uint32_t value);  // 1 to 3 greet, 11 to 13 provoke
void RequestDataSave();

// These concern the target, or ask for a name.
void TradeOrNpc();
void InviteParty();
void OpenWhisperPrompt();
void OpenRecommendPrompt();
void OpenIndividualBattle();
void SendChallenge(const std::string& name);
void ClanInviteTarget();
void ClanWithdraw();

void ToggleCmdList();
void TogglePartyRecruit();
void OpenClanPage();
void OpenMerchant();
void ToggleZur();
void Stub(std::string_view label);  // says that there is no such thing yet

}  // namespace QelCmdActions
