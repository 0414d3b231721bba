/*
 * Resets the player's own stall when the connection ends, and books what others sell into its
 * wanted rows.
 */
#include "model/trade/own_stall.h"

#include "net/records/game_scope.h"

// The server closes a stall with its line.
static const EndsWith connection{GameScope::Connection, [] {
                                   QelOwnStall::Live = QelOwnStall::Preparing = QelOwnStall::InsertPending = false;
                                   QelOwnStall::WantedRows = {};
                                 }};

QelOwnStall::Wanted QelOwnStall::NoteBrought(uint8_t slot, int32_t wantedLeft) {
  if (slot >= WantedRows.size() || WantedRows[slot].ItemId == 0) return {};
  Wanted& row = WantedRows[slot];
  // The row still holds the count from before the sale: 10 wanted and 4 left means 6 sold.
  const int64_t sold = int64_t{row.Count} - std::max(wantedLeft, 0);
  // A row that is now full reports at least 1.
  const int64_t atLeast = wantedLeft <= 0 ? 1 : 0;
  const Wanted brought{row.ItemId, static_cast<int32_t>(std::max(sold, atLeast))};
  if (wantedLeft > 0)
    row.Count = wantedLeft;
  else
    row = {};
  return brought;
}
