/*
 * Runs a QelSocket against a real listener on the local machine and watches what arrives, what is
 * reported and what is left behind. Line holds the client, the listener and the callbacks'
 * records, and its Connect hands the test the server's end as a Peer. Messages go out through Send
 * on either side and come in through Next or Receive. The client works in the background, so the
 * tests poll for its state with a time limit. The long runs share their code with the short ones
 * and are skipped by default.
 */
#include "net/wire/socket.h"

#include <doctest/doctest.h>

#include <filesystem>

#include "boot/client_config.h"
#include "engine/base/log.h"
#include "kit/engine.h"
#include "support/peer.h"

namespace {

using namespace std::chrono_literals;

// One client with its listener. The callbacks write to lost and errors, and a loss is reported
// while the test merely sleeps, so lost is atomic and errors has a mutex.
struct Line {
  Line() {
    Config().sendTable = {1, 2, 3, 4, 5, 6, 7, 8, 9};
    Config().receiveTable = {9, 8, 7, 6, 5, 4, 3, 2, 1};
    client.OnDisconnected = [this] { ++lost; };
    client.OnError = [this](const std::string& text) {
      std::lock_guard lock(mutex);
      errors.push_back(text);
    };
  }
  // The client's Connect returns before the connection stands. Waiting for it here matters, since
  // a Send during connecting is dropped.
  Peer Connect() {
    client.Connect("127.0.0.1", listener.Port());
    Peer peer(std::move(*listener.Accept()));
    WaitUntilConnected();
    return peer;
  }
  // Gives up after roughly five seconds. The end of connecting may also be a failure, which the
  // caller has to tell apart through ConnectError.
  void WaitUntilConnected() {
    for (int i = 0; i < 5000 && client.IsConnecting(); ++i) std::this_thread::sleep_for(1ms);
    REQUIRE(!client.IsConnecting());
  }
  // FAIL leaves the test case by throwing, so the empty packet is never really handed out.
  QelPacket Next() {
    for (int i = 0; i < 5000; ++i) {
      if (auto packet = client.TryDequeue()) return std::move(*packet);
      std::this_thread::sleep_for(1ms);
    }
    FAIL("no message came");
    return {};
  }
  void WaitUntilLost() {
    for (int i = 0; i < 5000 && lost == 0; ++i) std::this_thread::sleep_for(1ms);
    // Exactly one report is wanted, even if several parts of the client notice the loss.
    CHECK(lost == 1);
    CHECK(!client.IsConnected());
  }

  TcpListener listener;
  std::atomic<int> lost = 0;
  std::mutex mutex;
  std::vector<std::string> errors;
  QelSocket client;  // last: it ends first
};

// A message that tells its place in the row; most are short, some are as long as can be.
QelPacket Numbered(uint32_t i) {
  // Seeded with the number, so both ends can build message i again and compare without sharing any
  // data.
  Random random(i);
  QelPacket packet(static_cast<uint8_t>(i), i);
  // With the four bytes of i in front, 32748 makes a body of 32752 bytes, the largest that Send
  // accepts.
  const int length = i % 1000 == 0 ? 32748 : random.Below(i % 16 == 0 ? 2000 : 60);
  packet.Body.Append(std::vector<uint8_t>(length, static_cast<uint8_t>(i * 7)));
  return packet;
}

bool Same(const QelPacket& a, const QelPacket& b) {
  return a.Opcode == b.Opcode && std::ranges::equal(a.Body.Bytes(), b.Body.Bytes());
}

// The server thread first sends all messages and then receives as many, while the test's thread
// does the reverse. Each side stops at the first message that differs, so whole tells where the
// order broke.
void ManyMessages(uint32_t count) {
  Line line;
  Peer peer = line.Connect();
  std::thread server([&] {
    Random random(1);
    std::vector<uint8_t> waiting;
    for (uint32_t i = 0; i < count; ++i) {
      const auto frame = QelZarnCodec::EncodeServerFrame(Numbered(i), {i, i * 3, i * 5});
      waiting.insert(waiting.end(), frame.begin(), frame.end());
      // Frames pile up until more than 10000 bytes wait, then leave in pieces of random length. A
      // piece can hold many frames or end in the middle of one. After the last frame the rest is
      // flushed.
      while (waiting.size() > 10000 || (i + 1 == count && !waiting.empty())) {
        const size_t piece = std::min<size_t>(waiting.size(), random.Between(1, 20000));
        peer.Write(std::span(waiting).first(piece));
        waiting.erase(waiting.begin(), waiting.begin() + piece);
      }
    }
    uint32_t whole = 0;
    while (whole < count && Same(*peer.Receive(), Numbered(whole))) ++whole;
    CHECK(whole == count);
  });
  uint32_t whole = 0;
  while (whole < count && Same(line.Next(), Numbered(whole))) ++whole;
  CHECK(whole == count);
  for (uint32_t i = 0; i < count; ++i) line.client.Send(Numbered(i));
  // Joined before errors is read and before the Peer that the thread uses goes away.
  server.join();
  CHECK(line.errors.empty());
}

long InFolder(const char* folder) { return std::distance(std::filesystem::directory_iterator(folder), {}); }
// Threads count in thousands, so one number shows a change in either. Listing the open files opens
// one more, but it does so in both measurements.
long Held() { return InFolder("/proc/self/task") * 1000 + InFolder("/proc/self/fd"); }  // threads, open files

// Either side closes, at once or with half a frame under way.
void ManyConnections(int count) {
  Line line;
  // Measured before the first connection, so whatever a round fails to give back shows up at the
  // end.
  const long held = Held();
  for (int i = 0; i < count; ++i) {
    Peer peer = line.Connect();
    // The header announces 40 bytes and only the tag follows, so the client is left waiting for
    // the rest.
    if (i % 2) peer.Write(std::array<uint8_t, 7>{0xAA, 0x55, 40, 0, 0, 0, 0xFB});
    // Together with the line above, four rounds go through each pairing of half a frame or none
    // with a server that closes or stays.
    if (i % 4 < 2) peer.Close();
    line.client.Disconnect();
  }
  CHECK(line.errors.empty());
  // Only rounds in which the server closes can report a loss, and Disconnect may get there first,
  // so there is an upper bound but no exact number.
  CHECK(line.lost <= count / 2 + 1);
  CHECK(Held() == held);
}

}  // namespace

TEST_CASE("messages arrive whole and in order, however the connection splits and joins them") { ManyMessages(5000); }
TEST_CASE("a million messages" * doctest::skip()) { ManyMessages(1'000'000); }
TEST_CASE("connections come and go without a trace") { ManyConnections(300); }
TEST_CASE("a hundred thousand connections" * doctest::skip()) { ManyConnections(100'000); }

TEST_CASE("the server hangs up: one report, and what came before is still there") {
  Line line;
  {
    Peer peer = line.Connect();
    peer.Send(QelPacket(uint8_t{7}, uint16_t{300}));
    peer.Close();
  }
  line.WaitUntilLost();
  // A lost connection isn't over while a message still waits. A reader that stopped at the loss
  // itself would miss the 300.
  CHECK(!line.client.IsOver());
  CHECK(line.Next().Body.Get<uint16_t>() == 300);
  CHECK(!line.client.TryDequeue());
  CHECK(line.client.IsOver());
  line.client.Send(QelPacket(uint8_t{0x2E}));
  CHECK(line.errors == std::vector<std::string>{"Send: not connected (0x2E dropped)"});
}

TEST_CASE("connecting holds nobody up, and tells why it failed") {
  Line line;
  const auto begin = std::chrono::steady_clock::now();
  line.client.Connect("192.0.2.1", 9);  // nobody answers there
  line.client.Send(QelPacket(uint8_t{1}));
  line.client.Disconnect();
  // The attempt is still pending, yet Connect, Send and Disconnect together must return at once.
  CHECK(std::chrono::steady_clock::now() - begin < 1s);
  CHECK(line.errors == std::vector<std::string>{"Send: not connected (0x01 dropped)"});
  line.client.Connect("127.0.0.1", 1);
  line.WaitUntilConnected();
  CHECK(line.client.ConnectError() == "Connection refused");
  // Neither an abandoned attempt nor a refused one counts as a lost connection.
  CHECK(line.lost == 0);
}

TEST_CASE("what nobody takes stays with the server, and nothing of it is lost") {
  constexpr uint32_t kMessages = 3000;
  Line line;
  Peer peer = line.Connect();
  std::atomic<uint32_t> sent = 0;
  std::thread server([&] {
    const std::vector<uint8_t> body(32000);
    for (; sent < kMessages; ++sent) peer.Send(QelPacket::FromBody(1, body));
  });
  // Waits until the count stands still for 200 ms, which means the server's Send is blocked. The
  // starting value can't equal sent, so at least one wait takes place.
  for (uint32_t before = ~0u; before != sent; std::this_thread::sleep_for(200ms)) before = sent;
  CHECK(sent < kMessages / 2);  // the rest is 48 MB
  // Taking messages makes room again, so the blocked server thread can finish and be joined.
  for (uint32_t i = 0; i < kMessages; ++i) line.Next();
  server.join();
  CHECK(line.errors.empty());
}

TEST_CASE("a client that disconnects hears nothing more, and can connect anew") {
  Line line;
  Peer first = line.Connect();
  line.client.Send(QelPacket(uint8_t{1}));
  first.Send(QelPacket(uint8_t{2}));
  line.Next();
  // Perhaps already received when the client connects again, but it belongs to the old connection
  // and must not turn up in the new one.
  first.Send(QelPacket(uint8_t{3}));
  Peer second = line.Connect();
  CHECK(!line.client.TryDequeue());
  CHECK(first.Receive());
  // The message sent earlier still reached the first peer; after it comes the end of the
  // connection.
  CHECK(!first.Receive());
  line.client.Send(QelPacket(uint8_t{4}));
  CHECK(second.Receive()->Opcode == 4);  // numbered from 0 again, else the server would refuse it
  line.client.Disconnect();
  CHECK(line.lost == 0);
  CHECK(line.errors.empty());
}

TEST_CASE("noise between frames is skipped, too much of it ends the connection") {
  Line line;
  Peer peer = line.Connect();
  peer.Write(std::vector<uint8_t>(5));
  peer.Send(QelPacket(uint8_t{9}));
  CHECK(line.Next().Opcode == 9);
  peer.Write(std::vector<uint8_t>(6));  // no header is looked at before six bytes are there
  peer.Write(std::vector<uint8_t>(5));
  line.WaitUntilLost();
  // The first five zeros give five errors. Of the next eleven, six have enough bytes behind them
  // to be tried as a header, which makes eleven, and the closing message is the twelfth.
  CHECK(line.errors.size() == 12);
  CHECK(line.errors[0].starts_with("Frame: BadHeader (rx="));
  CHECK(line.errors.back() == "Frame: too many bad frames, disconnecting");
}

TEST_CASE("the largest message leaves, a larger one is dropped") {
  Line line;
  Peer peer = line.Connect();
  // The oversized one goes first, so receiving the other shows that a dropped packet doesn't harm
  // the connection.
  for (size_t size : {32753, 32752}) line.client.Send(QelPacket::FromBody(5, std::vector<uint8_t>(size)));
  CHECK(peer.Receive()->Body.Size() == 32752);
  CHECK(line.errors == std::vector<std::string>{"Send: packet 0x05 too large (32753 B), dropped"});
}

TEST_CASE("the trace shows messages, but no secret") {
  Line line;
  std::vector<std::string> log;
  std::mutex mutex;
  const LogListener listener([&](LogLevel, std::string_view text) {
    std::lock_guard lock(mutex);
    log.emplace_back(text);
  });
  Peer peer = line.Connect();
  QelSocket::TraceEnabled = true;
  line.client.Send(QelPacket(uint8_t{6}, uint8_t{1}));
  QelPacket login(uint8_t{0xF3}, "password");
  // The trace then gives only the opcode and the body's size, here 2 bytes of length and 8 of
  // text.
  login.HasSecret = true;
  line.client.Send(login);
  peer.Send(QelPacket(uint8_t{8}, uint8_t{2}));
  line.Next();
  // The switch is shared by all sockets, so it must not stay on for later cases.
  QelSocket::TraceEnabled = false;
  std::lock_guard lock(mutex);
  CHECK(std::vector(log.end() - 3, log.end()) ==
        std::vector<std::string>{"SEND : 0601", "SEND : F3..(10B)", "RECV : 0802"});
}
