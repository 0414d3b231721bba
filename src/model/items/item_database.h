// The items of the game's tables:
//
//   const QelItemResolved item = QelItemDatabase::Resolve(slot.ItemId);
//   if (item.Ok()) label = item.DisplayName();
#pragma once
#include "model/items/item_resolved.h"

class QelItemDatabase {
 public:
  static QelItemResolved Resolve(uint32_t itemId);
  static std::optional<QelItemBasic> FindBasic(uint32_t baseId);  // of exactly that id
  static std::optional<QelItemExt> FindExt(uint8_t extIndex, uint32_t extKey);
  static uint32_t DefaultMeshResrc(uint32_t itemId) { return itemId / 1000 * 100; }

  static uint8_t ClassOf(uint32_t itemId);  // 0 for an unknown item
  static bool IsFamiliar(uint32_t itemId);
  static bool IsCypherRing(uint32_t itemId);

  // Prices are known while the last shop list had the item, else 0.
  static int32_t GetBuyPrice(uint32_t itemId);
  static int32_t GetSellPrice(uint32_t itemId, int16_t count);

  static void EnsureLoaded();  // waits for the tables, and tells the log once what they have
  static void Invalidate();
};
