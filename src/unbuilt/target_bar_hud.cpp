// Stands in for src/ui/screens/status/target_bar_hud.h until it is built.
#include "ui/screens/status/target_bar_hud.h"

#include "kit/unbuilt.h"

void QelTargetBarHud::ApplyTargetHp(const QelTargetHpPacket&) { Unbuilt("QelTargetBarHud::ApplyTargetHp"); }
