// Stands in for src/world/units/local_player.h until it is built.
#include "world/units/local_player.h"

#include "kit/unbuilt.h"

void QelLocalPlayer::ApplyRegeneTeleport(Vec3) { Unbuilt("QelLocalPlayer::ApplyRegeneTeleport"); }
