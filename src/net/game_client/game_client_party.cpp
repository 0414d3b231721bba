#include "net/game_client/game_client.h"

QelGameClient::Routes QelGameClient::PartyRoutes() { return {}; }

void QelGameClient::SendPartyInvite(const std::string& name, bool create) {
  Send(Opcode::PartyOrForce, create ? QelPartyOpcode::Create : QelPartyOpcode::Insert, name);
}

void QelGameClient::SendPartyPermit(bool accept) { Send(Opcode::PartyOrForce, QelPartyOpcode::Permit, accept); }
void QelGameClient::SendPartyRemove(int16_t socketId) { Send(Opcode::PartyOrForce, QelPartyOpcode::Remove, socketId); }
void QelGameClient::SendPartyDelete() { Send(Opcode::PartyOrForce, QelPartyOpcode::Delete); }
void QelGameClient::SendPartyPromote(int16_t socketId) { Send(Opcode::PartyOrForce, QelPartyOpcode::Promote, socketId); }

void QelGameClient::SendPartyBbsRegister(const std::string& note) {
  Send(Opcode::PartyBbs, QelPartyBbsOpcode::TypeSeeking, QelPartyBbsOpcode::Register, note);
}

void QelGameClient::SendPartyBbsDelete() { Send(Opcode::PartyBbs, QelPartyBbsOpcode::TypeSeeking, QelPartyBbsOpcode::Delete); }

void QelGameClient::SendPartyBbsList(uint16_t page, uint8_t typeFilter, uint8_t locationFilter, uint8_t levelFilter) {
  Send(Opcode::PartyBbs, QelPartyBbsOpcode::TypeSeeking, QelPartyBbsOpcode::List, page, typeFilter, locationFilter, levelFilter);
}
