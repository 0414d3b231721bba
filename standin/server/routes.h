// What a client asks for is a row of a table of routes: the message's kind, and the function that answers it.
// A function reads all of its request before it changes anything, so one that is cut short changes nothing.
#pragma once
#include "net/wire/byte_buffer.h"

class Connection;
class Server;
class World;
struct Hero;

template <class Answer>
struct RouteTo {
  uint8_t opcode;
  Answer* answer;

  template <class Code>
  constexpr RouteTo(Code code, Answer* answer) : opcode(static_cast<uint8_t>(code)), answer(answer) {}
};

using Route = RouteTo<void(Server& server, Connection& client, QelByteBuffer& in)>;
std::span<const Route> LoginRoutes();
std::span<const Route> EntryRoutes();

// For a character that is in the game.
using PlayRoute = RouteTo<void(World& world, Hero& hero, QelByteBuffer& in)>;
std::span<const PlayRoute> WorldRoutes();
std::span<const PlayRoute> CombatRoutes();
std::span<const PlayRoute> ItemRoutes();
