// Stands in for src/items/service/item_service.h until it is built.
#include "items/service/item_service.h"

#include "kit/unbuilt.h"

// Item updates are passed to Unbuilt by name only, so no bag, count or durability changes here.
// ResetPendingMoves is also defined in items_service.cpp, so these two files cannot share a
// program.
void QelItemService::ResetPendingMoves() { Unbuilt("QelItemService::ResetPendingMoves"); }
void QelItemService::HandleMoveResult(uint8_t) { Unbuilt("QelItemService::HandleMoveResult"); }
void QelItemService::ApplyCountChange(const QelItemCountChangeEntry&) { Unbuilt("QelItemService::ApplyCountChange"); }
// Both parameters are integers that convert implicitly, so swapped arguments would still compile.
void QelItemService::ApplyDurability(uint8_t, int32_t) { Unbuilt("QelItemService::ApplyDurability"); }
void QelItemService::ApplyLootGet(const QelItemGetPacket&) { Unbuilt("QelItemService::ApplyLootGet"); }
void QelItemService::RefreshAppearance() { Unbuilt("QelItemService::RefreshAppearance"); }
