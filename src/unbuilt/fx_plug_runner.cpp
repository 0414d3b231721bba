// Stands in for src/fx/fx_plug_runner.h until it is built.
#include "fx/fx_plug_runner.h"

#include "kit/unbuilt.h"

void QelFxPlugRunner::ApplyForLook(Node&, int32_t) { Unbuilt("QelFxPlugRunner::ApplyForLook"); }
