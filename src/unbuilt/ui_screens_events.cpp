// Stands in for src/ui/screens/events until it is built.
#include "kit/unbuilt.h"
#include "world/ports.h"

void OpenCapeShop() { Unbuilt("OpenCapeShop"); }
