// Stands in for src/world/units until it is built.
#include "kit/unbuilt.h"
#include "world/units/buff_runtime.h"

void QelBuffRuntime::ClearPending() { Unbuilt("QelBuffRuntime::ClearPending"); }
