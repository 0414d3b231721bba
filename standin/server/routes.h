// A route names a request by its opcode and up to two sub-opcodes, and the function that answers it:
//
//   {Opcode::Move, OnMove}
//   {Opcode::Zever, QelGenieOpcode::InfoRequest, QelGenieOpcode::LoadOptions, OnLoadOptions}
//
// The function gets the rest of the request. It reads all of it before it changes anything, so a request that is cut
// short changes nothing.
#pragma once
#include "standin/server/connection.h"

enum class LoginOpcode : uint8_t;
enum class Opcode : uint8_t;
class Server;
class World;

struct RouteOpcode {
  RouteOpcode(Opcode opcode) : port(PortKind::Game), value(static_cast<uint8_t>(opcode)) {}
  RouteOpcode(LoginOpcode opcode) : port(PortKind::Login), value(static_cast<uint8_t>(opcode)) {}

  PortKind port;
  uint8_t value;
};

struct RouteHandler {
  using ForClient = void(Server& server, Connection& client, QelByteBuffer& in);
  using ForHero = void(World& world, Hero& hero, QelByteBuffer& in);  // called only while the character is in the game
  RouteHandler(ForClient* function) : forClient(function) {}
  RouteHandler(ForHero* function) : forHero(function) {}

  ForClient* forClient = nullptr;
  ForHero* forHero = nullptr;
};

struct Route {
  Route(RouteOpcode opcode, RouteHandler handler) : opcode(opcode), handler(handler) {}
  Route(RouteOpcode opcode, uint8_t sub, RouteHandler handler) : opcode(opcode), subs{sub}, handler(handler) {}
  Route(RouteOpcode opcode, uint8_t sub, uint8_t third, RouteHandler handler)
      : opcode(opcode), subs{sub, third}, handler(handler) {}

  // Whether a request with this body takes the route, or would if it were not cut short.
  bool Fits(PortKind port, uint8_t requested, std::span<const uint8_t> body) const {
    const size_t shared = std::min(subs.size(), body.size());
    return port == opcode.port && requested == opcode.value &&
           std::equal(body.begin(), body.begin() + shared, subs.begin());
  }

  RouteOpcode opcode;
  std::vector<uint8_t> subs;
  RouteHandler handler;
};

inline void NoAnswer(Server&, Connection&, QelByteBuffer&) {}
