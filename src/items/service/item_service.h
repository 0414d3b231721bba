#pragma once

// What the player does with items, and what the server makes of it.
class QelItemService {
 public:
  static void ResetPendingMoves();  // their answers won't come any more
};
