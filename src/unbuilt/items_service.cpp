// Stands in for src/items/service until it is built.
#include "items/service/item_service.h"
#include "kit/unbuilt.h"

void QelItemService::ResetPendingMoves() { Unbuilt("QelItemService::ResetPendingMoves"); }
