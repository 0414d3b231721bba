// The login server and the game server of the sample world in one program and one thread, and a port for commands.
#pragma once
#include "standin/server/routes.h"
#include "standin/world/accounts.h"
#include "standin/world/world.h"

class Server {
 public:
  explicit Server(const std::string& folder);  // with the sample world's server files

  int Port(PortKind portKind) const;
  void Run();

  template <class Code, class... T>
  void Send(Connection& client, Code code, T&&... fields) {
    client.Send(QelPacket(code, std::forward<T>(fields)...), lines);
  }
  Account* FindAccount(std::string_view name);
  Hero* FindHero(std::string_view name);  // of an account, or a bot
  bool NameTaken(std::string_view hero) { return FindHero(hero) != nullptr; }
  void LeaveWorld(Connection& client);  // with its character, if it is there

  std::string Execute(const std::string& command);  // what the command's line answers
  std::string ExecuteAs(const std::string& hero, const std::string& command);
  Hero& Subject();  // of a command: the one named, or the newest player's. Throws when there is none

  Connection* Newest();  // the client that came last

  std::deque<Account> accounts;
  LineFaults lines;
  World world;
  bool restores = true;  // a player who lost the line is let back in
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
  void Listen(PortKind portKind);
  void Accept(PortKind portKind);
  bool Serve(Connection& client);  // false: it is gone
  void Take(Connection& client, QelPacket& request);
  bool Answer(Connection& client, QelPacket& request);  // false: there is no route
  std::optional<Trap> Sprung(std::string_view what, uint8_t opcode);

  std::array<int, 3> _doors{};
  std::vector<std::unique_ptr<Connection>> _connections;
  Hero* _subject = nullptr;
};
