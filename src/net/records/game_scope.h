#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"

// What has ended. A wider scope includes the narrower ones.
enum class GameScope : uint8_t { Connection, Character, Server, Account };

// Whoever keeps what must not outlive its connection, character or account empties it here:
//
//   OnScopeEnded.Set(*this, [this](GameScope scope) { if (scope >= GameScope::Character) Clear(); });
//
// Raised by the session only, before anything of the new connection or character arrives.
inline Event<GameScope> OnScopeEnded;
