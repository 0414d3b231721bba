#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/character_records.h"
#include "net/records/nation_transfer_packet.h"

namespace {

// The characters that change together, as the server wants them.
QelPacket Roster(Opcode opcode, std::span<const QelNationCharInfo> chars) {
  chars = chars.first(std::min<size_t>(chars.size(), 4));
  QelPacket packet(opcode, uint8_t{2}, true, static_cast<uint8_t>(chars.size()));
  for (const QelNationCharInfo& c : chars)
    packet.Body.Put(c.Slot, c.Name, c.Race, c.Face, static_cast<uint8_t>(c.Hair), c.HairR, c.HairG, c.HairB);
  return packet;
}

}  // namespace

QelGameClient::Routes QelGameClient::LoginRoutes() {
  static constexpr Route kRoutes[] = {
      {Opcode::NationTransfer, Raise<&QelGameEvents::OnNationTransfer>, "[QelGame] NationTransfer parse failed: "},
      {Opcode::JobChange, Raise<&QelGameEvents::OnJobChange>, "[QelGame] JobChange parse failed: "},
      {Opcode::GenderChange, Raise<&QelGameEvents::OnGenderChange>, "[QelGame] GenderChange parse failed: "},
  };
  return kRoutes;
}

void QelGameClient::SendVersionCheck(uint16_t clientVersion, uint8_t clientType) {
  Send(Opcode::VersionCheck, uint8_t{0}, clientVersion, clientType);
}

void QelGameClient::SendComputerInfo() {
  Send(Opcode::Zarn, uint8_t{1}, std::array<std::string, 12>());  // what the device is made of stays here
}

void QelGameClient::Login(const std::string& account, const std::string& hashedPassword, uint64_t hwid, uint32_t checksum,
                          std::function<void(uint8_t)> onResult, bool reconnect) {
  _loginPending.Wait(std::move(onResult));
  SendSecret(Opcode::GameServerLogin, account, hashedPassword, reconnect, hwid, checksum);
}

void QelGameClient::SelectNation(uint8_t nation, std::function<void(uint8_t)> onResult) {
  _nationPending.Wait(std::move(onResult));
  Send(Opcode::NationSelect, nation);
}

void QelGameClient::RequestAllCharInfo(std::function<void(const std::vector<QelCharSelectInfo>&)> onDone, bool chooseCharacter) {
  _allCharPending.Wait(std::move(onDone));
  Send(Opcode::AllCharacterInfoRequest, uint8_t{1}, chooseCharacter);
}

void QelGameClient::SendClientDataLoad(uint8_t type) { Send(Opcode::ClientData, uint8_t{1}, type); }

void QelGameClient::CreateCharacter(const QelNewCharRequest& character, std::function<void(uint8_t)> onResult) {
  _newCharPending.Wait(std::move(onResult));
  Send(Opcode::NewCharacter, character);
}

void QelGameClient::SelectCharacter(const std::string& account, const std::string& charName,
                                    std::function<void(const QelSelCharResult&)> onResult, bool chooseCharacter, bool reconnect) {
  _selCharPending.Wait(std::move(onResult));
  Send(Opcode::CharacterSelect, chooseCharacter, account, charName, reconnect);
}

void QelGameClient::SendRequestServerIndex() { Send(Opcode::ServerIndex); }

void QelGameClient::SendGameStart(uint8_t phase, const std::string& charName, uint32_t checksum) {
  _gameStartName = charName;
  if (phase != 1) return Send(Opcode::GameStart, phase, charName);
  _gameStartChecksum = checksum;
  Send(Opcode::GameStart, phase, charName, checksum);
}

void QelGameClient::SendSecondPassword(const std::string& password) { SendSecret(Opcode::ItemSeal, uint8_t{5}, uint8_t{0}, password); }

void QelGameClient::ContinueAfterSecondPassword() { _afterSecondPassword.Answer(); }
void QelGameClient::ClearAfterSecondPassword() { _afterSecondPassword.Forget(); }

void QelGameClient::SendChangeHair(const std::string& userName, uint8_t face, uint8_t hairR, uint8_t hairG, uint8_t hairB, uint8_t hair) {
  Send(Opcode::ChangeHair, uint8_t{0}, userName, face, hairR, hairG, hairB, hair);
}

void QelGameClient::SendClanNameChange(const std::string& newName) { Send(Opcode::NameChange, uint8_t{16}, newName); }

void QelGameClient::SendTagChange(const std::string& tag, uint8_t r, uint8_t g, uint8_t b, uint8_t a) {
  const auto send = [=, this] { Send(Opcode::NameChange, uint8_t{30}, tag, r, g, b, a); };
  _afterSecondPassword.Wait(send);  // the server may ask for the second password first
  send();
}

void QelGameClient::SendArrangeDialog() { Send(Opcode::AllCharacterInfoRequest, uint8_t{3}); }
void QelGameClient::SendArrangeChange(const std::array<int8_t, 4>& slots) { Send(Opcode::AllCharacterInfoRequest, uint8_t{4}, slots); }

// The server needs no word before the new name itself.
void QelGameClient::SendNameChangeRequest() { LogInfo("[QelGame] SendNameChangeRequest (ZARN: no-op)"); }

void QelGameClient::SendNameChange(const std::string& newName) {
  LogInfo("[QelGame] SendNameChange");
  Send(Opcode::NameChange, uint8_t{0}, newName);
}

void QelGameClient::SendSelectNameChange(const std::string& currentName, const std::string& newName) {
  LogInfo("[QelGame] SendSelectNameChange");
  Send(Opcode::NameChange, uint8_t{2}, currentName, newName);
}

void QelGameClient::SendNationTransferDialog() {
  LogInfo("[QelGame] SendNationTransferDialog");
  Send(Opcode::NationTransfer, uint8_t{1});
}

void QelGameClient::SendNationTransferConfirm(std::span<const QelNationCharInfo> chars) {
  LogInfo("[QelGame] SendNationTransferConfirm chars={}", chars.size());
  _socket.Send(Roster(Opcode::NationTransfer, chars));
}

void QelGameClient::SendJobChangeConfirm(std::span<const QelNationCharInfo> chars) {
  LogInfo("[QelGame] SendJobChangeConfirm chars={}", chars.size());
  _socket.Send(Roster(Opcode::JobChange, chars));
}

void QelGameClient::SendChangeDialogCancel(Opcode opcode) { Send(opcode, uint8_t{2}, false); }

void QelGameClient::SendGenderChange(uint8_t race, uint8_t face, uint8_t hairR, uint8_t hairG, uint8_t hairB, uint8_t hair) {
  LogInfo("[QelGame] SendGenderChange race={} face={} hair={} rgb={},{},{}", race, face, hair, hairR, hairG, hairB);
  Send(Opcode::GenderChange, uint8_t{1}, race, face, hairR, hairG, hairB, hair);
}
