// The control port of the stand-in servers: a command is a line, and so is its answer. This machine's alone.
//
//   ControlPort servers(9001);
//   servers.Ask("freeze");       // "ok"
//
// Throws NetError when the servers have ended.
#pragma once
#include "engine/platform/tcp_stream.h"

namespace engine {

class ControlPort {
 public:
  explicit ControlPort(int port) : _stream(TcpStream::Connect("127.0.0.1", port)) {}

  std::string Ask(const std::string& command);
  void Tell(const std::string& command);  // what gets no answer, as "quit" does

 private:
  TcpStream _stream;
};

}  // namespace engine
