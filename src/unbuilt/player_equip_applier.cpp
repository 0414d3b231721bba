// Stands in for src/world/avatar/dress/player_equip_applier.h until it is built.
#include "world/avatar/dress/player_equip_applier.h"

#include "kit/unbuilt.h"

void QelPlayerEquipApplier::ApplyNativeRaceBase(Node&, std::string_view) {
  Unbuilt("QelPlayerEquipApplier::ApplyNativeRaceBase");
}
void QelPlayerEquipApplier::ApplyFaceHair(Node&, std::string_view, uint8_t, uint8_t) {
  Unbuilt("QelPlayerEquipApplier::ApplyFaceHair");
}
void QelPlayerEquipApplier::ApplyHandPlugs(Node&, std::string_view, std::span<const QelEquipSlot>, bool) {
  Unbuilt("QelPlayerEquipApplier::ApplyHandPlugs");
}
