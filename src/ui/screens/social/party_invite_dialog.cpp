/*
 * Takes a pending party invitation from the shared party state to the player and the answer to the
 * server. Both ways of asking end in AnswerStatic, which sends the reply and then clears the
 * pending invitation. The dialog's own buttons go through Answer, which hides it as well.
 */
#include "ui/screens/social/party_invite_dialog.h"

#include "model/chat/msg_bus.h"
#include "model/social/party_state.h"
#include "net/game_client/game_client.h"
#include "ui/core/root/cmd_actions.h"
#include "ui/core/ui_groups.h"
#include "ui/mobile/invite_hud.h"
#include "ui/mobile/mobile_panel_layout.h"
#include "ui/screens/social/page_elements.h"
#include "ui/screens/social/social_actions.h"

void QelPartyInviteDialog::Bind(const QelUifBuilder::BuildResult& ui) {
  if (!_dialog.Bind(ui, QelUiGroups::PartyAccess)) return;
  WireButtons(*_dialog.Root(), "btn_ok", *this, [this] { Answer(true); });
  WireButtons(*_dialog.Root(), "btn_cancel", *this, [this] { Answer(false); });
  Hide();
  auto& party = QelPartyState::Current();
  party.InvitePrompt.Set(*this, &QelPartyInviteDialog::ShowPending);
  // The invitation may have come before this dialog was bound, when nobody listened to
  // InvitePrompt yet.
  if (party.PendingInviterSocketId > 0) ShowPending();
}

void QelPartyInviteDialog::ShowPending() {
  // With party requests blocked, the inviter is refused at once and the player isn't asked.
  if (QelCmdActions::PartyBlocked()) return AnswerStatic(false);
  const std::string name = QelPartyState::Current().PendingInviterName;
  if (QelQelmInviteHud::TryShowParty(name.empty() ? "Someone" : name, AnswerStatic)) return;
  Node* root = _dialog.Root();
  if (!root) return QelMsgBus::System(name.empty() ? "Party invite received." : name + " invited you to a party.");
  WriteElement(*root, "text_msg", name.empty() ? "Join the party?" : name + " invited you to a party. Accept?");
  root->SetActive(true);
  root->SetIndex(-1);
  QelMobilePanelLayout::RaiseInvitation(*root->rect);
}

void QelPartyInviteDialog::Answer(bool accept) {
  AnswerStatic(accept);
  Hide();
}

void QelPartyInviteDialog::AnswerStatic(bool accept) {
  Social::Request(&QelGameClient::SendPartyPermit, accept);
  auto& party = QelPartyState::Current();
  // Set only on acceptance; inviting somebody oneself sets it back in InviteTargetOrSelected.
  if (accept) party.AwaitingRosterAsJoiner = true;
  party.ClearPendingInvite();
}
