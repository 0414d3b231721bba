// Stands in for src/world/avatar/body/blink_fx.h until it is built.
#include "world/avatar/body/blink_fx.h"

#include "kit/unbuilt.h"

void QelBlinkFx::ApplyLocal(uint32_t) { Unbuilt("QelBlinkFx::ApplyLocal"); }
