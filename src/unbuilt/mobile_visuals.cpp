// Stands in for src/boot/tuning/mobile_visuals.h until it is built.
#include "boot/tuning/mobile_visuals.h"

#include "kit/unbuilt.h"

void QelMobileVisuals::ApplyFog() { Unbuilt("QelMobileVisuals::ApplyFog"); }
