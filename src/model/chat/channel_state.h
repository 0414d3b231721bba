#pragma once

// The channels of the server: the same world, shared out among the players.
namespace QelChannelState {

inline uint8_t Count = 1;
inline void SetCount(uint8_t count) {
  if (count > 0) Count = count;
}

}  // namespace QelChannelState
