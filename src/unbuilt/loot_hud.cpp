// Stands in for src/ui/screens/inventory/loot_hud.h until it is built.
#include "ui/screens/inventory/loot_hud.h"

#include "kit/unbuilt.h"

void QelLootHud::ShowBundle(const QelBundleOpenPacket&) { Unbuilt("QelLootHud::ShowBundle"); }
void QelLootHud::OnItemGet(const QelItemGetPacket&) { Unbuilt("QelLootHud::OnItemGet"); }
void QelLootHud::Hide() { Unbuilt("QelLootHud::Hide"); }
