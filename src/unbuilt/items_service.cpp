// Stands in for src/items/service until it is built.
#include "items/service/item_service.h"
#include "items/service/pet_loot.h"
#include "kit/unbuilt.h"

void QelItemService::ResetPendingMoves() { Unbuilt("QelItemService::ResetPendingMoves"); }
void QelPetLoot::SetItem(const QelItemData&) { Unbuilt("QelPetLoot::SetItem"); }
void QelPetLoot::SetAutoLoot(bool) { Unbuilt("QelPetLoot::SetAutoLoot"); }
void QelPetLoot::RequestAutoLoot() { Unbuilt("QelPetLoot::RequestAutoLoot"); }
