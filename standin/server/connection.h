// Somebody who is connected: a client of the login server or of the game server, or a test that gives commands.
#pragma once
#include "net/wire/zarn_codec.h"

struct Account;
struct Hero;

enum class PortKind { Login, Game, Control };

// How connections are to misbehave, until it is taken back.
struct ConnectionFaults {
  int delayMs = 0;         // every answer comes so much later
  size_t split = 0;        // answers come in pieces of so many bytes
  size_t garbage = 0;      // so many bytes that mean nothing before the next answer
  bool badFooter = false;  // the next answer ends wrongly
};

class Connection {
 public:
  Connection(int socket, PortKind portKind) : portKind(portKind), _socket(socket) {}
  ~Connection();
  Connection(const Connection&) = delete;
  Connection& operator=(const Connection&) = delete;

  static inline void (*observer)(const QelPacket&) = nullptr;  // of all that is sent
  static inline int distanceMs = 0;                            // how long an answer takes at least

  const PortKind portKind;
  Account* account = nullptr;
  Hero* hero = nullptr;             // the character it has entered with
  bool cut = false, twice = false;  // what happens to the next answer

  int Socket() const { return _socket; }
  bool Receive();                          // false: the other side is gone
  std::optional<QelPacket> NextMessage();  // throws when the client's frame is wrong
  std::optional<std::string> NextLine();
  bool HasLine();

  void Send(QelPacket packet, ConnectionFaults& faults);
  void Write(std::string_view text);
  void Close() { _closing = true; }  // once everything is sent
  void Break();                      // what is on its way is lost
  bool Ends() const { return _closing; }
  bool Flush();  // sends what is due; false: it is over
  double NextDue() const { return _out.empty() ? INFINITY : _out.front().at; }

 private:
  struct Piece {
    double at;
    std::vector<uint8_t> bytes;
  };
  void Write(std::span<const uint8_t> bytes, const ConnectionFaults& faults);

  int _socket;
  QelReceiveBuffer _in;
  std::deque<Piece> _out;
  uint16_t _counter = 0;
  uint32_t _sent = 0;
  bool _closing = false;
};
