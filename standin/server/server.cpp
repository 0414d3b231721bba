/*
 * One thread runs the login, game and control ports: Run goes round a poll, reads what came,
 * answers it, lets the world's time pass and flushes. A client's message goes from Serve to Take,
 * which remembers it, unwraps it and springs traps, and on to Answer, which finds its route and
 * calls the handler. Handlers change the world or the accounts at once, without locks, since
 * nothing else runs beside them. Routes, commands and hooks come from Features(), and the
 * constructor refuses duplicates among the first two before a port opens.
 */
#include "standin/server/server.h"

#include <arpa/inet.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>

#include "engine/base/clock.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "kit/engine.h"
#include "net/wire/opcode_names.h"
#include "net/wire/opcodes.h"
#include "standin/server/feature.h"

namespace {

constexpr std::array kPortKinds = {PortKind::Login, PortKind::Game, PortKind::Control};
constexpr size_t Index(PortKind portKind) { return static_cast<size_t>(portKind); }

// While it hunts by itself, a client wraps four of its requests.
std::optional<QelPacket> Unwrapped(const QelPacket& request) {
  // The order counts: the second sub-opcode, less QelGenieOpcode::Move, is the index here. Move +
  // 2 therefore gives Attack.
  constexpr std::array kWrapped = {Opcode::Move, Opcode::Rotate, Opcode::Attack, Opcode::Magic};
  const auto body = request.Body.Bytes();
  if (Opcode{request.Opcode} != Opcode::Zever || body.empty() || body[0] != QelGenieOpcode::UpdateRequest) return {};
  if (body.size() < 2) return QelPacket(kWrapped[0]);  // cut short, whichever it was to be
  if (body[1] < QelGenieOpcode::Move || body[1] > QelGenieOpcode::Magic) return {};
  // Both sub-opcodes are cut off, so traps and routes see the same bytes as if the client had sent
  // the request bare.
  return QelPacket::FromBody(static_cast<uint8_t>(kWrapped[body[1] - QelGenieOpcode::Move]), body.subspan(2));
}

// In milliseconds. A time that has just passed must not become poll's "for ever", which is any wait below 0.
int WaitUntil(double due) {
  // The cast rounds down, so 1 is added: with 0.4 ms left the wait is 1, not 0, which would spin
  // until the time came. 5 ms too late gives -4, which is raised to 0.
  return due == INFINITY ? -1 : std::max(static_cast<int>((due - Clock::Real()) * 1000) + 1, 0);
}

std::string NameOf(PortKind portKind, uint8_t opcode, std::span<const uint8_t> subs) {
  const std::string name =
      portKind == PortKind::Login ? QelOpcodeNames::LoginName(opcode) : QelOpcodeNames::GameName(opcode);
  return subs.empty() ? name : name + " " + HexOf(subs);
}

// Fits compares only the bytes both sides have, so a route without sub-opcodes clashes with one
// that has them, whichever comes first. Routes that differ in their second sub-opcode stand side
// by side. What is returned points into the features' own lists, which must stay in place while
// the server lives.
std::vector<const Route*> AllRoutes() {
  std::vector<const Route*> routes;
  for (const Feature& feature : Features()) {
    for (const Route& route : feature.routes) {
      const auto [port, opcode] = route.opcode;
      for (const Route* other : routes)
        if (other->Fits(port, opcode, route.subs))
          throw std::runtime_error("Two routes answer " + NameOf(port, opcode, route.subs));
      routes.push_back(&route);
    }
  }
  return routes;
}

void RefuseDuplicateCommands() {
  std::set<std::string_view> names;
  for (const Feature& feature : Features())
    for (const Command& command : feature.commands)
      if (!names.insert(command.name).second)
        throw std::runtime_error(fmt::format("Two commands are called {}", command.name));
}

}  // namespace

std::string HexOf(std::span<const uint8_t> bytes) {
  return Hex({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
}

Account& AccountOf(Connection& client) {
  if (!client.account) throw std::runtime_error("a client asks before its login");
  return *client.account;
}

Hero& HeroOf(Connection& client) {
  if (!client.hero) throw std::runtime_error("a client asks without a character");
  return *client.hero;
}

// Both sides must point at each other. A client may still hold a hero that has another connection
// or none, and must then neither act for it nor take it out of the world.
Hero* Played(const Connection& client) {
  return client.hero && client.hero->connection == &client ? client.hero : nullptr;
}

Server::Server(const std::string& folder)
    : accounts(LoadAccounts(folder)), world(folder, faults), _routes(AllRoutes()) {
  RefuseDuplicateCommands();
  // The features set up the world before a port listens, so no client can meet it half made.
  for (const Feature& feature : Features())
    if (feature.start) feature.start(world);
  for (const PortKind portKind : kPortKinds) Listen(portKind);
  // Taken last, so that the time spent loading does not count as time passed in the world.
  _lastAdvance = Clock::Real();
}

// On all addresses, since clients look for a login server on many; who is no program of this machine is turned away.
void Server::Listen(PortKind portKind) {
  const int socket = _listeners[Index(portKind)] = ::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
  // The port is left at 0, for which the system picks a free one. Port() reads back which it was.
  sockaddr_in any{};
  any.sin_family = AF_INET;
  if (socket < 0 || bind(socket, reinterpret_cast<sockaddr*>(&any), sizeof any) != 0 || listen(socket, 64) != 0)
    throw std::runtime_error(std::string("Can't listen: ") + std::strerror(errno));
}

int Server::Port(PortKind portKind) const {
  sockaddr_in own{};
  socklen_t size = sizeof own;
  getsockname(_listeners[Index(portKind)], reinterpret_cast<sockaddr*>(&own), &size);
  return ntohs(own.sin_port);
}

void Server::Accept(PortKind portKind) {
  constexpr int kOn = 1;
  for (;;) {
    sockaddr_in peer{};
    socklen_t size = sizeof peer;
    const int socket =
        accept4(_listeners[Index(portKind)], reinterpret_cast<sockaddr*>(&peer), &size, SOCK_NONBLOCK | SOCK_CLOEXEC);
    // The listeners don't block, so this is also the way out once nobody is waiting.
    if (socket < 0) return;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &kOn, sizeof kOn);
    auto connection = std::make_unique<Connection>(socket, portKind);
    if (ntohl(peer.sin_addr.s_addr) >> 24 != IN_LOOPBACKNET) continue;
    (portKind == PortKind::Control ? _controls : _clients).push_back(std::move(connection));
  }
}

// Commands are read first and run last, so they know of all that a client sent before them, and all that they cause is
// on its way before their answer.
void Server::Run() {
  for (;;) {
    Wait();
    std::erase_if(_controls, [](const auto& control) { return !control->Receive(); });
    for (const PortKind portKind : kPortKinds) Accept(portKind);
    if (!_stepped || std::ranges::any_of(_controls, [](const auto& control) { return control->HasLine(); }))
      KeepClients([this](Connection& client) { return Serve(client); });
    for (const auto& control : _controls)
      while (const auto line = control->NextLine()) control->Write(Execute(*line) + "\n");
    AdvanceWorld();
    KeepClients(&Connection::Flush);
    std::erase_if(_controls, [](const auto& control) { return !control->Flush(); });
  }
}

// A client that steps the clock is answered between its frames: an answer in the middle of one would be heard in that
// frame or in the next, by chance.
void Server::Wait() {
  // Built anew each round, as connections come and go in between.
  std::vector<pollfd> waits;
  for (const int listener : _listeners) waits.push_back({listener, POLLIN, 0});
  double due = frozen ? INFINITY : _lastAdvance + World::kTickSeconds;
  for (const Connections* connections : {&_clients, &_controls}) {
    // Their requests stay unread until a command comes, so polling them here would wake the loop
    // again and again for nothing.
    if (_stepped && connections == &_clients) continue;
    for (const auto& c : *connections) {
      // Run has flushed just before, so what is still due is held up by a full socket or has come
      // due this moment. POLLOUT wakes for both, where a wait of 0 would keep the loop spinning.
      const bool full = c->NextDue() <= Clock::Real();
      waits.push_back({c->Socket(), static_cast<short>(full ? POLLIN | POLLOUT : POLLIN), 0});
      if (!full) due = std::min(due, c->NextDue());
    }
  }
  poll(waits.data(), waits.size(), WaitUntil(_stepped ? INFINITY : due));
}

// The hero leaves the world while its connection still exists, since it points at it. Erasing
// keeps the order of arrival, on which Newest and Subject rely; the next client moves to place i,
// so i stays.
void Server::KeepClients(const std::function<bool(Connection&)>& staysConnected) {
  for (size_t i = 0; i < _clients.size();) {
    if (staysConnected(*_clients[i])) {
      ++i;
      continue;
    }
    LeaveWorld(*_clients[i]);
    _clients.erase(_clients.begin() + i);
  }
}

void Server::AdvanceWorld() {
  const double now = Clock::Real();
  // The mark moves on even when the world does not, so a frozen minute is dropped and not caught
  // up at the thaw.
  const double passed = now - std::exchange(_lastAdvance, now);
  if (!frozen && !_clients.empty()) world.Advance(passed);  // so every first player finds the same world
}

void Server::StepClock(double seconds) {
  if (!std::exchange(_stepped, true)) {
    constexpr double kDate = 1'900'000'000;  // on which a client with fixed steps begins
    Clock::SetSource({.seconds = [] { return 0.0; }, .unix = [] { return kDate; }});
    // The old mark came from the other clock, and the first step would otherwise be measured
    // against it.
    _lastAdvance = Clock::Real();
  }
  Clock::Skip(seconds);
}

// An exception from a handler ends this one connection and leaves the server running. KeepClients
// then takes the character out of the world.
bool Server::Serve(Connection& client) {
  if (!client.Receive()) return false;
  try {
    // Asked before each message, since a trap may close the connection while more of them wait.
    while (!client.Ends()) {
      auto request = client.NextMessage();
      if (!request) break;
      Take(client, *request);
    }
    return true;
  } catch (const std::exception& error) {
    LogWarning("A connection ends: {}", error.what());
    return false;
  }
}

void Server::Take(Connection& client, QelPacket& request) {
  constexpr size_t kMostRemembered = 1000;
  const uint8_t opcode = request.Opcode;
  // Done before unwrapping, so a wrapped request is remembered twice: under Zever as it came, and
  // under its own opcode.
  requests[opcode].push_back(HexOf(request.Body.Bytes()));
  if (requests[opcode].size() > kMostRemembered) requests[opcode].pop_front();
  if (auto wrapped = Unwrapped(request)) return Take(client, *wrapped);
  // These two return before the handler runs, so the request changes nothing. With DropBefore it
  // is carried out and only the answer is lost.
  if (Sprung(Trap::Silent, request)) return;
  if (Sprung(Trap::DropOn, request)) return client.Close();
  const bool losesAnswer = Sprung(Trap::DropBefore, request).has_value();
  // Set before the answer is sent, and set anew at each request that gets here, so neither
  // outlives its own.
  client.cut = Sprung(Trap::Short, request).has_value();
  client.twice = Sprung(Trap::Twice, request).has_value();
  if (const auto reply = Sprung(Trap::Reply, request)) {
    client.Send(QelPacket::FromBody(opcode, reply->body), faults);
  } else {
    Answer(client, request);
  }
  if (losesAnswer) return client.Break();
  if (Sprung(Trap::DropAfter, request)) client.Close();
}

void Server::Answer(Connection& client, QelPacket& request) {
  const auto body = request.Body.Bytes();
  const auto name = [&] {
    return NameOf(client.portKind, request.Opcode, body.first(std::min<size_t>(body.size(), 2)));
  };
  const auto fits = [&](const Route* route) { return route->Fits(client.portKind, request.Opcode, body); };
  // AllRoutes let no two routes overlap, so the first that fits is the one. Only a body too short
  // for its sub-opcodes can fit several.
  const auto route = std::ranges::find_if(_routes, fits);
  if (route == _routes.end()) {
    // The set lets each name be logged only once. The connection stays.
    if (unrouted.insert(name()).second) LogWarning("No route for {}", name());
    return;
  }
  try {
    const RouteHandler& handler = (*route)->handler;
    request.Body.Skip((*route)->subs.size());
    if (handler.forClient) handler.forClient(*this, client, request.Body);
    if (handler.forHero && Played(client)) handler.forHero(world, *client.hero, request.Body);
  } catch (const QelBufferUnderrun&) {
    LogWarning("{} is cut short", name());
  }
}

std::optional<Trap> Server::Sprung(Trap::Kind kind, const QelPacket& request) {
  const auto begin = request.Body.Bytes();
  const auto waitsForThis = [&](const Trap& trap) {
    if (trap.kind != kind || trap.opcode != request.Opcode) return false;
    // A trap for {1, 2} springs at {1, 2, 9} but not at {1}, as the lengths then differ; an empty
    // one springs at whatever comes with its opcode. A Reply's bytes are the answer, so there the
    // opcode alone decides.
    return kind == Trap::Reply || std::ranges::equal(trap.body, begin.first(std::min(trap.body.size(), begin.size())));
  };
  const auto trap = std::ranges::find_if(traps, waitsForThis);
  if (trap == traps.end()) return {};
  const Trap sprung = *trap;
  traps.erase(trap);
  return sprung;
}

Connection* Server::Newest() { return _clients.empty() ? nullptr : _clients.back().get(); }

Account* Server::FindAccount(std::string_view name) {
  const auto found = std::ranges::find(accounts, name, &Account::name);
  return found == accounts.end() ? nullptr : &*found;
}

Hero* Server::FindHero(std::string_view name) {
  for (Account& account : accounts)
    if (Hero* hero = account.Find(name)) return hero;
  return world.FindBot(name);
}

void Server::Rename(Hero& hero, const std::string& name) {
  // The features get the old name too, since the hero no longer has it when they are called.
  const std::string before = std::exchange(hero.Name, name);
  for (const Feature& feature : Features())
    if (feature.renamed) feature.renamed(*this, hero, before);
}

void Server::LeaveWorld(Connection& client) {
  if (Hero* hero = Played(client)) world.Leave(*hero);
}

Hero& Server::Subject() {
  if (_subject) return *_subject;
  for (auto client = _clients.rbegin(); client != _clients.rend(); ++client)
    if (Hero* hero = Played(**client)) return *hero;
  throw std::runtime_error("nobody is in the game");
}
