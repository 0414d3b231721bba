// Stands in for src/ui/screens/npc/local_command_screens.h until it is built.
#include "ui/screens/npc/local_command_screens.h"

#include "kit/unbuilt.h"

void QelLocalCommandScreens::HandleJobChange(const QelNationTransferPacket&) {
  Unbuilt("QelLocalCommandScreens::HandleJobChange");
}
