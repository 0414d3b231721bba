#include "net/game_client/game_client.h"

namespace {

constexpr uint8_t kClanMark = 0, kPersonalMark = 1;
constexpr uint8_t kWriteMemo = 2, kReadMemo = 3;

}  // namespace

QelGameClient::Routes QelGameClient::ClanRoutes() { return {}; }

void QelGameClient::SendTovriksCreate(const std::string& clanName) { Send(Opcode::Tovriks, QelTovriksOpcode::Create, clanName); }
void QelGameClient::SendTovriksJoin(int16_t targetSid) { Send(Opcode::Tovriks, QelTovriksOpcode::Join, targetSid); }
void QelGameClient::SendTovriksWithdraw() { Send(Opcode::Tovriks, QelTovriksOpcode::Withdraw); }
void QelGameClient::SendTovriksRemove(const std::string& name) { Send(Opcode::Tovriks, QelTovriksOpcode::Remove, name); }
void QelGameClient::SendTovriksAppointViceChief(const std::string& name) { Send(Opcode::Tovriks, QelTovriksOpcode::ViceChief, name); }
void QelGameClient::SendTovriksMemberReq() { Send(Opcode::Tovriks, QelTovriksOpcode::MemberReq); }

void QelGameClient::SendTovriksJoinResponse(uint8_t accept, uint16_t inviterSid, uint16_t clanId) {
  Send(Opcode::Tovriks, QelTovriksOpcode::JoinReq, accept, inviterSid, clanId);
}

void QelGameClient::SendTovriksMarkVersion(uint8_t type) { Send(Opcode::Tovriks, QelTovriksOpcode::MarkVersionReq, type); }
void QelGameClient::SendTovriksMarkReq(uint16_t clanId) { Send(Opcode::Tovriks, QelTovriksOpcode::MarkReq, kClanMark, clanId); }

void QelGameClient::SendTovriksPersonalMarkReq(uint32_t playerId) {
  Send(Opcode::Tovriks, QelTovriksOpcode::MarkReq, kPersonalMark, playerId);
}

void QelGameClient::SendTovriksAllianceAnswer(uint8_t join) { Send(Opcode::Tovriks, QelTovriksOpcode::AllianceReq, join); }
void QelGameClient::SendTovriksAllianceInsert(int16_t targetSid) { Send(Opcode::Tovriks, QelTovriksOpcode::AllianceInsert, targetSid); }
void QelGameClient::SendTovriksAllianceLeave() { Send(Opcode::Tovriks, QelTovriksOpcode::AllianceRemove); }
void QelGameClient::SendTovriksAlliancePunish(uint16_t clanId) { Send(Opcode::Tovriks, QelTovriksOpcode::AlliancePunish, clanId); }
void QelGameClient::SendTovriksAllianceList() { Send(Opcode::Tovriks, QelTovriksOpcode::AllianceList); }

void QelGameClient::SendTovriksPointsReq() { Send(Opcode::Tovriks, QelTovriksOpcode::PointsRequest); }
void QelGameClient::SendTovriksPointMethod(uint8_t method) { Send(Opcode::Tovriks, QelTovriksOpcode::PointMethod, method); }
void QelGameClient::SendTovriksDonate(int32_t amount) { Send(Opcode::Tovriks, QelTovriksOpcode::PointDonate, amount); }
void QelGameClient::SendTovriksPointsList() { Send(Opcode::Tovriks, QelTovriksOpcode::PointsList); }
void QelGameClient::SendTovriksHandoverList() { Send(Opcode::Tovriks, QelTovriksOpcode::HandoverAssistantList); }
void QelGameClient::SendTovriksHandover(const std::string& name) { Send(Opcode::Tovriks, QelTovriksOpcode::HandoverRequest, name); }

void QelGameClient::SendTovriksNotice(const std::string& notice) { Send(Opcode::Tovriks, QelTovriksOpcode::UpdateClanNotice, notice); }

void QelGameClient::SendTovriksMemo(bool write, const std::string& memo) {
  Send(Opcode::Tovriks, QelTovriksOpcode::UpdateMessage, write ? kWriteMemo : kReadMemo, memo);
}

void QelGameClient::SendTovriksWarBoard() { Send(Opcode::Tovriks, QelTovriksOpcode::WarBoardRequest); }
void QelGameClient::SendTovriksBankOpen() { Send(Opcode::Tovriks, QelTovriksOpcode::BankOpenReq); }
void QelGameClient::SendTovriksTop10() { Send(Opcode::Tovriks, QelTovriksOpcode::Top10); }
