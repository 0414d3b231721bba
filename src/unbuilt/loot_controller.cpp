// Stands in for src/world/units/loot_controller.h until it is built.
#include "world/units/loot_controller.h"

#include "kit/unbuilt.h"

void QelLootController::OnBundleOpen(const QelBundleOpenPacket&) { Unbuilt("QelLootController::OnBundleOpen"); }
