// The moments at which something ends. Whatever the game keeps says once, beside its declaration, with which of them it
// ends:
//
//   KeptFor<GameScope::Character, Rivalry> Rival;                      // data that begins anew
//   EndsWith _zone{GameScope::Zone, [this] { Cancel(); }};             // a model, a component
//   static const EndsWith connection{GameScope::Connection, ClearAll}; // what stands in a source
//   LocalWindowOf<QelWarpScreen>("warp")                               // a window, by its row in the table of screens
#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"

// From the narrowest to the widest: what ends with one of them ends with all that follow, too.
enum class GameScope : uint8_t {
  Body,        // the character gets another one: of another sex, race or class
  Life,        // it dies, or lives again
  Zone,        // it leaves for another zone on the same map
  Map,         // it leaves the map, for another one or for the hall of characters
  Connection,  // a new one begins, and nothing has come over it yet
  Character,   // another one than the last has been selected
  Server,      // a new connection leads to another server, or
  Account,     // is another player's
};

// Each moment is raised at one place only, and before anything of what follows has come: the body's and the map's by
// QelWorldBootstrap, the life's by QelPlayerState, the others by QelNetSession.
inline Event<GameScope> OnScopeEnded;

// Calls a function, which may take the scope, when this or a wider one ends.
class EndsWith {
 public:
  template <class F>
  EndsWith(GameScope scope, F end)
      : _token(OnScopeEnded.Listen([scope, end = std::move(end)](GameScope ended) {
          if (ended < scope) return;
          if constexpr (requires { end(ended); })
            end(ended);
          else
            end();
        })) {}

 private:
  Token _token;
};

// A record whose values are those of a new one when the scope ends.
template <GameScope kScope, class T>
struct KeptFor : T {
  KeptFor() = default;
  KeptFor(const KeptFor&) = delete;
  KeptFor& operator=(const KeptFor&) = delete;
  KeptFor& operator=(T values) {
    static_cast<T&>(*this) = std::move(values);
    return *this;
  }

 private:
  EndsWith _end{kScope, [this] { *this = T(); }};
};
