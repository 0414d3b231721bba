#include "net/game_client/game_client.h"

namespace {

constexpr uint8_t kBulletin = 100, kClans = 101, kClanRace = 102, kUsers = 103;  // lower codes are types of a rank list

}  // namespace

QelGameClient::Routes QelGameClient::RankRoutes() { return {}; }

void QelGameClient::SendRank(int8_t rankType) { Send(Opcode::Rank, rankType); }
void QelGameClient::SendRankBulletin(uint8_t nation) { Send(Opcode::Rank, kBulletin, nation); }
void QelGameClient::SendRankClan(uint8_t nation) { Send(Opcode::Rank, kClans, uint8_t{1}, nation); }
void QelGameClient::SendRankClanRace(uint8_t sub) { Send(Opcode::Rank, kClanRace, sub); }

void QelGameClient::SendRankUser(uint8_t sub, uint8_t nation, uint8_t classType) { Send(Opcode::Rank, kUsers, sub, nation, classType); }
