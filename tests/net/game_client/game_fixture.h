#pragma once
#include "boot/client_config.h"
#include "engine/clock.h"
#include "engine/log.h"
#include "kit/engine.h"
#include "net/game_client/game_client.h"
#include "net/wire/peer.h"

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
