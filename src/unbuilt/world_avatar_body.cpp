// Stands in for src/world/avatar/body until it is built.
#include "kit/unbuilt.h"
#include "world/avatar/body/blink_fx.h"

void QelBlinkFx::ApplyLocal(uint32_t) { Unbuilt("QelBlinkFx::ApplyLocal"); }
