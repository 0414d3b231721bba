#include "net/game_client/game_fixture.h"
#include "net/records/character_records.h"
#include "net/records/ingress_state.h"
#include "world/units/model/player_state.h"

TEST_CASE_FIXTURE(Online, "the first acknowledgement of a game start is followed by all that the screens ask for") {
  client.SendGameStart(1, "Ada", 7);
  Handle(QelPacket(Opcode::GameStart));
  client.SendHome();
  std::string asked;
  for (auto packet = peer->Receive(); Opcode{packet->Opcode} != Opcode::Home; packet = peer->Receive())
    asked += fmt::format("{:02X}{:02X} ", packet->Opcode, packet->Body.PeekByte());
  CHECK(asked == "0D01 0D02 7902 7903 9701 6A01 4901 3C41 9904 A101 ");
  CHECK_FALSE(client.PeriodicEnabled);
  Handle(QelPacket(Opcode::GameStart, uint8_t{2}));
  CHECK(client.PeriodicEnabled);
}

TEST_CASE_FIXTURE(Offline, "answers on the way into the game, whole and cut short") {
  std::vector<int> heard;
  const auto hear = [&](uint8_t result) { heard.push_back(result); };
  client.Login("ada", "digest", 0, 0, hear, false);
  client.CreateCharacter({}, hear);
  Handle(QelPacket(Opcode::GameServerLogin));
  Handle(QelPacket(Opcode::GameServerLogin, uint8_t{1}));  // nobody waits any more
  Handle(QelPacket(Opcode::NewCharacter));
  CHECK(heard == std::vector{255, 255});

  QelSelCharResult selected;
  const auto select = [&](auto&&... fields) {
    client.SelectCharacter(
        "ada", "Brann", [&](const QelSelCharResult& result) { selected = result; }, true, false);
    Handle(QelPacket(Opcode::CharacterSelect, fields...));
  };
  select(uint8_t{1}, uint8_t{21}, 3u, 1.f, 2.f, 3.f, uint8_t{2});
  CHECK(std::tuple(selected.Zone, selected.Channel, selected.Y, selected.VictoryNation) == std::tuple(21, 3u, 2.f, 2));
  select(uint8_t{1}, uint8_t{21}, 3u);
  CHECK((selected.Ok() && selected.Zone == 0));

  std::vector<std::string> names;
  tokens.push_back(client.Events.OnArrangeNames.Listen([&](const std::vector<std::string>& all) { names = all; }));
  Handle(QelPacket(Opcode::AllCharacterInfoRequest, uint8_t{3}, "Ada", "Bo"));
  CHECK(names == std::vector<std::string>{"Ada", "Bo", "", ""});
}

TEST_CASE_FIXTURE(Offline, "names, tags and data of the own character") {
  auto& player = QelPlayerState::Current();
  player.SocketId = 7;
  player.Tag.clear();
  std::string changes;
  tokens.push_back(
      client.Events.OnNameChange.Listen([&](uint8_t sub, const std::string& name) { changes += fmt::format("{}={} ", sub, name); }));
  Handle(QelPacket(Opcode::NameChange, uint8_t{30}, uint8_t{1}, int16_t{8}, "other"));
  CHECK(player.Tag == "");
  Handle(QelPacket(Opcode::NameChange, uint8_t{30}, uint8_t{1}, int16_t{7}, "own", uint8_t{1}, uint8_t{2}, uint8_t{3}));
  CHECK(player.Tag == "own");
  CHECK(player.TagColorArgb == 0xFF010203);
  Handle(QelPacket(Opcode::NameChange, uint8_t{16}, uint8_t{16}, "Gulls"));
  CHECK(player.TovriksName == "Gulls");
  Handle(QelPacket(Opcode::NameChange, uint8_t{32}, "Ada"));
  Handle(QelPacket(Opcode::NameChange));
  CHECK(changes == "30=other 30=own 16=Gulls 32=Ada 0= ");

  auto& data = QelIngressState::Current().UserClientData;
  QelPacket packet(Opcode::ClientData, uint8_t{1}, uint8_t{2});
  packet.Body.Append(std::vector<uint8_t>(3999, 9));
  Handle(packet);
  CHECK(data.empty());
  packet.Body.Append(std::vector<uint8_t>(1, 9));
  Handle(packet);
  CHECK(data.size() == 4000);
  data.clear();
  player.SocketId = QelSocketId::None;
}
