#pragma once
#include <fstream>

#include "boot/client_config.h"
#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "kit/engine.h"
#include "model/chat/msg_bus.h"
#include "model/units/player_state.h"
#include "net/game_client/game_client.h"
#include "net/wire/opcode_names.h"
#include "net/wire/socket.h"
#include "net/wire/sub_opcodes.h"
#include "support/game_tables.h"
#include "support/locked_log.h"
#include "support/peer.h"
#include "support/record_bytes.h"

// A client without a connection takes messages through Handle.
struct Offline {
  QelGameEvents events;
  QelGameClient client{events};
  LockedLog log;
  std::vector<Token> tokens;

  void Handle(QelPacket packet) { client.Handle(packet); }
  std::string Last() const { return log.empty() ? "" : log.Lines().back(); }
};

// The same with a server at the other end of a connection, and a clock that the test turns.
struct Online : Offline {
  Online() {
    Config().sendTable = {1, 2, 3, 4, 5, 6, 7, 8, 9};
    Config().receiveTable = {9, 8, 7, 6, 5, 4, 3, 2, 1};
    Clock::SetSource({[this] { return now; }, {}});
    client.Connect("127.0.0.1", server.Port());
    peer.emplace(std::move(*server.Accept()));
    while (client.IsConnecting()) std::this_thread::sleep_for(std::chrono::milliseconds(1));
  }
  ~Online() { Clock::SetSource({}); }

  // Updates until something has come of it.
  void UpdateUntil(const std::function<bool()>& done) {
    for (int i = 0; i < 5000 && !done(); ++i) {
      client.Update();
      std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    CHECK(done());
  }

  // What the server gets of one call: opcode and body in hex, several messages with "+" between.
  std::string Sent(const std::function<void(QelGameClient&)>& call) {
    call(client);
    client.SendChallengeReply(0xFF);  // marks the end
    std::vector<std::string> sent;
    while (true) {
      const auto packet = peer->Receive();
      REQUIRE(packet);
      const std::string hex = fmt::format("{:02x}{}", packet->Opcode, HexOf(packet->Body));
      if (hex == "75ff") return fmt::format("{}", fmt::join(sent, "+"));
      sent.push_back(hex);
    }
  }

  double now = 1000;
  TcpListener server;
  std::optional<Peer> peer;
};

// Handles messages and notes what follows: events with their arguments, the lines for the player, and the requests that
// leave.
struct Noting : Online {
  using Texts = std::vector<std::string>;
  std::string heard;
  std::atomic<int> warnings = 0;
  LogListener counter{[this](LogLevel level, std::string_view) { warnings += level == LogLevel::Warning; }};

  Noting() {
    const auto line = [this](const QelMsgBus::Line& line) { heard += "'" + line.Text + "' "; };
    tokens.push_back(QelMsgBus::OnMsgOutput.Listen(line));
    tokens.push_back(QelMsgBus::OnChatMessage.Listen(line));
  }

  template <class... A>
  void Note(const std::string& name, Event<A...>& event) {
    tokens.push_back(event.Listen(
        [this, name](const A&... a) { heard += fmt::format("{}({}) ", name, fmt::join(Texts{Shown(a)...}, " ")); }));
  }
  // Of a record, what `show` picks.
  template <class Record>
  void Note(const std::string& name, Event<const Record&>& event, auto show) {
    tokens.push_back(
        event.Listen([=, this](const Record& record) { heard += name + "(" + Shown(show(record)) + ") "; }));
  }
  template <class Record>
  static std::string Written(const Record& record) {
    QelByteBuffer body;
    body.Put(record);
    return HexOf(body);
  }
  template <class T>
  static std::string Shown(const T& value) {
    if constexpr (requires { value.has_value(); })
      return value ? Shown(*value) : "-";
    else if constexpr (fmt::is_formattable<T>::value)
      return fmt::format("{}", value);
    else if constexpr (requires { value.size(); })
      return fmt::format("{} of them", value.size());
    else
      return "...";
  }

  struct Message {
    Opcode opcode;
    std::string body, heard;
    std::function<bool()> then = [] { return true; };
    size_t unread = 0;     // left of the body
    bool inParts = false;  // what was read before a cut counts
  };
  void CheckAll(const std::vector<Message>& messages) {
    for (const Message& m : messages) CheckWhole(m);
    for (const Message& m : messages) CheckCut(m);
  }
  static std::string Named(const Message& m) {
    return QelOpcodeNames::GameName(static_cast<uint8_t>(m.opcode)) + " " + m.body;
  }

  static void KeepForFuzzer(const QelPacket& message) {
    const char* folder = std::getenv("FUZZ_SEEDS");
    if (!folder) return;
    const std::string payload = static_cast<char>(message.Opcode) + *FromHex(HexOf(message.Body));
    std::ofstream(fmt::format("{}/{:x}", folder, std::hash<std::string>()(payload)), std::ios::binary) << payload;
  }

  // It is read to its end and has its effect.
  void CheckWhole(const Message& m) {
    CAPTURE(Named(m));
    QelPacket whole = QelPacket::FromBody(static_cast<uint8_t>(m.opcode), Body(m.body).Bytes());
    KeepForFuzzer(whole);
    heard.clear();
    warnings = 0;
    const std::string sent = Sent([&](QelGameClient& game) { game.Handle(whole); });
    if (!sent.empty()) heard += "sent(" + sent + ") ";
    for (int i = 0; i < warnings; ++i) heard += "warning ";
    CHECK(whole.Body.Remaining() == m.unread);
    CHECK(heard == m.heard);
    CHECK(m.then());
  }
  // Cut short anywhere it passes for a shorter one, or it costs one warning and nobody hears of it.
  void CheckCut(const Message& m) {
    CAPTURE(Named(m));
    const QelByteBuffer whole = Body(m.body);
    for (size_t size = 0; size < whole.Size(); ++size) {
      CAPTURE(size);
      heard.clear();
      warnings = 0;
      try {
        Handle(QelPacket::FromBody(static_cast<uint8_t>(m.opcode), whole.Bytes().first(size)));
      } catch (const QelBufferUnderrun&) {
        ++warnings;  // the update would give it
      }
      CHECK(warnings.load() <= 1);
      if (warnings > 0 && !m.inParts) CHECK(heard == "");
    }
    Sent([](QelGameClient&) {});
  }
};

// The own character has the id 5, and 7 is somebody else.
struct Playing : Noting {
  QelPlayerState& player = QelPlayerState::Current();
  const GameTables noTables;
  Playing() {
    player.SocketId = 5;
    player.TovrikCash = 30;
    player.TlBalance = 40;
    tokens.push_back(player.Changed.Listen([this] { heard += "changed "; }));
  }
  ~Playing() {
    tokens.clear();
    player.SocketId = QelSocketId::None;
    player.Inventory = {};
    player.TovrikCash = player.TlBalance = player.Gold = 0;
  }
};
