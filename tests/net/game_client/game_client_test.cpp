/*
 * Tests the game client in two ways: packets handed straight to Handle, and packets sent by a peer
 * over a local connection that Update takes in. The first cases cover parsing, unknown opcodes and
 * compressed messages; the later ones cover order, lost connections and pings. Listeners' tokens
 * are kept in the fixture, and the effects are read from what was heard and from the last log
 * line. In the ping cases the test turns the clock itself, so time passes without waiting.
 */
#include "net/game_client/game_client.h"

#include "net/records/ingress_state.h"
#include "net/records/own_character_records.h"
#include "net/wire/opcodes.h"
#include "support/game_fixture.h"

using namespace std::chrono_literals;

namespace {

// LZF without any packing: runs of up to 32 bytes behind their length.
QelPacket Compressed(const QelPacket& inner) {
  std::vector<uint8_t> payload = {inner.Opcode};
  payload.insert(payload.end(), inner.Body.Bytes().begin(), inner.Body.Bytes().end());
  QelPacket packet(Opcode::CompressedPacket, static_cast<uint32_t>(payload.size()));
  for (size_t at = 0; at < payload.size(); at += 32) {
    const auto run = std::span(payload).subspan(at, std::min<size_t>(32, payload.size() - at));
    // LZF takes a control byte below 32 as a run of that many bytes plus one: the three bytes 11
    // 05 00 of a Dead message go out behind 02, and a full run of 32 behind 1F.
    packet.Body.Put(static_cast<uint8_t>(run.size() - 1));
    packet.Body.Append(run);
  }
  return packet;
}

}  // namespace

TEST_CASE_FIXTURE(Offline, "a message is read for those who listen, and its errors cost nothing else") {
  Handle(QelPacket(Opcode::Attack, uint8_t{1}));  // cut short, but nobody listens
  CHECK(log.empty());
  int16_t attacker = 0;
  tokens.push_back(events.OnAttack.Listen([&](const QelAttackPacket& attack) { attacker = attack.AttackerId; }));
  Handle(QelPacket(Opcode::Attack, uint8_t{1}));
  CHECK(Last() == "[QelGame] Attack parse failed: Buffer underrun need=1 remain=0");
  Handle(QelPacket(Opcode::Attack, uint8_t{1}, uint8_t{1}, int16_t{7}, int16_t{8}));
  CHECK(attacker == 7);
}

TEST_CASE_FIXTURE(Offline, "an unknown message is shown once, then only counted") {
  Handle(QelPacket(Opcode::DeleteCharacter, uint8_t{1}, uint8_t{2}));
  // The first line shows the whole message, opcode 03 before its body 01 02; the later one gives
  // just its length.
  CHECK(Last() == "[QelGame] Unhandled opcode DeleteCharacter(0x03) (first) 030102");
  Handle(QelPacket(Opcode::DeleteCharacter, uint8_t{1}, uint8_t{2}));
  CHECK(Last() == "[QelGame] Unhandled opcode DeleteCharacter(0x03) len=2");
  log.clear();
  Handle(QelPacket(Opcode::Terrain));
  Handle(QelPacket(Opcode::TovriksListBasic, uint8_t{1}));
  CHECK(log.empty());
}

TEST_CASE_FIXTURE(Offline, "every message that the server may send is known, and no other") {
  std::string known;
  for (int opcode = 0; opcode < 256; ++opcode) {
    log.clear();
    QelPacket message(static_cast<uint8_t>(opcode));
    try {
      Handle(message);
    } catch (const QelBufferUnderrun&) {
    }
    // With an empty body a known opcode may fail to parse; the underrun is swallowed, since it
    // still proves that the opcode is handled. The log was cleared before, so the line read here
    // belongs to this opcode.
    if (!Last().starts_with("[QelGame] Unhandled")) known += fmt::format("{:02x} ", opcode);
  }
  // 78, the kings, counts as unknown without a body.
  CHECK(known ==
        "01 02 04 05 06 07 08 09 0a 0b 0c 0d 0e 10 11 12 13 14 15 16 17 18 1a 1b 1c 1d 1e 1f 21 22 23 25 27 29 2a 2b "
        "2d 2e 2f 30 "
        "31 33 34 35 36 38 3b 3c 3d 3e 3f 42 45 49 4a 4b 4c 4f 53 54 55 57 58 5b 5c 5e 5f 64 68 6a 6b 6c 6d 6e 70 71 "
        "75 76 79 "
        "7b 7d 80 82 83 86 87 88 89 8b 8c 8d 93 94 95 97 99 9a 9b a1 a2 b6 b8 c8 de df fa fd fe ");
}

TEST_CASE_FIXTURE(Offline, "compressed messages are handled like others, up to four within each other") {
  int dead = 0;
  tokens.push_back(events.OnDead.Listen([&](int16_t sid) { dead = sid; }));
  QelPacket packet(Opcode::Dead, int16_t{5});
  for (int level = 1; level <= 4; ++level) packet = Compressed(packet);
  Handle(packet);
  CHECK(dead == 5);
  dead = 0;
  // The packet already has four layers, so this fifth one is refused and Dead isn't told.
  Handle(Compressed(packet));
  CHECK(dead == 0);
  CHECK(Last() == "[QelGame] CompressPacket failed: too many within each other");

  Handle(QelPacket(Opcode::CompressedPacket, uint32_t{1}));
  CHECK(Last() == "[QelGame] CompressPacket too short");
  // Zero, and one byte more than 1048576 (1 MiB), lie just outside the accepted sizes.
  for (const uint32_t size : {0u, 1048577u}) {
    Handle(QelPacket(Opcode::CompressedPacket, size, uint8_t{0}, uint8_t{1}));
    CHECK(Last() == fmt::format("[QelGame] CompressPacket bad origLen={} comp=2", size));
  }
  // Nine bytes are announced, but 00 01 unpacks to a single one.
  Handle(QelPacket(Opcode::CompressedPacket, uint32_t{9}, uint8_t{0}, uint8_t{1}));
  CHECK(Last() == "[QelGame] LZF decompress failed");
}

TEST_CASE_FIXTURE(Online, "a frame handles all that has come, in order; a listener's error costs one message") {
  std::vector<int> heard;
  tokens.push_back(events.OnDead.Listen([&](int16_t sid) {
    heard.push_back(sid);
    if (sid == 2) throw std::runtime_error("no such unit");
  }));
  for (const int16_t sid : {1, 2, 3}) peer->Send(QelPacket(Opcode::Dead, sid));
  UpdateUntil([&] { return heard.size() == 3; });
  CHECK(heard == std::vector{1, 2, 3});
  CHECK(std::ranges::count(log.Lines(), "[QelGame] Handle Dead(0x11) threw: no such unit") == 1);
}

TEST_CASE_FIXTURE(Online, "a lost connection is told on the main thread, before the messages that still came") {
  std::vector<std::string> heard;
  const auto main = std::this_thread::get_id();
  tokens.push_back(events.OnDisconnected.Listen(
      [&] { heard.push_back(std::this_thread::get_id() == main ? "lost" : "wrong thread"); }));
  tokens.push_back(events.OnDead.Listen([&] { heard.push_back("dead"); }));
  QelGameClient::ServerGenieActive = true;
  QelByteBuffer flash;
  flash.Put(uint8_t{1}, uint32_t{50}, uint32_t{60});
  QelIngressState::Current().ApplyFlash(flash);

  peer->Send(QelPacket(Opcode::Dead, int16_t{1}));
  peer->Close();
  while (client.IsConnected()) std::this_thread::sleep_for(1ms);
  std::this_thread::sleep_for(50ms);  // the receive thread reports right after that
  // The loss is known by now, but listeners must not run on the receive thread, so nothing is
  // heard before Update.
  CHECK(heard.empty());
  client.Update();
  client.Update();
  CHECK(heard == std::vector<std::string>{"lost", "dead"});
  CHECK_FALSE(QelGameClient::ServerGenieActive);
  CHECK_FALSE(QelIngressState::Current().FlashActive(1));
}

TEST_CASE_FIXTURE(Online, "a listener may end the connection: nothing more is handled, and no loss reported") {
  int dead = 0, lost = 0;
  tokens.push_back(events.OnDisconnected.Listen([&] { ++lost; }));
  tokens.push_back(events.OnDead.Listen([&] {
    ++dead;
    // Ending the connection inside a listener drops the two messages still waiting, and
    // OnDisconnected stays silent because the client itself ended it.
    client.Disconnect();
  }));
  for (const int16_t sid : {1, 2, 3}) peer->Send(QelPacket(Opcode::Dead, sid));
  UpdateUntil([&] { return dead > 0; });
  client.Update();
  CHECK(dead == 1);
  CHECK(lost == 0);
}

TEST_CASE_FIXTURE(Online, "silence ends the connection only to a server that answers pings") {
  int lost = 0;
  tokens.push_back(events.OnDisconnected.Listen([&] { ++lost; }));
  client.PeriodicEnabled = true;
  client.Update();
  // No ping has been answered so far, so even 20 is not enough to end the connection.
  OnRequestsWait(20);
  CHECK(lost == 0);

  now += 1;
  peer->Send(QelPacket(Opcode::PingPong));
  UpdateUntil([&] { return client.PingMs != 0; });
  now += 1;
  client.Update();
  // The waits add up: 19 keeps the line, and 1 more makes 20 and ends it.
  OnRequestsWait(19);
  CHECK(lost == 0);
  OnRequestsWait(1);
  CHECK(lost == 1);
}

TEST_CASE_FIXTURE(Online, "pings measure the way there and back, one at a time") {
  int saves = 0;
  tokens.push_back(events.OnAllSaveData.Listen([&] { ++saves; }));
  client.Update();  // not in the game yet: no ping
  now += 1;
  client.PeriodicEnabled = true;
  client.PingIntervalSec = 0.05f;
  client.Update();
  CHECK(peer->Receive()->Opcode == 0xFD);
  now += 0.1235;
  peer->Send(QelPacket(Opcode::PingPong));
  UpdateUntil([&] { return client.PingMs != 0; });
  // 0.1235 seconds are 123.5 ms, rounded up to 124.
  CHECK(client.PingMs == 124);
  CHECK(saves == 1);

  // The next one gets no answer: the client tries again after five seconds, not each second.
  now += 1;
  client.Update();
  const double sent = now, firstPing = Clock::Real();
  // Eleven steps run from sent to sent + 5. They give two pings, one at the start and one after
  // five seconds; Home then marks the end of what was sent, so a third ping would be noticed.
  for (; now < sent + 5.5; now += 0.5) client.Update();
  client.SendHome();
  CHECK(peer->Receive()->Opcode == 0xFD);
  CHECK(peer->Receive()->Opcode == 0xFD);
  CHECK(Opcode{peer->Receive()->Opcode} == Opcode::Home);

  // An answer now may be to either of the two. The first is taken for answered, so later ones count again, too.
  peer->Send(QelPacket(Opcode::PingPong));
  UpdateUntil([&] { return client.PingMs != 124; });
  CHECK(LastAnsweredPing == firstPing);
}
