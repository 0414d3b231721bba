// Stands in for src/ui/screens/inventory until it is built.
#include "kit/unbuilt.h"
#include "ui/screens/inventory/loot_hud.h"
#include "ui/screens/inventory/vip_warehouse_screen.h"

// Loot and warehouse calls pass only their names to Unbuilt. The two QelLootHud methods are also
// defined in loot_hud.cpp, so a program links one file or the other.
void QelLootHud::ShowBundle(const QelBundleOpenPacket&) { Unbuilt("QelLootHud::ShowBundle"); }
void QelLootHud::OnItemGet(const QelItemGetPacket&) { Unbuilt("QelLootHud::OnItemGet"); }
void QelVipWarehouseScreen::HandlePacket(const QelVipWarehousePacket&) {
  Unbuilt("QelVipWarehouseScreen::HandlePacket");
}
// HandlePacket stores nothing, so there is no session data here to clear.
void QelVipWarehouseScreen::ResetSession() { Unbuilt("QelVipWarehouseScreen::ResetSession"); }
