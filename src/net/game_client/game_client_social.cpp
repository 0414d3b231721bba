#include "engine/log.h"
#include "engine/text.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/chat_packet.h"
#include "net/records/letter_message.h"

namespace {

constexpr int kMostChatBytes = 128;

// The letters' own codes: 1 asks for the number of new ones, 2 and 3 for lists.
enum Letter : uint8_t { Notification = 1, List, History, GetItem, Read, SendNew, Delete };

}  // namespace

QelGameClient::Routes QelGameClient::SocialRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::Chat, Raise<&QelGameEvents::OnChat>, "[QelGame] Chat parse failed: "},
  };
  return kRoutes;
}

void QelGameClient::SendChat(uint8_t chatType, std::string_view message) {
  std::string_view line = message.substr(0, message.find_first_of("\n\r")), rest = line;
  for (int bytes = 0; bytes < kMostChatBytes && !rest.empty(); ++bytes) TakeChar(rest);  // each is one byte on the wire
  line.remove_suffix(rest.size());
  if (!line.empty()) Send(Opcode::Chat, chatType, line);
}

void QelGameClient::SendChatTarget(std::string_view characterName) {
  if (!Blank(characterName)) Send(Opcode::ChatSelectTarget, QelChatTargetOpcode::Whisper, Trim(characterName));
}

// This server keeps no recommendations.
void QelGameClient::SendRecommendUser(std::string_view characterName) {
  if (!Blank(characterName)) LogInfo("[QelGame] SendRecommendUser {} (ZARN: no-op)", Trim(characterName));
}

void QelGameClient::SendFriendRequest() { Send(Opcode::FriendInfo, QelFriendOpcode::Request); }

void QelGameClient::SendFriendReport(std::span<const std::string> names) {
  if (!names.empty()) Send(Opcode::FriendInfo, QelFriendOpcode::Report, ListOf<uint16_t>(names));
}

void QelGameClient::SendFriendRemove(std::string_view name) {
  if (!Blank(name)) Send(Opcode::FriendInfo, QelFriendOpcode::Remove, Trim(name));
}

void QelGameClient::SendFriendAdd(std::string_view name) {
  if (!Blank(name)) Send(Opcode::FriendInfo, QelFriendOpcode::AddRequest, Trim(name));
}

void QelGameClient::SendFriendAddAnswer(bool accept) { Send(Opcode::FriendInfo, QelFriendOpcode::AddRequestAnswer, accept); }

void QelGameClient::SendLetterNotification() { Send(Opcode::Letter, Letter::Notification); }
void QelGameClient::SendLetterList(bool account) { Send(Opcode::Letter, Letter::List, account); }
void QelGameClient::SendLetterHistory(bool account) { Send(Opcode::Letter, Letter::History, account); }
void QelGameClient::SendLetterGetItem(uint32_t letterId) { Send(Opcode::Letter, Letter::GetItem, letterId); }
void QelGameClient::SendLetterRead(uint32_t letterId) { Send(Opcode::Letter, Letter::Read, letterId); }

void QelGameClient::SendLetterSend(const std::string& to, const std::string& subject, const std::string& message) {
  Send(Opcode::Letter, Letter::SendNew, to, subject, QelLetterMailType::Normal, message);
}

void QelGameClient::SendLetterDelete(std::span<const uint32_t> ids) {
  if (!ids.empty()) Send(Opcode::Letter, Letter::Delete, ListOf<uint8_t>(ids));
}

void QelGameClient::SendExchangeReq(int16_t targetSid) { Send(Opcode::PerTrade, QelExchangeOpcode::Req, targetSid); }
void QelGameClient::SendExchangeAgree(bool accept) { Send(Opcode::PerTrade, QelExchangeOpcode::Agree, accept); }

void QelGameClient::SendExchangeAdd(uint8_t bagPos, uint32_t itemId, uint32_t count) {
  const auto wide = wire::Nearest<int32_t>(count);
  Send(Opcode::PerTrade, QelExchangeOpcode::Add, bagPos, itemId, wide);
}

void QelGameClient::SendExchangeDecide() { Send(Opcode::PerTrade, QelExchangeOpcode::Decide); }
void QelGameClient::SendExchangeCancel() { Send(Opcode::PerTrade, QelExchangeOpcode::Cancel); }
