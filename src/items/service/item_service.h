#pragma once

struct QelItemCountChangeEntry;
struct QelItemGetPacket;

// What the player does with items, and what the server makes of it.
class QelItemService {
 public:
  static void ResetPendingMoves();  // their answers won't come any more

  // The server's messages.
  static void HandleMoveResult(uint8_t result);
  static void ApplyCountChange(const QelItemCountChangeEntry& change);
  static void ApplyDurability(uint8_t slot, int32_t durability);
  static void ApplyLootGet(const QelItemGetPacket& taken);

  static void RefreshAppearance();  // dresses the own character in what it wears
};
