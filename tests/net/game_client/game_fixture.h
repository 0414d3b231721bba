#pragma once
#include "boot/client_config.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/records/record_bytes.h"
#include "net/wire/opcode_names.h"
#include "net/wire/peer.h"
#include "ui/core/model/msg_bus.h"

// A client without a connection takes messages through Handle.
struct Offline {
  QelGameEvents events;
  QelGameClient client{events};
  std::vector<std::string> log;
  std::vector<Token> tokens;
  LogListener listener{[this](LogLevel, std::string_view text) { log.emplace_back(text); }};

  void Handle(QelPacket packet) { client.Handle(packet); }
  std::string Last() const { return log.empty() ? "" : log.back(); }
};

// Handles messages and notes what follows: events with their arguments, and the lines for the player.
struct Noting : Offline {
  using Texts = std::vector<std::string>;
  std::string heard;
  Noting() {
    const auto line = [this](const QelMsgBus::Line& line) { heard += "'" + line.Text + "' "; };
    tokens.push_back(QelMsgBus::OnMsgOutput.Listen(line));
    tokens.push_back(QelMsgBus::OnChatMessage.Listen(line));
  }

  template <class... A>
  void Note(const std::string& name, Event<A...>& event) {
    tokens.push_back(
        event.Listen([this, name](const A&... a) { heard += fmt::format("{}({}) ", name, fmt::join(Texts{Shown(a)...}, " ")); }));
  }
  // Of a record, what `show` picks.
  template <class Record>
  void Note(const std::string& name, Event<const Record&>& event, auto show) {
    tokens.push_back(event.Listen([=, this](const Record& record) { heard += name + "(" + Shown(show(record)) + ") "; }));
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
    size_t unread = 0;  // left of the body
  };
  // Each message is read to its end and has its effect; cut short anywhere it does no harm.
  void CheckAll(const std::vector<Message>& messages) {
    const auto packet = [](const Message& m) { return QelPacket::FromBody(static_cast<uint8_t>(m.opcode), Body(m.body).Bytes()); };
    for (const Message& m : messages) {
      CAPTURE(QelOpcodeNames::GameName(static_cast<uint8_t>(m.opcode)));
      CAPTURE(m.body);
      heard.clear();
      QelPacket whole = packet(m);
      client.Handle(whole);
      CHECK(whole.Body.Remaining() == m.unread);
      CHECK(heard == m.heard);
      CHECK(m.then());
    }
    for (const Message& m : messages) {
      const QelPacket whole = packet(m);
      for (size_t size = 0; size < whole.Body.Size(); ++size) {
        QelPacket cut(m.opcode);
        cut.Body.Append(whole.Body.Bytes().first(size));
        try {
          client.Handle(cut);
        } catch (const QelBufferUnderrun&) {
        }
      }
    }
  }
};

// The same with a server at the other end of a line, and a clock that the test turns.
struct Online : Offline {
  Online() {
    Config().sendTable = {1, 2, 3, 4, 5, 6, 7, 8, 9};
    Config().receiveTable = {9, 8, 7, 6, 5, 4, 3, 2, 1};
    Clock::SetSource({[this] { return now; }, {}});
    client.Connect("127.0.0.1", server.Port());
    peer.emplace(std::move(*server.Accept()));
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

  double now = 1000;
  TcpListener server;
  std::optional<Peer> peer;
};
