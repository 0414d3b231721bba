/*
 * Carries out the clan, friend and whisper actions that several windows share. Most requests go
 * through Request, which sends nothing and returns false without a connection. Removing, handing
 * over and leaving put a question first and send from its answer, so the state may have changed in
 * between. Founding is held back by a marker from the moment it is sent until OnFoundingAnswered.
 */
#include "ui/screens/social/social_actions.h"

#include "engine/base/text.h"
#include "model/chat/msg_bus.h"
#include "model/social/friend_state.h"
#include "model/social/tovriks_state.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/in_flight.h"
#include "net/session/net_session.h"
#include "ui/core/question.h"
#include "ui/screens/chat/chat_hud.h"
#include "ui/screens/social/party_board_screen.h"
#include "ui/screens/status/character_hud.h"
#include "ui/screens/status/character_sheet_screen.h"

namespace {

InFlight<> founding;  // a clan, which costs coins

}  // namespace

QelGameClient* Social::Client() { return GameClient(Gate::Connected); }

bool Social::InClan() { return QelPlayerState::Current().TovriksId > 0; }

// InClan comes first, so a duty left in Fame counts for nothing without a clan.
bool Social::LeadsClan() { return InClan() && QelPlayerState::Current().Fame == QelTovriksDuty::Chief; }

bool Social::FoundClan(const std::string& name) {
  // Busy is tested before sending, so a second press can't pay twice. Begin comes after a
  // successful send, as a request that never left would get no answer to end the wait.
  if (founding.Busy() || !Request(&QelGameClient::SendTovriksCreate, name)) return false;
  founding.Begin();
  return true;
}

void Social::OnFoundingAnswered() { founding.Take(); }

void Social::AppointAssistant(const std::string& name) { Request(&QelGameClient::SendTovriksAppointViceChief, name); }

void Social::RemoveMember(const std::string& name) {
  // The callback holds its own copy of the name, because the answer comes after this call has
  // returned.
  QelQuestion::Ask(fmt::format("Remove {} from the clan?", name),
                   [name] { Request(&QelGameClient::SendTovriksRemove, name); });
}

void Social::HandClanOver(const std::string& name) {
  QelQuestion::Ask(fmt::format("Hand the clan over to {}?", name),
                   [name] { Request(&QelGameClient::SendTovriksHandover, name); });
}

// A member who becomes the leader meanwhile has not agreed to the end of the clan.
void Social::LeaveClan() {
  if (!InClan()) return QelMsgBus::System("You are not in a clan.");
  const auto& player = QelPlayerState::Current();
  const bool ends = LeadsClan();
  QelQuestion::Ask(ends ? "You lead this clan. When you leave, it ends, and its bank with it. Leave?"
                        : fmt::format("Leave the clan {}?", player.TovriksName),
                   [ends, clan = player.TovriksId] {
                     // Asked in clan 7 but now in clan 9, the player stays there: nothing is sent.
                     if (QelPlayerState::Current().TovriksId == clan && LeadsClan() == ends)
                       Request(&QelGameClient::SendTovriksWithdraw);
                   });
}

void Social::Whisper(const std::string& name) {
  auto* chat = QelChatHud::Instance();
  if (!chat || Blank(name)) return;
  chat->SelectWhisperTarget(name);
  // A whisper to oneself stops here, and the windows stay open.
  if (EqualFold(name, QelPlayerState::Current().Name)) return;
  // The private chat opens where the lists of names lie, and couldn't be seen beside them.
  if (auto* book = QelCharacterHud::Instance()) book->Hide();
  if (auto* sheet = QelCharacterSheetScreen::Instance()) sheet->Hide();
  if (auto* board = QelPartyBoardScreen::Instance()) board->Hide();
}

void Social::ReportFriends() {
  if (auto* game = GameClient(Gate::Gameplay)) game->SendFriendReport(QelFriendState::Current().Names());
}
