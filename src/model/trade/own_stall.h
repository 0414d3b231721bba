#pragma once
#include "engine/scene/event.h"
#include "kit/engine.h"

// What others must know of the player's own market stall, without its windows.
namespace QelOwnStall {

struct Wanted {
  uint32_t ItemId = 0;
  int32_t Count = 0;
};

// While one of these three is set, the character doesn't move.
inline bool Live = false;           // a selling stall stands
inline bool Preparing = false;      // its window is up, to be filled
inline bool InsertPending = false;  // asked to open; the server's next word on a stall without an owner answers that
inline std::array<Wanted, 12> WantedRows;  // of a buying stall; item 0: empty

inline Event<const std::string&> OnNotice;  // what the server tells of it, in a line for its own window

// Somebody has sold into a row, which still wants so many. Gives the item and how many it was.
Wanted NoteBrought(uint8_t slot, int32_t wantedLeft);

}  // namespace QelOwnStall
