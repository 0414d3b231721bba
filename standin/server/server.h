// The login server and the game server of the sample world in one program and one thread, and a port for commands.
#pragma once
#include "standin/server/commands.h"
#include "standin/server/routes.h"
#include "standin/world/accounts.h"
#include "standin/world/world.h"

// What is to happen once, at the next such request.
struct Trap {
  enum Kind { Silent, DropOn, DropBefore, DropAfter, Short, Twice, Reply };
  Kind kind;
  uint8_t opcode;
  std::vector<uint8_t> body;  // of the reply; for the others, how the request begins behind its opcode
};

class Server {
 public:
  explicit Server(const std::string& folder);  // with the sample world's server files

  int Port(PortKind portKind) const;
  void Run();

  template <class Code, class... T>
  void Send(Connection& client, Code code, T&&... fields) {
    client.Send(QelPacket(code, std::forward<T>(fields)...), faults);
  }
  Account* FindAccount(std::string_view name);
  Hero* FindHero(std::string_view name);  // of an account, or a bot
  bool NameTaken(std::string_view hero) { return FindHero(hero) != nullptr; }
  void Rename(Hero& hero, const std::string& name);
  void LeaveWorld(Connection& client);  // with its character, if it is there

  // What the command answers. The first form turns a failure into "error: ..."; the second throws.
  std::string Execute(std::string_view line, Hero* subject = nullptr);
  std::string Execute(Words words, Hero* subject);
  Hero& Subject();  // of a command: the one named, or the newest player's. Throws when there is none

  Connection* Newest();            // the client that came last
  void StepClock(double seconds);  // from the first call on, time passes by these calls alone

  std::deque<Account> accounts;
  ConnectionFaults faults;
  World world;
  bool frozen = false;   // the world's time stands still
  bool restores = true;  // a player who lost the connection is let back in
  std::vector<Trap> traps;
  std::array<std::deque<std::string>, 256> requests;  // by opcode: the bodies that no test has expected yet, in hex
  std::set<std::string> unrouted;                     // requests that came and have no route

 private:
  using Connections = std::vector<std::unique_ptr<Connection>>;

  void Listen(PortKind portKind);
  void Accept(PortKind portKind);
  void Wait();  // until something arrives or is due
  void KeepClients(const std::function<bool(Connection&)>& staysConnected);
  void AdvanceWorld();
  bool Serve(Connection& client);  // false: it is gone
  void Take(Connection& client, QelPacket& request);
  void Answer(Connection& client, QelPacket& request);
  std::optional<Trap> Sprung(Trap::Kind kind, const QelPacket& request);

  std::vector<const Route*> _routes;
  std::array<int, 3> _listeners{};
  Connections _clients;
  Connections _controls;
  Hero* _subject = nullptr;
  double _lastAdvance = 0;
  bool _stepped = false;
};

// The first two throw when the client has not come so far, which ends its connection.
Account& AccountOf(Connection& client);
Hero& HeroOf(Connection& client);
Hero* Played(const Connection& client);  // its character, while that is in the game

std::string HexOf(std::span<const uint8_t> bytes);
