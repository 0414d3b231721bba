#include "standin/server/server.h"

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "net/wire/opcode_names.h"
#include "net/wire/sub_opcodes.h"

namespace {

constexpr std::array kPortKinds = {PortKind::Login, PortKind::Game, PortKind::Control};
constexpr size_t Index(PortKind portKind) { return static_cast<size_t>(portKind); }

template <class R>
const R* FindRoute(std::initializer_list<std::span<const R>> tables, uint8_t opcode) {
  for (const auto table : tables)
    if (const auto route = std::ranges::find(table, opcode, &R::opcode); route != table.end()) return &*route;
  return nullptr;
}

// While it hunts by itself, a client wraps four of its requests.
std::optional<QelPacket> Unwrapped(const QelPacket& request) {
  constexpr std::array kWrapped = {Opcode::Move, Opcode::Rotate, Opcode::Attack, Opcode::Magic};
  const auto body = request.Body.Bytes();
  if (Opcode{request.Opcode} != Opcode::Zever || body.size() < 2 || body[0] != QelGenieOpcode::UpdateRequest) return {};
  if (body[1] < QelGenieOpcode::Move || body[1] > QelGenieOpcode::Magic) return {};
  return QelPacket::FromBody(static_cast<uint8_t>(kWrapped[body[1] - QelGenieOpcode::Move]), body.subspan(2));
}

// In milliseconds. A time that has just passed must not become poll's "for ever", which is any wait below 0.
int WaitUntil(double due) {
  return due == INFINITY ? -1 : std::max(static_cast<int>((due - Clock::Real()) * 1000) + 1, 0);
}

Hero* Played(const Connection& client) { return client.hero && client.hero->line == &client ? client.hero : nullptr; }

std::string NameOf(PortKind portKind, uint8_t opcode) {
  return portKind == PortKind::Login ? QelOpcodeNames::LoginName(opcode) : QelOpcodeNames::GameName(opcode);
}

}  // namespace

Server::Server(const std::string& folder) : accounts(LoadAccounts(folder)), world(folder, lines) {
  for (const PortKind portKind : kPortKinds) Listen(portKind);
}

// On all addresses, since clients look for a login server on many; who is no program of this machine is turned away.
void Server::Listen(PortKind portKind) {
  const int socket = _doors[Index(portKind)] = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  sockaddr_in any{};
  any.sin_family = AF_INET;
  if (socket < 0 || bind(socket, reinterpret_cast<sockaddr*>(&any), sizeof any) != 0 || listen(socket, 64) != 0)
    throw std::runtime_error(std::string("Can't listen: ") + std::strerror(errno));
}

int Server::Port(PortKind portKind) const {
  sockaddr_in own{};
  socklen_t size = sizeof own;
  getsockname(_doors[Index(portKind)], reinterpret_cast<sockaddr*>(&own), &size);
  return ntohs(own.sin_port);
}

void Server::Accept(PortKind portKind) {
  sockaddr_in peer{};
  socklen_t size = sizeof peer;
  const int socket =
      accept4(_doors[Index(portKind)], reinterpret_cast<sockaddr*>(&peer), &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
  if (socket < 0) return;
  auto connection = std::make_unique<Connection>(socket, portKind);
  if (ntohl(peer.sin_addr.s_addr) >> 24 == 127) _connections.push_back(std::move(connection));
}

void Server::Run() {
  for (;;) {
    std::vector<pollfd> waits;
    for (const int portKind : _doors) waits.push_back({portKind, POLLIN, 0});
    double due = INFINITY;
    for (const auto& c : _connections) {
      const bool late = c->NextDue() <= Clock::Real();  // the line is full
      waits.push_back({c->Socket(), static_cast<short>(late ? POLLIN | POLLOUT : POLLIN), 0});
      if (!late) due = std::min(due, c->NextDue());
    }
    poll(waits.data(), waits.size(), WaitUntil(due));

    // Commands come last, so that they know of all that was sent before them.
    std::ranges::stable_partition(_connections, [](const auto& c) { return c->portKind != PortKind::Control; });
    std::vector<const Connection*> gone;
    const auto end = [&](Connection& client) {
      LeaveWorld(client);
      gone.push_back(&client);
    };
    for (const auto& c : _connections)
      if (!Serve(*c)) end(*c);
    for (const auto& c : _connections)
      if (!c->Flush()) end(*c);
    std::erase_if(_connections, [&](const auto& c) { return std::ranges::count(gone, c.get()) > 0; });
    for (const PortKind portKind : kPortKinds)
      if (waits[Index(portKind)].revents) Accept(portKind);
  }
}

bool Server::Serve(Connection& client) {
  if (!client.Receive()) return false;
  try {
    if (client.portKind == PortKind::Control) {
      while (const auto line = client.NextLine()) client.Write(Execute(*line) + "\n");
    } else {
      while (auto request = client.NextMessage()) Take(client, *request);
    }
    return true;
  } catch (const std::exception& error) {
    LogWarning("A line ends: {}", error.what());
    return false;
  }
}

void Server::Take(Connection& client, QelPacket& request) {
  const uint8_t opcode = request.Opcode;
  const auto body = request.Body.Bytes();
  asked[opcode] = Hex({reinterpret_cast<const char*>(body.data()), body.size()});
  if (auto wrapped = Unwrapped(request)) return Take(client, *wrapped);
  if (Sprung("silent", opcode)) return;
  if (Sprung("drop-on", opcode)) return client.Close();
  client.cut = Sprung("short", opcode).has_value();
  client.twice = Sprung("dup", opcode).has_value();
  if (const auto refusal = Sprung("refuse", opcode)) {
    Send(client, opcode, refusal->code);
  } else if (!Answer(client, request)) {
    LogWarning("No route for {}", NameOf(client.portKind, opcode));
    unknown += (unknown.empty() ? "" : " ") + NameOf(client.portKind, opcode);
  }
  if (Sprung("drop-after", opcode)) client.Close();
}

bool Server::Answer(Connection& client, QelPacket& request) {
  const bool game = client.portKind == PortKind::Game;
  const Route* route = FindRoute({game ? EntryRoutes() : LoginRoutes()}, request.Opcode);
  const PlayRoute* play = game ? FindRoute({WorldRoutes(), CombatRoutes(), ItemRoutes()}, request.Opcode) : nullptr;
  try {
    if (route) route->answer(*this, client, request.Body);
    if (play && Played(client)) play->answer(world, *client.hero, request.Body);
  } catch (const QelBufferUnderrun&) {
    LogWarning("{} is cut short", NameOf(client.portKind, request.Opcode));
  }
  return route || play;
}

std::optional<Server::Trap> Server::Sprung(std::string_view what, uint8_t opcode) {
  const auto trap = std::ranges::find_if(traps, [&](const Trap& t) { return t.what == what && t.opcode == opcode; });
  if (trap == traps.end()) return {};
  const Trap sprung = *trap;
  traps.erase(trap);
  return sprung;
}

Connection* Server::Newest() {
  const auto newest = std::find_if(_connections.rbegin(), _connections.rend(),
                                   [](const auto& c) { return c->portKind != PortKind::Control; });
  return newest == _connections.rend() ? nullptr : newest->get();
}

Account* Server::FindAccount(std::string_view name) {
  const auto found = std::ranges::find(accounts, name, &Account::name);
  return found == accounts.end() ? nullptr : &*found;
}

Hero* Server::FindHero(std::string_view name) {
  for (Account& account : accounts)
    if (Hero* hero = account.Find(name)) return hero;
  return world.FindBot(name);
}

void Server::LeaveWorld(Connection& client) {
  if (Hero* hero = Played(client)) world.Leave(*hero);
}

Hero& Server::Subject() {
  if (_subject) return *_subject;
  for (auto client = _connections.rbegin(); client != _connections.rend(); ++client)
    if (Hero* hero = Played(**client)) return *hero;
  throw std::runtime_error("nobody is in the game");
}

std::string Server::ExecuteAs(const std::string& hero, const std::string& command) {
  Hero* named = FindHero(hero);
  if (!named || (!named->line && !world.FindBot(hero))) return "error: " + hero + " is not in the game";
  _subject = named;
  const std::string answer = Execute(command);
  _subject = nullptr;
  return answer;
}
