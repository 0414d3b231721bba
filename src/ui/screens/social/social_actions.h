// What several windows about party, friends and clan do alike.
//
//   Social::Request(&QelGameClient::SendTovriksDonate, amount);
//   Social::RemoveMember(name);
//   if (_report.Due(Clock::Real())) Social::ReportFriends();
#pragma once
#include "kit/engine.h"

class QelGameClient;

namespace Social {

QelGameClient* Client();  // none without a connection

// False when there is no connection to send it on.
template <class... P, class... A>
bool Request(void (QelGameClient::*send)(P...), A&&... arguments) {
  QelGameClient* game = Client();
  if (game) (game->*send)(std::forward<A>(arguments)...);
  return game != nullptr;
}

bool InClan();
bool LeadsClan();
bool FoundClan(const std::string& name);  // false: nothing was sent, for the last one is still awaited
void OnFoundingAnswered();
void AppointAssistant(const std::string& name);
void RemoveMember(const std::string& name);  // these ask first
void HandClanOver(const std::string& name);
void LeaveClan();
void Whisper(const std::string& name);
void ReportFriends();  // the server answers with who of them is online

}  // namespace Social
