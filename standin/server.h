// The login server and the game server of the sample world in one program and one thread, and a port for commands.
//
// What a client asks for is a row of a table of routes: the message's kind, and the function that answers it.
#pragma once
#include "accounts.h"
#include "connection.h"
#include "net/wire/opcodes.h"

class Server;

struct Route {
  uint8_t opcode;
  void (*answer)(Server& server, Connection& client, QelByteBuffer& in);

  template <class Code>
  constexpr Route(Code code, void (*answer)(Server&, Connection&, QelByteBuffer&)) : opcode(static_cast<uint8_t>(code)), answer(answer) {}
};
std::span<const Route> LoginRoutes(), EntryRoutes();

class Server {
 public:
  explicit Server(const std::string& folder);  // with the sample world's server files

  int Port(Door door) const;
  void Run();

  template <class Code, class... T>
  void Send(Connection& client, Code code, T&&... fields) {
    client.Send(QelPacket(code, std::forward<T>(fields)...), lines);
  }
  Account* FindAccount(std::string_view name);
  bool NameTaken(std::string_view hero);

  std::string Execute(const std::string& command);  // what the command's line answers

  Connection* Newest();  // the client that came last

  std::vector<Account> accounts;
  LineFaults lines;
  // What is to happen once, at the next request of a kind.
  struct Trap {
    std::string what;
    uint8_t opcode;
    uint8_t code = 0;
  };
  std::vector<Trap> traps;
  std::array<std::string, 256> asked;  // the last request of each kind, in hex
  std::string unknown;                 // kinds that came and have no route

 private:
  void Listen(Door door);
  void Accept(Door door);
  bool Serve(Connection& client);  // false: it is gone
  void Take(Connection& client, QelPacket& request);
  std::optional<Trap> Sprung(std::string_view what, uint8_t opcode);

  std::array<int, 3> _doors{};
  std::vector<std::unique_ptr<Connection>> _connections;
};
