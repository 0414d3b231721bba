#pragma once
#include "net/records/game_scope.h"

struct TABLE_WARP_LIST;

// Where the warp gates lead. The server names destinations by their ids only, and the table tells the rest.
//
// An id says where its gate stands: 21203 is the 3rd place in the list of gate 2 of zone 21.
namespace QelWarpTable {

constexpr int32_t ZoneOf(uint32_t warpId) { return static_cast<int32_t>(warpId / 1000); }

// The row of a full id, or of one that is counted within the zone or the gate (0: not known). None when there is no
// such place.
const TABLE_WARP_LIST* TryResolve(uint32_t warpId, int32_t zone, int32_t gateObject);
void LogMiss(uint32_t warpId, int32_t zone, int32_t gateObject);  // once per id
void EnsureLoaded();
void Invalidate();

inline uint16_t OpenGate = 0;  // event index of the gate whose list the player asked for
inline const EndsWith zone{GameScope::Zone, [] { OpenGate = 0; }};
// The gate object that a list belongs to, by that index; 0: any. The gates of the map enter it when there are any.
inline int32_t (*gateObjectFor)(uint16_t eventIndex) = nullptr;

}  // namespace QelWarpTable
