#pragma once

// The game server's ids of players and of the units it runs.
namespace QelSocketId {
constexpr int16_t None = -1;
constexpr bool IsValid(int16_t id) { return id >= 0; }
}  // namespace QelSocketId
