/*
 * Tests what comes and goes between login and the game: the server's answers to login, character
 * creation, selection and game start, and later changes of name, tag and stored data. Requests
 * made through the client leave a callback behind, and the matching answer fed to Handle calls it.
 * Other messages reach the listeners of events or go into the shared player and ingress state.
 * Since that state outlives a case, the last case clears the data and the id it set.
 */
#include "model/units/player_state.h"
#include "net/records/character_records.h"
#include "net/records/ingress_state.h"
#include "net/records/nation_transfer_packet.h"
#include "net/wire/opcodes.h"
#include "support/game_fixture.h"

TEST_CASE_FIXTURE(Online, "the first acknowledgement of a game start is followed by all that the screens ask for") {
  client.SendGameStart(1, "Ada", 7);
  Handle(QelPacket(Opcode::GameStart));
  client.SendHome();
  std::string asked;
  // Home, sent last, marks the end, so the loop needs no count. Each entry is an opcode with the
  // first byte of its body.
  for (auto packet = peer->Receive(); Opcode{packet->Opcode} != Opcode::Home; packet = peer->Receive())
    asked += fmt::format("{:02X}{:02X} ", packet->Opcode, packet->Body.PeekByte());
  CHECK(asked == "0D01 0D02 7902 7903 9701 6A01 4901 3C41 9904 A101 ");
  // The first acknowledgement doesn't start the periodic messages; the one with 2 does.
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
  // An answer with an empty body is told as 255, and the second login answer adds nothing because
  // the first used up the callback.
  CHECK(heard == std::vector{255, 255});

  QelSelCharResult selected;
  const auto select = [&](auto&&... fields) {
    client.SelectCharacter(
        "ada", "Brann", [&](const QelSelCharResult& result) { selected = result; }, true, false);
    Handle(QelPacket(Opcode::CharacterSelect, fields...));
  };
  select(uint8_t{1}, uint8_t{21}, 3u, 1.f, 2.f, 3.f, uint8_t{2});
  CHECK(std::tuple(selected.Zone, selected.Channel, selected.Y, selected.VictoryNation) == std::tuple(21, 3u, 2.f, 2));
  // This body ends after the channel. The result byte still counts, but the zone in front of the
  // cut is not kept and stays 0.
  select(uint8_t{1}, uint8_t{21}, 3u);
  CHECK((selected.Ok() && selected.Zone == 0));

  std::vector<std::string> names;
  tokens.push_back(client.Events.OnArrangeNames.Listen([&](const std::vector<std::string>& all) { names = all; }));
  Handle(QelPacket(Opcode::AllCharacterInfoRequest, uint8_t{3}, "Ada", "Bo"));
  // Two names came; the list is filled up to four with empty ones.
  CHECK(names == std::vector<std::string>{"Ada", "Bo", "", ""});
}

TEST_CASE_FIXTURE(Playing, "the way into the game and out of it, and changes of a character") {
  Note("version", events.OnVersionChecked);
  Note("server", events.OnServerIndex);
  Note("loaded", events.OnGameLoaded);
  Note("logout", events.OnLogout);
  Note("places", events.OnArrangeNames);
  Note("arranged", events.OnArrangeResult);
  Note("hair", events.OnHairResult);
  Note("name", events.OnNameChange);
  Note("tag", events.OnUserTag);
  Note("sound", events.OnPlaySound);
  Note("nation", events.OnNationTransfer, [](const QelNationTransferPacket& answer) { return answer.Chars.size(); });
  Note("job", events.OnJobChange, [](const QelNationTransferPacket& answer) { return answer.Error; });
  Note("gender", events.OnGenderChange, [](const QelGenderResult& looks) { return looks.Race; });
  const auto answer = [this](int result) { heard += fmt::format("answer({}) ", result); };
  // These calls leave the callbacks waiting for the answers below; without them the answer(...)
  // entries wouldn't be heard.
  Sent([&](QelGameClient& game) {
    game.Login("ada", "digest", 0, 0, answer, false);
    game.SelectNation(2, answer);
    game.CreateCharacter({}, answer);
    // The fourth of the characters is the one with data, so a record read with the wrong size
    // would give another level than 9.
    game.RequestAllCharInfo([=](const std::vector<QelCharSelectInfo>& all) { answer(all[3].Level); }, true);
    game.SelectCharacter(
        "ada", "Bo", [=](const QelSelCharResult& result) { answer(result.Zone); }, true, false);
  });
  const std::string bo = "0200 426f", nobody = Written(QelCharSelectInfo());
  // Numbers stand low byte first: b90b is 0x0BB9, or 3001. In the sound rows 32 is 50 and gives
  // 0.5, while 00 gives 0.4.
  CheckAll({
      {Opcode::VersionCheck, "b90b", "version(3001) "},
      {Opcode::GameServerLogin, "01", "answer(1) "},
      {Opcode::NationSelect, "02 03", "answer(2) ", [&] { return client.LastVozezu == 3; }},
      {Opcode::NewCharacter, "00", "answer(0) "},
      {Opcode::AllCharacterInfoRequest,
       "01 01" + nobody + nobody + nobody + Written(QelCharSelectInfo{.Name = "Bo", .Level = 9}), "answer(9) "},
      {Opcode::AllCharacterInfoRequest, "03" + bo + "0000 0000 0000", "places(4 of them) "},
      {Opcode::AllCharacterInfoRequest, "04 01", "arranged(1) "},
      {Opcode::CharacterSelect, Written(QelSelCharResult{.Result = 1, .Zone = 21}), "answer(21) "},
      {Opcode::ServerIndex, "0200", "server(2) "},
      {Opcode::GameStart, "02", "loaded() "},
      {Opcode::ClientData, "01 01" + Zeros(4000), "",
       [] { return QelIngressState::Current().AccountClientData.size() == 4000; }},
      {Opcode::Zarn, "02 05000000", "", [] { return QelIngressState::Current().DumpType == 5; }},
      {Opcode::Zarn, "04 01000000 00 00", ""},
      {Opcode::Zarn, "04 01000000 01 00", "sound(1 true 0.4) "},
      {Opcode::Zarn, "04 01000000 00 32", "sound(1 false 0.5) "},
      {Opcode::Logout, "01 01", "logout(true) "},
      {Opcode::ChangeHair, "00", "hair(0) "},
      {Opcode::NameChange, "03" + bo, "name(3 Bo) "},
      {Opcode::NameChange, "10 10" + bo, "changed 'Clan name changed to Bo.' name(16 Bo) "},
      {Opcode::NameChange, "1e 01 0700" + bo + "01020304", "tag(7 Bo 1 2 3 4) name(30 Bo) "},
      {Opcode::NationTransfer, Written(QelNationTransferPacket{1, 1, {{.Name = "Bo"}}}), "nation(1) "},
      {Opcode::JobChange, "03 01", "job(1) "},
      {Opcode::GenderChange, "01 0500 0c 01 0a0b0c 03", "gender(12) "},
  });
}

TEST_CASE_FIXTURE(Offline, "names, tags and data of the own character") {
  auto& player = QelPlayerState::Current();
  player.SocketId = 7;
  player.Tag.clear();
  std::string changes;
  tokens.push_back(client.Events.OnNameChange.Listen(
      [&](uint8_t sub, const std::string& name) { changes += fmt::format("{}={} ", sub, name); }));
  Handle(QelPacket(Opcode::NameChange, uint8_t{30}, uint8_t{1}, int16_t{8}, "other"));
  // Id 8 is somebody else, so the tag stays, although the name event still fires.
  CHECK(player.Tag == "");
  Handle(QelPacket(Opcode::NameChange, uint8_t{30}, uint8_t{1}, int16_t{7}, "own", uint8_t{1}, uint8_t{2}, uint8_t{3}));
  CHECK(player.Tag == "own");
  // The colour bytes 1, 2 and 3 go behind a full alpha of FF.
  CHECK(player.TagColorArgb == 0xFF010203);
  Handle(QelPacket(Opcode::NameChange, uint8_t{16}, uint8_t{16}, "Gulls"));
  CHECK(player.TovriksName == "Gulls");
  Handle(QelPacket(Opcode::NameChange, uint8_t{32}, "Ada"));
  Handle(QelPacket(Opcode::NameChange));
  // An empty body counts as kind 0 with an empty name.
  CHECK(changes == "30=other 30=own 16=Gulls 32=Ada 0= ");

  auto& data = QelIngressState::Current().UserClientData;
  QelPacket packet(Opcode::ClientData, uint8_t{1}, uint8_t{2});
  // One byte short of 4000: the block is refused whole. One byte more completes it.
  packet.Body.Append(std::vector<uint8_t>(3999, 9));
  Handle(packet);
  CHECK(data.empty());
  packet.Body.Append(std::vector<uint8_t>(1, 9));
  Handle(packet);
  CHECK(data.size() == 4000);
  data.clear();
  player.SocketId = QelSocketId::None;
}
