#include "ui/screens/social/social_actions.h"

#include "model/social/friend_state.h"
#include "model/social/tovriks_state.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/records/in_flight.h"
#include "net/session/net_session.h"
#include "ui/core/question.h"
#include "ui/screens/chat/chat_hud.h"

namespace {

InFlight<> founding;  // a clan, which costs coins

}  // namespace

QelGameClient* Social::Client() { return GameClient(Gate::Connected); }

bool Social::InClan() { return QelPlayerState::Current().TovriksId > 0; }

bool Social::LeadsClan() { return InClan() && QelPlayerState::Current().Fame == QelTovriksDuty::Chief; }

bool Social::FoundClan(const std::string& name) {
  if (founding.Busy() || !Request(&QelGameClient::SendTovriksCreate, name)) return false;
  founding.Begin();
  return true;
}

void Social::OnFoundingAnswered() { founding.Take(); }

void Social::LeaveClan() {
  if (!InClan()) return;
  const auto leave = [] { Request(&QelGameClient::SendTovriksWithdraw); };
  if (!LeadsClan()) return leave();
  QelQuestion::Ask("You lead this clan. When you leave, it ends, and its bank with it. Leave?", leave);
}

void Social::Whisper(const std::string& name) {
  if (auto* chat = QelChatHud::Instance()) chat->SelectWhisperTarget(name);
}

void Social::ReportFriends() {
  if (auto* game = GameClient(Gate::Gameplay)) game->SendFriendReport(QelFriendState::Current().Names());
}
