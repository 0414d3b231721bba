// Stands in for src/ui/screens/trade/merchant_open.h until it is built.
#include "kit/unbuilt.h"
#include "world/ports.h"

void OpenStall(int16_t, bool) { Unbuilt("OpenStall"); }
