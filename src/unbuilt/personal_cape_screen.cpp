// Stands in for src/ui/screens/events/personal_cape_screen.h until it is built.
#include "kit/unbuilt.h"
#include "world/ports.h"

void OpenCapeShop() { Unbuilt("OpenCapeShop"); }
