// Stands in for src/ui/screens/inventory/vip_warehouse_screen.h until it is built.
#include "ui/screens/inventory/vip_warehouse_screen.h"

#include "kit/unbuilt.h"

void QelVipWarehouseScreen::HandlePacket(const QelVipWarehousePacket&) {
  Unbuilt("QelVipWarehouseScreen::HandlePacket");
}
void QelVipWarehouseScreen::ResetSession() { Unbuilt("QelVipWarehouseScreen::ResetSession"); }
